/*
 * Tries both ways to slow time, the player's own power and a screen effect, and expects them to
 * work only after the session is shut down.
 */
using Vornak.Engine.Input;
using Vornak.Engine.Scenes;
using Vornak.Online;
using Vornak.Player;

namespace Vornak.Tests.Players;

public sealed class TimeTests : MirrorGame
{
    [Theory]
    [InlineData(false, true), InlineData(true, false)]
    public void Nobody_slows_time_in_a_lobby(bool isInLobby, bool isSlowed)
    {
        Begin();
        if (!isInLobby) MultiplayerSession.Shutdown();
        PlayerScript player = PlayerScript.player!;
        (player.slowmoBar, player.powerSwitchCooldown) = (5, -1);
        ScriptedInput.Tap(player.keys["Slowmo"]);
        for (int i = 0; i < 3; i++) Loop.RunFrame(0.02f);
        Assert.Equal(isSlowed, Time.Scale < 1);
        // Ends the first way, so that only the screen effect is measured.
        player.inSlowmo = false;
        ScreenFXManager.main!.slowmoTime = 2;
        for (int i = 0; i < 3; i++) Loop.RunFrame(0.02f);
        Assert.Equal(isSlowed, Time.Scale < 1);
    }
}
