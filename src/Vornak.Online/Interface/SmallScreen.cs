using Vornak.Engine.Interface;
using Vornak.Mobile;

namespace Vornak.Online;

/// <summary>
/// Where a window of online play would have letters too small to read, or buttons too small for a finger, it shows half as much
/// at a time, twice as large: one column instead of two, and shorter lists.
/// </summary>
static class SmallScreen
{
    /// <summary>A row of a list has a tenth of the height, and an editor just fits into the width.</summary>
    public static readonly Vector2 Size = new(860, 484);

    /// <summary>In pixels. Below it the smallest letters of a large layout are hard to read.</summary>
    static readonly Vector2 leastLarge = new(1000, 640);

    /// <summary>Around the lines of a shortened panel, and between them.</summary>
    const float Edge = 10, Gap = 8;

    public static bool IsUsed => TouchScreen.IsUsed || GameWindow.Size.X < leastLarge.X || GameWindow.Size.Y < leastLarge.Y;

    /// <summary>For windows that are made with <see cref="LobbyKit"/>. It stays as large or small as the screen is now.</summary>
    public static void AddCanvas(SceneObject root, int order)
    {
        Canvas canvas = root.Add<Canvas>();
        canvas.Order = order;
        if (IsUsed) (canvas.Scaling, canvas.ReferenceSize) = (CanvasScaling.Inside, Size);
    }

    /// <summary>Brings a panel that is too high into its canvas: the lines in it move together, and its list keeps what room is left.</summary>
    public static void Shorten(Box panel)
    {
        if (panel.GetInParents<Canvas>()!.Scaling != CanvasScaling.Inside || panel.Size.Y <= Size.Y) return;
        panel.Size = panel.Size with { Y = Size.Y };
        List<Line> lines = LinesOf(panel.Transform);
        Line list = lines.Find(static line => line.HasList)!;
        float top = Size.Y / 2 - Edge, listHeight = 2 * top - (lines.Count - 1) * Gap - lines.Where(line => line != list).Sum(static line => line.Top - line.Bottom);
        foreach (Line line in lines)
        {
            float old = line.Top - line.Bottom, now = line == list ? listHeight : old;
            foreach (Box part in line.Parts)
            {
                part.AnchoredPosition = part.AnchoredPosition with { Y = top - (line.Top - part.AnchoredPosition.Y) * now / old };
                if (part.Get<ScrollView>() != null) part.Size = part.Size with { Y = part.Size.Y * now / old };
            }
            top -= now + Gap;
        }
    }

    /// <summary>What stands side by side in a panel, or on one another.</summary>
    sealed class Line
    {
        public readonly List<Box> Parts = [];
        public float Top, Bottom;
        public bool HasList => Parts.Exists(static part => part.Get<ScrollView>() != null);
    }

    /// <summary>From the top.</summary>
    static List<Line> LinesOf(Transform panel)
    {
        List<Line> lines = [];
        // The panel's own edge is as large as itself.
        IEnumerable<Box> parts = Enumerable.Range(0, panel.ChildCount).Select(i => panel.Child(i).Owner.Get<Box>()!).Where(static part => part.AnchorMin == part.AnchorMax);
        foreach (Box part in parts.OrderByDescending(static part => part.AnchoredPosition.Y + part.Size.Y / 2))
        {
            float top = part.AnchoredPosition.Y + part.Size.Y / 2, bottom = top - part.Size.Y;
            if (lines.Count == 0 || top <= lines[^1].Bottom) lines.Add(new() { Top = top, Bottom = bottom });
            lines[^1].Parts.Add(part);
            lines[^1].Bottom = Math.Min(lines[^1].Bottom, bottom);
        }
        return lines;
    }
}
