namespace Vornak.Online;

/// <summary>On the host: when nobody lives any more, or only one team, the level begins again by itself.</summary>
public sealed class AutoRestartSystem : LobbyPart
{
    /// <summary>Seconds that everybody has to see how it ended, and between two looks.</summary>
    const double Pause = 3, LookInterval = 0.25;

    /// <summary>Negative while the match goes on.</summary>
    double restartAt = -1;
    double nextLook;

    /// <summary>In this scene: on a server without players, and before all have loaded, nobody lives either.</summary>
    bool hasBegun, isTeamMatch;

    protected internal override void SceneBegan(Scene scene) => (restartAt, hasBegun, isTeamMatch) = (-1, false, false);

    protected internal override void Frame()
    {
        if (Time.UnscaledNow < nextLook || !MultiplayerSession.IsHosting) return;
        nextLook = Time.UnscaledNow + LookInterval;
        // Looked at without the rule too: a host may turn it on when the match is over already.
        if (!IsOver() || !Rules.AutoRestart || !GameManager.IsInLevel) restartAt = -1;
        else if (restartAt < 0) restartAt = Time.UnscaledNow + (Rules.AllowRespawn ? Rules.RespawnTimeSeconds : 0) + Pause;
        else if (Time.UnscaledNow >= restartAt && TryRestart()) restartAt = -1;
    }

    bool IsOver()
    {
        List<ushort> alive = [.. NetworkAvatarManager.LivingPlayers()];
        if (NetworkAvatarManager.LocalBody is { isAlive: true } && !HeadlessLobbyService.IsHeadlessServer) alive.Add(MultiplayerSession.LocalPeerId);
        int teams = alive.Select(TeamSystem.Name).Where(static team => team.Length > 0).Distinct().Count();
        hasBegun |= alive.Count > 0;
        isTeamMatch = TeamSystem.Enabled && (isTeamMatch || teams > 1);
        return hasBegun && alive.Count == 0 || isTeamMatch && teams < 2;
    }

    /// <summary>The level begins again by the game's own doing, and all keep their scores. False while another scene is loading.</summary>
    internal static bool TryRestart()
    {
        if (SceneLoader.main is not { isLoading: false } || GameManager.main is not { } game) return false;
        ScoreboardSystem.PreserveForNextScene();
        MultiplayerSession.MarkNextSceneReloadAutoRestart();
        game.Restart();
        return true;
    }
}
