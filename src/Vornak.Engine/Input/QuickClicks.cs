using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;
using Vornak.Engine.Platform;

namespace Vornak.Engine.Input;

/// <summary>
/// Clicks that begin and end between two looks at the mouse, as touchpads make them. The library only shows what is held
/// while it looks; the system knows more. So it does of a wheel: of several notches the library shows the last.
/// </summary>
static unsafe partial class QuickClicks
{
    /// <summary>Left, right and middle, as the library counts them.</summary>
    const int Buttons = 3;

    /// <summary>One bit a button.</summary>
    static uint heldBefore;

    /// <summary>The buttons with such a click since the last look.</summary>
    /// <param name="held">What the library shows now.</param>
    public static uint Take(uint held)
    {
        uint quick = OperatingSystem.IsWindows() ? AskWindows(held) : OperatingSystem.IsLinux() ? AskDisplay(held) : 0;
        heldBefore = held;
        // The system tells of clicks elsewhere, too.
        return Raylib.IsWindowFocused() && Raylib.IsCursorOnScreen() ? quick : 0;
    }

    /// <summary>Since the last look, after <see cref="Take"/>. Only X11 counts them: there a notch is a click.</summary>
    /// <param name="shown">What the library shows. Without that they were meant for another window.</param>
    public static Vector2 AllNotches(Vector2 shown) => shown == default || notches == default ? shown : notches;

    // ---- Windows ----

    const int SwapsButtons = 23;

    static uint AskWindows(uint held)
    {
        bool isSwapped = GetSystemMetrics(SwapsButtons) != 0;
        uint quick = 0;
        for (int button = 0; button < Buttons; button++)
        {
            // The lowest bit says that it went down since the last question, the highest that it is down.
            short state = GetAsyncKeyState(1 << (isSwapped && button < 2 ? 1 - button : button));
            if (state == 1 && ((held | heldBefore) >> button & 1) == 0) quick |= 1u << button;
        }
        return quick;
    }

    [LibraryImport("user32")]
    private static partial int GetSystemMetrics(int index);

    [LibraryImport("user32")]
    private static partial short GetAsyncKeyState(int key);

    // ---- X11 ----

    const int ExtensionEvent = 35, ButtonDown = 15, ButtonUp = 16, AllPointers = 1;

    /// <summary>Where the number of the button stands among the data of an event.</summary>
    const int ButtonNumber = 14;

    [StructLayout(LayoutKind.Sequential, Size = 192)]
    struct DisplayEvent
    {
        public int Type;
        public nuint Serial;
        public int IsSent;
        public nint Display;
        public int Extension, Kind;
        public uint Cookie;
        public int* Data;
    }

    struct EventMask
    {
        public int Device, Length;
        public byte* Bits;
    }

    /// <summary>At which look each button went down.</summary>
    static readonly int[] downAt = new int[Buttons];

    static int look;

    /// <summary>Buttons that the library has shown since they went down.</summary>
    static uint noticed;

    static Vector2 notches;

    static readonly Lazy<bool> isListening = new(Listen);

    static bool Listen()
    {
        try
        {
            int major = 2, minor = 1;
            if (Display.Connection == 0 || XIQueryVersion(Display.Connection, ref major, ref minor) != 0) return false;
            byte* bits = stackalloc byte[] { 0, 1 << (ButtonDown - 8), 1 << (ButtonUp - 16) };
            EventMask mask = new() { Device = AllPointers, Length = 3, Bits = bits };
            return XISelectEvents(Display.Connection, XDefaultRootWindow(Display.Connection), &mask, 1) == 0;
        }
        catch (DllNotFoundException) { return false; }
    }

    static uint AskDisplay(uint held)
    {
        if (!isListening.Value) return 0;
        look++;
        noticed |= held;
        uint quick = 0;
        notches = default;
        while (XPending(Display.Connection) > 0)
        {
            DisplayEvent happened;
            XNextEvent(Display.Connection, &happened);
            if (happened.Type != ExtensionEvent || XGetEventData(Display.Connection, &happened) == 0) continue;
            int number = happened.Data[ButtonNumber], button = number switch { 1 => 0, 2 => 2, 3 => 1, _ => -1 };
            XFreeEventData(Display.Connection, &happened);
            if (happened.Kind == ButtonDown) notches += number switch { 4 => Vector2.UnitY, 5 => -Vector2.UnitY, 6 => Vector2.UnitX, 7 => -Vector2.UnitX, _ => default };
            if (button < 0) continue;
            uint bit = 1u << button;
            if (happened.Kind == ButtonDown) downAt[button] = look;
            else
            {
                // One that lasted longer without being noticed was meant for another window.
                if ((noticed & bit) == 0 && look - downAt[button] <= 1) quick |= bit;
                noticed &= ~bit;
            }
        }
        return quick;
    }

    [LibraryImport("libX11.so.6")]
    private static partial nint XDefaultRootWindow(nint display);

    [LibraryImport("libX11.so.6")]
    private static partial int XPending(nint display);

    [LibraryImport("libX11.so.6")]
    private static partial int XNextEvent(nint display, DisplayEvent* happened);

    [LibraryImport("libX11.so.6")]
    private static partial int XGetEventData(nint display, DisplayEvent* happened);

    [LibraryImport("libX11.so.6")]
    private static partial void XFreeEventData(nint display, DisplayEvent* happened);

    [LibraryImport("libXi.so.6")]
    private static partial int XIQueryVersion(nint display, ref int major, ref int minor);

    [LibraryImport("libXi.so.6")]
    private static partial int XISelectEvents(nint display, nint window, EventMask* masks, int count);
}
