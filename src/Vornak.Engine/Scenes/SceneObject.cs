using Vornak.Engine.Platform;

namespace Vornak.Engine.Scenes;

/// <summary>
/// A thing in a scene: a name, a place in the hierarchy and components that make it do something. Switched off, it and
/// all below it get no callbacks and are neither drawn nor heard nor simulated, and go on as before when switched on.
/// </summary>
public sealed class SceneObject : LiveObject
{
    static int lastSequence;

    readonly List<Component> components = [];
    bool active = true;
    string tag = "";
    internal int seenInFrame;

    /// <summary>An empty object in the active scene.</summary>
    public SceneObject(string name) : this(name, SceneList.Current) { }

    public SceneObject(string name, Transform parent) : this(name, parent.Owner.Scene, parent) { }

    internal SceneObject(string name, Scene scene, Transform? parent = null, bool underConstruction = false)
    {
        Name = name;
        Scene = scene;
        Transform = new(this, parent);
        UnderConstruction = underConstruction;
        IsActive = !underConstruction && (parent?.Owner.IsActive ?? true);
    }

    public string Name { get; set; }
    public Transform Transform { get; }
    public Scene Scene { get; private set; }

    /// <summary>Physics layer; a change acts at once.</summary>
    public int Layer
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            foreach (Component c in components) (c as IPlaced)?.LayerChanged();
        }
    }

    /// <summary>One tag an object, compared exactly. Empty without one.</summary>
    public string Tag
    {
        get => tag;
        set
        {
            if (tag == value) return;
            if (!IsModel) Find.TagChanged(this, tag, value);
            tag = value;
        }
    }

    /// <summary>The object's own switch.</summary>
    public bool Active
    {
        get => active;
        set
        {
            if (active == value) return;
            active = value;
            RefreshActive();
        }
    }

    /// <summary>Switched on, and so is everything above it.</summary>
    public bool IsActive { get; private set; }

    /// <summary>Until a copy or a scene is complete, none of its parts gets a callback.</summary>
    internal bool UnderConstruction { get; private set; }

    /// <summary>Part of a template: what copies are made from.</summary>
    internal bool IsModel => Scene == Scene.Models;

    public IReadOnlyList<Component> Components => components;

    // ---- Components ----

    public T Add<T>() where T : Component, new() => (T)Add(new T());
    public Component Add(Type type) => Add((Component)Activator.CreateInstance(type)!);

    Component Add(Component component)
    {
        Attach(component);
        if (!IsActive) return component;
        component.wasCreated = true;
        // A failure here is the caller's, who may do without the component.
        component.Created();
        component.RefreshRunning();
        return component;
    }

    internal void Attach(Component component)
    {
        component.Owner = this;
        component.Kind = ComponentKind.Of(component.GetType());
        components.Add(component);
        if (!IsModel) Register(component);
    }

    static void Register(Component component)
    {
        component.Sequence = ++lastSequence;
        foreach (ComponentList list in component.Kind.FoundAs) list.Items.Add(component);
        Loop.Join(component);
    }

    internal void Detach(Component component) => components.Remove(component);

    public T? Get<T>() where T : class
    {
        foreach (Component c in components)
            if (c is T found && !c.IsRemoved) return found;
        return null;
    }

    public void GetAll<T>(List<T> into) where T : class
    {
        foreach (Component c in components)
            if (c is T found && !c.IsRemoved) into.Add(found);
    }

    /// <summary>The object itself first, then upwards.</summary>
    public T? GetInParents<T>() where T : class
    {
        for (Transform? t = Transform; t != null; t = t.Parent)
            if (t.Owner.Get<T>() is { } found) return found;
        return null;
    }

    /// <summary>The object itself first, then depth first, siblings in order.</summary>
    public T? GetInChildren<T>(bool includeInactive = false) where T : class
    {
        if (!includeInactive && !IsActive) return null;
        if (Get<T>() is { } own) return own;
        for (int i = 0; i < Transform.ChildCount; i++)
            if (Transform.Child(i).Owner.GetInChildren<T>(includeInactive) is { } found) return found;
        return null;
    }

    public T[] GetAllInChildren<T>(bool includeInactive = false) where T : class
    {
        List<T> found = [];
        GetAllInChildren(found, includeInactive);
        return [.. found];
    }

    /// <summary>Adds to the list, in the same order as <see cref="GetInChildren"/>.</summary>
    public void GetAllInChildren<T>(List<T> into, bool includeInactive = false) where T : class
    {
        if (!includeInactive && !IsActive) return;
        GetAll(into);
        for (int i = 0; i < Transform.ChildCount; i++) Transform.Child(i).Owner.GetAllInChildren(into, includeInactive);
    }

    /// <summary>
    /// Every component here that has an operation of that name taking this one argument runs it, switched-off ones and
    /// non-public operations too. An inactive object hears nothing.
    /// </summary>
    public void Send<T>(string operation, T argument)
    {
        for (int i = 0; i < components.Count && IsActive; i++) Messages.Send(components[i], operation, argument);
    }

    /// <summary>The same for an operation without an argument.</summary>
    public void Send(string operation)
    {
        for (int i = 0; i < components.Count && IsActive; i++) Messages.Send(components[i], operation);
    }

    // ---- Life ----

    /// <summary>A copy of the whole subtree with its values; references inside it point to the copies.</summary>
    public SceneObject Copy(Transform? parent = null)
    {
        SceneObject made = ObjectCopy.Prepare(this, Name + "(Clone)", parent?.Owner.Scene ?? SceneList.Current, parent);
        if (parent == null) made.Transform.SetPose(Transform.Position, Transform.Angle);
        made.FinishConstruction();
        return made;
    }

    /// <summary>The object and all below it go at the end of the frame, or after so many seconds of game time.</summary>
    public void Remove(float delay = 0) => Removals.Ask(this, delay);

    /// <summary>Before the next statement, for code that cannot wait for the end of the frame.</summary>
    public void RemoveNow() => Removals.RemoveNow(this);

    /// <summary>The object outlives the loading of other scenes.</summary>
    public void Keep()
    {
        Transform.Parent = null;
        MoveToScene(SceneList.Kept);
    }

    internal void MoveToScene(Scene scene)
    {
        if (scene == Scene) return;
        if (Transform.Parent == null)
        {
            Scene.roots.Remove(Transform);
            if (!scene.roots.Contains(Transform)) scene.roots.Add(Transform);
        }
        SetScene(scene);
    }

    void SetScene(Scene scene)
    {
        bool wasModel = IsModel;
        Scene = scene;
        if (wasModel)
        {
            if (tag.Length > 0) Find.TagChanged(this, "", tag);
            foreach (Component component in components) Register(component);
        }
        for (int i = 0; i < Transform.ChildCount; i++) Transform.Child(i).Owner.SetScene(scene);
    }

    /// <summary>What was read as a model becomes a part of the scene itself, still without callbacks.</summary>
    internal void ComeAlive(Scene scene)
    {
        UnderConstruction = true;
        Transform.SetParent(null, keepWorld: false);
        MoveToScene(scene);
    }

    /// <summary>Everything below is in place: the first callbacks run, parents before children.</summary>
    internal void FinishConstruction()
    {
        UnderConstruction = false;
        RefreshActive();
    }

    internal void RefreshActive()
    {
        bool now = active && !UnderConstruction && !IsRemoved && (Transform.Parent?.Owner.IsActive ?? true);
        if (now == IsActive) return;
        IsActive = now;
        for (int i = 0; i < components.Count && IsActive == now; i++)
        {
            Component component = components[i];
            if (now && !component.wasCreated)
            {
                component.wasCreated = true;
                try { component.Created(); }
                catch (Exception error) { Log.Exception(error); }
            }
            if (component.wasCreated) component.RefreshRunning();
        }
        for (int i = 0; i < Transform.ChildCount && IsActive == now; i++) Transform.Child(i).Owner.RefreshActive();
    }

    internal void AncestorsChanged()
    {
        foreach (Component c in components) (c as IPlaced)?.AncestorsChanged();
        for (int i = 0; i < Transform.ChildCount; i++) Transform.Child(i).Owner.AncestorsChanged();
    }

    public override string ToString() => Name;
}

/// <summary>A component that must know when its object changes the layer or hangs, with whatever is above it, below another one.</summary>
interface IPlaced
{
    void LayerChanged();
    void AncestorsChanged();
}

/// <summary>A component that must know when its object gets another parent.</summary>
interface IParented
{
    void ParentChanged();
}
