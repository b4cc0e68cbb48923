using System.Numerics;
using Raylib_cs;
using Vornak.Engine.Platform;

namespace Vornak.Engine.Input;

/// <summary>Pointer and wheel. The buttons are keys of the <see cref="Keyboard"/>.</summary>
public static class Mouse
{
    static Vector2 nextPosition, nextWheel;

    public static bool IsPresent { get; set; } = true;

    /// <summary>In pixels, from the bottom left corner of the window.</summary>
    public static Vector2 Position { get; private set; }

    /// <summary>Notches turned since the last frame; up is positive.</summary>
    public static Vector2 Wheel { get; private set; }

    public static bool CursorIsShown
    {
        get;
        set
        {
            if (value == field) return;
            field = value;
            if (!GameWindow.IsOpen) return;
            if (value) Raylib.ShowCursor();
            else Raylib.HideCursor();
        }
    } = true;

    internal static void MoveTo(Vector2 position) => nextPosition = position;
    internal static void Turn(Vector2 notches) => nextWheel += notches;

    internal static void BeginFrame()
    {
        Position = nextPosition;
        Wheel = nextWheel;
        nextWheel = Vector2.Zero;
    }
}
