/*
 * Applies the lobby's rules for health, regeneration, weapons and ammunition to the player's body.
 * ApplyLobbyRules may be called again and again: the starting weapons and ammunition remember the
 * body they were given to, so each is handed out once per body. Coming back has its own weapon and
 * ammunition rules, and marks the body so that the starting ones don't follow. Weapon rules are
 * lists with one entry for each slot.
 */
using Vornak.Player;

namespace Vornak.Online;

// What the lobby lets its players hold, at the start of a level and when they come back.
public partial class LocalPlayerReplication
{
    const int Slots = 3;

    /// <summary>Have what they start with.</summary>
    BodyScript? startingLoadoutAppliedBody, startingAmmoAppliedBody;

    internal void ApplyLobbyRules(PlayerScript player)
    {
        BodyScript body = player.bodyScript;
        VornTuner.Tune(body).Apply();
        LobbyHealthRule.Apply(body, MultiplayerSession.HealthFactor);
        LobbyRegenRule.Apply(body, MultiplayerSession.RegenFactor);
        ApplyStartingLobbyLoadout(body);
        ApplyStartingLobbyAmmo(body);
        UpdateLocalRespawn(player);
    }

    /// <summary>A rule that comes later still holds for whoever has begun with his own weapons.</summary>
    void ApplyStartingLobbyLoadout(BodyScript body)
    {
        // With the default rule the body is left unmarked, so that a later rule can still reach
        // it.
        if (body == startingLoadoutAppliedBody || !MultiplayerSession.GunGameEnabled && LobbyWeaponRules.Is(MultiplayerSession.StartingWeapon, LobbyWeaponRules.Default)) return;
        if (!MultiplayerSession.GunGameEnabled) ApplyLobbyLoadout(body, MultiplayerSession.StartingWeapon);
        // Gun game marks the body too, though it hands out nothing here; ending gun game later
        // does not bring the starting weapons to this body.
        startingLoadoutAppliedBody = body;
    }

    void ApplyStartingLobbyAmmo(BodyScript body)
    {
        // Ammunition is given once, so it waits until the lobby's settings have arrived.
        if (body == startingAmmoAppliedBody || !MultiplayerSession.LobbySettingsReceived) return;
        LobbyAmmoRules.Apply(body, MultiplayerSession.StartingAmmo);
        startingAmmoAppliedBody = body;
    }

    void ApplyRespawnLobbyLoadout(BodyScript body)
    {
        // Marked first, or the next ApplyLobbyRules would put the starting weapons and ammunition
        // over those given here.
        startingLoadoutAppliedBody = startingAmmoAppliedBody = body;
        LobbyAmmoRules.Apply(body, MultiplayerSession.RespawnAmmo);
        for (int slot = 0; slot < Slots; slot++) (body.weapons[slot], body.weaponAmmos[slot]) = (null, 0);
        // The body's own weapon comes back with a full magazine before the lobby's rule is
        // applied, because a default entry in that rule keeps what the slot holds.
        if (body.desiredStartWep is { } own)
        {
            (body.weapons[own.slot], body.weaponAmmos[own.slot]) = (own, own.magSize);
            body.ChangeWeapon(own.slot);
        }
        else body.ChangeToUnarmed();
        if (!MultiplayerSession.GunGameEnabled) ApplyLobbyLoadout(body, MultiplayerSession.RespawnWeapon);
    }

    public static void ApplyLobbyLoadout(BodyScript body, string rule)
    {
        if (LobbyWeaponRules.Is(rule, LobbyWeaponRules.Default)) return;
        OwnLoadout.KeepWeapons(body);
        List<string> entries = LobbyWeaponRules.Split(rule);
        for (int slot = 0; slot < Slots; slot++)
        {
            // A slot without an entry counts as none: a rule with two entries empties the third
            // slot, while a default entry leaves its slot alone.
            string entry = slot < entries.Count ? entries[slot].Trim() : LobbyWeaponRules.None;
            if (LobbyWeaponRules.Is(entry, LobbyWeaponRules.Default)) continue;
            // A name that no weapon has also gives null, which empties the slot and sets its
            // ammunition to 0.
            WeaponPreset? weapon = entry.Length == 0 || LobbyWeaponRules.Is(entry, LobbyWeaponRules.None) ? null : FindLobbyWeaponPreset(entry);
            (body.weapons[slot], body.weaponAmmos[slot]) = (weapon, weapon?.magSize ?? 0);
        }
        // The lowest filled slot is taken in hand, whichever was held before.
        int first = body.weapons.FindIndex(static held => held != null);
        if (first < 0) body.ChangeToUnarmed();
        else body.ChangeWeapon(first);
    }

    /// <summary>A weapon by its name, or one that a rule draws by chance.</summary>
    public static WeaponPreset? FindLobbyWeaponPreset(string value)
    {
        IReadOnlyList<WeaponPreset> all = WeaponPresetProvider.AllWeapons;
        if (!LobbyWeaponRules.TryParseRandom(value, out bool include, out string[] names)) return all.FirstOrDefault(weapon => LobbyWeaponRules.Is(value, weapon.name));
        // The names are either the only ones allowed or the ones left out. Of A, B and C, naming A
        // leaves A when including, B and C otherwise; without names all take part.
        if (names.Length > 0) all = [.. all.Where(weapon => names.Contains(weapon.name, StringComparer.OrdinalIgnoreCase) == include)];
        // Null when the names leave nothing to draw from.
        return all.Count == 0 ? null : Chance.Of(all);
    }

    /// <summary>Whoever starts a level in a lobby has the lobby's health, and does not stand inside another player.</summary>
    static void AttachStart() => PlayerHooks.Started.Attach(HookPlace.Players, end: static (ref call, _, ref _) =>
    {
        if (!MultiplayerSession.IsInLobby || call.Player.bodyScript is not { } body) return;
        body.Transform.Root.Position = Stray(body.Transform.Root.Position);
        VornTuner.Tune(body).Apply();
        LobbyRegenRule.Apply(body, MultiplayerSession.RegenFactor);
        LobbyHealthRule.RestoreFull(body);
    });
}
