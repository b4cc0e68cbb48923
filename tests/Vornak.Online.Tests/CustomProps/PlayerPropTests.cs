/*
 * Tests props that act on players, with the game as host, as guest or alone. The base class
 * supplies the session: Begin or BeginAsGuest starts a level, Join and Mirror bring in a second
 * player, and the field others sends packets in the name of other peers and reads what the game
 * sends them. Packets are read in the order of sending, so tests that wait for a certain one skip
 * the rest in a loop. Own is the body of the local player.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Input;
using Vornak.Engine.Scenes;
using Vornak.Levels;
using Vornak.Net;
using Vornak.Online;
using Vornak.Tests.Players;
using Vornak.World;
using static Vornak.Tests.CustomProps.PropLevels;

namespace Vornak.Tests.CustomProps;

/// <summary>What props do for players, alone and in company.</summary>
public sealed class PlayerPropTests : MirrorGame
{
    /// <summary>
    /// The tap takes effect only in frames that run after it, so the short run belongs to the key
    /// press.
    /// </summary>
    static void PressUse()
    {
        ScriptedInput.Tap(Key.E);
        Run(0.1f);
    }

    [Fact]
    public void Who_is_second_at_a_station_gets_nothing_and_who_comes_later_sees_how_long_it_needs()
    {
        // The box stands 30 away, out of reach, so the use key can only mean the station.
        Begin(Prop("MedicalStation", ("Cooldown", 20)).At(0.5f, 1), Prop("AmmoBox", ("Amount", 7)).At(30, 1));
        Join(Mirrored);
        Mirror();
        StationRuntime station = StationRuntime.All[0];
        Own.health = 20;
        PressUse();
        Assert.InRange(Own.health, Own.maxHealth - 1, Own.maxHealth);
        (_, PacketReader fields) = others.Expect(PacketType.WorldInteraction);
        WorldInteractionPacket used = WorldInteractionPacket.Read(ref fields);
        // WeaponSlot carries the peer who used the station, and Damage the seconds until it is
        // ready again.
        Assert.Equal((InteractionType.StationUsed, Host, true, 1, 20), (used.InteractionType, (ushort)used.WeaponSlot, used.Manual, used.PreviousAmmo, used.Damage));
        // The mirrored player asks for the same station while it is still cooling down.
        others.Tell(Mirrored, new WorldInteractionPacket(InteractionType.StationUse, used.TargetId));
        Run(2);
        others.Tell(Mirrored, new WorldInteractionPacket(InteractionType.WorldHistoryRequest));
        Run(0.1f);
        WorldInteractionPacket known;
        do
        {
            (_, fields) = others.Expect(PacketType.WorldInteraction);
            known = WorldInteractionPacket.Read(ref fields);
        }
        while (known.InteractionType != InteractionType.StationUsed);
        // Had the second use been granted, a packet naming the mirrored player would have come
        // first and failed here. The answer to the history request names nobody.
        Assert.Equal((0, false, 1), (known.WeaponSlot, known.Manual, known.PreviousAmmo));
        // A little over 2 of the 20 seconds are gone, so the rest that is told must have shrunk as
        // well.
        Assert.InRange(known.Damage, 10, 18);
    }

    /// <summary>Levels are written by other programs and by hand, too.</summary>
    [Theory]
    [InlineData("-50", 100, 101)]
    [InlineData("50", int.MaxValue - 9, int.MaxValue)]
    public void A_box_never_takes_cartridges(string amount, int before, int after)
    {
        LevelPart box = Prop("AmmoBox", ("Amount", 7)).At(0.5f, 1);
        // The data of the prop is JSON inside a JSON string, so its quotes are escaped. Replacing
        // the text gets the value into the level without passing through the field that would
        // write it.
        box.team = box.team.Replace("""amount\":7""", $"""amount\":{amount}""");
        Play(box);
        Own.ammoAmount[0] = before;
        PressUse();
        // A negative amount still gives one cartridge, 100 to 101, and a sum beyond the largest
        // int stops there instead of wrapping to a negative number.
        Assert.Equal(after, Own.ammoAmount[0]);
    }

    [Fact]
    public void Whoever_leaves_the_lobby_finds_doors_as_they_were()
    {
        LevelPart door = new(new(10, 2), 0, "Building/Door") { id = 5, size = new(1, 4), force = new(10, 6), activId = 5 };
        BeginAsGuest(door, Prop("Logic/NOT", ("Output", 5)));
        Run(0.5f);
        bool isClosed = Find.First<DoorScript>()!.followingFirstPoint;
        // The gate without input holds number 5 high, and leaving the session must not let that
        // move the door.
        MultiplayerSession.Shutdown();
        Run(2);
        Assert.Equal(isClosed, Find.First<DoorScript>()!.followingFirstPoint);
        // Shows that the door still answers its number; otherwise a door that cannot move would
        // pass the check above too.
        Activation.Send(5);
        Assert.NotEqual(isClosed, Find.First<DoorScript>()!.followingFirstPoint);
    }

    [Fact]
    public void A_guest_is_healed_when_the_host_says_so_and_once()
    {
        BeginAsGuest(Prop("MedicalStation").At(0.5f, 1));
        Own.health = 20;
        PressUse();
        // Still hurt: a guest only asks, and the healing waits for the host's answer.
        Assert.InRange(Own.health, 19, 30);
        (ushort to, PacketReader fields) = others.Expect(PacketType.WorldInteraction);
        WorldInteractionPacket asked = WorldInteractionPacket.Read(ref fields);
        while (asked.InteractionType == InteractionType.WorldHistoryRequest)
        {
            (to, fields) = others.Expect(PacketType.WorldInteraction);
            asked = WorldInteractionPacket.Read(ref fields);
        }
        Assert.Equal((Host, InteractionType.StationUse), (to, asked.InteractionType));
        WorldInteractionPacket used = new(InteractionType.StationUsed, asked.TargetId) { WeaponSlot = MultiplayerSession.LocalPeerId, Manual = true, PreviousAmmo = 1, Damage = 30 };
        others.Send(Host, used);
        Until(static () => Own.health > 50);
        Own.health = 20;
        // The same packet a second time, with the health set back, must not heal again.
        others.Send(Host, used);
        // Nothing is supposed to happen, so there is no condition to wait for; the pause gives the
        // packet real time to arrive.
        Thread.Sleep(50);
        Run(0.5f);
        Assert.InRange(Own.health, 19, 30);
    }

    /// <summary>In a fight, the pictures of others are of a team of their own.</summary>
    [Fact]
    public void A_detector_for_the_players_team_counts_guests_too()
    {
        rules.Pvp = true;
        Begin(Prop("PlayerDetector", ("Out Enter", 1), ("Team", BodyScript.PlayersTeam)).At(0, 1, 6, 4), Prop("Message", ("Activation ID", 1), ("Message", "came")));
        Join(Mirrored);
        Mirror();
        int came = 0;
        while (MultiplayerSession.TryTakeChat(out _, out _, out string line)) came += line == "came" ? 1 : 0;
        // One message for the own body and one for the picture of the guest.
        Assert.Equal(2, came);
    }

    [Fact]
    public void Nobody_is_hurt_by_others_in_a_zone_until_it_is_switched_off()
    {
        rules.Pvp = true;
        Begin(Prop("NoPvpZone", ("Activation ID", 4)).At(0, 1, 6, 4));
        Join(Mirrored);
        Mirror();
        Assert.False(NetworkAvatarManager.MayHurt(Mirrored, Host));
        Own.Transform.Position += new Vector2(20, 0);
        Run(0.1f);
        // The place of the second one named decides: the host has left the zone and can be hurt,
        // the mirrored player is still inside and cannot.
        Assert.Equal((true, false), (NetworkAvatarManager.MayHurt(Mirrored, Host), NetworkAvatarManager.MayHurt(Host, Mirrored)));
        Activation.Send(4);
        Assert.True(NetworkAvatarManager.MayHurt(Host, Mirrored));
        Run(0.5f);
        WorldEnvironmentPacket told;
        do
        {
            // Packets sent before the switch may list no zones, so reading goes on until one names
            // a disabled zone.
            PacketReader fields = others.Expect(PacketType.WorldEnvironment).Fields;
            told = WorldEnvironmentPacket.Read(ref fields);
        }
        while (told.DisabledNoPvpZones.Length == 0);
    }
}
