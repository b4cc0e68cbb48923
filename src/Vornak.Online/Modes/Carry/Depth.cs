using Vornak.Engine.Graphics;

namespace Vornak.Online;

/// <summary>
/// Limbs of two bodies in one place would be drawn between each other. This brings all of one before or behind the other, until it is put
/// back.
/// </summary>
sealed class Depth
{
    /// <summary>More than there is between what of a body is drawn furthest in front and behind.</summary>
    const int Body = 130;

    readonly List<SpriteRenderer> pictures = [];
    readonly int ahead;

    /// <param name="bodies">In front of so many others, or behind them.</param>
    public Depth(SceneObject whole, int bodies)
    {
        ahead = bodies * Body;
        whole.GetAllInChildren(pictures, includeInactive: true);
        Move(ahead);
    }

    public void PutBack() => Move(-ahead);

    void Move(int by)
    {
        foreach (SpriteRenderer picture in pictures)
            if (!picture.IsRemoved) picture.Order += by;
    }
}
