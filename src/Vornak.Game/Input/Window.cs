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

    /// <summary>Keys, mouse buttons and wheel mean nothing to the game and to the windows below while this one is open.</summary>
    public bool TakesKeys { get; set; }

    internal static bool IsAnyOpen => open.Count > 0;
    internal static bool HaveKeys => WithKeys != null || keysGivenBackIn == Time.FrameNumber;

    static Window? WithKeys => open.FindLast(static w => w.TakesKeys);

    /// <summary>For whoever made a window that takes the keys. The press that opened it is none of its own.</summary>
    public bool GetKeyDown(Key key) =>
        WithKeys == this && openedIn != Time.FrameNumber && keysGivenBackIn != Time.FrameNumber && QVInput.WentDown(key);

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
