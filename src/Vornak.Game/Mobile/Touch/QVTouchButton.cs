/*
 * Holds a virtual key down while one finger presses the button. PointerWentDown claims the finger;
 * lifting, cancelling, dragging off, disabling and loss of focus lead to Release, which gives key
 * and finger back. Apply changes only the looks.
 */
using Vornak.Engine.Interface;

namespace Vornak.Mobile;

/// <summary>For scenes that want it: a button of their own that holds a key.</summary>
public sealed class QVTouchButton : PointerTarget
{
    public Key key;
    public Image image = null!;
    public Label? label;
    public float pressedScale = 0.9f;
    public Color idleColor, downColor;

    int finger = PointerEvent.Nobody;

    public void Configure(Key key, Color idle, Color down)
    {
        (this.key, idleColor, downColor) = (key, idle, down);
        Apply(false);
    }

    public void Apply(bool down)
    {
        image ??= Get<Image>()!;
        image.Color = down ? downColor : idleColor;
        Transform.LocalScale = new(down ? pressedScale : 1);
        label?.Color = Color.White.WithAlpha(down ? 1 : 0.88f);
    }

    protected override void PointerWentDown(PointerEvent e)
    {
        // Further fingers are ignored: overwriting the first would leave its UI pointer begun and
        // never ended.
        if (finger != PointerEvent.Nobody) return;
        finger = e.Pointer;
        QVInput.BeginUiPointer(finger);
        QVInput.SetVirtualKey(key, true);
        VornakHaptics.ControlPressed(key);
        Apply(true);
    }

    protected override void PointerWentUp(PointerEvent e) => Release(e.Pointer);
    protected override void PointerCancelled(PointerEvent e) => Release(e.Pointer);

    protected override void PointerLeft(PointerEvent e)
    {
        if (e.IsDragging) Release(e.Pointer);
    }

    protected override void Disabled()
    {
        Release(finger);
        // Release returns early when no finger holds, so the look at rest is set here in any case.
        Apply(false);
    }

    protected override void FocusChanged(bool hasFocus)
    {
        if (!hasFocus) Release(finger);
    }

    void Release(int pointer)
    {
        // Only the holding finger lets go, and only once per press, so callers need not check
        // first.
        if (finger == PointerEvent.Nobody || pointer != finger) return;
        finger = PointerEvent.Nobody;
        QVInput.SetVirtualKey(key, false);
        QVInput.EndUiPointer(pointer);
        Apply(false);
    }
}
