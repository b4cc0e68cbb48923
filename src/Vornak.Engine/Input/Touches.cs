using System.Numerics;
using System.Runtime.InteropServices;

namespace Vornak.Engine.Input;

public enum TouchPhase { Began, Moved, Stationary, Ended, Cancelled }

/// <summary>A finger on the screen. Its number stays the same from beginning to end; the place counts from the bottom left.</summary>
public readonly record struct Touch(int Finger, TouchPhase Phase, Vector2 Position);

/// <summary>Where touches come from.</summary>
public interface ITouchSource
{
    /// <summary>Adds the touches of the frame that begins.</summary>
    void Read(List<Touch> touches);
}

/// <summary>The fingers on the screen in this frame. A plain desktop has no source and no touches.</summary>
public static class Touches
{
    static readonly List<Touch> present = [];

    public static ITouchSource? Source { get; set; }
    public static bool AreSupported => Source != null;

    public static ReadOnlySpan<Touch> All => CollectionsMarshal.AsSpan(present);

    /// <summary>A touch presses the left mouse button as well.</summary>
    public static bool ActAsMouse { get; set; } = true;

    internal static void BeginFrame()
    {
        present.Clear();
        Source?.Read(present);
    }
}

/// <summary>The mouse as finger 0, so that touch controls can be tried on a desktop.</summary>
public sealed class MouseFinger : ITouchSource
{
    bool isDown;
    Vector2 position;

    public void Read(List<Touch> touches)
    {
        bool began = Keyboard.WentDown(Key.Mouse0), held = Keyboard.Held(Key.Mouse0), moved = Mouse.Position != position;
        position = Mouse.Position;
        if (!Touches.ActAsMouse) Keyboard.Hide(Key.Mouse0);
        if (isDown && (!held || began)) touches.Add(new(0, TouchPhase.Ended, position));
        else if (isDown) touches.Add(new(0, moved ? TouchPhase.Moved : TouchPhase.Stationary, position));
        else if (began) touches.Add(new(0, TouchPhase.Began, position));
        // A click shorter than a frame ends in the next one.
        isDown = !isDown && began || isDown && held && !began;
    }
}
