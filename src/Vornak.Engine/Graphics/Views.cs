using System.Runtime.InteropServices;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics;

/// <summary>
/// What the cameras see in this frame. Needs no window: it goes by the bounds of the renderers. Those that have not moved
/// for a while are only looked at where a camera looks: most of a level stands still, and so does the blood of a long fight.
/// </summary>
static class Views
{
    /// <summary>Frames after which a renderer that did not move counts as standing still.</summary>
    const int FramesToRest = 60;

    static readonly List<Bounds> views = [];
    static readonly List<Renderer> moving = [];
    static readonly StillThings still = new();
    static int[] sequences = [];

    /// <summary>Renderers in view, in the order of their creation.</summary>
    public static readonly List<Renderer> Seen = [];

    public static void Join(Renderer renderer)
    {
        renderer.stillFrames = 0;
        moving.Add(renderer);
    }

    /// <summary>It has moved or changed, or goes.</summary>
    public static void Wake(Renderer renderer)
    {
        still.Remove(renderer);
        if (!renderer.IsRemoved) Join(renderer);
    }

    /// <summary>Finds what is in view and tells its object, once however many renderers and cameras there are.</summary>
    public static void TellWhatWillBeDrawn()
    {
        views.Clear();
        Seen.Clear();
        foreach (Component camera in Find.ListOf(typeof(Camera)).Items)
            if (camera.isRunning) views.Add(((Camera)camera).View);
        still.Find(views, Seen);
        LookAtMoving();
        Sort();
        foreach (Renderer renderer in Seen) Tell(renderer.Owner);
    }

    static void LookAtMoving()
    {
        int kept = 0;
        for (int i = 0; i < moving.Count; i++)
        {
            Renderer renderer = moving[i];
            if (renderer.IsRemoved) continue;
            if (renderer.isRunning)
            {
                Bounds bounds = renderer.Bounds;
                if (Overlap(views, bounds)) Seen.Add(renderer);
                if (renderer.MayRest && HasRested(renderer, bounds) && still.TryAdd(renderer, bounds)) continue;
            }
            moving[kept++] = renderer;
        }
        moving.RemoveRange(kept, moving.Count - kept);
    }

    static bool HasRested(Renderer renderer, in Bounds bounds)
    {
        renderer.stillFrames = bounds == renderer.lastBounds ? renderer.stillFrames + 1 : 0;
        renderer.lastBounds = bounds;
        return renderer.stillFrames >= FramesToRest;
    }

    public static bool Overlap(List<Bounds> views, in Bounds bounds)
    {
        foreach (Bounds view in views)
            if (view.Overlaps(bounds)) return true;
        return false;
    }

    static void Sort()
    {
        if (sequences.Length < Seen.Count) sequences = new int[Seen.Count * 2];
        for (int i = 0; i < Seen.Count; i++) sequences[i] = Seen[i].Sequence;
        sequences.AsSpan(0, Seen.Count).Sort(CollectionsMarshal.AsSpan(Seen));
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
