using Vornak.Engine.Graphics;

namespace Vornak.Online;

/// <summary>
/// A coloured rim around all pictures of something, made of their own shapes, shifted to all sides behind them: gold around the hunter whom
/// a prop would stun, blue and fading around props whom a hunter has located, white around what the player himself has just become.
/// </summary>
[Order(1200)]
sealed class PropHuntOutline : Component
{
    const int Sides = 8;
    const float Width = 0.035f;

    /// <summary>Seconds in which the gold pulses once.</summary>
    const double Pulse = 1.2;

    public const float FadeTime = 3;

    public static readonly Color Located = new(0, 0.5f, 1), Own = Color.White;

    static readonly List<SpriteRenderer> pictures = [];

    readonly List<(SpriteRenderer Picture, SpriteRenderer[] Rim)> rims = [];
    SceneObject? target;
    double shownUntil;
    Color shown;

    /// <summary>Around nobody without a body.</summary>
    public void Surround(BodyScript? body) => Surround(body?.Transform.Root.Owner);

    /// <summary>Fades until then.</summary>
    public void Surround(SceneObject thing, Color color, double until)
    {
        (shown, shownUntil) = (color, until);
        Surround(thing);
    }

    void Surround(SceneObject? thing)
    {
        if (thing == target) return;
        Clear();
        target = thing;
        if (thing == null) return;
        pictures.Clear();
        thing.GetAllInChildren(pictures, includeInactive: true);
        foreach (SpriteRenderer picture in pictures) rims.Add((picture, [.. Enumerable.Range(0, Sides).Select(_ => MakeSide(picture))]));
    }

    static SpriteRenderer MakeSide(SpriteRenderer picture)
    {
        SpriteRenderer side = new SceneObject("Prop Hunt outline").Add<SpriteRenderer>();
        (side.Material, side.SortingLayer) = (Resources.Load<Material>("Silhouette"), picture.SortingLayer);
        foreach (SpriteRenderer other in pictures)
            if (other.SortingLayer == side.SortingLayer) side.Order = Math.Min(side.Order, other.Order - 1);
        return side;
    }

    protected override void AfterFrame()
    {
        double now = Time.UnscaledNow;
        if (shownUntil > 0 && (now >= shownUntil || target is not { IsActive: true }))
        {
            Remove();
            return;
        }
        Color color = shownUntil > 0 ? shown.WithAlpha(Maths.Clamp01((float)(shownUntil - now) / FadeTime))
            : new(1, 0.9f, 0, 0.7f + 0.3f * (float)Math.Sin(now * Math.Tau / Pulse));
        foreach ((SpriteRenderer picture, SpriteRenderer[] rim) in rims)
        {
            bool isSeen = !picture.IsRemoved && picture is { IsActive: true, Sprite: not null, Color.A: > 0 };
            for (int i = 0; i < Sides; i++)
            {
                rim[i].Active = isSeen;
                if (isSeen) Place(rim[i], picture, Angles.Direction(i * 360f / Sides) * Width, color);
            }
        }
    }

    static void Place(SpriteRenderer side, SpriteRenderer picture, Vector2 offset, Color color)
    {
        side.Transform.SetPose(picture.Transform.Position + offset, picture.Transform.Angle);
        side.Transform.LocalScale = picture.Transform.WorldScale;
        (side.Sprite, side.FlipX, side.FlipY, side.Color) = (picture.Sprite, picture.FlipX, picture.FlipY, color);
    }

    void Clear()
    {
        foreach ((_, SpriteRenderer[] rim) in rims)
            foreach (SpriteRenderer side in rim) side.Owner.Remove();
        rims.Clear();
    }

    protected override void Removed() => Clear();
}
