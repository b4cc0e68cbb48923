namespace Vornak.Body;

// Weapons in the hands and in the slots.
public sealed partial class BodyScript
{
    /// <summary>Takes the weapon of a slot in hand. An empty slot changes nothing.</summary>
    public void ChangeWeapon(int slot)
    {
        if (weapon.dismembered || slot < 0 || slot >= weapons.Count || weapons[slot] is not { } preset) return;
        weapon.CancelReload();
        ammoHand.Sprite = null;
        currentWeapon = slot;
        weapon.ammo = weaponAmmos[slot];
        if (!unarmed) weapon.animFollowMult = 0;
        Hold(preset);
        unarmed = false;
        OnWeaponChanged.Raise();
    }

    /// <summary>Empties the hands. The slots keep what they hold.</summary>
    public void ChangeToUnarmed()
    {
        weapon.CancelReload();
        ammoHand.Sprite = null;
        weapon.ammo = 0;
        weapon.animFollowMult = 0;
        Hold(GameManager.main.unarmedWep);
        unarmed = true;
        OnWeaponChanged.Raise();
    }

    void Hold(WeaponPreset preset)
    {
        weapon.stats = preset;
        if (preset.IdleAnim != null) ArmsAnimator.Play(preset.IdleAnim.Name);
        weapon.Picture.Sprite = preset.sprite;
    }
}
