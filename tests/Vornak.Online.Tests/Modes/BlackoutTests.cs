/*
 * Checks the blackout rule: darkness lasts as long as the session has it, headlamp states are
 * passed on by the host, and only what the own lamp reaches is visible. The host keeps one state
 * per player with a rising number, takes it only from its owner, and tells it to whoever joins
 * later. Two tests run as host through BeginInTheDark; the last is a guest who gets both blackout
 * and prop hunt from the host's settings.
 */
using System.Numerics;
using Vornak.Engine.Graphics;
using Vornak.Engine.Scenes;
using Vornak.Net;
using Vornak.Online;
using Vornak.Tests.Players;

namespace Vornak.Tests.Modes;

public sealed class BlackoutTests : MirrorGame
{
    /// <summary>
    /// Rules and parts have to be in place before Begin, and the frames after it let the darkness
    /// set in.
    /// </summary>
    void BeginInTheDark()
    {
        rules.Blackout = true;
        parts = [new BlackoutRule()];
        Begin();
        Run(0.04f);
    }

    /// <summary>
    /// Packets to other players or about other lamps are dropped on the way, so calls must follow
    /// the order in which the packets were sent.
    /// </summary>
    HeadlampPacket TellsOf(ushort owner, ushort to)
    {
        while (true)
        {
            (ushort target, PacketReader fields) = others.Expect(PacketType.Headlamp);
            if (target == to && HeadlampPacket.Read(ref fields) is var told && told.OwnerId == owner) return told;
        }
    }

    [Fact]
    public void Whoever_comes_later_sees_which_headlamps_are_off_and_nobody_switches_those_of_others()
    {
        BeginInTheDark();
        Join(2);
        Join(3);
        others.Tell(2, new HeadlampPacket(2, false, 5));
        // Player 3 speaks for the lamp of player 2, which is ignored despite the higher number.
        // The two packets after it come from the owner but carry 4 and 0, which are older than 5.
        others.Tell(3, new HeadlampPacket(2, true, 6));
        others.Tell(2, new HeadlampPacket(2, true, 4));
        others.Tell(2, new HeadlampPacket(2, true, 0));
        Run(0.04f);
        Join(4);
        Run(0.04f);
        Assert.Equal(new(2, false, 5), TellsOf(2, to: 4));

        // The next one with his number has a lamp of his own.
        others.Tell(2, DisconnectPacket.ClientClosed());
        Run(0.04f);
        Join(2);
        Run(0.04f);
        // Leaving clears the old state, so the lamp is on again with number 0. Otherwise the 1
        // sent next would lose against the former 5.
        Assert.Equal(new(2, true, 0), TellsOf(2, to: 4));
        others.Tell(2, new HeadlampPacket(2, false, 1));
        Run(0.04f);
        Assert.Equal(new(2, false, 1), TellsOf(2, to: 4));
    }

    [Fact]
    public void The_dark_begins_and_ends_with_its_rule_and_shows_only_what_the_own_headlamp_does()
    {
        BeginInTheDark();
        Assert.True(Darkness.IsOn && !Darkness.SparesLamps);
        Join(Mirrored);
        Mirror();
        Vector2 own = Own.Transform.Position;
        bool looksRight = Own.headTransform.DirectionToWorld(Vector2.UnitX).X > 0;
        // Distances count along the line of sight: 5 ahead is lit, 5 behind is not, and 14 ahead
        // is too far. They are turned round if the player looks left.
        foreach ((float distance, bool isSeen) in new[] { (5f, true), (-5f, false), (14f, false) })
        {
            Puppet!.Transform.Position = own + new Vector2(looksRight ? distance : -distance, 0);
            Assert.Equal(isSeen, BlackoutRule.IsVisible(Puppet));
        }
        // The end of the session must also end the darkness, make everything visible again and
        // remove the lamps.
        MultiplayerSession.Shutdown();
        Run(0.04f);
        Assert.False(Darkness.IsOn);
        Assert.True(BlackoutRule.IsVisible(Own));
        Assert.DoesNotContain(Find.All<PointLight>(includeInactive: true), static light => light.Owner.Name == "Headlamp");
    }

    /// <summary>
    /// If the guest himself is the prop, he sees his own lamp and the host's, which makes two. If
    /// the host is the prop, his lamp would give him away, so only the guest's own remains.
    /// </summary>
    [Theory]
    [InlineData(true, 2)]
    [InlineData(false, 1)]
    public void The_lamp_of_who_hides_as_a_thing_shines_for_him_alone(bool isHiding, int lamps)
    {
        parts = [new PropHuntSystem(), new BlackoutRule()];
        BeginAsGuest();
        ushort own = MultiplayerSession.LocalPeerId, prop = isHiding ? own : Host;
        others.Tell(Host, new SettingsPacket { PropHunt = true, BlackoutEnabled = true });
        others.Send(Host, new IdentityPacket("Ann", "Enemies/BaseEnemy"));
        Mirror(Host);
        others.Tell(Host, new PropHuntPacket(MultiplayerSession.CurrentSceneEpoch, 1, PropHuntAction.State, 0, PropHuntPhase.Hunting, 100, [(prop, "Crate")], [own, Host],
            [isHiding ? Host : own]));
        Run(0.1f);
        // Without includeInactive only the lamps that are active in the guest's own scene are
        // counted.
        Assert.Equal(lamps, Find.All<PointLight>().Count(static light => light.Owner.Name == "Headlamp"));
    }
}
