using Vornak.Engine.Platform;

namespace Vornak.Engine.Scenes;

/// <summary>
/// Objects and components that are to go. They work on for the rest of the frame, so that a broken thing can still be
/// thrown and is not drawn together with its pieces. Delays run in game time, also while the object is switched off.
/// </summary>
static class Removals
{
    static readonly List<LiveObject> asked = [];
    static readonly List<(LiveObject What, double At)> delayed = [];

    public static void Ask(LiveObject what, float delay)
    {
        if (delay > 0) delayed.Add((what, Time.Now + delay));
        else asked.Add(what);
    }

    public static void CarryOut()
    {
        for (int i = delayed.Count - 1; i >= 0; i--)
        {
            if (delayed[i].At > Time.Now && !delayed[i].What.IsRemoved) continue;
            asked.Add(delayed[i].What);
            delayed.RemoveAt(i);
        }
        for (int i = 0; i < asked.Count; i++) RemoveNow(asked[i]);
        asked.Clear();
        Find.Sweep();
    }

    public static void RemoveNow(LiveObject what)
    {
        if (what.IsRemoved) return;
        if (what is SceneObject o) RemoveNow(o);
        else RemoveNow((Component)what);
    }

    static void RemoveNow(SceneObject o)
    {
        // Everything below is switched off first, so that no part sees half of its neighbours gone.
        o.Active = false;
        RemoveTree(o);
        if (o.Transform.Parent != null) o.Transform.Detach();
        else Transform.Take(o.Transform, o.Scene.roots);
    }

    static void RemoveTree(SceneObject o)
    {
        for (int i = 0; i < o.Transform.ChildCount; i++) RemoveTree(o.Transform.Child(i).Owner);
        for (int i = o.Components.Count - 1; i >= 0; i--) End(o.Components[i]);
        o.Tag = "";
        o.IsRemoved = o.Transform.IsRemoved = true;
    }

    static void RemoveNow(Component component)
    {
        component.Active = false;
        End(component);
        component.Owner.Detach(component);
    }

    static void End(Component component)
    {
        if (component.IsRemoved) return;
        Routines.StopAll(component);
        if (component.wasCreated)
        {
            try { component.Removed(); }
            catch (Exception error) { Log.Exception(error); }
        }
        component.IsRemoved = true;
        foreach (ComponentList list in component.Kind.FoundAs) list.ForgetOne();
        Loop.Leave(component);
    }
}
