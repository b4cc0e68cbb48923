/*
 * Tests the observer and the fading of one creature in a game with several players. The observer
 * tests call him by a packet or a direct call, let time run, and look at whom he follows, whom he
 * kills and what is left when the session ends. The last test compares how visible a body and its
 * weapon are with and without PvP.
 */
using System.Numerics;
using Vornak.Core;
using Vornak.Engine.Graphics;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Net;
using Vornak.Online;
using Vornak.Player;
using Vornak.Tests.Players;

namespace Vornak.Tests.Modes;

/// <summary>Hidden modes and abilities of some creatures, as they are among players.</summary>
public sealed class SpecialTests : MirrorGame
{
    [Fact]
    public void The_observer_of_a_lobby_goes_to_whoever_is_nearest_and_ends_nobodys_game()
    {
        parts = [new ObserverSystem()];
        Begin();
        Join(Mirrored);
        Mirror();
        others.Tell(Mirrored, new ObserverEventPacket());
        Run(0.04f);
        PlayerScript player = PlayerScript.player!;
        Assert.True(player.observed && player.observer.Owner.IsActive);
        others.Expect(PacketType.Observer);
        // Moves the host ten units off, so that the puppet is the nearer one and the observer has
        // to choose him.
        Own.rb.Position += new Vector2(10, 0);
        Run(5);
        Assert.InRange(player.observer.Position.Y - Puppet!.Transform.Position.Y, 3, 7);
        Run(2.5f);
        // The guest's death is sent to him as a packet, while the host lives on.
        Assert.Equal(Mirrored, others.Expect(PacketType.ObserverKill).Target);
        Assert.True(Own.isAlive);

        // The next one.
        Puppet.isAlive = false;
        // With the puppet dead, the host is the only one left to go to.
        Run(4);
        Assert.False(Own.isAlive);
        Assert.Equal(PlayerDeathCause.Observer, NetworkAvatarManager.DeathCauseFor(Own));
    }

    [Fact]
    public void Who_leaves_a_lobby_leaves_its_observer_behind()
    {
        parts = [new ObserverSystem()];
        BeginAsGuest();
        others.Tell(Host, new SettingsPacket { AllowObserver = true });
        Run(0.04f);
        others.Tell(Host, new ObserverStatePacket(3, 4, 0, true));
        Run(0.04f);
        PlayerScript player = PlayerScript.player!;
        Assert.Equal((true, false), (player.observed, player.mainCanvas.IsActive));
        bool hasQuit = false;
        Action quit = EngineCalls.Quit.Call;
        // Quitting for real would end the test run, so the call is swapped for one that only notes
        // it. The old one is put back below.
        EngineCalls.Quit.Wrap(_ => () => hasQuit = true);
        MultiplayerSession.Shutdown();
        Run(3);
        EngineCalls.Quit.Wrap(_ => quit);
        // The level begins again.
        Assert.NotSame(player, player = PlayerScript.player!);
        // The player was fetched anew in the line above, whose first argument was still the old
        // one. These checks are about the new level.
        Assert.Equal((false, false, true), (hasQuit, player.observer.Owner.IsActive, player.mainCanvas.IsActive));
        GameManager.main.pauseCooldown = -1;
        GameManager.main.Pause();
        Assert.True(GameManager.main.paused);
    }

    [Fact]
    public void Nobody_calls_the_observer_where_the_host_does_not_want_him()
    {
        rules.AllowObserver = false;
        parts = [new ObserverSystem()];
        Begin();
        // Both ways are tried: the host's own call, and the packet of a guest who has said hello.
        PlayerScript.player!.Observify();
        others.Tell(Mirrored, new HelloPacket("Ben"));
        others.Tell(Mirrored, new ObserverEventPacket());
        Run(0.04f);
        Assert.False(PlayerScript.player.observed);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_fades_from_sight_takes_his_weapons_along_where_players_fight(bool pvp)
    {
        Settings.SetText("charPrefab", "Enemies/CarverEnemy");
        rules.Pvp = pvp;
        Begin();
        SpriteRenderer gun = Own.weapon.Get<SpriteRenderer>()!;
        // He stands still for five seconds. With PvP he and his gun are then unseen, without it
        // both stay visible.
        Run(5);
        Assert.Equal(pvp ? 0 : 1, gun.Color.A, 0.01f);
        Assert.Equal(pvp ? 0 : 1, VoyagerBody.PvpVoyagerVisibility(Own), 0.01f);
        // Three seconds of running bring the gun back to sight. The speed is set in each step so
        // that nothing can slow him down.
        for (int i = 0; i < 150; i++)
        {
            Own.rb.Velocity = new(8, 0);
            Run(0.02f);
        }
        Assert.Equal(1, gun.Color.A, 0.01f);
    }
}
