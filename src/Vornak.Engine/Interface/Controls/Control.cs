using Vornak.Engine.Graphics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Interface;

/// <summary>How a graphic changes with the state of a control. The colours multiply its own.</summary>
public sealed class Tint
{
    /// <summary>The graphic of the control's own object if none is set.</summary>
    public Graphic? Target { get; set; }
    public Color Normal { get; set; } = Color.White;
    public Color Over { get; set; } = Color.White;
    public Color Pressed { get; set; } = Color.White;
    public Color Selected { get; set; } = Color.White;
    public Color Disabled { get; set; } = Color.White;

    /// <summary>Seconds from one colour to the next, also while the game is paused.</summary>
    public float Fade { get; set; } = 0.1f;

    internal Color Before { get; set; }
}

/// <summary>Something to use: it shows its state in the tints of its graphics and can be selected.</summary>
public abstract class Control : PointerTarget
{
    bool isOver, isHeld, isSelected;

    /// <summary>Seconds since the state changed; endless once every tint has arrived.</summary>
    float fading = float.PositiveInfinity;

    public List<Tint> Tints { get; set; } = [];

    /// <summary>Without it the control shows its disabled tint and ignores everything.</summary>
    public bool Interactive
    {
        get;
        set
        {
            if (value == field) return;
            field = value;
            BeginFade();
        }
    } = true;

    /// <summary>Shows the pressed tint.</summary>
    private protected virtual bool LooksPressed => isHeld && isOver;

    protected internal override void Enabled() => ShowNow();

    protected internal override void Disabled()
    {
        isOver = isHeld = false;
        if (Pointer.Selected == this) Pointer.Selected = null;
        ShowNow();
    }

    protected internal override void PointerEntered(PointerEvent e) => Change(ref isOver, true);
    protected internal override void PointerLeft(PointerEvent e) => Change(ref isOver, false);
    protected internal override void PointerWentDown(PointerEvent e) => Change(ref isHeld, true);
    protected internal override void PointerWentUp(PointerEvent e) => Change(ref isHeld, false);
    protected internal override void PointerCancelled(PointerEvent e) => Change(ref isHeld, false);

    /// <summary>The control was the last one pressed, or code selected it.</summary>
    protected internal virtual void Selected() => Change(ref isSelected, true);
    protected internal virtual void Deselected() => Change(ref isSelected, false);

    void Change(ref bool state, bool value)
    {
        if (state == value) return;
        state = value;
        BeginFade();
    }

    void BeginFade()
    {
        fading = 0;
        foreach (Tint tint in Tints) tint.Before = TargetOf(tint)?.Tint ?? Color.White;
    }

    protected internal override void Frame()
    {
        if (fading < float.PositiveInfinity) Fade(fading + Time.UnscaledDelta);
    }

    /// <summary>Brings the tints to the present state without a fade.</summary>
    public void ShowNow() => Fade(float.PositiveInfinity);

    void Fade(float seconds)
    {
        fading = float.PositiveInfinity;
        foreach (Tint tint in Tints)
        {
            if (TargetOf(tint) is not { } graphic) continue;
            Color goal = !Interactive ? tint.Disabled : LooksPressed ? tint.Pressed : isOver ? tint.Over : isSelected ? tint.Selected : tint.Normal;
            bool isOverNow = seconds >= tint.Fade;
            graphic.Tint = isOverNow ? goal : Color.Lerp(tint.Before, goal, seconds / tint.Fade);
            if (!isOverNow) fading = seconds;
        }
    }

    Graphic? TargetOf(Tint tint) => tint.Target ??= Get<Graphic>();
}
