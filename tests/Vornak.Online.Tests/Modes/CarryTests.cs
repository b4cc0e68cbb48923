/*
 * Plays the carrying of one player by another from three sides: a guest who is carried, a guest
 * who carries, and a host who judges what his guests claim. Packets are put in as if other peers
 * had sent them, Run lets the game go on, and the tests then read the bodies, the weapons or the
 * packet that went out. A guest only asks with a PlayerCarryPacket, and the tests let the host
 * answer with the same kind of packet before they expect the hold to begin or end. The sequence
 * number is shared with the base class and rises with each snapshot.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Net;
using Vornak.Online;
using Vornak.Tests.Players;

namespace Vornak.Tests.Modes;

public sealed class CarryTests : MirrorGame
{
    /// <summary>
    /// The number under which the host's packets address this guest; Third is one more peer in the
    /// test that plays the host.
    /// </summary>
    const ushort Me = 3, Third = 4;

    public CarryTests() => parts = [new PlayerCarrySystem()];

    /// <summary>The host stands beside this guest.</summary>
    BodyScript MeetHost()
    {
        // The lobby, its settings and the host's identity come before Mirror, because the body
        // returned at the end has to exist by then.
        BeginAsGuest();
        others.Tell(Host, new SettingsPacket { PvpEnabled = true });
        others.Send(Host, new IdentityPacket("Ann", "Enemies/BaseEnemy"));
        Mirror(Host);
        return NetworkAvatarManager.RemoteBodyForPeer(Host)!;
    }

    PlayerCarryPacket Told()
    {
        PacketReader fields = others.Expect(PacketType.PlayerCarry).Fields;
        return PlayerCarryPacket.Read(ref fields);
    }

    /// <summary>
    /// Puts control state, colliders, kinds of rigid body and drawing orders into one text, so that
    /// a single comparison before and after shows whether carrying has left anything changed. A
    /// limb without a collider or sprite gives an empty place and no exception.
    /// </summary>
    static string Feel(BodyScript body) => $"{body.controlState} {body.coll.IsActive} "
        + string.Join(' ', body.limbs.Select(static limb => $"{limb.Get<Collider>()?.Active} {limb.rb.Type} {limb.Get<SpriteRenderer>()?.Order}"));

    [Fact]
    public void Who_is_carried_lies_on_the_hip_and_walks_again_after_the_throw()
    {
        BodyScript host = MeetHost();
        string before = Feel(Own);
        // This guest's own standing pose serves as the host's snapshot, so only its places have to
        // be moved below.
        PlayerSnapshotPacket stands = LocalPlayerReplication.Serialize(++sequence, Own);
        others.Tell(Host, new PlayerCarryPacket(true, Host, Me));
        // Sixty steps of 0.02 make 1.2 seconds; in the last one the host is at 5.9 to the right
        // and 2.95 up.
        for (int i = 0; i < 60; i++)
        {
            // He runs past, and up.
            Vector2 way = new(0.1f * i, 0.05f * i);
            // Body, arms and limbs are all shifted by the same way, or the host's body would be
            // torn apart. Each snapshot needs a higher sequence number than the one before.
            others.Send(Host, stands with
            {
                Sequence = ++sequence, Body = Moved(stands.Body, way), ArmsTransform = Moved(stands.ArmsTransform, way),
                Limbs = [.. stands.Limbs.Select(limb => new PlayerSnapshotLimbState(Moved(limb.Body, way)))]
            });
            Thread.Sleep(1);
            Run(0.02f);
            // The first five steps are left for taking hold and are not measured.
            if (i < 5) continue;
            Assert.InRange(Vector2.Distance(Own.mainTorso.Transform.Position, host.mainTorso.Transform.Position - new Vector2(0, 0.15f)), 0, 0.01f);
            // Tuples of angles would have to match exactly, so the comparer allows each of the
            // three to be off by less than 1.
            Assert.Equal((80, 80, 33), (Own.mainTorso.Transform.Angle, Own.limbs[BodyScript.Chest].Transform.Angle, Own.headTransform.Angle), (a, b) =>
                MathF.Abs(a.Item1 - b.Item1) < 1 && MathF.Abs(a.Item2 - b.Item2) < 1 && MathF.Abs(a.Item3 - b.Item3) < 1);
        }
        // Jumping while carried only sends a request to end it, with carrier and carried in the
        // same order as at the start.
        ScriptedInput.Tap(Key.Space);
        Run(0.04f);
        Assert.Equal(new PlayerCarryPacket(false, Host, Me), Told());

        others.Tell(Host, new PlayerCarryPacket(false, Host, Me, new(6, 0)));
        Run(0.1f);
        Assert.InRange(Own.mainTorso.Velocity.X, 3, 7);
        // News that the end has overtaken.
        others.Tell(Host, new PlayerCarryPacket(true, Host, Me));
        Run(8);
        Assert.Equal(before, Feel(Own));
        float place = Own.Transform.Position.X;
        // Equal states do not prove that he obeys the keys, so he also has to walk some way.
        ScriptedInput.Hold(Key.D);
        Run(0.5f);
        ScriptedInput.Release(Key.D);
        Assert.InRange(Own.Transform.Position.X - place, 1, 5);

        others.Tell(Host, new PlayerCarryPacket(true, Host, Me));
        Run(0.1f);
        // A throw of 1000 must come out bounded: the speed stays between 50 and 61, while the
        // throw of 6 above gave 3 to 7.
        others.Tell(Host, new PlayerCarryPacket(false, Host, Me, new(1000, 0)));
        Run(0.06f);
        Assert.InRange(Own.mainTorso.Velocity.X, 50, 61);

        static PlayerSnapshotPose Moved(PlayerSnapshotPose pose, Vector2 way) => new(pose.X + way.X, pose.Y + way.Y, pose.Rotation);
    }

    [Fact]
    public void Nobody_carries_himself_whatever_a_host_says()
    {
        MeetHost();
        // Carrier and carried are the same number here, and it comes from the host, whose word
        // otherwise decides.
        others.Tell(Host, new PlayerCarryPacket(true, Me, Me));
        Run(0.1f);
        Assert.Equal(RagdollState.FullControl, Own.controlState);
    }

    [Fact]
    public void Nobody_is_offered_to_be_carried_in_the_pause_menu_or_over_the_results()
    {
        BodyScript host = MeetHost();
        new SceneObject("Hud").Add<MultiplayerHud>();
        // The offer is checked again between the two refusals, so that the last one can come only
        // from the finished mission and not from the pause.
        Assert.True(IsOffered());
        GameManager.main.paused = true;
        Assert.False(IsOffered());
        GameManager.main.paused = false;
        Assert.True(IsOffered());
        MissionManager.main!.finished = true;
        Assert.False(IsOffered());

        bool IsOffered()
        {
            // The camera still moves.
            for (int i = 0; i < 5; i++)
            {
                // The chest's place on the screen changes with the camera, so the pointer is set
                // anew before each step.
                ScriptedInput.Point(Camera.Main!.WorldToScreen(host.limbs[BodyScript.Chest].Transform.Position));
                Run(0.02f);
            }
            return Find.All<Label>().Any(static label => label.Text == "Press C to carry player");
        }
    }

    [Fact]
    public void Who_carries_has_no_hands_free_until_he_throws()
    {
        BodyScript host = MeetHost();
        string before = Feel(host);
        // With a pistol in hand at the start, both losing it and getting it back can be seen.
        Own.Arm(Resources.Load<Weapons.WeaponPreset>("Weapons/Pistol")!);
        ScriptedInput.Point(Camera.Main!.WorldToScreen(host.limbs[BodyScript.Chest].Transform.Position));
        ScriptedInput.Tap(Key.C);
        Run(0.04f);
        Assert.Equal(new PlayerCarryPacket(true, Me, Host), Told());
        // He keeps running to the right, since the throw is measured by his speed at the end.
        ScriptedInput.Hold(Key.D);
        PlayerSnapshotPacket stands = LocalPlayerReplication.Serialize(++sequence, host);
        // The host's snapshots keep saying that he stands where he was. His consent comes at step
        // 15, and from step 21 on his body must follow the carrier in spite of them.
        for (int i = 0; i < 40; i++)
        {
            others.Send(Host, stands with { Sequence = ++sequence });
            Thread.Sleep(1);
            Run(0.02f);
            if (i == 15) others.Tell(Host, new PlayerCarryPacket(true, Me, Host));
            if (i > 20) Assert.InRange(Vector2.Distance(host.mainTorso.Transform.Position, Own.mainTorso.Transform.Position - new Vector2(0, 0.15f)), 0, 0.01f);
        }
        // Choosing a weapon must do nothing while the hands are full.
        Own.ChangeWeapon(0);
        Assert.True(Own.unarmed);
        Assert.False(NetworkAvatarManager.MayHurt(Host, Me));
        float speed = Own.rb.Velocity.X;
        ScriptedInput.Tap(Key.C);
        Run(0.04f);
        // The throw takes one and a half times the carrier's own speed: running at 4 would give 6,
        // with 0.5 allowed either way.
        Assert.Equal(1.5f * speed, Told().Throw!.Value.X, 0.5f);
        // The hands are looked at only after the host has confirmed the end.
        others.Tell(Host, new PlayerCarryPacket(false, Me, Host, Vector2.Zero));
        Run(0.1f);
        Assert.True(NetworkAvatarManager.MayHurt(Host, Me));
        Assert.Equal((false, "Pistol", before), (Own.unarmed, Own.weapon.stats.name, Feel(host)));
    }

    [Fact]
    public void A_host_lets_nobody_be_pulled_across_the_level_or_be_held_by_who_has_gone()
    {
        Begin();
        Join(Mirrored);
        Mirror();
        Join(Third);
        Mirror(Third);
        BodyScript carried = NetworkAvatarManager.RemoteBodyForPeer(Third)!;
        PlayerSnapshotPacket near = LocalPlayerReplication.Serialize(++sequence, Own);
        Stand(Third, 5);
        // Refused in turn: a player five units away, a claim made for somebody else, carrying
        // oneself, a peer who does not exist, and a throw where nobody is carried.
        foreach ((ushort sender, PlayerCarryPacket forged) in ((ushort, PlayerCarryPacket)[])
        [
            (Mirrored, new(true, Mirrored, Third)), (Mirrored, new(true, Third, Host)), (Mirrored, new(true, Mirrored, Mirrored)), (Mirrored, new(true, Mirrored, 77)),
            (Mirrored, new(false, Third, Host, new(50, 0)))
        ]) others.Tell(sender, forged);
        Run(0.1f);
        // The chain is null only if all three have no carrier.
        Assert.Null(PlayerCarrySystem.CarrierOf(Third) ?? PlayerCarrySystem.CarrierOf(Host) ?? PlayerCarrySystem.CarrierOf(Mirrored));

        // The claim refused above at a distance of 5 is accepted at 1.
        Stand(Third, 1);
        others.Tell(Mirrored, new PlayerCarryPacket(true, Mirrored, Third));
        Run(0.1f);
        Assert.Equal(Puppet, PlayerCarrySystem.CarrierOf(Third));
        Assert.False(carried.coll.Active);
        // He wants to get off, and the carrier says nothing to that.
        others.Tell(Third, new PlayerCarryPacket(false, Mirrored, Third));
        // The wish to get off is granted without the carrier after a while: he is still held after
        // two seconds and free after three.
        Run(2);
        Assert.NotNull(PlayerCarrySystem.CarrierOf(Third));
        Run(1);
        Assert.Null(PlayerCarrySystem.CarrierOf(Third));

        others.Tell(Mirrored, new PlayerCarryPacket(true, Mirrored, Third));
        Run(0.1f);
        Assert.NotNull(PlayerCarrySystem.CarrierOf(Third));
        // With the carrier gone nobody could send the end, so the host has to let the carried
        // player go and switch his collider on again.
        MultiplayerSession.KickPeer(Mirrored, "");
        Run(0.1f);
        Assert.Null(PlayerCarrySystem.CarrierOf(Third));
        Assert.True(carried.coll.Active);

        void Stand(ushort id, float aside)
        {
            // Only the body's place changes, measured from where the host stood; the half second
            // lets the mirrored body get there.
            others.Tell(id, near with { Sequence = ++sequence, Body = new(near.Body.X + aside, near.Body.Y, 0) });
            Run(0.5f);
        }
    }
}
