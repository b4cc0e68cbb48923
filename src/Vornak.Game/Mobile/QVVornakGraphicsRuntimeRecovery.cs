namespace Vornak.Mobile;

/// <summary>A scene that would stay black, for want of a camera that shows anything or of any light, is seen all the same.</summary>
public static class QVVornakGraphicsRuntimeRecovery
{
    /// <summary>With the first scene, for it and all that follow.</summary>
    public static void Boot(Scene first)
    {
        SceneList.Loaded -= Apply;
        SceneList.Loaded += Apply;
        Apply(first);
    }

    static void Apply(Scene scene)
    {
        if (RepairZeroMaskCamera()) Log.Warning($"[Brisko Vornak Graphics] No camera of {scene.Name} shows anything, so the main one shows everything.");
        if (EnsureFallbackGlobalLight()) Log.Warning($"[Brisko Vornak Graphics] {scene.Name} has no light for everything, so it gets one.");
    }

    static bool RepairZeroMaskCamera()
    {
        if (Camera.Main is not { Layers: 0 } main || Find.All<Camera>().Any(static camera => camera.IsActive && camera.Layers != 0)) return false;
        main.Layers = -1;
        return true;
    }

    static bool EnsureFallbackGlobalLight()
    {
        if (Find.First<SpriteRenderer>() == null || Find.All<GlobalLight>(includeInactive: true).Any(static light => light.Active)) return false;
        EngineCalls.NewObject.Call("QV Graphics Fallback Global Light 2D", typeof(GlobalLight)).Get<GlobalLight>()!.Intensity = 0.85f;
        return true;
    }
}
