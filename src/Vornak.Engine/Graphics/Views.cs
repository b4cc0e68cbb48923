using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics;

/// <summary>What the cameras see in this frame. Needs no window: it goes by the bounds of the renderers.</summary>
static class Views
{
    static readonly List<Bounds> views = [];

    /// <summary>Renderers in view, in the order of their creation.</summary>
    public static readonly List<Renderer> Seen = [];

    /// <summary>Finds what is in view and tells its object, once however many renderers and cameras there are.</summary>
    public static void TellWhatWillBeDrawn()
    {
        views.Clear();
        Seen.Clear();
        foreach (Component camera in Find.ListOf(typeof(Camera)).Items)
            if (camera.isRunning) views.Add(((Camera)camera).View);
        List<Component> renderers = Find.ListOf(typeof(Renderer)).Items;
        for (int i = 0; i < renderers.Count; i++)
        {
            Renderer renderer = (Renderer)renderers[i];
            renderer.IsInView = renderer.isRunning && IsInView(renderer.Bounds);
            if (renderer.IsInView) Seen.Add(renderer);
        }
        foreach (Renderer renderer in Seen) Tell(renderer.Owner);
    }

    static bool IsInView(in Bounds bounds)
    {
        foreach (Bounds view in views)
            if (view.Overlaps(bounds)) return true;
        return false;
    }

    static void Tell(SceneObject seen)
    {
        if (seen.seenInFrame == Time.FrameNumber) return;
        seen.seenInFrame = Time.FrameNumber;
        for (int i = 0; i < seen.Components.Count; i++)
        {
            Component component = seen.Components[i];
            if (!component.Kind.HasWillBeDrawn || !component.isRunning || !component.wasStarted) continue;
            try { component.WillBeDrawn(); }
            catch (Exception error) { Log.Exception(error); }
        }
    }
}
