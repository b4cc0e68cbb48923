namespace Vornak.Input;

/// <summary>
/// Makes an object a window over the game: the pause menu, a chat line, a dialog. While any of them is active the pointer shows, in
/// whatever order they open and close.
/// </summary>
public sealed class Window : Component
{
    /// <summary>The last one to open lies uppermost.</summary>
    static readonly List<Window> open = [];

    /// <summary>The press that closes a window must not act on what lies below, whoever reads keys first.</summary>
    static int keysGivenBackIn = -1;

    int openedIn;

    /// <summary>
    /// While this one is open, keys, mouse buttons and wheel mean nothing to the game and to the windows below, and the player's body
    /// no longer turns to the pointer.
    /// </summary>
    public bool TakesKeys { get; set; }

    /// <summary>All the same these do what they always do: Escape, where the pause menu may open over the window.</summary>
    public Key[] LeavesKeys { get; set; } = [];

    /// <summary>It leaves no room for touch controls, which lie over all windows.</summary>
    public bool FillsScreen { get; set; }

    internal static bool IsScreenFilled => open.Exists(static w => w.FillsScreen);
    internal static bool IsAnyOpen => open.Count > 0;
    internal static bool HaveKeys => WithKeys != null || keysGivenBackIn == Time.FrameNumber;
    internal static bool Have(Key key) => keysGivenBackIn == Time.FrameNumber || WithKeys is { } window && !window.LeavesKeys.Contains(key);

    static Window? WithKeys => open.FindLast(static w => w.TakesKeys);

    /// <summary>The press that opened or closed a window is none of this one's own.</summary>
    bool MayRead => WithKeys == this && openedIn != Time.FrameNumber && keysGivenBackIn != Time.FrameNumber;

    // For whoever made a window that takes the keys.
    public bool GetKeyDown(Key key) => MayRead && QVInput.WentDown(key);
    public bool GetKey(Key key) => MayRead && QVInput.IsHeld(key);
    public Vector2 Wheel => MayRead ? Mouse.Wheel : Vector2.Zero;

    protected override void Enabled()
    {
        open.Add(this);
        openedIn = Time.FrameNumber;
    }

    protected override void Disabled()
    {
        open.Remove(this);
        if (TakesKeys) keysGivenBackIn = Time.FrameNumber;
    }
}
