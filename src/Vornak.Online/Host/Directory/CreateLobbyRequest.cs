/*
 * Describes a lobby as the JSON body that opens it on a directory or updates its entry there.
 * Build merges three sources: a value in the live packet wins, and the parsed or chosen settings
 * fill in where the packet is null or has no say. With a live packet, GrabOnlyUnconscious goes out
 * true only if CanGrab is too; for a new lobby it goes out as chosen. Arguments are matched by
 * position and many neighbours are bools, so two swapped ones still compile.
 */
using System.Text.Json;

namespace Vornak.Online;

/// <summary>What a host tells the directory of his lobby. The order is that of the text.</summary>
sealed record CreateLobbyRequest(
    VornTunerOverride[] VornTuner, bool VornTunerPlayers, bool VornTunerNpcs, string Password, string Name, string HostName, string Map,
    int Players, int MaxPlayers, int HostPort, bool Pvp, bool PropHunt, bool GunGame, string GgSequence, string GgOnDeath, bool CanGrab,
    bool GrabOnlyUnconscious, bool AllowRespawn, int RespawnTime, int NumberOfLives, float HealthFactor, float RegenFactor, bool Blackout,
    bool RestrictLight, bool RespawnAtStart, bool PlayerCollisions, bool Cheats, bool BrutalMode, bool AllowSwap, bool AllowScaleChanging,
    bool AllowObserver, bool Teams, string TeamsCfg, float InitialScale, string StartingWeapon, string RespawnWeapon, string StartingAmmo,
    string RespawnAmmo, bool HostP2P, string ConnectionMode, string ModVersion)
{
    /// <summary>
    /// Goes out as HostPort from Build, whatever the settings, the live packet or the connection
    /// mode say.
    /// </summary>
    const int AlwaysThisPort = 27016;

    /// <summary>
    /// The web defaults turn parameter names into camel case, so MaxPlayers is sent as
    /// "maxPlayers"; renaming a record parameter therefore changes the key that the directory
    /// receives.
    /// </summary>
    static readonly JsonSerializerOptions json = new(JsonSerializerDefaults.Web);

    public string ToJson() => JsonSerializer.Serialize(this, json);

    /// <summary>Of a new lobby from what its host has chosen; of a running one from what is in force.</summary>
    public static CreateLobbyRequest Build(
        LobbySettings chosen, ParsedLobbySettings parsed, string lobbyName, string playerName, string map, int players, ConnectionMode mode, SettingsPacket? live) => new(
        VornTunerValues.ApiOverrides(chosen.VornTuner), chosen.VornTunerPlayers, chosen.VornTunerNpcs, chosen.Password, lobbyName, playerName, map,
        players, live?.MaxPlayers ?? parsed.MaxPlayers, AlwaysThisPort, chosen.Pvp, live?.PropHunt ?? chosen.PropHunt, live?.GunGame ?? chosen.GunGame,
        live?.GGSequence ?? chosen.GGSequence, (live?.GGOnDeath ?? chosen.GGOnDeath).ToString(), chosen.CanGrab,
        chosen.GrabOnlyUnconscious && (chosen.CanGrab || live == null), chosen.AllowRespawn, live?.RespawnTimeSeconds ?? parsed.RespawnTime,
        live?.NumberOfLives ?? parsed.NumberOfLives, live?.HealthFactor ?? parsed.HealthFactor, live?.RegenFactor ?? parsed.RegenFactor,
        live?.BlackoutEnabled ?? chosen.Blackout, live?.RestrictLightEnabled ?? chosen.RestrictLight,
        chosen.RespawnAtStart && (chosen.AllowRespawn || live == null), chosen.PlayerCollisions, chosen.Cheats, MultiplayerSession.ReadBrutalMode(),
        chosen.AllowSwap, chosen.AllowScaleChanging, chosen.AllowObserver, chosen.Teams, chosen.TeamsCfg, live?.InitialScale ?? parsed.InitialScale,
        chosen.StartingWeapon, chosen.RespawnWeapon, chosen.StartingAmmo, chosen.RespawnAmmo, mode != Online.ConnectionMode.Relay, mode.ToString(),
        VornakMultiplayerPlugin.PluginVersion);
}
