namespace Vornak.Online;

/// <summary>
/// How all players do, the same on every device. Each measures his own player; kills are counted by the host alone, who hears of each once.
/// Scores begin anew with each level, but for restarts that are the game's own doing.
/// </summary>
public sealed class ScoreboardSystem : LobbyPart
{
    /// <summary>Seconds between two reports.</summary>
    const double ReportInterval = 1;

    /// <summary>After the mission all are to know the last word soon, though packets get lost.</summary>
    const double LastReportInterval = 0.2;

    /// <summary>Whatever hit somebody.</summary>
    const float MostDamage = 1000;

    const int FirstStreak = 3;

    static readonly Dictionary<ushort, PlayerPerformance> scores = [];

    /// <summary>On the host: since each player's last death.</summary>
    static readonly Dictionary<ushort, int> streaks = [];
    static readonly ClaimedDeaths claimed = new();

    /// <summary>This player's own, beside what the mission counts.</summary>
    static int deaths, heads;
    static float damageDealt, damageReceived;

    /// <summary>Shots before the last automatic restart. The mission counts anew.</summary>
    static int earlierHits, earlierMisses;

    static bool preservesScores;
    double nextReport;

    /// <summary>Nothing but zeros for who is not known.</summary>
    public static PlayerPerformance ForPlayer(ushort id) => scores.GetValueOrDefault(id);
    public static int KillsFor(ushort id) => ForPlayer(id).Kills;

    /// <summary>Nobody has killed more, or as many with a better aim. There may be several.</summary>
    public static bool IsMvp(ushort id)
    {
        PlayerPerformance own = ForPlayer(id);
        if (own.Kills < 1) return false;
        foreach (PlayerPerformance other in scores.Values)
            if (other.Kills > own.Kills || other.Kills == own.Kills && Aim(other) > Aim(own)) return false;
        return true;

        static float Aim(in PlayerPerformance score) => (score.Accuracy + score.HeadshotRatio) / 2;
    }

    /// <summary>The restart that comes next does not end the match.</summary>
    public static void PreserveForNextScene() => preservesScores = true;

    // ---- Ranks, as after a mission ----

    /// <summary>Share of the mission's enemies who are dead.</summary>
    static float KilledShare => MissionManager.main is { totalEnemyCount: > 0 } mission ? Maths.Clamp01((float)mission.killAmount / mission.totalEnemyCount) : 0;

    public static float PerformanceValue(in PlayerPerformance score)
    {
        float headshots = 0.26f * (score.Hits > 0 ? score.HeadshotRatio : 1);
        return KilledShare * Maths.Clamp01(headshots + 0.86f * score.Accuracy + 0.86f * score.DamageRatio);
    }

    public static string Rank(in PlayerPerformance score) => PerformanceValue(score) switch
    {
        < 0.75f => "D",
        < 0.85f => "C",
        < 0.9f => "B",
        < 0.95f => "A",
        _ when KilledShare >= 1 && GameManager.main is { swapAmount: >= 1 } game => game.hardMode ? "X" : "U",
        _ => "S"
    };

    /// <summary>For a tag in a text.</summary>
    public static string RankColor(string rank) => rank switch
    {
        "C" => "#C9C9C9",
        "B" => "#5EC8FF",
        "A" => "#75E06B",
        "S" => "#FFD34D",
        "X" => "#F05CFF",
        "U" => "#FFE35A",
        _ => "#FF6B6B"
    };

    // ---- In the lobby ----

    protected internal override void LobbyBegan() => Clear();

    protected internal override void LobbyEnded()
    {
        Clear();
        preservesScores = false;
    }

    protected internal override void SceneBegan(Scene scene)
    {
        if (!preservesScores) Clear();
        preservesScores = false;
    }

    protected internal override void SceneEnds()
    {
        if (!preservesScores || MissionManager.main is not { } mission) return;
        earlierHits += mission.hitShots;
        earlierMisses += mission.missedShots;
    }

    protected internal override void PeerCame(ushort id) => Forget(id);
    protected internal override void PeerLeft(ushort id) => Forget(id);

