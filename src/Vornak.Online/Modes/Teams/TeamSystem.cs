using Vornak.Engine.Graphics;

namespace Vornak.Online;

/// <summary>
/// Players who belong together and can't hurt each other. They choose, the host decides and tells all. This file has who belongs where;
/// the others have what players see of it, and how the host makes teams equal.
/// </summary>
public sealed partial class TeamSystem : LobbyPart
{
    public sealed record Team(string Name, Color Color);

    /// <summary>Packets may overtake one another. After so many seconds the host says once more what has changed.</summary>
    const double RepeatSeconds = 1;

    static readonly List<Team> teams = [];
    static readonly Dictionary<ushort, string> playerTeams = [];

    /// <summary>On the host: whose team is to be told again, and when.</summary>
    static readonly Dictionary<ushort, double> repeats = [];

    public static bool Enabled => teams.Count > 0;

    public static IEnumerable<string> Names() => teams.Select(static team => team.Name);
    public static bool HasTeam(string name) => Find(name) != null;

    /// <summary>Of those who are here: the host's word on somebody who has left may come late.</summary>
    public static int Count(string name) =>
        playerTeams.Count(player => player.Value == name && (player.Key == MultiplayerSession.LocalPeerId || MultiplayerSession.HasPeer(player.Key)));

    /// <summary>Empty for who has none.</summary>
    public static string Name(ushort id) => playerTeams.GetValueOrDefault(id, "");

    public static Color Color(ushort id) => Find(Name(id))?.Color ?? Engine.Graphics.Color.White;

    /// <summary>For a tag in a text on dark ground.</summary>
    public static string Hex(string name)
    {
        Color color = LobbyKit.ForLetters(Find(name)?.Color ?? Engine.Graphics.Color.White);
        return $"{Byte(color.R):X2}{Byte(color.G):X2}{Byte(color.B):X2}";

        static int Byte(float part) => Maths.Round(part * 255);
    }

    /// <summary>Those who seek together are friends, too.</summary>
    public static bool Same(ushort first, ushort second) =>
        PropHuntSystem.FriendlyHunters(first, second) || playerTeams.TryGetValue(first, out string? team) && playerTeams.TryGetValue(second, out string? other) && team == other;

    public static bool IsTeammate(ushort id) => Same(MultiplayerSession.LocalPeerId, id);
    public static bool IsTeammate(BodyScript body) => IsTeammate(NetworkAvatarManager.PeerIdOfBody(body));

    /// <summary>Someone of whom this player may know everything.</summary>
    public static bool IsFriend(ushort id) => !MultiplayerSession.PvpEnabled || IsTeammate(id);

    /// <summary>Whether a thing of a level is meant for this player's team. It names the team by its place in the row, its name or its colour.</summary>
    public static bool MatchesSpawnTeam(ushort id, string value)
    {
        if (Name(id) is not { Length: > 0 } own || string.IsNullOrWhiteSpace(value)) return false;
        if (int.TryParse(value, out int place)) return place >= 0 && place < teams.Count && teams[place].Name == own;
        value = value.Trim();
        return value.Equals(own, StringComparison.OrdinalIgnoreCase) || Engine.Graphics.Color.TryParse(value, out Color color) && color == Color(id);
    }

    /// <summary>Asked in each frame: makes no garbage.</summary>
    static Team? Find(string name)
    {
        foreach (Team team in teams)
            if (team.Name == name) return team;
        return null;
    }

    // ---- In the lobby ----

    protected internal override void LobbyBegan() => Rebuild();

    protected internal override void RulesChanged(SettingsPacket before)
    {
        if ((Rules.Teams, Rules.TeamsCfg) != (before.Teams, before.TeamsCfg)) Rebuild();
    }

    protected internal override void LobbyEnded() => Forget();

    /// <summary>Whoever had this number before has left nothing behind, on no device.</summary>
    protected internal override void PeerCame(ushort id)
    {
        if (!MultiplayerSession.IsHosting || !Enabled) return;
        Set(id, "");
        foreach ((ushort player, string team) in playerTeams) MultiplayerSession.Send(new TeamPacket(player, team), id);
    }

    protected internal override void PeerLeft(ushort id)
    {
        playerTeams.Remove(id);
        repeats.Remove(id);
    }

    protected internal override void PacketCame(ushort sender, IGamePacket packet)
    {
        if (!Enabled || packet is not TeamPacket told || told.Team != "" && !HasTeam(told.Team)) return;
        if (!MultiplayerSession.IsHosting || sender == told.PlayerId) Set(told.PlayerId, told.Team);
    }

    protected internal override void Frame()
    {
        foreach ((ushort id, double due) in repeats)
        {
            if (Time.UnscaledNow < due) continue;
            repeats.Remove(id);
            MultiplayerSession.Send(new TeamPacket(id, Name(id)), 0);
        }
        ShowPanel();
    }

    void Rebuild()
    {
        Forget();
        if (!Rules.Teams) return;
        foreach (string definition in Rules.TeamsCfg.Split(';'))
            if (definition.Split(':') is [string name, string colour] && name.Trim() != "" && Engine.Graphics.Color.TryParse(colour.Trim(), out Color color))
                teams.Add(new(name.Trim(), color));
        if (teams.Count < 2) teams.Clear();
        OfferChange();
    }

    void Forget()
    {
        teams.Clear();
        playerTeams.Clear();
        repeats.Clear();
        ClosePanel();
        OfferChange();
    }

    // ---- Who belongs where ----

    /// <summary>This player wants to belong there.</summary>
    public static void Choose(string name)
    {
        if (HasTeam(name)) Ask(name);
    }

    /// <summary>This player leaves his team and chooses again.</summary>
    public static void ChangeTeam()
    {
        if (!Enabled) return;
        Set(MultiplayerSession.LocalPeerId, "");
        if (!MultiplayerSession.IsHosting) Ask("");
    }

    static void Ask(string name)
    {
        ushort own = MultiplayerSession.LocalPeerId;
        if (MultiplayerSession.IsHosting) Set(own, name);
        else MultiplayerSession.Send(new TeamPacket(own, name), MultiplayerSession.HostPeerId);
    }

    static void Set(ushort id, string name)
    {
        if (name == "") playerTeams.Remove(id);
        else playerTeams[id] = name;
        if (!MultiplayerSession.IsHosting) return;
        MultiplayerSession.Send(new TeamPacket(id, name), 0);
        repeats[id] = Time.UnscaledNow + RepeatSeconds;
    }
}
