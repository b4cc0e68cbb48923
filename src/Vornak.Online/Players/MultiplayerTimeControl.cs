using Vornak.Game;

namespace Vornak.Online;

/// <summary>Time in a lobby is everybody's.</summary>
public static class MultiplayerTimeControl
{
    /// <summary>The game goes on for the others while this player looks at another window.</summary>
    public static void KeepMultiplayerActive()
    {
        if (GameWindow.HasFocus || !MultiplayerSession.IsInLobby) return;
        if (GameManager.main is { } game) game.paused = false;
        Time.Scale = 1;
    }
}
