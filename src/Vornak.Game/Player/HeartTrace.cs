using Vornak.Engine.Interface;

namespace Vornak.Player;

/// <summary>The line that the heartbeat leaves behind its moving point, in the point's colour. A dead heart leaves none.</summary>
public sealed class HeartTrace : Component
{
    /// <summary>How far back the line can be seen, in canvas units.</summary>
    const float Length = 120;

    /// <summary>One beat across the window: place and height.</summary>
    static readonly Vector2[] beat =
        [new(0, 0), new(34, 0), new(41, 5), new(47, 0), new(54, 0), new(59, -7), new(67, 26), new(75, -20), new(81, 0), new(92, 0), new(99, 6), new(106, 0), new(300, 0)];

    public Box point = null!;
    Image picture = null!;
    Line line = null!;
    float drawnAt = float.NaN;

    protected override void Started()
    {
        picture = point.GetInChildren<Image>()!;
        line = Get<Line>()!;
    }

    protected override void AfterFrame()
    {
        float head = point.AnchoredPosition.X;
        picture.Active = line.Active = PlayerScript.player is { died: false };
        line.Color = picture.Color;
        if (head == drawnAt) return;
        drawnAt = head;

        Bounds window = line.Box.Area;
        float to = Math.Clamp(head, 0, window.Size.X), from = Math.Max(0, head - Length);
        Vector2 start = new(window.Min.X, window.Centre.Y);
        line.Points.Clear();
        if (from >= to) return;
        line.Points.Add(start + At(from));
        foreach (Vector2 corner in beat)
            if (corner.X > from && corner.X < to) line.Points.Add(start + corner);
        line.Points.Add(start + At(to));
        picture.Box.AnchoredPosition = new(to - head, At(to).Y);
    }

    static Vector2 At(float x)
    {
        int next = 1;
        while (beat[next].X <= x) next++;
        Vector2 a = beat[next - 1], b = beat[next];
        return new(x, Maths.Lerp(a.Y, b.Y, (x - a.X) / (b.X - a.X)));
    }
}
