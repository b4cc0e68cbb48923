using Vornak.Player;

namespace Vornak.Online;

/// <summary>What the player had in this level before the lobby armed him. Whoever leaves it in the middle of play has that again.</summary>
public sealed class OwnLoadout : LobbyPart
{
    static (WeaponPreset?[] Held, int[] Loaded, int InHand)? weapons;
    static int[]? ammunition;

    /// <summary>Before a rule changes them. What later bodies bring is the lobby's, too.</summary>
    internal static void KeepWeapons(BodyScript body) =>
        weapons ??= ([.. body.weapons], [.. body.weaponAmmos], body.unarmed ? -1 : body.currentWeapon);

    internal static void KeepAmmunition(BodyScript body) => ammunition ??= [.. body.ammoAmount];

    protected internal override void SceneEnds() => (weapons, ammunition) = (null, null);

    protected internal override void LobbyEnded()
    {
        GiveBack();
        SceneEnds();
    }

    /// <summary>A mode that has armed him is over.</summary>
    internal static void GiveBack()
    {
        if (NetworkAvatarManager.LocalBody is not { isAlive: true } body) return;
        if (weapons is { } own)
        {
            (body.weapons, body.weaponAmmos) = ([.. own.Held], [.. own.Loaded]);
            if (own.InHand < 0) body.ChangeToUnarmed();
            else body.ChangeWeapon(own.InHand);
        }
        if (ammunition == null) return;
        body.ammoAmount = [.. ammunition];
        PlayerScript.player!.BodyAmmoChanged();
    }
}
