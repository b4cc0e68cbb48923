namespace Vornak.Mobile;

/// <summary>
/// Looks at the first pictures of each scene. Graphics that fail show magenta: then the game does without effects and, if that
/// does not help, without light, in this run and all that follow.
/// </summary>
public sealed class QVVornakMagentaWatchdog : Component
{
    const string PrefKey = "qv_gfx_safe_level";
    const int WithoutEffects = 1, WithoutLight = 2;

    /// <summary>So much magenta is no picture.</summary>
    const float MostMagenta = 0.25f;

    /// <summary>Places that are looked at, across and up the picture.</summary>
    const int Places = 16;

    public static int SafeLevel => Settings.GetInt(PrefKey);

    /// <summary>Before the first scene, on phones.</summary>
    public static void Boot()
    {
        if (!Device.IsMobile || Find.First<QVVornakMagentaWatchdog>(includeInactive: true) != null) return;
        EngineCalls.NewObject.Call("QV Magenta Watchdog", typeof(QVVornakMagentaWatchdog)).Keep();
        if (SafeLevel > 0) Log.Information($"[QV Vornak Magenta Watchdog] starting in safe level {SafeLevel}");
    }

    protected override void Created() => SceneList.Loaded += Watch;
    protected override void Removed() => SceneList.Loaded -= Watch;

    void Watch(Scene scene) => StartRoutine(CheckScene(scene));

    static IEnumerator<Wait> CheckScene(Scene scene)
    {
        ApplyLevel();
        while (true)
        {
            // The first pictures may still lack something.
            for (int i = 0; i < 4; i++) yield return Wait.Frame;
            yield return Wait.EndOfFrame;
            float magenta = MagentaFraction();
            if (magenta < MostMagenta) yield break;
            string seen = $"{Maths.Round(100 * magenta)}% magenta";
            if (SafeLevel >= WithoutLight)
            {
                Log.Warning($"[QV Vornak Magenta Watchdog] {scene.Name}: still {seen} at safe level {SafeLevel}");
                yield break;
            }
            Settings.SetInt(PrefKey, SafeLevel + 1);
            Settings.Save();
            Log.Warning($"[QV Vornak Magenta Watchdog] {scene.Name}: {seen} -> safe level {SafeLevel}");
            ApplyLevel();
        }
    }

    static void ApplyLevel() => QVVornakMobileGraphicsGuard.Limit(hasEffects: SafeLevel < WithoutEffects, hasLight: SafeLevel < WithoutLight);

    /// <summary>0 where nothing can be seen.</summary>
    static float MagentaFraction()
    {
        if (Pixels.OfWindow() is not { } picture) return 0;
        int magenta = 0;
        for (int x = 0; x < Places; x++)
            for (int y = 0; y < Places; y++)
                if (picture[(2 * x + 1) * picture.Width / (2 * Places), (2 * y + 1) * picture.Height / (2 * Places)] is { R: > 0.85f, G: < 0.2f, B: > 0.85f })
                    magenta++;
        return (float)magenta / (Places * Places);
    }
}
