using System.Numerics;

namespace Vornak.Engine.Scenes;

/// <summary>
/// An object with all below it as a file in content/templates describes it, to make living copies from. The file is read
/// when the template is first used, so templates may refer to each other.
/// </summary>
public sealed class Template
{
    readonly string file;
    SceneObject? model;

    internal Template(string path, string file)
    {
        (Path, this.file) = (path, file);
        Unread.Enqueue(this);
    }

    /// <summary>Templates that somebody mentions, to be read before a scene begins.</summary>
    internal static Queue<Template> Unread { get; } = new();

    /// <summary>A template that must be there: fails with its path if it is not.</summary>
    public static Template Named(string path) =>
        Resources.Load<Template>(path) ?? throw new InvalidOperationException($"There is no template '{path}'.");

    /// <summary>The path below the content folder.</summary>
    public string Path { get; }
    public string Name => Model.Name;

    /// <summary>What copies are made from. It never lives; a value changed on it shows in later copies.</summary>
    public SceneObject Model => model ??= Read();

    /// <summary>A component of the outermost object.</summary>
    public T? Get<T>() where T : class => Model.Get<T>();
    public T? GetInChildren<T>() where T : class => Model.GetInChildren<T>(includeInactive: true);
    public T[] GetAllInChildren<T>() where T : class => Model.GetAllInChildren<T>(includeInactive: true);

    /// <summary>A new object at a place in the world. All of it stands before its first callback runs.</summary>
    public SceneObject Create(Vector2 position, float angle = 0, Transform? parent = null)
    {
        SceneObject created = Copy(parent);
        created.Transform.SetPose(position, angle);
        created.FinishConstruction();
        return created;
    }

    /// <summary>A new object at the parent's own place and turn.</summary>
    public SceneObject Create(Transform parent)
    {
        SceneObject created = Copy(parent);
        created.Transform.SetLocalPose(Vector2.Zero, 0);
        created.FinishConstruction();
        return created;
    }

    /// <summary>
    /// A short effect, for so many seconds at most. It may be moved and hung on something at once, but not be kept: it
    /// comes back elsewhere.
    /// </summary>
    public SceneObject Show(Vector2 position, float angle, float seconds) => ShortEffects.Show(this, position, angle, seconds);

    /// <summary>Does what the first copy would have to wait for.</summary>
    public void Prepare()
    {
        if (model != null) return;
        ObjectCopy.Prepare(Model, Name, Scene.Models, null);
    }

    SceneObject Copy(Transform? parent) =>
        ObjectCopy.Prepare(Model, Name + "(Clone)", parent?.Owner.Scene ?? SceneList.Current, parent);

    SceneObject Read()
    {
        List<Action> fills = [];
        SceneObject read = ObjectPlan.OfTemplate(file).Build(fills);
        foreach (Action fill in fills) fill();
        return read;
    }

    public override string ToString() => Path;
}
