namespace Vornak.Menu;

/// <summary>The scarf of a figure that sits still: it lies along a line and stirs a little. Its colours are the player's.</summary>
public sealed class MenuScarf : Component
{
    const int Points = 14;

    /// <summary>From the knot to the tip.</summary>
    public Vector2 way;

    /// <summary>How far the middle hangs through, and how far the tip stirs.</summary>
    public float slack, stir;

    /// <summary>What lies round the neck.</summary>
    public SpriteRenderer collar = null!;

    protected override void AfterFrame()
    {
        LineRenderer line = Get<LineRenderer>()!;
        (line.StartColor, line.EndColor) = (PlayerScript.StoredColor("scSt"), PlayerScript.StoredColor("scEn"));
        collar.Color = line.StartColor;
        line.PointCount = Points;
        Vector2 across = Maths.Normal(new(way.Y, -way.X));
        for (int i = 0; i < Points; i++)
        {
            float share = i / (Points - 1f), wave = MathF.Sin((float)Time.Now * 1.4f - share * 5);
            line.Points[i] = Transform.Position + way * share + across * (slack * 4 * share * (1 - share) + stir * share * wave);
        }
    }
}
