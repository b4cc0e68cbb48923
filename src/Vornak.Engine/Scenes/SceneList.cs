namespace Vornak.Engine.Scenes;

/// <summary>The active scene and the objects kept over scene changes.</summary>
public static class SceneList
{
    public static Scene Current { get; private set; } = new("");

    /// <summary>Home of the objects that outlive a scene.</summary>
    public static Scene Kept { get; } = new("Kept") { IsLoaded = true };

    /// <summary>All objects of a new scene stand and had their first callbacks; their starts come next.</summary>
    public static event Action<Scene>? Loaded;

    /// <summary>
    /// Removes everything except kept objects, then lets <paramref name="build"/> fill the new scene. Its parts get their
    /// first callbacks once all of them exist.
    /// </summary>
    public static Scene Open(string name, Action<Scene> build)
    {
        foreach (Transform root in Current.roots.ToArray()) root.Owner.RemoveNow();
        Current.IsLoaded = false;
        Scene scene = new(name);
        Current = scene;
        Time.sceneLoadedAt = Time.Now;
        build(scene);
        foreach (Transform root in scene.roots.ToArray())
            if (root.Owner.UnderConstruction) root.Owner.FinishConstruction();
        scene.IsLoaded = true;
        Loaded?.Invoke(scene);
        return scene;
    }
}
