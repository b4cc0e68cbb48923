/*
 * Finds out on a phone which shaders the device runs, and switches effects or light off on the
 * cameras of each scene that loads afterwards. Install reaches the verdict and subscribes Apply,
 * which hands it to Limit. The magenta watchdog calls Limit with bounds of its own; as Limit can
 * only switch off, the stricter of the two wins in either order.
 */
namespace Vornak.Mobile;

/// <summary>Phones draw no effects and no light that their graphics do not understand.</summary>
public static class QVVornakMobileGraphicsGuard
{
    static readonly string[] postShaders = ["finish.fs", "glow.fs", "bend.fs"], lightShaders = ["lamp.vs", "lamp.fs", "light.fs"];

    public static bool PostSupported { get; private set; } = true;
    public static bool LightsSupported { get; private set; } = true;
    public static string Report { get; private set; } = "";

    /// <summary>Before the first scene.</summary>
    public static void Install()
    {
        // Taken off first, so that a second call does not leave Apply subscribed twice.
        SceneList.Loaded -= Apply;
        if (!Device.IsMobile) return;
        string[] failed = [.. postShaders.Concat(lightShaders).Where(static shader => !Device.RunsShader(shader))];
        (PostSupported, LightsSupported) = (!postShaders.Intersect(failed).Any(), !lightShaders.Intersect(failed).Any());
        // If glow.fs alone fails: "[unsupported post: glow.fs] => post=OFF lights=on dof=off".
        Report = string.Concat(failed.Select(static shader => $"[unsupported {(postShaders.Contains(shader) ? "post" : "light2d")}: {shader}] "))
            + $"=> post={(PostSupported ? "on" : "OFF")} lights={(LightsSupported ? "on" : "UNLIT FALLBACK")} dof=off";
        Log.Information($"[QV Vornak Graphics Guard] {Report}");
        SceneList.Loaded += Apply;
    }

    static void Apply(Scene scene) => Limit(PostSupported, LightsSupported);

    /// <summary>What is switched off stays so until the next scene.</summary>
    internal static void Limit(bool hasEffects, bool hasLight)
    {
        foreach (Camera camera in Find.All<Camera>(includeInactive: true))
            (camera.HasEffects, camera.HasLight) = (camera.HasEffects && hasEffects, camera.HasLight && hasLight);
    }
}
