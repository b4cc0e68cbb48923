using System.Numerics;
using System.Reflection;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Interface;

/// <summary>What a pointer does: the mouse with one of its buttons, or a finger.</summary>
public sealed class PointerEvent
{
    public const int LeftButton = -1, RightButton = -2, MiddleButton = -3;

    /// <summary>No pointer. Fingers count from 0 upwards.</summary>
    public const int Nobody = int.MinValue;

    public int Pointer { get; internal set; }

    /// <summary>In pixels from the lower left corner of the window.</summary>
    public Vector2 Position { get; internal set; }

    /// <summary>Since the last event.</summary>
    public Vector2 Movement { get; internal set; }

    /// <summary>Notches of the wheel; up is positive.</summary>
    public Vector2 Wheel { get; internal set; }

    /// <summary>The pointer moved far enough since it went down.</summary>
    public bool IsDragging { get; internal set; }

    /// <summary>For receivers to tell each other that one of them has dealt with it.</summary>
    public bool IsUsed { get; set; }
}

/// <summary>
/// A component that pointers act on. An event goes to the topmost graphic under the pointer or, where none of its
/// object's components overrides the method, to the nearest object above that has one that does.
/// </summary>
public abstract class PointerTarget : Component
{
    protected internal virtual void PointerEntered(PointerEvent e) { }

    /// <summary>Also while the pointer is held down.</summary>
    protected internal virtual void PointerLeft(PointerEvent e) { }
    protected internal virtual void PointerWentDown(PointerEvent e) { }

    /// <summary>Follows each press, wherever the pointer is by then.</summary>
    protected internal virtual void PointerWentUp(PointerEvent e) { }

    /// <summary>Went down and up over the same object.</summary>
    protected internal virtual void PointerClicked(PointerEvent e) { }
    protected internal virtual void DragBegan(PointerEvent e) { }
    protected internal virtual void Dragged(PointerEvent e) { }
    protected internal virtual void DragEnded(PointerEvent e) { }
    protected internal virtual void WheelTurned(PointerEvent e) { }

    /// <summary>The system took the pointer away; it will not go up.</summary>
    protected internal virtual void PointerCancelled(PointerEvent e) { }

    static readonly Dictionary<(Type, string), bool> overrides = [];

    internal bool Handles(string method)
    {
        (Type, string) key = (GetType(), method);
        if (!overrides.TryGetValue(key, out bool handles))
        {
            MethodInfo found = key.Item1.GetMethod(method, BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)!;
            overrides[key] = handles = found.DeclaringType != typeof(PointerTarget);
        }
        return handles;
    }
}
