using Vornak.Engine.Interface;

namespace Vornak.Online;

/// <summary>
/// A long list in a scroll view, all rows equally high. Only those exist that can be seen: any number of them costs the same, and a
/// new list shows in the frame in which it came.
/// </summary>
sealed class RowsInView : Component
{
    readonly Dictionary<int, Box> rows = [];
    readonly List<int> gone = [];
    Func<int, Transform, Box> make = null!;
    int count;
    float height, spacing;

    /// <summary>Shows other rows from now on. The place to which the list was scrolled stays.</summary>
    /// <param name="make">Makes the row of that number below the list.</param>
    public void Show(int count, float height, float spacing, Func<int, Transform, Box> make)
    {
        (this.count, this.height, this.spacing, this.make) = (count, height, spacing, make);
        foreach (Box row in rows.Values) row.Owner.RemoveNow();
        rows.Clear();
        Box list = Get<Box>()!;
        list.Size = list.Size with { Y = count * (height + spacing) + spacing };
        AfterFrame();
    }

    protected override void AfterFrame()
    {
        float step = height + spacing, scrolled = Get<Box>()!.AnchoredPosition.Y, seen = Transform.Parent!.Owner.Get<Box>()!.Area.Size.Y;
        int first = Math.Max(0, (int)((scrolled - spacing) / step)), last = Math.Min(count - 1, (int)((scrolled + seen) / step));
        gone.Clear();
        foreach (int i in rows.Keys)
            if (i < first || i > last) gone.Add(i);
        // Whoever is writing in a row ends that with it, and may change the whole list by what he has written.
        while (gone.Count > 0)
        {
            rows.Remove(gone[^1], out Box? row);
            gone.RemoveAt(gone.Count - 1);
            row!.Owner.RemoveNow();
        }
        for (int i = first; i <= last; i++)
        {
            if (rows.ContainsKey(i)) continue;
            Box row = rows[i] = make(i, Transform);
            LobbyKit.AddSounds(row.Owner);
            row.Pin(new(0.5f, 1), new(0, -spacing - i * step), row.Size);
        }
    }
}
