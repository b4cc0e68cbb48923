using Vornak.Engine.Interface;

namespace Vornak.Game;

/// <summary>The mission of a scene: who has fallen, and its end. Its second child holds the places that the camera visits then.</summary>
[StartOrder(200)]
public sealed partial class MissionManager : Component
{
    /// <summary>Real seconds that the end shows before the mission begins again.</summary>
    const float EndTime = 6;

    /// <summary>Health and strength of limbs of whom nothing can hurt any more.</summary>
    const float Untouchable = 99999;

    public static MissionManager? main;

    /// <summary>How far in the campaign the player is after this mission.</summary>
    public int progressToSet;

    /// <summary>Of the player.</summary>
    public int hitShots, missedShots, headShots;
    public float damageDealt, damageReceived;

    /// <summary>Enemies that have fallen, and those that there were at the start.</summary>
    public int killAmount, totalEnemyCount;

    public bool finished;

    /// <summary>Real seconds since the end.</summary>
    public float finishTime;
    public SceneObject? finishScreen;
    public Label? finalKillsText;

    /// <summary>The letter of a rank.</summary>
    public static string IntToRank(int rank) => rank is >= 0 and < 7 ? "DCBASUX"[rank].ToString() : "ass";

    protected override void Created() => main = this;

    protected override void Removed()
    {
        if (ReferenceEquals(main, this)) main = null;
    }

    protected override void Started() => totalEnemyCount = Find.All<BodyScript>().Count(static body => body.team != BodyScript.PlayersTeam);

    public void EnemyKilled()
    {
        MissionCall call = new() { Mission = this };
        GameHooks.EnemyKilled.Run(ref call, static (ref c) => c.Mission.killAmount++);
    }

    public void FinishMission()
    {
        MissionCall call = new() { Mission = this };
        GameHooks.FinishMission.Run(ref call, static (ref c) => c.Mission.Finish());
    }

    void Finish()
    {
        if (finished) return;
        finished = true;
        PlayerScript player = PlayerScript.player!;
        player.missFinished = true;
        player.mainCanvas.Active = false;
        Protect(player.bodyScript);
        CameraFollow.cam?.active = false;
        finishScreen?.Active = true;
        // The player may have hidden everything.
        finishScreen?.GetInParents<Canvas>()?.Active = true;
        finalKillsText?.Text = $"{killAmount}/{totalEnemyCount} kills";
        MusicManager.main?.PlayFinish();
        NewMusicManager.main?.finishedMission = true;
    }

    static void Protect(BodyScript body)
    {
        body.health = body.maxHealth = body.stamina = Untouchable;
        foreach (DismemberManager part in body.GetAllInChildren<DismemberManager>(includeInactive: true)) part.damageReq = Untouchable;
    }

    protected override void Frame()
    {
        MissionCall call = new() { Mission = this };
        GameHooks.MissionFrame.Run(ref call, static (ref c) => c.Mission.ShowEnd());
    }

    void ShowEnd()
    {
        if (!finished) return;
        finishTime += Time.UnscaledDelta;
        if (finishTime > EndTime || QVInput.GetKeyDown(Key.Return) || QVInput.GetKeyDown(Key.Space)) GameManager.main.Restart();
    }
}
