using Vornak.Engine.Interface;

namespace Vornak.Mobile;

/// <summary>
/// Something on the screen that one finger holds. While it does, the mouse buttons are hidden from the game: no press on a
/// control fires the gun behind it. However the press ends, what it held is let go.
/// </summary>
public abstract class TouchControl : PointerTarget
{
    public QVVornakControlVisual visual = null!;

    /// <summary>The finger that holds the control.</summary>
    public int pointer = PointerEvent.Nobody;

    protected bool IsHeld => pointer != PointerEvent.Nobody;

    protected abstract void Press(PointerEvent e);

    /// <summary>The finger is gone; the control undoes what it held.</summary>
    protected virtual void LetGo() { }

    /// <summary>Where fingers do not share a control, only the one that holds it ends the press.</summary>
    protected virtual bool IsEndedBy(int finger) => true;

    protected override void PointerWentDown(PointerEvent e)
    {
        // A second finger takes over.
        if (IsHeld) QVInput.EndUiPointer(pointer);
        pointer = e.Pointer;
        QVInput.BeginUiPointer(pointer);
        visual.SetPressed(true);
        Press(e);
        e.IsUsed = true;
    }

    protected override void PointerWentUp(PointerEvent e)
    {
        if (IsEndedBy(e.Pointer)) Release();
        e.IsUsed = true;
    }

    protected override void PointerCancelled(PointerEvent e)
    {
        Release();
        e.IsUsed = true;
    }

    protected override void Disabled() => Release();

    protected override void FocusChanged(bool hasFocus)
    {
        if (!hasFocus) Release();
    }

    protected override void PauseChanged(bool isPaused)
    {
        if (isPaused) Release();
    }

    public void Release()
    {
        if (!IsHeld) return;
        LetGo();
        visual.SetPressed(false);
        QVInput.EndUiPointer(pointer);
        pointer = PointerEvent.Nobody;
    }

    /// <summary>Where the finger is now. Drags are told from the tenth pixel on, too late to steer by.</summary>
    protected bool TryFindFinger(out Vector2 position)
    {
        foreach (Touch touch in Touches.All)
            if (touch.Finger == pointer)
            {
                position = touch.Position;
                return true;
            }
        position = default;
        return false;
    }
}
