using Vornak.Engine.Input;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Online;
using Vornak.Player;
using Vornak.Tests.Session;

namespace Vornak.Tests.Players;

public sealed class TimeTests
{
    static TimeTests() => MultiplayerTimeControl.Attach();

    [Theory]
    [InlineData(false, true), InlineData(true, false)]
    public void Nobody_slows_time_in_a_lobby(bool isInLobby, bool isSlowed)
    {
        SceneLoader.PlayLevel(new Level { parts = [new(new(0, -1), 0, "Building/WhiteTile") { size = new(40, 2) }, new(new(0, 0.9f), 0, "Building/PlayerSpawn") { id = 1 }] }.Write());
        for (int i = 0; i < 1000 && SceneLoader.main!.isLoading; i++) Loop.RunFrame(0.02f);
        using Others others = new(1);
        LobbySettings settings = new() { ConnectionMode = ConnectionMode.Relay };
        if (isInLobby) MultiplayerSession.StartHost(new('l', 32), new('k', 32), others.Address, settings, settings.Parse(8), "Ann", 1);
        try
        {
            PlayerScript player = PlayerScript.player!;
            (player.slowmoBar, player.powerSwitchCooldown) = (5, -1);
            ScriptedInput.Tap(player.keys["Slowmo"]);
            for (int i = 0; i < 3; i++) Loop.RunFrame(0.02f);
            Assert.Equal(isSlowed, Time.Scale < 1);
            player.inSlowmo = false;
            ScreenFXManager.main!.slowmoTime = 2;
            for (int i = 0; i < 3; i++) Loop.RunFrame(0.02f);
            Assert.Equal(isSlowed, Time.Scale < 1);
        }
        finally { MultiplayerSession.Shutdown(); }
    }
}
