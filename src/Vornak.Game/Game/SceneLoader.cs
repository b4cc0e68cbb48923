using Vornak.Engine.Interface;

namespace Vornak.Game;

/// <summary>
/// The one way from scene to scene, and what the player sees meanwhile. It outlives every scene and carries the text of a
/// level between the editor and play.
/// </summary>
public sealed partial class SceneLoader : Component
{
    public static SceneLoader? main;

    /// <summary>0 to 1: how much of the loading screen shows.</summary>
    public float fadeAmount;
    public bool isLoading;
    public Image fadeImage = null!, iconImage = null!, progressImage = null!;

    /// <summary>The level, as text, that the next scene plays or edits.</summary>
    public string levelEditString = "";

    /// <summary>The editor warns once.</summary>
    public bool hadEditorWarning;
    public Sprite[] iconSprites = [];
    public Label loadingTip = null!;
    public string[] loadingTips = [];
    public float tipOpacity;

    protected override void Created()
    {
        main = this;
        Owner.Keep();
    }

    protected override void Removed()
    {
        if (ReferenceEquals(main, this)) main = null;
    }

    /// <summary>Makes the one loader if no scene has done so.</summary>
    public static SceneLoader Ensure()
    {
        if (main == null) Template.Named("Base/SceneLoader").Create(Vector2.Zero);
        return main!;
    }

    /// <summary>Plays a level from its text. What is no level fails with a <see cref="FormatException"/>, and the open one stays, as it does while another scene is loading.</summary>
    public static bool PlayLevel(string json)
    {
        foreach (LevelPart part in Level.Read(json).parts)
            if (part.path != LevelParts.Foreign) LevelParts.Play(part.path);
        string before = Ensure().levelEditString;
        main!.levelEditString = json;
        if (main.LoadScene(LevelLoader.Scene)) return true;
        main.levelEditString = before;
        return false;
    }

    /// <summary>False if nothing comes of it, as while another scene is loading.</summary>
    public bool LoadScene(string scene)
    {
        SceneCall call = new() { Scene = scene };
        LevelHooks.LoadScene.Run(ref call, static (ref c) => c.Started = main!.TryBegin(c.Scene));
        return call.Started;
    }

    bool TryBegin(string scene)
    {
        if (isLoading) return false;
        if (!SceneList.Exists(scene))
        {
            Log.Warning($"There is no scene '{scene}'.");
            return false;
        }
        StartRoutine(Load(scene));
        return true;
    }

    IEnumerator<Wait> Load(string scene)
    {
        isLoading = true;
        iconImage.Sprite = didRoza ? rozaWink : Chance.Of(iconSprites);
        iconImage.TakeNativeSize();
        loadingTip.Text = Chance.Of(loadingTips);
        progressImage.Fill = 0;
        SceneLoad load = SceneList.Load(scene, inBackground: true);
        while (!load.IsDone)
        {
            yield return Wait.Frame;
            progressImage.Fill = Maths.Lerp(progressImage.Fill, load.Progress, 8 * Time.UnscaledDelta);
        }
        if (didRoza) ShowRoza();
        // Levels outside the campaign lead nowhere.
        if (Find.First<MissionManager>() is { progressToSet: > 0 } mission) ShowChapter(mission.progressToSet);
        isLoading = false;
    }

    protected override void Frame()
    {
        if (isLoading) fadeAmount += 2.25f * Time.UnscaledDelta;
        else
        {
            fadeAmount -= Math.Min(Time.UnscaledDelta, 0.1f);
            progressImage.Fill = Maths.Lerp(progressImage.Fill, 1, 8 * Time.UnscaledDelta);
        }
        fadeAmount = Maths.Clamp01(fadeAmount);
        fadeImage.Box.Alpha = iconImage.Box.Alpha = progressImage.Box.Alpha = fadeAmount;
        loadingTip.Box.Alpha = Maths.Clamp01(tipOpacity);
        tipOpacity = Math.Max(fadeAmount, tipOpacity - 0.25f * Time.Delta);
        FadeChapter();
    }

    protected override void AfterFrame() => CountFrames();
}
