/*
 * Turns the pointer's place along the object's own box into a number and shows it through the
 * anchors of two optional boxes. Press and drag both go through Follow to Value, which raises
 * Changed. New limits go straight to SetQuietly, so they can move the value without an event.
 */
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Interface;

/// <summary>A number between two others, set by pointing at a place from left to right.</summary>
public sealed class Slider : Control
{
    float value;

    public float Least { get; set { field = value; SetQuietly(this.value); } }
    public float Most { get; set { field = value; SetQuietly(this.value); } } = 1;
    public bool WholeNumbers { get; set; }

    /// <summary>Ends where the handle is.</summary>
    public Box? Filled { get; set; }
    public Box? Handle { get; set; }

    public Signal<float> Changed { get; set; } = new();

    /// <summary>Setting it by code raises the same event as the pointer.</summary>
    public float Value
    {
        get => value;
        set
        {
            // Compared after rounding and clamping, so a drag within one whole number raises
            // nothing.
            float before = this.value;
            SetQuietly(value);
            if (this.value != before && wasCreated) Changed.Raise(this.value, this);
        }
    }

    public void SetQuietly(float newValue)
    {
        // The upper bound is never below Least, since Math.Clamp throws on reversed limits: Least
        // = 5 while Most is still 1 gives 5.
        value = Math.Clamp(WholeNumbers ? Maths.Round(newValue) : newValue, Least, Math.Max(Least, Most));
        ShowValue();
    }

    protected internal override void Created() => ShowValue();

    protected internal override void PointerWentDown(PointerEvent e)
    {
        base.PointerWentDown(e);
        Follow(e);
    }

    protected internal override void Dragged(PointerEvent e) => Follow(e);

    void Follow(PointerEvent e)
    {
        if (!Interactive || Get<Box>() is not { } track) return;
        float x = Transform.PointToLocal(e.Position).X;
        // With Min.X -100 and width 200, x = -50 is a quarter of the way: 2.5 between 0 and 10.
        Value = Maths.Lerp(Least, Most, (x - track.Area.Min.X) / track.Area.Size.X);
    }

    void ShowValue()
    {
        // An empty range shows as 0 instead of dividing by zero.
        float share = Most > Least ? (value - Least) / (Most - Least) : 0;
        if (Filled != null) Filled.AnchorMax = new(share, Filled.AnchorMax.Y);
        if (Handle == null) return;
        Handle.AnchorMin = new(share, Handle.AnchorMin.Y);
        Handle.AnchorMax = new(share, Handle.AnchorMax.Y);
    }
}
