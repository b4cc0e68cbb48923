namespace Vornak.Online;

// Weapons on the ground are the host's: what a client's player lets go of is gone here.
public sealed partial class NetworkAvatarManager
{
    static void AttachDrops()
    {
        BodyHooks.DropWeapon.Attach(HookPlace.Players, start: static (ref call, _, ref _) => !BlockNetworkPlayerDrop(call.Body, false));
        BodyHooks.DropWeaponSingle.Attach(HookPlace.Players, start: static (ref call, _, ref _) =>
        {
            // Where nobody may pick up a weapon, he would not get his own back.
            if (call.Body.isPlayer && !WeaponHooks.MayPickUp.Call()) return false;
            DroppedWeaponReplication.AskToDrop(call.Body);
            return !BlockNetworkPlayerDrop(call.Body, false);
        });
        BodyHooks.DropAllWeapons.Attach(HookPlace.Players, start: static (ref call, _, ref _) => !KeepsWeapons(call.Body) && !BlockNetworkPlayerDrop(call.Body, true));
    }

    /// <summary>A hunter gets his gun anew whenever he has none.</summary>
    static bool KeepsWeapons(BodyScript body) => body.isPlayer && PropHuntSystem.Enabled;

    static bool BlockNetworkPlayerDrop(BodyScript body, bool allWeapons)
    {
        if (!MultiplayerSession.IsInLobby || !body.isPlayer) return false;
        if (allWeapons ? MultiplayerSession.IsHosting : body.isAlive && (body != LocalBody || MultiplayerSession.IsHosting)) return false;
        for (int slot = 0; slot < body.weapons.Count; slot++)
            if (allWeapons || slot == body.currentWeapon) (body.weapons[slot], body.weaponAmmos[slot]) = (null, 0);
        if (!body.unarmed) body.ChangeToUnarmed();
        return true;
    }
}
