/*
 * Plays through what the online display tells a player: a host that is too slow, things that can
 * be used again, and room made for the chat. MirrorGame sets up the lobby, and "others" speaks for
 * the remote players by sending packets. The tests then run frames and search the labels on the
 * screen.
 */
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Scenes;
using Vornak.Levels;
using Vornak.Net;
using Vornak.Online;
using Vornak.Player;
using Vornak.Tests.Players;
using Vornak.World;

namespace Vornak.Tests.Hud;

public sealed class DisplayTests : MirrorGame
{
    [Fact]
    public void A_host_who_cannot_keep_up_is_reported_after_a_while_and_until_he_can()
    {
        BeginAsGuest();
        SceneObject plugin = new("Hud");
        plugin.Add<MultiplayerHud>();
        HostSpeed speed = plugin.Add<HostSpeed>();
        Tell(15);
        // The 4.5 seconds are still within the patience of HostSpeed and one more second is beyond
        // it, so its wait lies between the two. A good report ends the warning at once.
        Run(4.5f);
        Assert.Equal((false, 0), (speed.IsTooSlow, Warnings()));
        Run(1);
        Assert.Equal((true, 1), (speed.IsTooSlow, Warnings()));
        Tell(60);
        Assert.Equal((false, 0), (speed.IsTooSlow, Warnings()));
        Tell(30);
        Run(4.5f);
        Assert.False(speed.IsTooSlow);

        void Tell(ushort framesPerSecond)
        {
            // Two frames are enough for the packet to arrive and be acted on.
            others.Tell(Host, new HostFpsPacket(framesPerSecond));
            Run(0.04f);
        }

        static int Warnings() => Find.All<Label>().Count(static label => label.Text.Contains("The host cannot"));
    }

    [Fact]
    public void A_button_or_zone_that_was_used_says_that_it_can_be_used_again()
    {
        // The two stand 20 apart, so that at 0 the player is out of reach of both.
        Begin(new(new(10, 1.2f), 0, "Building/Button") { id = 2, activId = 1 }, new(new(-10, 1.5f), 0, "Building/Triggers/ActivateZone") { id = 3, size = new(3, 3) });
        new SceneObject("Hud").Add<MultiplayerHud>();
        Join(Mirrored);
        Go(10);
        Assert.False(IsSaid());
        ScriptedInput.Tap(Key.E);
        Run(0.1f);
        Assert.True(IsSaid());
        Go(-10);
        Assert.False(IsSaid());
        // A zone is used by walking in, so the first visit only sets it off. He has to leave and
        // return before the offer appears.
        Go(0);
        Go(-10);
        Assert.True(IsSaid());
        Go(0);
        Assert.False(IsSaid());
    }

    /// <summary>Some zones wait for enemies.</summary>
    [Fact]
    public void A_guest_is_offered_only_a_zone_that_has_answered()
    {
        BeginAsGuest(new LevelPart(new(-10, 1.5f), 0, "Building/Triggers/ActivateZone") { id = 3, size = new(3, 3) });
        new SceneObject("Hud").Add<MultiplayerHud>();
        Run(0.1f);
        Go(-10);
        Assert.False(IsSaid());
        WorldReplication world = WorldReplication.Instance!;
        // Peers name a world object by its wire ID, so the local component is translated before
        // the host's packet can speak of this zone.
        ulong zone = world.WireId(world.ComponentId(Find.All<ActivateZoneScript>().Single()));
        others.Send(Host, new WorldEnvironmentPacket(1, new(0, -25), [new(zone, false, 1)], [], 0, 0, 0, -1, -1, [], []));
        Until(IsSaid);
    }

    static void Go(float x)
    {
        NetworkAvatarManager.Teleport(Own, new(x, 1));
        Run(0.3f);
    }

    static bool IsSaid() => Find.All<Label>().Any(static label => label.Text == "PRESS [USE] TO REACTIVATE");

    [Fact]
    public void Nothing_shows_slow_motion_in_a_lobby_and_the_lungs_leave_room_for_the_chat()
    {
        parts = [new OwnDisplay()];
        Begin();
        PlayerScript player = PlayerScript.player!;
        // Read before further frames run, because OwnDisplay then lifts the lungs by more than
        // 100. The end of the lobby must bring back exactly this value.
        float lungs = player.lungVerticalPos;
        Run(0.1f);
        Assert.False(player.slowmoText.Owner.IsActive);
        Assert.True(player.lungVerticalPos > lungs + 100);
        MultiplayerSession.Shutdown();
        Run(0.1f);
        Assert.Equal((true, lungs), (player.slowmoText.Owner.IsActive, player.lungVerticalPos));
    }
}
