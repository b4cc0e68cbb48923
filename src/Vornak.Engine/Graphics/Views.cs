using System.Numerics;
using System.Runtime.InteropServices;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics;

/// <summary>
/// What the cameras see in this frame. Needs no window: it goes by the bounds of the renderers. Those that have not moved
/// for a while are entered in a plan and only looked at where a camera looks (spatial grid): most of a level stands still,
/// and so does the blood of a long fight.
/// </summary>
static class Views
{
    /// <summary>Frames after which a renderer that did not move is entered in the plan.</summary>
    const int FramesToRest = 60;

    static readonly List<Bounds> views = [];
    static readonly List<Renderer> moving = [];
    static readonly Plan plan = new();
    static int[] sequences = [];

    /// <summary>Renderers in view, in the order of their creation.</summary>
    public static readonly List<Renderer> Seen = [];

    public static void Join(Renderer renderer)
    {
        renderer.stillFrames = 0;
        moving.Add(renderer);
    }

    /// <summary>It has moved or changed, or goes.</summary>
    public static void TakeFromPlan(Renderer renderer)
    {
        plan.Remove(renderer);
        if (!renderer.IsRemoved) Join(renderer);
    }

    /// <summary>Finds what is in view and tells its object, once however many renderers and cameras there are.</summary>
    public static void TellWhatWillBeDrawn()
    {
        views.Clear();
        Seen.Clear();
        foreach (Component camera in Find.ListOf(typeof(Camera)).Items)
            if (camera.isRunning) views.Add(((Camera)camera).View);
        plan.Find(views, Seen);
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
                if (renderer.MayRest && HasRested(renderer, bounds) && plan.TryAdd(renderer, bounds)) continue;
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

/// <summary>Renderers at rest, by the square in which their middle lies.</summary>
sealed class Plan
{
    /// <summary>World units. Larger things than a square are not entered: there are few.</summary>
    const float Width = 16;

    public readonly record struct Entry(Renderer Renderer, Bounds Bounds);

    public sealed class Square
    {
        public readonly List<Entry> entries = [];
    }

    readonly Dictionary<(int, int), Square> squares = [];

    public bool TryAdd(Renderer renderer, in Bounds bounds)
    {
        if (!(Math.Max(bounds.Size.X, bounds.Size.Y) <= Width)) return false;
        (int, int) place = (Column(bounds.Centre.X), Column(bounds.Centre.Y));
        if (!squares.TryGetValue(place, out Square? square)) squares[place] = square = new();
        (renderer.square, renderer.placeInSquare) = (square, square.entries.Count);
        square.entries.Add(new(renderer, bounds));
        renderer.Transform.rests = true;
        return true;
    }

    public void Remove(Renderer renderer)
    {
        List<Entry> entries = renderer.square!.entries;
        Entry last = entries[^1];
        entries[renderer.placeInSquare] = last;
        last.Renderer.placeInSquare = renderer.placeInSquare;
        entries.RemoveAt(entries.Count - 1);
        renderer.square = null;
    }

    public void Find(List<Bounds> views, List<Renderer> into)
    {
        if (views.Count == 0) return;
        Bounds all = views[0];
        foreach (Bounds view in views) all = all.Merge(view);
        all = all.Grow(Width / 2);
        int left = Column(all.Min.X), right = Column(all.Max.X), bottom = Column(all.Min.Y), top = Column(all.Max.Y);
        if ((right - left + 1f) * (top - bottom + 1f) > squares.Count)
        {
            foreach (Square square in squares.Values) Find(square, views, into);
            return;
        }
        for (int x = left; x <= right; x++)
            for (int y = bottom; y <= top; y++)
                if (squares.TryGetValue((x, y), out Square? square)) Find(square, views, into);
    }

    static void Find(Square square, List<Bounds> views, List<Renderer> into)
    {
        foreach (ref readonly Entry entry in CollectionsMarshal.AsSpan(square.entries))
            if (Views.Overlap(views, entry.Bounds) && entry.Renderer.isRunning) into.Add(entry.Renderer);
    }

    static int Column(float place) => (int)MathF.Floor(Math.Clamp(place, -1e8f, 1e8f) / Width);
}
