using Vornak.Engine.Platform;

namespace Vornak.Engine.Scenes;

/// <summary>The active scene and the objects kept over scene changes.</summary>
public static class SceneList
{
    static SceneLoad? coming;

    public static Scene Current { get; private set; } = new("");

    /// <summary>Home of the objects that outlive a scene.</summary>
    public static Scene Kept { get; } = new("Kept") { IsLoaded = true };

    /// <summary>Another scene takes over from the current one, whose objects still stand.</summary>
    public static event Action? Ending;

    /// <summary>All objects of a new scene stand and had their first callbacks; their starts come next.</summary>
    public static event Action<Scene>? Loaded;

    /// <summary>All that can be loaded.</summary>
    public static IEnumerable<string> Names => Resources.PathsOf<SceneFile>().Select(static path => Path.GetFileName(path));
    public static bool Exists(string name) => Resources.Exists<SceneFile>(name);

    /// <summary>
    /// The scene in content/scenes with that name takes over from the current one at the beginning of a frame: of the next
    /// one, or, in the background, of the first one after everything is read. A later call replaces an earlier one.
    /// </summary>
    public static SceneLoad Load(string name, bool inBackground = false)
    {
        SceneFile file = Resources.Load<SceneFile>(name) ?? throw new InvalidOperationException($"There is no scene '{name}'.");
        coming?.IsDone = true;
        return coming = new(file, inBackground);
    }

    /// <summary>
    /// Removes everything except kept objects, then lets <paramref name="build"/> fill the new scene. Its parts get their
    /// first callbacks once all of them exist. A scene that was still on its way does not come any more.
    /// </summary>
    public static Scene Open(string name, Action<Scene> build)
    {
        coming?.IsDone = true;
        coming = null;
        Ending?.Invoke();
        Clear(Current);
        Current.IsLoaded = false;
        Scene scene = new(name);
        Current = scene;
        Time.sceneLoadedAt = Time.Now;
        Loop.ForgetTimeToStep();
        ShortEffects.Forget();
        build(scene);
        foreach (Transform root in scene.roots.ToArray())
            if (root.Owner.UnderConstruction) root.Owner.FinishConstruction();
        scene.IsLoaded = true;
        Loaded?.Invoke(scene);
        return scene;
    }

    /// <summary>Goes on with the load that was asked for; scenes change between frames only.</summary>
    internal static void Advance()
    {
        if (coming is not { } load) return;
        try
        {
            if (!load.Advance()) return;
            Open(load.Name, load.MoveInto);
        }
        catch (Exception error) { Log.Exception(error); }
        load.IsDone = true;
        if (coming == load) coming = null;
    }

    /// <summary>The end of the game, for kept objects too.</summary>
    internal static void RemoveEverything()
    {
        Clear(Current);
        Clear(Kept);
    }

    static void Clear(Scene scene)
    {
        foreach (Transform root in scene.roots.ToArray()) root.Owner.RemoveNow();
    }
}
