using Vornak.Engine.Interface;

namespace Vornak.Mobile;

/// <summary>Holds a key until the finger is lifted or slides off.</summary>
public sealed class QVVornakKeyButton : TouchControl
{
    public Key key;

    /// <summary>Where it is set, the player may have chosen another key than the usual one.</summary>
    public string? action;

    Key held;

    protected override void Press(PointerEvent e)
    {
        held = action == null ? key : KeyBindings.Of(action);
        QVInput.SetVirtualKey(held, true);
        VornakHaptics.ControlPressed(key);
    }

    protected override void PointerLeft(PointerEvent e)
    {
        if (e.Pointer == pointer) Release();
    }

    protected override void LetGo() => QVInput.SetVirtualKey(held, false);
}
