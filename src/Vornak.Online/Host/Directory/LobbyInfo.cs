namespace Vornak.Online;

/// <summary>A lobby as a directory lists it.</summary>
public sealed record LobbyInfo
{
    public bool hasPassword;

    /// <summary>The directory that listed it.</summary>
    public string server = "";
    public string id = "", name = "", hostName = "", map = "";
    public int players, maxPlayers;
    public string modVersion = "";
    public bool brutalMode, pvp, propHunt, gunGame, canGrab, grabOnlyUnconscious, allowRespawn;
    public int respawnTime, numberOfLives;
    public bool blackout, restrictLight, respawnAtStart, playerCollisions, cheats, allowSwap, teams, hostP2P;
    public ConnectionMode connectionMode;
}
