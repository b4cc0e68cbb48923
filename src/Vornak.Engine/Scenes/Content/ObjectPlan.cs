using System.Numerics;
using System.Text.Json;

namespace Vornak.Engine.Scenes;

/// <summary>
/// An object as a content file describes it, together with what it extends. Entries of a variant match those of its base
/// by component type and by name of the child, the first with the first; new ones go last. "remove" takes a child away.
/// </summary>
sealed class ObjectPlan
{
    static readonly HashSet<string> members =
        ["extends", "swap", "name", "layer", "tag", "active", "position", "angle", "scale", "z", "components", "children", "remove"];

    /// <summary>Files on the way from the first one to the one being read: none of them can be a part of itself.</summary>
    static readonly List<string> reading = [];

    readonly bool isScene;
    readonly Dictionary<string, ContentNode> own = [];
    string name = "";
    readonly List<(Type Type, ContentNode Record)> components = [];
    readonly List<ObjectPlan> children = [];

    /// <summary>Files whose outermost object this is: paths in them that begin with "/" start here.</summary>
    readonly List<string> topOf = [];

    ObjectPlan(bool isScene = false) => this.isScene = isScene;

    public static ObjectPlan OfTemplate(string file) => new ObjectPlan().Read(file);

    /// <summary>The scene's objects are the children of the outermost one, which itself does not come into the scene.</summary>
    public static ObjectPlan OfScene(string file) => new ObjectPlan(isScene: true).Read(file);

    /// <summary>An empty object remains, after a warning, when the file cannot be read.</summary>
    ObjectPlan Read(string file)
    {
        name = Path.GetFileNameWithoutExtension(file);
        if (ContentNode.Read(file) is { } node) TakeFile(node);
        return this;
    }

    void TakeFile(ContentNode node)
    {
        topOf.Add(node.File);
        reading.Add(node.File);
        Take(node);
        reading.RemoveAt(reading.Count - 1);
    }

    /// <summary>Folders of templates that a scene uses in play.</summary>
    public List<string> Needs { get; } = [];

    void Take(ContentNode node)
    {
        if (!node.IsRecord) { node.Warn("an object is written as { … }"); return; }
        if (node["extends"] is { } path) Extend(path);
        if (node["swap"] is { } swaps)
        {
            HashSet<string> found = [];
            Swap(swaps, found);
            foreach ((string before, ContentNode now) in swaps.Members)
                if (!found.Contains(before)) now.Warn($"nothing here is called '{before}'");
        }
        if (node["name"] is { } ownName) name = ownName.Text;
        if (isScene && node["needs"] is { } folders) Needs.AddRange(folders.Items.Select(static f => f.Text));
        foreach ((string member, ContentNode value) in node.Members)
        {
            if (!members.Contains(member) && !(isScene && member == "needs")) value.Warn($"an object has no '{member}'");
            own[member] = value;
        }
        TakeComponents(node["components"]);
        TakeChildren(node["children"]);
    }

    void Extend(ContentNode path)
    {
        string? file = isScene ? Resources.FileOf<SceneFile>(path.Text) : Resources.FileOf<Template>(path.Text);
        if (file == null) path.Warn($"there is no {(isScene ? "scene" : "template")} '{path.Text}'");
        else if (ContentNode.Read(file) is { } origin)
        {
            if (reading.Contains(origin.File)) { path.Warn($"'{path.Text}' cannot be a part of itself"); return; }
            string nameSoFar = name;
            TakeFile(origin);
            name = nameSoFar.Length > 0 ? nameSoFar : Path.GetFileNameWithoutExtension(file);
        }
    }

    /// <summary>Replaces texts taken over so far: a whole one, or, where it ends with "/", a folder in paths.</summary>
    void Swap(ContentNode swaps, HashSet<string> found)
    {
        for (int i = 0; i < components.Count; i++)
        {
            (Type type, ContentNode record) = components[i];
            components[i] = (type, record.WithTexts(text =>
            {
                foreach ((string before, ContentNode now) in swaps.Members)
                {
                    if (before.EndsWith('/') ? !text.Contains(before) : text != before) continue;
                    found.Add(before);
                    text = text.Replace(before, now.Text);
                }
                return text;
            }));
        }
        foreach (ObjectPlan child in children) child.Swap(swaps, found);
    }

