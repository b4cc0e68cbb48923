namespace Vornak.World;

/// <summary>
/// The bricks and flames of a furnace. They hang below its area, which levels stretch, and fill it without being stretched
/// themselves.
/// </summary>
public sealed class FurnaceLook : Component
{
    /// <summary>Thickness of the bricks.</summary>
    const float Wall = 0.25f;

    public SpriteRenderer bricks = null!;

    /// <summary>Rows of flames, one before the other.</summary>
    public SpriteRenderer[] flames = [];

    protected override void Started()
    {
        Vector2 size = Transform.Parent!.WorldScale;
        Transform.LocalScale = Vector2.One / size;
        bricks.Size = size;
        foreach (SpriteRenderer row in flames) row.Size = new(size.X - 2 * Wall, row.Size.Y);
    }

    protected override void Frame()
    {
        for (int i = 0; i < flames.Length; i++)
        {
            float flicker = MathF.Sin((float)Time.Now * (7 + 2 * i)) + MathF.Sin((float)Time.Now * (11 + 3 * i));
            float height = 1 + 0.12f * flicker;
            flames[i].Transform.LocalScale = new(1, height);
            flames[i].Transform.LocalPosition = new(0, Wall + (flames[i].Size.Y * height - bricks.Size.Y) / 2);
        }
    }
}
