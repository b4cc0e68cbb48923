using Vornak.Player;

namespace Vornak.Online;

// What the own player holds and how he is, as long as the mode lasts.
public sealed partial class PropHuntSystem
{
    const int SpareCartridges = 999;

    static BodyScript? watched;
    static float healthCeiling, watchedMaximum;

    /// <summary>Hunters have one gun while they hunt, all others none. Checked in each frame.</summary>
    static void Equip(BodyScript body)
    {
        WeaponPreset? gun = CanUseGravity(body) ? Magnum : null;
        if (gun == null ? body.unarmed && !HasWeapons(body, from: 0) : !body.unarmed && body.weapon.stats == gun && !HasWeapons(body, from: 1)) return;
        if (body.weapon.dismembered) return;
        OwnLoadout.KeepWeapons(body);
        OwnLoadout.KeepAmmunition(body);
        for (int slot = 0; slot < body.weapons.Count; slot++) (body.weapons[slot], body.weaponAmmos[slot]) = (null, 0);
        for (int type = 0; type < body.ammoAmount.Count; type++) body.ammoAmount[type] = 0;
        if (gun == null) body.ChangeToUnarmed();
        else
        {
            (body.weapons[0], body.weaponAmmos[0], body.ammoAmount[gun.ammoType]) = (gun, gun.magSize, SpareCartridges);
            body.ChangeWeapon(0);
        }
        PlayerScript.player!.BodyAmmoChanged();
    }

    static bool HasWeapons(BodyScript body, int from)
    {
        for (int slot = from; slot < body.weapons.Count; slot++)
            if (body.weapons[slot] != null) return true;
        return false;
    }

    /// <summary>Nobody recovers. Only a good shot heals, or a rule that lets all bear more.</summary>
    static void HoldHealth()
    {
        BodyScript? body = Enabled ? NetworkAvatarManager.LocalBody : null;
        if (body != null && (body != watched || body.maxHealth != watchedMaximum)) (healthCeiling, watchedMaximum) = (body.health, body.maxHealth);
        watched = body;
        if (body is { isAlive: true }) healthCeiling = body.health = Math.Min(body.health, healthCeiling);
    }
}
