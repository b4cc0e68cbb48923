using Vornak.Player;

namespace Vornak.Online;

// Death and lives. Who may come back does so after the lobby's time; whoever has no life left watches the others.
public partial class LocalPlayerReplication
{
    /// <summary>Seconds for which nothing kills who has just come back.</summary>
    const double RespawnProtectionSeconds = 1.5;

    const int NoScene = int.MinValue;

    /// <summary>Lobbies in which this player has used up all lives, until the level begins again.</summary>
    static readonly HashSet<string> exhaustedLivesLobbies = [];

    static double localRespawnProtectionUntil = -1;

    /// <summary>The scene that the places and lives belong to.</summary>
    int localSpawnScene = NoScene;
    Vector2 localSpawnPosition, localDeathPosition;
    bool localWasAlive = true;

    /// <summary>Where the player began in this level.</summary>
    internal Vector2? SpawnPlace => localSpawnScene == SceneList.Current.Handle ? localSpawnPosition : null;

    /// <summary>Left in this lobby and scene, and the rule that they were counted by.</summary>
    int remainingLives, livesRule = -1;

    /// <summary>When the dead player comes back; negative when he does not.</summary>
    public double RespawnAt { get; private set; } = -1;

    public bool CanRespawn => MultiplayerSession.AllowRespawn && (MultiplayerSession.NumberOfLives == 0 || remainingLives > 0);

    public static bool HasLocalRespawnProtection => Time.UnscaledNow < localRespawnProtectionUntil;

    static bool IsExhausted => exhaustedLivesLobbies.Contains(MultiplayerSession.LobbyId);

    /// <summary>The level begins again, and everybody has his lives back.</summary>
    public static void ResetExhaustedLives() => exhaustedLivesLobbies.Remove(MultiplayerSession.LobbyId);

    /// <summary>Before and after what others do to the player: a death counts in its own frame, and once.</summary>
    public void UpdateLocalRespawn(PlayerScript player)
    {
        BodyScript body = player.bodyScript;
        if (livesRule != MultiplayerSession.NumberOfLives)
        {
            livesRule = MultiplayerSession.NumberOfLives;
            remainingLives = IsExhausted ? 0 : livesRule;
        }
        if (localSpawnScene != SceneList.Current.Handle) EnterScene(body);
        if (body.isAlive) KeepAlive(body);
        else
        {
            if (localWasAlive) CountDeath(body);
            ChoosePlaceBesideNpc(body);
            // The host has changed his mind, or coming back has failed.
            if (CanRespawn && RespawnAt < 0) RespawnAt = Time.UnscaledNow + Math.Max(1.0, MultiplayerSession.RespawnTimeSeconds);
            if (RespawnAt >= 0 && Time.UnscaledNow >= RespawnAt) RespawnLocalPlayer(player);
        }
    }

    void EnterScene(BodyScript body)
    {
        localSpawnScene = SceneList.Current.Handle;
        localSpawnPosition = localDeathPosition = body.Transform.Position;
        RespawnAt = -1;
        localWasAlive = body.isAlive;
        remainingLives = IsExhausted ? 0 : MultiplayerSession.NumberOfLives;
    }

    /// <summary>Who joins again after his last life is out at once.</summary>
    void KeepAlive(BodyScript body)
    {
        localWasAlive = true;
        RespawnAt = -1;
        if (MultiplayerSession.NumberOfLives == 0 || remainingLives > 0) return;
        localWasAlive = false;
        body.Death();
    }

    void CountDeath(BodyScript body)
    {
        localWasAlive = false;
        localDeathPosition = body.Transform.Position;
        if (MultiplayerSession.NumberOfLives > 0)
        {
            remainingLives = Math.Max(0, remainingLives - 1);
            if (remainingLives == 0) exhaustedLivesLobbies.Add(MultiplayerSession.LobbyId);
        }
        RespawnAt = CanRespawn ? Time.UnscaledNow + MultiplayerSession.RespawnTimeSeconds : -1;
    }

    /// <summary>On the player's own wish.</summary>
    public static bool KillLocalPlayer(PlayerDeathCause cause)
    {
        if (PlayerScript.player?.bodyScript is not { isAlive: true } body || body == null) return false;
        NetworkAvatarManager.RecordEnvironmentalDeathCause(body, cause);
        body.Death();
        return true;
    }

    /// <summary>Whoever has just come back does not die, but gets up with full health.</summary>
    internal static bool BlockLocalRespawnDeath(BodyScript body)
    {
        if (!MultiplayerSession.IsInLobby || !HasLocalRespawnProtection || PlayerScript.player?.bodyScript != body) return false;
        body.isAlive = true;
        body.shockTime = 0;
        body.EnterFullControl();
        LobbyHealthRule.RestoreFull(body);
        foreach (DismemberManager place in body.GetAllInChildren<DismemberManager>(includeInactive: true)) place.currentDamage = 0;
        return true;
    }

    internal static void EndRespawnProtection() => localRespawnProtectionUntil = -1;

    /// <summary>Without a session the player has what he had before.</summary>
    void ForgetLives()
    {
        // Dead, he reads again what the lobby has hidden: death may be an end now.
        if (localSpawnScene == SceneList.Current.Handle && PlayerScript.player is { died: true } player) player.ShowSwapsLeft(GameManager.main.swapAmount);
        RespawnAt = localRespawnProtectionUntil = -1;
        localSpawnScene = NoScene;
        livesRule = -1;
        startingLoadoutAppliedBody = startingAmmoAppliedBody = null;
    }
}
