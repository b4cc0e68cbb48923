namespace Vornak.Engine.Scenes;

/// <summary>A set of root objects that was loaded together. Each load makes a new one, also of the same name.</summary>
public sealed class Scene
{
    static int lastHandle;
    internal readonly List<Transform> roots = [];

    /// <summary>Home of the objects inside templates: no search finds them, and they never live.</summary>
    internal static readonly Scene Models = new("");

    internal Scene(string name) => Name = name;

    public string Name { get; }
    public int Handle { get; } = ++lastHandle;
    public bool IsLoaded { get; internal set; }

    public IEnumerable<SceneObject> Roots => roots.Select(static t => t.Owner);
}
