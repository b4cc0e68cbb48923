using Vornak.Player;

namespace Vornak.Online;

public partial class LocalPlayerReplication
{
    internal static void Attach()
    {
        AttachStart();
        AttachRestart();
        AttachMenu();
        // The dead have lives instead, and what others are is their own business.
        GameHooks.MayTakeBody.Wrap(may => () => may() && !MultiplayerSession.IsInLobby);
        PlayerHooks.BodyMouseOver.Attach(HookPlace.Players, start: static (ref call, _, ref _) =>
        {
            if (!MultiplayerSession.IsInLobby || !call.Player.died && !NetworkAvatarManager.IsRemoteAvatarBody(call.Body)) return true;
            call.Player.mouseOverText.Color = Engine.Graphics.Color.Clear;
            return false;
        });
        // Health that is low for long does not paint the screen red for long.
        PlayerHooks.BloodBarsStep.Attach(HookPlace.Players,
            start: static (ref call, _, ref handed) =>
            {
                if (MultiplayerSession.IsInLobby) (handed, call.Bars.constTreshold) = (call.Bars.constTreshold, float.NegativeInfinity);
                return true;
            },
            finalizer: static (ref call, error, ref handed) =>
            {
                if (handed is float threshold) call.Bars.constTreshold = threshold;
                return error;
            });
        PlayerHooks.Frame.Attach(HookPlace.Display, end: static (ref call, _, ref _) =>
        {
            if (MultiplayerSession.IsInLobby) Instance?.HideDeath(call.Player);
        });
    }

    /// <summary>Without a session the player has what he had before.</summary>
    protected override void Frame()
    {
        if (MultiplayerSession.IsActive) return;
        StopSpectating(PlayerScript.player);
        ForgetLives();
    }
}
