using Vornak.Levels;
using Vornak.Player;

namespace Vornak.Online;

// The level begins again when the host says so. A client who asks for it only gives up his body.
public partial class LocalPlayerReplication
{
    /// <summary>In which the player pressed the key.</summary>
    static int restartFrame = -1;

    static void AttachRestart()
    {
        PlayerHooks.Frame.Attach(HookPlace.Restarts, start: static (ref call, _, ref _) =>
        {
            if (MultiplayerSession.IsGuest && GameManager.main is { paused: false } && call.Player.Pressed("Restart"))
            {
                restartFrame = Time.FrameNumber;
                KillLocalPlayer(PlayerDeathCause.SelfKill);
            }
            return true;
        });
        LevelHooks.LoadScene.Attach(HookPlace.Restarts, start: static (ref _, _, ref _) => restartFrame != Time.FrameNumber);
        GameHooks.Restart.Attach(HookPlace.Players, start: static (ref call, _, ref _) =>
        {
            if (!MultiplayerSession.IsGuest) return true;
            call.Game.UnPause();
            KillLocalPlayer(PlayerDeathCause.SelfKill);
            return false;
        });
    }
}
