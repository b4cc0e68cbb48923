namespace Vornak.Mobile;

/// <summary>The only door to online play, which the game knows by name alone. A build without it plays on without.</summary>
public static class VornakMultiplayerBootstrap
{
    const string PluginTypeName = "VornakMultiplayerPlugin, VornakMultiplayer";

    static SceneObject? manager;

    /// <summary>Why online play could not be started; else empty.</summary>
    public static string LoadError { get; set; } = "";

    public static bool IsLoaded => manager != null;

    /// <summary>Before the first scene, since what its objects do when they are created is hooked too. The rest waits until it stands.</summary>
    public static void Install() => Try(static () =>
    {
        Type.GetType(PluginTypeName)?.GetMethod("AttachHooks")?.CreateDelegate<Action>()();
        SceneList.Loaded += BootOnce;
    });

    static void BootOnce(Scene scene)
    {
        SceneList.Loaded -= BootOnce;
        Boot();
    }

    public static void Boot()
    {
        if (!IsLoaded) Try(Start);
    }

    static void Start()
    {
        if (Type.GetType(PluginTypeName) is not { } plugin)
        {
            LoadError = "VornakMultiplayer.dll not found in build";
            Log.Warning($"[QV Vornak MP] {LoadError}");
            return;
        }
        manager = EngineCalls.NewObject.Call("Vornak Multiplayer");
        manager.Keep();
        manager.Add(plugin);
        Log.Information("[QV Vornak MP] multiplayer plugin started");
    }

    /// <summary>A failure costs online play alone.</summary>
    static void Try(Action start)
    {
        try { start(); }
        catch (Exception error)
        {
            LoadError = $"{error.GetType().Name}: {error.Message}";
            EngineCalls.LogError.Call($"[QV Vornak MP] failed to start multiplayer: {error}");
        }
    }
}
