/*
 * Wires the props into the level editor, the station and logic tick services, and the building of
 * a level. Once a build has run, the level's parts are walked in order, and each that reads as a
 * prop of a known kind gets a scene object on which its definition creates the runtime. Lamps and
 * weapon respawns are set up after that, in the same hook.
 */
using Vornak.Core;
using Vornak.Levels;
using Vornak.World;

namespace Vornak.Online;

/// <summary>Props belong to levels, alone and in lobbies.</summary>
static class CustomPropHooks
{
    public static void Attach()
    {
        CustomPropEditorController.Attach();
        StationRuntime.Attach();
        LogicTickService.Attach();
        LevelHooks.Build.Attach(HookPlace.Props, end: static (ref call, ran, ref _) =>
        {
            if (!ran) return;
            CreateAll(call.Loader.level.parts);
            ToggleableLampRuntime.AttachAll();
            WeaponRespawn.CreateAll(call.Loader.level.parts);
        });
    }

    /// <summary>Named alike on all devices, and there before the things of a level are counted.</summary>
    static void CreateAll(LevelPart[] parts)
    {
        for (int i = 0; i < parts.Length; i++)
            if (CustomPropInstance.Read(parts[i]) is { } prop) Create(prop, parts[i], i);
    }

    /// <summary>One that fails does not keep the others from working.</summary>
    static void Create(CustomPropInstance prop, LevelPart part, int place)
    {
        if (prop.Definition == null)
        {
            VornakMultiplayerPlugin.LogInfo($"Unknown custom prop type: {prop.TypeId}");
            return;
        }
        // A prop without a uid is named by its index in the level's parts, so one at index 7 ends
        // in "7". Devices that hold the same parts in the same order thus agree on the name.
        string uid = prop.Uid.Length > 0 ? prop.Uid : $"{place}";
        SceneObject made = EngineCalls.NewObject.Call($"Custom Prop: {prop.Definition.DisplayName} {uid}");
        LevelPart visible = part.WithinReason();
        made.Transform.SetPose(visible.pos, visible.rot);
        try
        {
            prop.Definition.CreateRuntime(made, prop.Data, CustomPropInstance.SizeOf(visible));
            made.Tag = Activation.Tag;
        }
        catch (Exception error) { VornakMultiplayerPlugin.LogInfo($"{made.Name} does not work: {error}"); }
    }
}
