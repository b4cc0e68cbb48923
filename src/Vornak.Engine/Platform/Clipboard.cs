using Raylib_cs;

namespace Vornak.Engine.Platform;

/// <summary>The system's clipboard, or without a window one of the game's own.</summary>
public static class Clipboard
{
    static string own = "";

    /// <summary>Empty when it holds no text.</summary>
    public static string Text
    {
        get => GameWindow.IsOpen ? Raylib.GetClipboardText_() ?? "" : own;
        set
        {
            own = value;
            if (GameWindow.IsOpen) Raylib.SetClipboardText(value);
        }
    }
}
