using Vornak.Engine.Interface;

namespace Vornak.Mobile;

/// <summary>A weapon on the display: a tap takes it in hand, another one reloads it.</summary>
public sealed class VornakWeaponSlotTap : PointerTarget
{
    public int slot;

    protected override void PointerWentDown(PointerEvent e)
    {
        // It is no shot as well.
        QVInput.BeginUiPointer(e.Pointer);
        QVInput.EndUiPointer(e.Pointer);
        if (PlayerScript.player?.bodyScript is not { } body) return;
        if (body.unarmed || body.currentWeapon != slot) body.ChangeWeapon(slot);
        else body.weapon.ReloadWeapon();
    }
}
