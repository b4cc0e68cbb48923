namespace Vornak.Engine.Input;

/// <summary>
/// Keys and mouse buttons as they stand in this frame. Whoever knows of a press or a release tells it at any time; it
/// counts from the start of the next frame on, where a press and a release since the last frame give both edges.
/// </summary>
public static class Keyboard
{
    [Flags]
    enum State : byte { Free = 0, Held = 1, WentDown = 2, WentUp = 4, Repeats = 8 }

    const int KeyNumbers = (int)Key.Mouse6 + 1;

    static readonly State[] now = new State[KeyNumbers], next = new State[KeyNumbers];
    static string typedNext = "";

    /// <summary>Every key there is, in the order of the numbers.</summary>
    public static IReadOnlyList<Key> All { get; } = [.. Enum.GetValues<Key>().Where(static k => k != Key.None)];

    public static bool Held(Key key) => Is(key, State.Held);
    public static bool WentDown(Key key) => Is(key, State.WentDown);
    public static bool WentUp(Key key) => Is(key, State.WentUp);

    /// <summary>Went down, or was held long enough to act again: for the editing keys of input fields.</summary>
    public static bool Strikes(Key key) => Is(key, State.WentDown | State.Repeats);

    /// <summary>Some key or mouse button went down.</summary>
    public static bool AnyWentDown { get; private set; }

    /// <summary>What was typed since the last frame, in the player's own layout.</summary>
    public static string Typed { get; private set; } = "";

    static bool Is(Key key, State state) => (uint)key < KeyNumbers && (now[(int)key] & state) != 0;

    internal static bool WillBeHeld(Key key) => (next[(int)key] & State.Held) != 0;

    internal static void Press(Key key)
    {
        if (!WillBeHeld(key)) next[(int)key] |= State.Held | State.WentDown;
    }

    internal static void Release(Key key)
    {
        if (WillBeHeld(key)) next[(int)key] = next[(int)key] & ~State.Held | State.WentUp;
    }

    internal static void ReleaseAll()
    {
        foreach (Key key in All) Release(key);
    }

    internal static void Repeat(Key key) => next[(int)key] |= State.Repeats;
    internal static void Type(string text) => typedNext += text;

    /// <summary>Another device takes the key for itself in this frame.</summary>
    internal static void Hide(Key key) => now[(int)key] = State.Free;

    internal static void BeginFrame()
    {
        AnyWentDown = false;
        for (int i = 0; i < KeyNumbers; i++)
        {
            now[i] = next[i];
            AnyWentDown |= (next[i] & State.WentDown) != 0;
            next[i] &= State.Held;
        }
        Typed = typedNext;
        typedNext = "";
    }
}
