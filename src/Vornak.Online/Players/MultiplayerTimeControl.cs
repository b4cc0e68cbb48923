using Vornak.Player;

namespace Vornak.Online;

/// <summary>Time in a lobby is everybody's: nobody slows or stops it.</summary>
public static class MultiplayerTimeControl
{
    public static void Attach()
    {
        PlayerHooks.MaySlowTime.Wrap(static may => () => !MultiplayerSession.IsInLobby && may());
        PlayerHooks.Frame.Attach(HookPlace.Time, static (ref call, _, ref _) =>
        {
            // With nothing saved up the key does nothing, and slow motion from before ends.
            if (MultiplayerSession.IsInLobby) call.Player.slowmoBar = 0;
            return true;
        });
        CameraHooks.ScreenFrame.Attach(HookPlace.Time, static (ref call, _, ref _) =>
        {
            if (MultiplayerSession.IsInLobby) call.Effects.slowmoTime = call.Effects.fullStopTime = 0;
            return true;
        });
    }

    /// <summary>The game goes on for the others while this player looks at another window.</summary>
    public static void KeepMultiplayerActive()
    {
        if (GameWindow.HasFocus || !MultiplayerSession.IsInLobby) return;
        if (GameManager.main is { } game) game.paused = false;
        Time.Scale = 1;
    }
}
