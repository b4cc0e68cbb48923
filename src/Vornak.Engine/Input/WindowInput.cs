/*
 * Polls the window library and passes what changed on to Keyboard and Mouse. Read runs the keys
 * first, then the mouse, then typed text. Keys and mouse buttons both end in Tell, which compares
 * the polled state with the set of held keys kept from the last call and turns the difference into
 * presses and releases. A press that began and ended between two polls still arrives, because the
 * key queue and QuickClicks report it apart from the held state.
 */
using System.Numerics;
using System.Text;
using Raylib_cs;
using Vornak.Engine.Platform;

namespace Vornak.Engine.Input;

/// <summary>Takes keys and mouse from the window. The library polls; its queue of keys and the system's clicks fill what a poll misses.</summary>
static class WindowInput
{
    static readonly (Key Key, KeyboardKey Code)[] keys =
    [
        (Key.Backspace, KeyboardKey.Backspace), (Key.Tab, KeyboardKey.Tab), (Key.Return, KeyboardKey.Enter),
        (Key.Pause, KeyboardKey.Pause), (Key.Escape, KeyboardKey.Escape), (Key.Space, KeyboardKey.Space),
        (Key.Quote, KeyboardKey.Apostrophe), (Key.Comma, KeyboardKey.Comma), (Key.Minus, KeyboardKey.Minus),
        (Key.Period, KeyboardKey.Period), (Key.Slash, KeyboardKey.Slash), (Key.Semicolon, KeyboardKey.Semicolon),
        (Key.Equals, KeyboardKey.Equal), (Key.LeftBracket, KeyboardKey.LeftBracket), (Key.Backslash, KeyboardKey.Backslash),
        (Key.RightBracket, KeyboardKey.RightBracket), (Key.BackQuote, KeyboardKey.Grave), (Key.Delete, KeyboardKey.Delete),
        .. Row(Key.Alpha0, KeyboardKey.Zero, 10), .. Row(Key.A, KeyboardKey.A, 26), .. Row(Key.Keypad0, KeyboardKey.Kp0, 10),
        (Key.KeypadPeriod, KeyboardKey.KpDecimal), (Key.KeypadDivide, KeyboardKey.KpDivide),
        (Key.KeypadMultiply, KeyboardKey.KpMultiply), (Key.KeypadMinus, KeyboardKey.KpSubtract),
        (Key.KeypadPlus, KeyboardKey.KpAdd), (Key.KeypadEnter, KeyboardKey.KpEnter), (Key.KeypadEquals, KeyboardKey.KpEqual),
        (Key.UpArrow, KeyboardKey.Up), (Key.DownArrow, KeyboardKey.Down), (Key.RightArrow, KeyboardKey.Right), (Key.LeftArrow, KeyboardKey.Left),
        (Key.Insert, KeyboardKey.Insert), (Key.Home, KeyboardKey.Home), (Key.End, KeyboardKey.End),
        (Key.PageUp, KeyboardKey.PageUp), (Key.PageDown, KeyboardKey.PageDown), .. Row(Key.F1, KeyboardKey.F1, 15),
        (Key.Numlock, KeyboardKey.NumLock), (Key.CapsLock, KeyboardKey.CapsLock), (Key.ScrollLock, KeyboardKey.ScrollLock),
        (Key.RightShift, KeyboardKey.RightShift), (Key.LeftShift, KeyboardKey.LeftShift),
        (Key.RightControl, KeyboardKey.RightControl), (Key.LeftControl, KeyboardKey.LeftControl),
        (Key.RightAlt, KeyboardKey.RightAlt), (Key.LeftAlt, KeyboardKey.LeftAlt),
        (Key.RightMeta, KeyboardKey.RightSuper), (Key.LeftMeta, KeyboardKey.LeftSuper),
        (Key.Print, KeyboardKey.PrintScreen), (Key.Menu, KeyboardKey.KeyboardMenu),
    ];

    /// <summary>
    /// Refilled by each ReadKeys; a key queued twice between two polls counts once.
    /// </summary>
    static readonly HashSet<KeyboardKey> pressed = [];
    /// <summary>
    /// What Tell last left down, keys and mouse buttons alike.
    /// </summary>
    static readonly HashSet<Key> held = [];
    static Vector2 place;

    /// <summary>
    /// Pairs runs of neighbours, so both enums must number them in the same order without gaps:
    /// from Alpha0 and Zero, i = 3 gives Alpha3 and Three.
    /// </summary>
    static IEnumerable<(Key, KeyboardKey)> Row(Key first, KeyboardKey code, int count) =>
        Enumerable.Range(0, count).Select(i => (first + i, code + i));

    public static void Read()
    {
        ReadKeys();
        ReadMouse();
        // Made only once a character arrives. A code point above U+FFFF adds two chars.
        StringBuilder? typed = null;
        while (Raylib.GetCharPressed() is var character and > 0) (typed ??= new()).Append(char.ConvertFromUtf32(character));
        if (typed != null) Keyboard.Type(typed.ToString());
    }

    static void ReadKeys()
    {
        // Without this, presses from the last poll would be told again.
        pressed.Clear();
        while (Raylib.GetKeyPressed() is var code and > 0) pressed.Add((KeyboardKey)code);
        foreach ((Key key, KeyboardKey code) in keys)
        {
            // The library shows these as held for as long as their lock is on.
            bool isHeld = key is not (Key.CapsLock or Key.Numlock) && Raylib.IsKeyDown(code);
            Tell(key, isHeld, pressed.Contains(code));
            // Comes after Tell, so a new press is told before its repeat.
            if (Raylib.IsKeyPressedRepeat(code)) Keyboard.Repeat(key);
        }
    }

    static void ReadMouse()
    {
        uint held = 0;
        // Bit i stands for button i: buttons 0 and 2 down give binary 101.
        for (int i = 0; i <= (int)MouseButton.Back; i++) held |= Raylib.IsMouseButtonDown((MouseButton)i) ? 1u << i : 0;
        uint quick = QuickClicks.Take(held);
        for (int i = 0; i <= (int)MouseButton.Back; i++) Tell(Key.Mouse0 + i, (held >> i & 1) != 0, (quick >> i & 1) != 0);
        Vector2 fromTop = Raylib.GetMousePosition();
        // The library counts from the top, the engine from the bottom: in a window 1080 high, 100
        // from the top becomes 980.
        Vector2 now = new(fromTop.X, GameWindow.Size.Y - fromTop.Y);
        if (now != place) Mouse.MoveTo(place = now);
        Mouse.Turn(QuickClicks.AllNotches(Raylib.GetMouseWheelMoveV()));
    }

    /// <summary>Only changes are told, so that a scripted hand can press the same keys.</summary>
    /// <param name="wasPressed">It went down since the last poll, and perhaps up again, or up before it went down.</param>
    static void Tell(Key key, bool isHeld, bool wasPressed)
    {
        bool wasHeld = held.Contains(key);
        // The order of these three steps matters. Held before, pressed again and still down gives
        // release, press; the same but now up gives release, press, release; a quick tap from rest
        // gives press, release. A lock key is never held here, so it always takes the tap's way.
        if (wasHeld && (wasPressed || !isHeld)) Keyboard.Release(key);
        if (wasPressed || isHeld && !wasHeld) Keyboard.Press(key);
        if (!isHeld && wasPressed) Keyboard.Release(key);
        if (isHeld) held.Add(key);
        else held.Remove(key);
    }
}
