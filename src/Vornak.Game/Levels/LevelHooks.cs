namespace Vornak.Levels;

/// <summary>A wish for another scene.</summary>
public struct SceneCall
{
    public string Scene;

    /// <summary>False when nobody refused, but another scene is loading already or there is none of that name.</summary>
    public bool Started;
}

public struct LevelCall
{
    public LevelLoader Loader;
}

public struct ResourcesCall
{
    public ResourceManager Resources;
}

/// <summary>Where other layers step into changes of scene and the building of levels.</summary>
public static class LevelHooks
{
    public static readonly Operation<SceneCall> LoadScene = new();

    /// <summary>Start hooks may still change the text that the level is built from.</summary>
    public static readonly Operation<LevelCall> Build = new();
    public static readonly Operation<ResourcesCall> ResourcesCreated = new();
}
