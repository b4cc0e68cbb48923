namespace Vornak.Core;

/// <summary>Plain calls to the engine that another layer may replace to see what play creates.</summary>
public static class EngineCalls
{
    public delegate SceneObject ObjectCall(string name, params Type[] components);

    /// <summary>Every named object that play makes by itself comes from here. Copies of templates do not.</summary>
    public static readonly Replaceable<ObjectCall> NewObject = new(static (name, components) =>
    {
        SceneObject made = new(name);
        foreach (Type component in components) made.Add(component);
        return made;
    });

    /// <summary>Where the player of a level starts may be up to others.</summary>
    public static readonly Replaceable<Func<string, SceneObject?>> FindWithTag = new(Find.WithTag);

    /// <summary>Ends the game, or refuses. Closing the window asks nobody.</summary>
    public static readonly Replaceable<Action> Quit = new(static () => GameRun.End());

    /// <summary>A line that opens the error screen.</summary>
    public static readonly Replaceable<Action<string>> LogError = new(Log.Error);

    /// <summary>The finalizer with that name has failed. Its operation goes on as if it had none.</summary>
    public static readonly Replaceable<Action<Exception, string>> LogFailedHook = new(static (error, name) => Log.Error($"{name} failed: {error}"));
}
