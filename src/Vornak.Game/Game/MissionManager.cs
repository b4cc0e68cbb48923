using Vornak.Engine.Interface;

namespace Vornak.Game;

/// <summary>
/// The mission of a scene: who has fallen, how long it took, its end. Its first child is what lies over the picture for the
/// mission alone, its second one holds the places that the camera visits after the end.
/// </summary>
[StartOrder(200)]
public sealed partial class MissionManager : Component
{
    public static MissionManager? main;

    /// <summary>How far in the campaign the player is after this mission, and the one that the menu shows then.</summary>
    public int progressToSet, missionIndexToLoad;

    /// <summary>The player's own shots.</summary>
    public int hitShots, missedShots, headShots;
    public float damageDealt, damageReceived;

    /// <summary>Enemies that have fallen, and those that there were at the start.</summary>
    public int killAmount, totalEnemyCount;

    /// <summary>Seconds of game time since the start.</summary>
    public float missionTimer;
    public Label killsText = null!, ingameTimeText = null!;

    protected override void Created() => main = this;

    protected override void Removed()
    {
        if (ReferenceEquals(main, this)) main = null;
    }

    protected override void Started()
    {
        string team = PlayerScript.player!.bodyScript.team;
        totalEnemyCount = Find.All<BodyScript>().Count(body => body.team != team);
        ShowKills();
        Settings.SetInt("levelPref", 0);
    }

    public void EnemyKilled()
    {
        MissionCall call = new() { Mission = this };
        GameHooks.EnemyKilled.Run(ref call, static (ref c) => c.Mission.SetKills(c.Mission.killAmount + 1, c.Mission.totalEnemyCount));
    }

    internal void SetKills(int kills, int enemies)
    {
        (killAmount, totalEnemyCount) = (kills, enemies);
        ShowKills();
    }

    void ShowKills() => killsText.Text = $"Enemies: {totalEnemyCount - killAmount}/{totalEnemyCount}";

    protected override void Frame()
    {
        MissionCall call = new() { Mission = this };
        GameHooks.MissionFrame.Run(ref call, static (ref c) => c.Mission.Go());
    }

    void Go()
    {
        missionTimer += Time.Delta;
        if (finished) ShowEnd();
        else ShowTime();
        if (PlayerScript.player!.Pressed("ToggleTimer")) ingameTimeText.Owner.Active = !ingameTimeText.Owner.Active;
    }

    void ShowTime()
    {
        int seconds = Maths.Round(missionTimer);
        if (seconds == shownSeconds) return;
        shownSeconds = seconds;
        ingameTimeText.Text = $"{seconds}s";
    }

    int shownSeconds = -1;
}
