using Vornak.Editor;
using Vornak.Levels;

namespace Vornak.Online;

/// <summary>
/// Brings the props into the level editor: they hang in its palettes, stand among its parts as markers and are set in its panel.
/// The editor itself places, moves, copies and removes them like parts of its own.
/// </summary>
public sealed class CustomPropEditorController : Component
{
    LevelEditor editor = null!;
    CustomPropPanel panel = null!;

    /// <summary>By the id of their type; that of an empty one stands for all unknown.</summary>
    readonly Dictionary<string, SceneObject> models = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>Parts of the open level that hold a damaged prop. Nobody sees them, and they are written back as they were.</summary>
    readonly List<LevelPart> damaged = [];

    internal static void Attach()
    {
        // The editor opens a level while it starts, and fills its palettes after that.
        EditorHooks.Started.Attach(HookPlace.Props,
            start: static (ref call, _, ref _) =>
            {
                call.Editor.Owner.Add<CustomPropEditorController>().Begin(call.Editor);
                return true;
            },
            end: static (ref call, _, ref _) => Of(call.Editor).OfferAll());
        EditorHooks.Load.Attach(HookPlace.Props, end: static (ref call, ran, ref _) =>
        {
            if (ran && !call.HasFailed) Of(call.Editor).ShowProps();
        });
        EditorHooks.Collect.Attach(HookPlace.Props, end: static (ref call, _, ref _) => Of(call.Editor).Collect());
        EditorHooks.Select.Attach(HookPlace.Props,
            start: static (ref call, _, ref _) =>
            {
                Of(call.Editor).panel.Restore();
                return true;
            },
            end: static (ref call, _, ref _) => Of(call.Editor).panel.Show(call.Part.Owner));
        EditorHooks.Change.Attach(HookPlace.Props, end: static (ref call, ran, ref _) =>
        {
            if (!ran) return;
            if (call.Operation == nameof(LevelEditor.UpdatePart)) Of(call.Editor).panel.Take(call.Field);
            if (call.Operation == nameof(LevelEditor.ClearAll)) Of(call.Editor).damaged.Clear();
        });
    }

    static CustomPropEditorController Of(LevelEditor editor) => editor.Get<CustomPropEditorController>()!;

    void Begin(LevelEditor editor)
    {
        (this.editor, panel) = (editor, new(editor));
        Transform outOfSight = new SceneObject("Props") { Active = false }.Transform;
        models[""] = CustomPropMarker.CreateModel(null, outOfSight);
        foreach (CustomPropDefinition definition in CustomPropRegistry.All) models[definition.TypeId] = CustomPropMarker.CreateModel(definition, outOfSight);
    }

    void OfferAll()
    {
        foreach (CustomPropDefinition definition in CustomPropRegistry.All) editor.Offer(definition.Category, definition.TypeId, models[definition.TypeId]);
    }

    void ShowProps()
    {
        damaged.Clear();
        foreach (LevelPart part in editor.level.parts)
            if (part.path == LevelParts.Foreign && !TryShow(part)) damaged.Add(part);
    }

    bool TryShow(LevelPart part)
    {
        if (CustomPropInstance.Read(part) is not { } prop) return false;
        models[prop.Definition?.TypeId ?? ""].Copy(Transform).Get<CustomPropMarker>()!.Take(part);
        return true;
    }

    /// <summary>The game's own parts come first, as after loading: a level that is opened and written unchanged keeps its text.</summary>
    void Collect() => editor.level.parts = [.. editor.level.parts.OrderBy(static part => part.path == LevelParts.Foreign), .. damaged];

    // ---- For those who build together ----

    /// <summary>Others can be sent this part: it holds a whole prop. One of an unknown kind is kept by all games as it is.</summary>
    internal static bool CanReplicate(LevelPart part) => CustomPropInstance.Read(part) is { Uid.Length: > 0 };

    /// <summary>Makes the marker of a part, or changes the one that stands for it. Fails if the part holds no prop.</summary>
    internal LevelPartGame ApplyReplicatedPart(LevelPartGame? existing, LevelPart part)
    {
        if (CustomPropInstance.Read(part) is not { } prop) throw new InvalidDataException("Invalid custom prop payload.");
        CustomPropMarker marker = existing?.Get<CustomPropMarker>() ?? models[prop.Definition?.TypeId ?? ""].Copy(Transform).Get<CustomPropMarker>()!;
        marker.Take(part);
        return marker.Get<LevelPartGame>()!;
    }

    /// <summary>The selected part has been changed by somebody else. What this player is typing stays.</summary>
    internal void RefreshReplicatedInspector() => panel.ShowAgain(editor.currentlySelected!);
}
