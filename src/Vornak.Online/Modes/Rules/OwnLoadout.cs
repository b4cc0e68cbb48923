using Vornak.Player;

namespace Vornak.Online;

/// <summary>What the player had before the lobby armed him. Whoever leaves it in the middle of a level has that again.</summary>
public sealed class OwnLoadout : LobbyPart
{
    readonly record struct Loadout(BodyScript Body, WeaponPreset?[] Weapons, int[] Loaded, int InHand);

    static Loadout? weapons;
    static (BodyScript Body, int[] Amounts)? ammunition;

    /// <summary>Before a rule changes them. Only what the body came with is kept.</summary>
    internal static void KeepWeapons(BodyScript body)
    {
        if (weapons?.Body != body) weapons = new(body, [.. body.weapons], [.. body.weaponAmmos], body.unarmed ? -1 : body.currentWeapon);
    }

    internal static void KeepAmmunition(BodyScript body)
    {
        if (ammunition?.Body != body) ammunition = (body, [.. body.ammoAmount]);
    }

    protected internal override void SceneEnds() => (weapons, ammunition) = (null, null);

    protected internal override void LobbyEnded()
    {
        GiveBack();
        (weapons, ammunition) = (null, null);
    }

    /// <summary>A mode that has armed him is over.</summary>
    internal static void GiveBack()
    {
        if (NetworkAvatarManager.LocalBody is not { isAlive: true } body) return;
        if (weapons is { } held && held.Body == body)
        {
            (body.weapons, body.weaponAmmos) = ([.. held.Weapons], [.. held.Loaded]);
            if (held.InHand < 0) body.ChangeToUnarmed();
            else body.ChangeWeapon(held.InHand);
        }
        if (ammunition is not { } spare || spare.Body != body) return;
        body.ammoAmount = [.. spare.Amounts];
        PlayerScript.player!.BodyAmmoChanged();
    }
}