    void TakeComponents(ContentNode? entries)
    {
        if (entries == null || !IsList(entries)) return;
        List<(Type Type, ContentNode)> open = [.. components];
        foreach (ContentNode entry in entries.Items)
        {
            string typeName = entry["type"]?.Text ?? "";
            if (ComponentTypes.Named(typeName) is not { } type) { entry.Warn($"there is no component '{typeName}'"); continue; }
            int match = open.FindIndex(c => c.Type == type);
            if (match < 0) components.Add((type, entry));
            else
            {
                components[match] = (type, components[match].Record.JoinedWith(entry));
                open[match] = default;
            }
        }
    }

    void TakeChildren(ContentNode? entries)
    {
        if (entries == null || !IsList(entries)) return;
        List<ObjectPlan> open = [.. children];
        foreach (ContentNode entry in entries.Items)
        {
            ObjectPlan? child = open.Find(c => c.name == entry["name"]?.Text);
            if (entry["remove"] is { } remove)
            {
                if (child == null) remove.Warn($"there is no '{entry["name"]?.Text}' to remove");
                else children.Remove(child);
                continue;
            }
            if (child == null) children.Add(child = new());
            else open.Remove(child);
            child.Take(entry);
            if (child.name.Length == 0) entry.Warn("a child needs a name");
        }
    }

    static bool IsList(ContentNode entries)
    {
        if (!entries.IsList) entries.Warn("components and children are written as [ … ]");
        return entries.IsList;
    }

    // ---- Building ----

    /// <summary>
    /// Makes the objects and components first, so that fields can refer to any of them. What is left to do, filling one
    /// component each, goes into <paramref name="fills"/>.
    /// </summary>
    public SceneObject Build(List<Action> fills) => Build(null, null, fills);

    SceneObject Build(Transform? parent, ContentScope? above, List<Action> fills)
    {
        SceneObject made = new(name, Scene.Models, parent, underConstruction: parent == null);
        ContentScope scope = new(made, above, topOf);
        if (own.TryGetValue("tag", out ContentNode? tag)) made.Tag = tag.Text;
        if (own.TryGetValue("layer", out ContentNode? layer)) made.Layer = Layer(layer);
        if (own.TryGetValue("active", out ContentNode? active)) made.Active = Truth(active);
        made.Transform.SetLocalPose(Vector("position", Vector2.Zero), Number("angle"));
        made.Transform.LocalScale = Vector("scale", Vector2.One);
        made.Transform.LocalZ = Number("z");
        foreach ((Type type, ContentNode record) in components)
        {
            Component component = (Component)Activator.CreateInstance(type)!;
            made.Attach(component);
            fills.Add(() => ContentReader.Fill(component, record, scope, besides: "type"));
        }
        foreach (ObjectPlan child in children) child.Build(made.Transform, scope, fills);
        return made;
    }

    float Number(string name)
    {
        if (!own.TryGetValue(name, out ContentNode? node)) return 0;
        if (!node.IsNumber) node.Warn($"'{name}' is a number");
        return (float)node.Number;
    }

    /// <summary>[x, y], or one number for both.</summary>
    Vector2 Vector(string name, Vector2 without)
    {
        if (!own.TryGetValue(name, out ContentNode? node)) return without;
        if (node.IsNumber) return new((float)node.Number);
        if (ContentReader.Numbers(node) is [var x, var y]) return new(x, y);
        node.Warn($"'{name}' is written as [x, y]");
        return without;
    }

    static bool Truth(ContentNode node)
    {
        if (node.Kind is not (JsonValueKind.True or JsonValueKind.False)) node.Warn("'active' is true or false");
        return node.Kind != JsonValueKind.False;
    }

    static int Layer(ContentNode node)
    {
        int layer = Physics.Layers.Named(node.Text);
        if (layer >= 0) return layer;
        node.Warn($"there is no layer '{node.Text}'");
        return 0;
    }
}

/// <summary>Where the paths in the fields of an object start.</summary>
sealed record ContentScope(SceneObject Object, ContentScope? Above, List<string> TopOf)
{
    public SceneObject? Find(ContentNode path)
    {
        ContentScope? scope = this;
        string rest = path.Text;
        if (rest.StartsWith('/'))
        {
            while (scope != null && !scope.TopOf.Contains(path.File)) scope = scope.Above;
            rest = rest[1..];
        }
        while (scope != null && (rest == ".." || rest.StartsWith("../")))
        {
            scope = scope.Above;
            rest = rest.Length > 2 ? rest[3..] : "";
        }
        return rest is "" or "." ? scope?.Object : scope?.Object.Transform.Find(rest)?.Owner;
    }
}
