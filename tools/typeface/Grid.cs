namespace Vornak.Tools.Typeface;

/// <summary>Heights of the design in grid units. The source text uses the same grid.</summary>
static class Grid
{
    public const int Em = 80;
    public const int UnitsPerGrid = 20;
    public const int UnitsPerEm = Em * UnitsPerGrid;
    public const double Capital = 60;
    public const double Small = 45;
    public const double Ascent = 63;
    public const double Descent = -17;
    public const double LineGap = 16;

    public static int Units(double grid) => (int)Math.Round(grid * UnitsPerGrid, MidpointRounding.AwayFromZero);
}
