namespace Vornak.Server;

/// <summary>What a host says of his lobby and everybody may read in the list. The names are those of the list.</summary>
class LobbyDescription
{
    const int LongestText = 100;

    public string Id { get; set; } = "";
    public bool HasPassword { get; set; }
    public string Name { get; set => field = Cut(value); } = "";
    public string HostName { get; set => field = Cut(value); } = "";
    public string Map { get; set => field = Cut(value); } = "";
    public int Players { get; set => field = Math.Clamp(value, 0, 64); }
    public int MaxPlayers { get; set => field = Math.Clamp(value, 2, 64); } = 2;
    public string ModVersion { get; set => field = Cut(value); } = "";
    public bool BrutalMode { get; set; }
    public bool Pvp { get; set; }
    public bool PropHunt { get; set; }
    public bool GunGame { get; set; }
    public bool CanGrab { get; set; }
    public bool GrabOnlyUnconscious { get; set; }
    public bool AllowRespawn { get; set; }
    public int RespawnTime { get; set; }
    public int NumberOfLives { get; set; }
    public bool Blackout { get; set; }
    public bool RestrictLight { get; set; }
    public bool RespawnAtStart { get; set; }
    public bool PlayerCollisions { get; set; }
    public bool Cheats { get; set; }
    public bool AllowSwap { get; set; }
    public bool Teams { get; set; }
    public bool HostP2P { get; set; }
    public string ConnectionMode { get; set => field = value is "P2P" or "Auto" ? value : "Relay"; } = "Relay";

    /// <summary>One line, and not a long one.</summary>
    static string Cut(string? text)
    {
        string line = string.Concat((text ?? "").Take(LongestText).Select(static c => char.IsControl(c) ? ' ' : c));
        return line.Trim();
    }
}

/// <summary>What a host sends to open or change a lobby.</summary>
sealed class LobbyRequest : LobbyDescription
{
    public string Password { get; set => field = value ?? ""; } = "";
}

/// <param name="Peers">Ids of those whom the host has heard; older games don't tell.</param>
sealed record Heartbeat(int Players, string? Map, ushort[]? Peers = null);

sealed record JoinRequest(string? Password, string? PlayerName, string? ModVersion);

sealed record BanRequest(string? PlayerName, int DurationMinutes);
