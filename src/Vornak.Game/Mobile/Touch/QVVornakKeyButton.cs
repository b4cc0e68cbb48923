using Vornak.Engine.Interface;

namespace Vornak.Mobile;

/// <summary>Holds a key until the finger is lifted or slides off.</summary>
public sealed class QVVornakKeyButton : TouchControl
{
    public Key key;

    protected override void Press(PointerEvent e)
    {
        QVInput.SetVirtualKey(key, true);
        VornakHaptics.ControlPressed(key);
    }

    protected override void PointerLeft(PointerEvent e)
    {
        if (e.Pointer == pointer) Release();
    }

    protected override void LetGo() => QVInput.SetVirtualKey(key, false);
}