    static void Clear()
    {
        scores.Clear();
        streaks.Clear();
        (deaths, heads, damageDealt, damageReceived, earlierHits, earlierMisses) = (0, 0, 0, 0, 0, 0);
    }

    static void Forget(ushort id)
    {
        scores.Remove(id);
        streaks.Remove(id);
    }

    protected internal override void PacketCame(ushort sender, IGamePacket packet)
    {
        switch (packet)
        {
            case ScenePacket scene: preservesScores = scene.Automatic; break;
            case PlayerPerformancePacket told when MultiplayerSession.IsHosting:
                if (told.PlayerId == 0 || told.PlayerId == sender) Tell(sender, told.Score, KillsFor(sender));
                break;
            // The last word on somebody who has left may come late.
            case PlayerPerformancePacket told when told.PlayerId == MultiplayerSession.LocalPeerId || MultiplayerSession.HasPeer(told.PlayerId):
                scores[told.PlayerId] = told.Score;
                break;
            case PlayerKillPacket { KillerId: not 0 } kill when MultiplayerSession.IsHosting && kill.KillerId != sender: CountKill(sender, kill.KillerId); break;
        }
    }

    protected internal override void Frame()
    {
        if (Time.UnscaledNow < nextReport) return;
        nextReport = Time.UnscaledNow + (MissionManager.main is { finished: true } ? LastReportInterval : ReportInterval);
        if (HeadlessLobbyService.IsHeadlessServer) return;
        ushort own = MultiplayerSession.LocalPeerId;
        MissionManager? mission = MissionManager.main;
        PlayerPerformance score = new(earlierHits + (mission?.hitShots ?? 0), earlierMisses + (mission?.missedShots ?? 0), heads, KillsFor(own), deaths, damageDealt, damageReceived);
        scores[own] = score;
        if (MultiplayerSession.IsHosting) Tell(own, score, score.Kills);
        else MultiplayerSession.Send(new PlayerPerformancePacket(0, score with { Kills = 0 }), MultiplayerSession.HostPeerId);
    }

    /// <summary>On the host, to all.</summary>
    static void Tell(ushort player, in PlayerPerformance score, int kills)
    {
        PlayerPerformance counted = scores[player] = score with { Kills = kills };
        MultiplayerSession.Send(new PlayerPerformancePacket(player, counted), 0);
    }

    // ---- Kills and deaths ----

    /// <param name="victim">0 for an NPC.</param>
    static void CountKill(ushort victim, ushort killer)
    {
        if (killer != MultiplayerSession.LocalPeerId && !MultiplayerSession.HasPeer(killer) || MissionManager.main is { finished: true }) return;
        if (victim != 0 && (!MultiplayerSession.PvpEnabled || !claimed.Accept(victim))) return;
        Tell(killer, ForPlayer(killer), KillsFor(killer) + 1);
        if (victim == 0) return;
        int streak = streaks[killer] = streaks.GetValueOrDefault(killer) + 1;
        if (streak < FirstStreak) return;
        string name = NetworkAvatarUtilities.SanitizePlayerName(MultiplayerSession.PlayerName(killer));
        MultiplayerSession.BroadcastSystemChat($"<color=#75E06B>Watch out, {name} is on a kill streak: {streak}!</color>", richText: true);
    }

    /// <summary>However he died.</summary>
    internal static void NoteDeath(ushort player)
    {
        streaks.Remove(player);
        if (player == MultiplayerSession.LocalPeerId) deaths++;
    }

    internal static void AttachHooks() => BodyHooks.Damaged.Attach(HookPlace.Rules, start: static (ref call, _, ref _) =>
    {
        if (!MultiplayerSession.IsInLobby || !call.Body.isAlive) return true;
        float amount = Math.Clamp(call.Blow.Health, 0, MostDamage);
        if (call.Body == NetworkAvatarManager.LocalBody) damageReceived += amount;
        else if (NetworkAvatarManager.CurrentShooter is { } shooter && shooter == NetworkAvatarManager.LocalBody)
        {
            damageDealt += amount;
            if (call.Blow.IsCritical) heads++;
        }
        return true;
    });
}
