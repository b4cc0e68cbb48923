using Vornak.Engine.Interface;

namespace Vornak.Online;

/// <summary>
/// The lines of the chat, the newest at the bottom. While the chat is closed, the last ones show for a moment. Each line has a label of
/// its own, so that only a new one is ever laid out.
/// </summary>
sealed class ChatLog : PointerTarget
{
    public const float Width = 580, Height = 185;

    const int ShownWhileClosed = 5;
    const float FontSize = 19, Indent = 8, Lifetime = 5, FadeTime = 0.35f, GroundAlpha = 0.5f;

    sealed record Line(Image Ground, Label Text, double CreatedAt);

    readonly List<Line> lines = [];
    Image ground = null!;
    ScrollView view = null!;
    bool isOpen;

    /// <summary>From the bottom. What does not wholly fit in does not show while the chat is closed.</summary>
    public float Room { get; set; } = Height;

    public static ChatLog Make(Transform parent)
    {
        Image ground = Box.Make("Chat", parent).Owner.Add<Image>();
        (ground.Color, ground.TakesHits, ground.Box.Clips) = (Engine.Graphics.Color.Clear, false, true);
        ScrollView view = ground.Owner.Add<ScrollView>();
        view.Content = Box.Make("Lines", ground.Transform).Pin(new(0, 1), default, new(Width, Height));
        ChatLog log = ground.Owner.Add<ChatLog>();
        (log.ground, log.view) = (ground, view);
        return log;
    }

    /// <summary>A line is still fading in or out, or waits for that.</summary>
    public bool IsMoving => lines.Count > 0 && AgeOf(lines[^1]) < Lifetime;

    bool IsAtEnd => view.Position < 0.01f || view.Content!.Area.Size.Y <= Height + 1;

    /// <summary>Open, all lines show and can be scrolled; it begins at the newest.</summary>
    public void Open(bool isWanted)
    {
        if (isWanted == isOpen) return;
        isOpen = ground.TakesHits = isWanted;
        ground.Color = Engine.Graphics.Color.Black.WithAlpha(isOpen ? GroundAlpha : 0);
        foreach (Line line in lines) Show(line, isOpen ? 1 : 0);
        view.Position = 0;
        AfterFrame();
    }

    public void Add(ChatEntry entry, int most)
    {
        bool follows = !isOpen || IsAtEnd;
        float scrolled = view.Scrolled;
        lines.Add(Write(entry));
        while (lines.Count > most)
        {
            scrolled -= lines[0].Ground.Box.Size.Y;
            lines[0].Ground.Owner.RemoveNow();
            lines.RemoveAt(0);
        }
        Lay();
        if (follows) view.Position = 0;
        else view.Scrolled = scrolled;
    }

    public void Clear()
    {
        foreach (Line line in lines) line.Ground.Owner.RemoveNow();
        lines.Clear();
        Lay();
    }

    Line Write(ChatEntry entry)
    {
        Image row = Box.Make("Line", view.Content!.Transform).Owner.Add<Image>();
        // What lies outside the log is not even looked at, letter by letter.
        (row.TakesHits, row.Box.Clips) = (false, true);
        Label text = Box.Make("Text", row.Transform).Owner.Add<Label>();
        (text.FontSize, text.Wrap, text.Verbatim, text.TakesHits) = (FontSize, true, true, false);
        text.Margins = new() { Top = 3, Bottom = 3 };
        text.Text = $"[{entry.Clock}] {entry.Sender}: {ChatText.Format(entry.PeerId == 0 ? ChatText.Translate(entry.Message) : entry.Message)}";
        row.Box.Pin(new(0, 1), default, new(Width, MathF.Ceiling(text.HeightAt(Width - Indent))));
        text.Box.Fill(new() { Left = Indent });
        Line line = new(row, text, entry.CreatedAt);
        Show(line, isOpen ? 1 : 0);
        return line;
    }

    /// <summary>Few lines stand at the bottom.</summary>
    void Lay()
    {
        float all = 0;
        foreach (Line line in lines) all += line.Ground.Box.Size.Y;
        view.Content!.Size = new(Width, Math.Max(Height, all));
        float top = Math.Min(0, all - Height);
        foreach (Line line in lines)
        {
            line.Ground.Box.AnchoredPosition = new(0, top);
            top -= line.Ground.Box.Size.Y;
        }
    }

    protected override void AfterFrame()
    {
        if (isOpen) return;
        float height = 0;
        for (int i = lines.Count - 1; i >= 0; i--)
        {
            float age = AgeOf(lines[i]);
            height += lines[i].Ground.Box.Size.Y;
            bool isShown = i >= lines.Count - ShownWhileClosed && age < Lifetime && height <= Room;
            Show(lines[i], isShown ? Math.Clamp(Math.Min(age, Lifetime - age) / FadeTime, 0, 1) : 0);
        }
    }

    static float AgeOf(Line line) => (float)(Time.UnscaledNow - line.CreatedAt);

    /// <summary>Alone, a line has a ground of its own.</summary>
    void Show(Line line, float alpha)
    {
        line.Ground.Owner.Active = alpha > 0;
        line.Ground.Box.Alpha = alpha;
        line.Ground.Color = Engine.Graphics.Color.Black.WithAlpha(isOpen ? 0 : GroundAlpha);
    }

    /// <summary>The wheel acts on an open chat wherever the pointer is.</summary>
    public void Turn(float notches) => view.Scrolled -= notches * view.WheelStep;

    /// <summary>A drag is no click.</summary>
    protected override void PointerClicked(PointerEvent e)
    {
        foreach (Line line in lines)
            if (line.Text.LinkAt(e.Position) is (ChatText.LinkId, var address) && ChatText.IsWebAddress(address)) Browser.Open(address);
    }
}
