using Vornak.Engine.Physics;
using Vornak.Engine.Platform;

namespace Vornak.Engine.Scenes;

/// <summary>
/// A part of a scene object. It overrides the callbacks it needs and pays for no others; the most derived version runs.
/// Callbacks of the same kind run by <see cref="OrderAttribute"/>, then in the order of creation.
/// </summary>
public abstract class Component : LiveObject
{
    bool active = true;
    internal bool wasCreated, isRunning, wasStarted, isWaitingToStart;
    internal List<Routine>? routines;

    /// <summary>Order of creation, over all components.</summary>
    internal int Sequence { get; set; }
    internal ComponentKind Kind { get; set; } = null!;

    public SceneObject Owner { get; internal set; } = null!;
    public Transform Transform => Owner.Transform;

    /// <summary>The component's own switch. Switched off, it gets no per-frame and per-step work.</summary>
    public bool Active
    {
        get => active;
        set
        {
            if (value == active) return;
            active = value;
            if (wasCreated) RefreshRunning();
        }
    }

    /// <summary>Switched on, and so is its object.</summary>
    public bool IsActive => active && Owner.IsActive;

    // ---- Callbacks ----

    /// <summary>Once, inside the call that creates the component, or at the first activation of its object.</summary>
    protected internal virtual void Created() { }

    /// <summary>Each time component and object become both active.</summary>
    protected internal virtual void Enabled() { }
    protected internal virtual void Disabled() { }

    /// <summary>Once, right before the first of the callbacks below; the creator has set the fields by then.</summary>
    protected internal virtual void Started() { }

    /// <summary>Before each physics step.</summary>
    protected internal virtual void Step() { }
    protected internal virtual void Frame() { }

    /// <summary>After the frame's work of all components and the animators.</summary>
    protected internal virtual void AfterFrame() { }

    /// <summary>Once a frame, just before drawing, if a renderer of the object is in view of a camera.</summary>
    protected internal virtual void WillBeDrawn() { }
    protected internal virtual void Removed() { }

    /// <summary>Contacts and triggers reach switched-off components too, as long as the object is active.</summary>
    protected internal virtual void ContactBegan(in Contact contact) { }
    protected internal virtual void ContactLasts(in Contact contact) { }
    protected internal virtual void TriggerEntered(Collider other) { }
    protected internal virtual void TriggerStays(Collider other) { }
    protected internal virtual void TriggerLeft(Collider other) { }
    protected internal virtual void JointBroke(Joint joint) { }

    protected internal virtual void FocusChanged(bool hasFocus) { }
    protected internal virtual void PauseChanged(bool isPaused) { }
    protected internal virtual void Quitting() { }

    // ---- Neighbours ----

    public T? Get<T>() where T : class => Owner.Get<T>();
    public T? GetInParents<T>() where T : class => Owner.GetInParents<T>();
    public T? GetInChildren<T>(bool includeInactive = false) where T : class => Owner.GetInChildren<T>(includeInactive);
    public T[] GetAllInChildren<T>(bool includeInactive = false) where T : class => Owner.GetAllInChildren<T>(includeInactive);

    // ---- Later ----

    /// <summary>Runs the routine up to its first wait, then on when its waits are over. Ends with the component.</summary>
    public Routine StartRoutine(IEnumerator<Wait> steps) => Routines.Start(this, steps);

    /// <summary>
    /// Calls the operation with this component after so many seconds of game time, unless the component is gone by then. What
    /// a fight calls again and again is a static lambda, which leaves no garbage.
    /// </summary>
    public void CallLater(float seconds, Action<Component> operation) => Routines.CallLater(this, seconds, operation);

    /// <summary>The component goes at the end of the frame, or after so many seconds of game time.</summary>
    public void Remove(float delay = 0) => Removals.Ask(this, delay);

    /// <summary>Before the next statement, for code that cannot wait for the end of the frame.</summary>
    public void RemoveNow() => Removals.RemoveNow(this);

    // ---- Life ----

    internal void RefreshRunning()
    {
        bool now = IsActive && !IsRemoved;
        if (now == isRunning) return;
        isRunning = now;
        try
        {
            if (now) Enabled();
            else Disabled();
        }
        catch (Exception error) { Log.Exception(error); }
        if (isRunning && !wasStarted) Starts.Ask(this);
    }
}

/// <summary>Place of a component kind among the callbacks of a frame, smaller first. 0 without the attribute.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class OrderAttribute(int order) : Attribute
{
    public int Order { get; } = order;
}

/// <summary>Place of a component kind among the starts before a frame, smaller first. 100 without the attribute.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class StartOrderAttribute(int order) : Attribute
{
    public int Order { get; } = order;
}
