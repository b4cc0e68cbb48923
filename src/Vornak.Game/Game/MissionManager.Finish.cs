using System.Globalization;
using Vornak.Engine.Interface;

namespace Vornak.Game;

/// <summary>The end of a mission: how well it went, and a look back at its places until the player leaves.</summary>
public sealed partial class MissionManager
{
    /// <summary>Health and strength of limbs of whom nothing can hurt any more.</summary>
    const float Untouchable = 99999;

    /// <summary>Real seconds until the tour begins, and at each of its places.</summary>
    const float BeforeTour = 0.5f, AtEachPlace = 3;

    /// <summary>Real seconds in which a key doesn't leave yet: many jump through the exit, and would never see how well they did.</summary>
    const float BeforeLeaving = 1;

    /// <summary>How much blacker or brighter the picture grows in a second between two places.</summary>
    const float FadeSpeed = 2;

    const float TourDepth = -4;

    const int RankD = 0, RankC = 1, RankB = 2, RankA = 3, RankS = 4, RankU = 5, RankX = 6;

    public bool finished;

    /// <summary>Real seconds since the end, and at the present place of the tour.</summary>
    public float finishTime, curSeeTime;
    public int curSeeIndex;
    public List<Transform> afterPoints = [];

    public SceneObject finishScreen = null!;
    public Image blackImg = null!;
    public Label missionCompleteText = null!, finalKillsText = null!, finalRankText = null!, finalToNextText = null!, timeText = null!;
    public Label damageText = null!, shotsText = null!, headshotsText = null!, performanceText = null!;

    /// <summary>From D to X.</summary>
    public Color[] rankColors = [];

    /// <summary>The letter of a rank.</summary>
    public static string IntToRank(int rank) => rank is >= RankD and <= RankX ? "DCBASUX"[rank].ToString() : "ass";

    public void FinishMission()
    {
        MissionCall call = new() { Mission = this };
        GameHooks.FinishMission.Run(ref call, static (ref c) => c.Mission.Finish());
    }

    void Finish()
    {
        if (finished) return;
        finished = true;
        Transform tour = Transform.Child(1);
        for (int i = 0; i < tour.ChildCount; i++) afterPoints.Add(tour.Child(i));
        // Who has hidden the display sees the results all the same.
        Transform.Child(0).Owner.Get<Canvas>()?.Active = true;
        blackImg.Owner.Active = finishScreen.Active = true;
        killsText.Owner.Active = ingameTimeText.Owner.Active = false;
        if (Settings.GetInt("progress") < progressToSet) Settings.SetInt("progress", progressToSet);
        LetPlayerGo(PlayerScript.player!);
        int rank = ShowResults();
        MusicManager.main?.PlayFinish(rank switch { <= RankC => 0, <= RankS => 1, _ => 2 });
        NewMusicManager.main?.finishedMission = true;
        Settings.SetInt("levelPref", missionIndexToLoad);
        string best = SceneList.Current.Name + "score";
        if (rank >= Settings.GetInt(best)) Settings.SetInt(best, rank + 1);
    }

    /// <summary>Nothing happens to the player any more, and the camera is free.</summary>
    static void LetPlayerGo(PlayerScript player)
    {
        player.missFinished = true;
        player.mainCanvas.Active = false;
        BodyScript body = player.bodyScript;
        body.health = body.maxHealth = body.stamina = Untouchable;
        foreach (DismemberManager part in body.GetAllInChildren<DismemberManager>(includeInactive: true)) part.damageReq = Untouchable;
        CameraFollow.cam?.active = false;
        // Nobody sees the results in slow motion.
        player.slowmoBar = 0;
        // Time may stand still because the player has just died, and would never pass as usual again.
        if (ScreenFXManager.main is { } effects) effects.slowmoTime = effects.fullStopTime = 0;
    }

    // ---- Results ----

    /// <summary>Returns the rank.</summary>
    int ShowResults()
    {
        int shots = hitShots + missedShots;
        float damage = damageDealt + damageReceived > 0 ? damageDealt / (damageDealt + damageReceived) : 0;
        float accuracy = shots > 0 ? (float)hitShots / shots : 0;
        // One shot may go through several heads.
        float headshots = hitShots > 0 ? Math.Min(1, (float)headShots / hitShots) : 1;
        // Swaps and late arrivals may bring more kills than there were enemies.
        float kills = totalEnemyCount > 0 ? Math.Min(1, (float)killAmount / totalEnemyCount) : 1;
        float performance = Maths.Clamp01(0.86f * damage + 0.86f * accuracy + 0.26f * headshots) * kills;
        (int rank, string hint) = Grade(performance, killAmount >= totalEnemyCount, GameManager.main.swapAmount > 0, GameManager.main.hardMode);

        finalKillsText.Text = $"{killAmount}/{totalEnemyCount} kills";
        damageText.Text = $"Damage ratio: {Percent(damage)}";
        shotsText.Text = $"Accuracy: {Percent(accuracy)}";
        headshotsText.Text = $"Headshot ratio: {Percent(headshots)}";
        performanceText.Text = $"Total performance:{Percent(performance)}";
        finalToNextText.Text = hint;
        finalRankText.Text = IntToRank(rank);
        finalRankText.Color = rankColors[rank];
        timeText.Text = MathF.Round(missionTimer, 1).ToString(CultureInfo.InvariantCulture) + " seconds";
        return rank;
    }

    static string Percent(float share) => $"{Maths.Round(share * 100)}%";

    internal static (int Rank, string Hint) Grade(float performance, bool killedAll, bool hasSwapLeft, bool isHard) => performance switch
    {
        < 0.75f => (RankD, "Your performance is undesirable."),
        < 0.85f => (RankC, "You can do better."),
        < 0.9f => (RankB, "Not terrible."),
        < 0.95f => (RankA, "Not bad."),
        _ when !killedAll || !hasSwapLeft => (RankS, "Kill all for rank U\n& don't die twice"),
        _ => isHard ? (RankX, "Well done.") : (RankU, "Finish on brutal mode for rank X"),
    };

    // ---- Tour ----

    void ShowEnd()
    {
        finishTime += Time.UnscaledDelta;
        // The pause menu stands in the same place.
        finishScreen.Active = !GameManager.main.paused;
        missionCompleteText.Color = Color.Lerp(missionCompleteText.Color, Color.White.WithAlpha(0.6f), Time.UnscaledDelta);
        if (finishTime > BeforeTour) LookAround();
        else FadeBlack(FadeSpeed);
        if (finishScreen.Active && finishTime > BeforeLeaving && (QVInput.GetKeyDown(Key.Return) || QVInput.GetKeyDown(Key.Space))) Leave();
    }

    void LookAround()
    {
        Transform camera = Camera.Main!.Transform;
        camera.Position = afterPoints[curSeeIndex].Position;
        camera.Z = TourDepth;
        curSeeTime += Time.UnscaledDelta;
        FadeBlack(curSeeTime <= AtEachPlace ? -FadeSpeed : FadeSpeed);
        if (curSeeTime <= AtEachPlace || blackImg.Color.A < 1) return;
        curSeeIndex = (curSeeIndex + 1) % afterPoints.Count;
        curSeeTime = 0;
    }

    void FadeBlack(float speed) => blackImg.Color = blackImg.Color.WithAlpha(Maths.Clamp01(blackImg.Color.A + speed * Time.Delta));

    public void Leave() => SceneLoader.Ensure().LoadScene(MainMenuManager.Scene);
}
