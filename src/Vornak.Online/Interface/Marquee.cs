using Vornak.Engine.Interface;

namespace Vornak.Online;

/// <summary>One line of text that stands still where it has room. A longer one runs through its box, round and round.</summary>
sealed class Marquee : Component
{
    /// <summary>Seconds in which the beginning can be read; canvas units a second; units between the end and the next beginning.</summary>
    const float Pause = 1.6f, Speed = 45, Gap = 60;

    Label first = null!, next = null!;
    double started;
    float width;

    public static Marquee Create(Transform parent, float x, float y, float width, float height, float size, bool bold = false, bool verbatim = true)
    {
        Box box = Box.Make("Marquee", parent).At(x, y, width, height);
        box.Clips = true;
        Marquee marquee = box.Owner.Add<Marquee>();
        (marquee.first, marquee.next) = (Line(), Line());
        return marquee;

        Label Line()
        {
            Label label = LobbyKit.CreateText(box.Transform, "", 0, 0, width, height, size, HorizontalAlignment.Left, bold, tags: false);
            label.Verbatim = verbatim;
            label.Box.Pin(new(0, 0.5f), default, new(width, height));
            return label;
        }
    }

    public string Text
    {
        get => first.Text;
        set
        {
            if (value == first.Text) return;
            first.Text = value;
            Begin();
        }
    }

    protected override void Enabled() => started = Time.UnscaledNow;

    void Begin()
    {
        started = Time.UnscaledNow;
        width = first.PreferredSize.X;
        bool runs = width > Get<Box>()!.Area.Size.X;
        next.Text = runs ? first.Text : "";
        first.Box.Size = next.Box.Size = new(Math.Max(width, Get<Box>()!.Area.Size.X), first.Box.Size.Y);
        Place(0);
    }

    void Place(float shift)
    {
        first.Box.AnchoredPosition = new(-shift, 0);
        next.Box.AnchoredPosition = new(width + Gap - shift, 0);
    }

    protected override void AfterFrame()
    {
        if (next.Text.Length > 0) Place((float)(Math.Max(0, Time.UnscaledNow - started - Pause) * Speed % (width + Gap)));
    }
}
