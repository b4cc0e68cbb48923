using System.Numerics;

namespace Vornak.Engine.Scenes;

/// <summary>A component that may be shown again after its effect has ended, as if it were new.</summary>
public interface IShownAgain
{
    /// <summary>Nothing more is to be seen of it. An effect goes early when this holds for all its parts.</summary>
    bool IsOver => true;

    /// <summary>Forgets what it did the last time. Its start comes again too.</summary>
    void BeginAgain() { }
}

/// <summary>
/// Sparks, flashes and tracers, of which a fight needs hundreds in a second. Nobody keeps them, so those that have ended
/// are shown again instead of being made anew (object pooling).
/// </summary>
static class ShortEffects
{
    /// <param name="Parts">All components.</param>
    sealed record Effect(SceneObject Object, IShownAgain[] Parts, List<Effect> Shelf)
    {
        public double End;
    }

    static readonly Dictionary<Template, List<Effect>> shelves = [];
    static readonly List<Effect> shown = [];

    public static SceneObject Show(Template template, Vector2 position, float angle, float seconds)
    {
        if (!shelves.TryGetValue(template, out List<Effect>? shelf)) shelves[template] = shelf = new(64);
        Effect? effect = TakeFrom(shelf);
        if (effect != null) Restart(effect, template, position, angle);
        else
        {
            SceneObject made = template.Create(position, angle);
            if (made.GetAllInChildren<Component>(includeInactive: true).Any(static part => part is not IShownAgain))
            {
                made.Remove(seconds);
                return made;
            }
            effect = new(made, made.GetAllInChildren<IShownAgain>(includeInactive: true), shelf);
        }
        effect.End = Time.Now + seconds;
        shown.Add(effect);
        return effect.Object;
    }

    /// <summary>Some have gone with what they hung on.</summary>
    static Effect? TakeFrom(List<Effect> shelf)
    {
        while (shelf.Count > 0)
        {
            Effect last = shelf[^1];
            shelf.RemoveAt(shelf.Count - 1);
            if (!last.Object.IsRemoved) return last;
        }
        return null;
    }

    static void Restart(Effect effect, Template template, Vector2 position, float angle)
    {
        Transform transform = effect.Object.Transform;
        transform.SetParent(null);
        transform.LocalScale = template.Model.Transform.LocalScale;
        transform.SetPose(position, angle);
        foreach (IShownAgain part in effect.Parts)
        {
            part.BeginAgain();
            ((Component)part).wasStarted = false;
        }
        effect.Object.Active = true;
    }

    /// <summary>At the end of each frame.</summary>
    public static void EndThoseThatAreOver()
    {
        for (int i = shown.Count - 1; i >= 0; i--)
        {
            Effect effect = shown[i];
            if (!effect.Object.IsRemoved)
            {
                if (effect.End > Time.Now && !IsOver(effect)) continue;
                effect.Object.Active = false;
                effect.Shelf.Add(effect);
            }
            shown[i] = shown[^1];
            shown.RemoveAt(shown.Count - 1);
        }
    }

    static bool IsOver(Effect effect)
    {
        foreach (IShownAgain part in effect.Parts)
            if (!part.IsOver) return false;
        return true;
    }

    /// <summary>The scene has taken all of them along.</summary>
    public static void Forget()
    {
        shelves.Clear();
        shown.Clear();
    }
}
