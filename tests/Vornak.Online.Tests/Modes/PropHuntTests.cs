/*
 * Plays prop hunt rounds over a simulated network, where scripted peers send packets and the real
 * game answers. Most tests call BeginRound, which joins as a guest and has the scripted host
 * announce settings, his identity and a round in which one of the two is the prop. The two tests
 * with Begin turn this round: there the local game is the host, and PropHuntSystem deals out the
 * roles itself. Packets go in through others, Run lets game time pass, and then the test reads the
 * local body, its disguise or the next packets sent. Those packets are taken in order, so the
 * order of the checks matters.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.Levels;
using Vornak.Net;
using Vornak.Online;
using Vornak.Tests.Players;
using Vornak.World;

namespace Vornak.Tests.Modes;

public sealed class PropHuntTests : MirrorGame
{
    static ushort Me => MultiplayerSession.LocalPeerId;

    /// <summary>
    /// Number of the latest round state, raised before each is sent, so the first carries 1 and a
    /// later state is higher than the one before.
    /// </summary>
    uint told;

    /// <summary>As a guest, who hides as that or seeks.</summary>
    void BeginRound(string? thing, PropHuntPhase phase, params LevelPart[] level)
    {
        // The systems under test are set before the session begins, here as in the host tests.
        parts = [new PropHuntSystem()];
        BeginAsGuest(level);
        others.Tell(Host, new SettingsPacket { PropHunt = true, PvpEnabled = true, CanGrabPlayers = true });
        others.Send(Host, new IdentityPacket("Ann", "Enemies/BaseEnemy"));
        Mirror(Host);
        // Without a thing the host hides as a crate and the local player hunts. With
        // BeginRound("Crate", ...) the local player is the crate and the host hunts.
        Tell(phase, thing == null ? (Host, "Crate") : (Me, thing));
    }

    /// <summary>
    /// Announces a round with exactly one prop, and gives the game a tenth of a second to take it
    /// in.
    /// </summary>
    void Tell(PropHuntPhase phase, (ushort, string) prop)
    {
        // The first list holds the prop with his thing, the second both players, and the last the
        // hunters, which is whichever of the two is not the prop.
        others.Tell(Host, new PropHuntPacket(MultiplayerSession.CurrentSceneEpoch, ++told, PropHuntAction.State, 0, phase, 100, [prop], [Me, Host], [prop.Item1 == Me ? Host : Me]));
        Run(0.1f);
    }

    [Fact]
    public void Hunters_know_of_each_other_and_not_of_props()
    {
        BeginRound(null, PropHuntPhase.Hunting);
        Assert.False(TeamSystem.IsFriend(Host));
        // Now there are no props and both are hunters, which the helper Tell can't express. The
        // number still goes up through told.
        others.Tell(Host, new PropHuntPacket(MultiplayerSession.CurrentSceneEpoch, ++told, PropHuntAction.State, 0, PropHuntPhase.Hunting, 100, [], [Me, Host], [Me, Host]));
        Run(0.1f);
        Assert.True(TeamSystem.IsFriend(Host));
    }

    [Fact]
    public void A_hunter_hits_what_he_sees_and_pays_for_things_that_are_nobody()
    {
        BeginRound(null, PropHuntPhase.Hunting, new LevelPart(new(9, 0.5f), 0, "Building/Crate"));
        Assert.Equal(("Heavy revolver", 6), (Own.weapon.stats.name, Own.weapon.ammo));
        BodyScript prop = NetworkAvatarManager.RemoteBodyForPeer(Host)!;
        Transform thing = prop.Get<PropHuntDisguise>()!.Thing!;
        float health = Own.health;
        Own.rb.Position = new(4, Own.rb.Position.Y);

        // A thing's position is at its foot, so half a unit higher is the middle of a crate one
        // unit tall.
        Shoot(thing.Position + new Vector2(0, 0.5f));
        Assert.Equal((PropHuntAction.Hit, Host), Asked());
        // Above it there is only the body that nobody sees.
        Shoot(prop.headTransform.Position);
        Shoot(new(9, 0.5f));
        // Asked takes the next packet in line, so a hit reported for the unseen head would turn up
        // here in place of the miss at the level's own crate.
        Assert.Equal((PropHuntAction.Miss, 0), Asked());

        // After the miss and one penalty five percent of the health are gone, so the price is paid
        // once, when the host says so. The reward gives the same amount back.
        others.Tell(Host, new PropHuntPacket(PropHuntAction.Penalty, Me));
        Run(1);
        Assert.Equal(0.95f * health, Own.health, 0.01f);
        others.Tell(Host, new PropHuntPacket(PropHuntAction.Reward, Me));
        Run(1);
        Assert.Equal(health, Own.health, 0.01f);
    }

    [Fact]
    public void A_prop_is_as_firm_as_a_thing_and_learns_who_runs_against_it()
    {
        BeginRound(null, PropHuntPhase.Hunting);
        Vector2 foot = NetworkAvatarManager.RemoteBodyForPeer(Host)!.Get<PropHuntDisguise>()!.Thing!.Position;
        Own.rb.Position = foot + new Vector2(0, 2.5f);
        Run(1);
        // The feet are read after a second of falling and settling, then compared half a second
        // later. Equal heights show that the body rests on the thing and does not sink into it.
        float feet = Own.coll.Bounds.Min.Y;
        Run(0.5f);
        Assert.Equal(foot.Y + 1, feet, 0.06f);
        Assert.Equal((feet, true), (Own.coll.Bounds.Min.Y, Own.grounded));

        Own.rb.Position = foot + new Vector2(-2, 1);
        ScriptedInput.Hold(Key.D);
        Run(1);
        ScriptedInput.Release(Key.D);
        // A crate is one unit wide, so its left side lies at foot.X - 0.5. The walker's right side
        // has to stop about there and not pass through.
        Assert.InRange(Own.coll.Bounds.Max.X, foot.X - 0.6f, foot.X - 0.45f);
        Assert.Equal((PropHuntAction.Push, Host), Asked());
    }

    [Fact]
    public void What_kills_players_kills_those_who_look_like_things_too()
    {
        // The zone covers x from 10.5 to 13.5, so a thing dropped at x = 12 falls into its middle.
        BeginRound("Crate", PropHuntPhase.Hiding, new LevelPart(new(12, 0.5f), 0, "Building/Triggers/DeathZone") { size = new(3, 1) });
        Run(1);
        // After a second without a key the thing is loose and moves by itself, which is why the
        // test can drop it in the zone without moving the player.
        Assert.True(Disguise.IsLoose);
        Disguise.Thing!.Position = new(12, 4);
        Run(2);
        Assert.False(Own.isAlive);
        // The thing still exists after the death, but is switched off.
        Assert.False(Disguise.Thing!.Owner.IsActive);
    }

    [Fact]
    public void A_prop_learns_whether_the_hunter_he_points_at_is_too_far()
    {
        BeginRound("Crate", PropHuntPhase.Hiding);
        BodyScript hunter = NetworkAvatarManager.RemoteBodyForPeer(Host)!;
        Run(1);
        // The reach lies somewhere between the two distances: at 4 units no target is given and
        // isTooFar is set, at 2 the host is the target.
        foreach ((float distance, bool isNear) in ((float, bool)[])[(4, false), (2, true)])
        {
            Disguise.Thing!.Position = new(hunter.Transform.Position.X + distance, 0);
            PointAt(hunter.Transform.Position);
            // StunTarget is called first within the tuple, so isTooFar already has its value when
            // the second element reads it.
            Assert.Equal((isNear ? Host : 0, !isNear), (PropHuntSystem.StunTarget(out bool isTooFar), isTooFar));
        }
    }

    [Fact]
    public void No_thing_hangs_on_a_ledge()
    {
        // The wall spans x from -7 to -5 and ends at y = 3. The player starts just right of that
        // corner and a little below it, rising, so that holding A makes him catch the ledge.
        BeginRound("ExplodingBarrel", PropHuntPhase.Hiding, new LevelPart(new(-6, 1.5f), 0, "Building/WhiteTile") { size = new(2, 3) });
        (Own.rb.Position, Own.rb.Velocity) = (new(-4.75f, 2.8f), new(0, 3));
        ScriptedInput.Hold(Key.A);
        Run(0.4f);
        Assert.True(Own.isClimbing);
        ScriptedInput.Release(Key.A);
        Run(2);
        Assert.False(Own.isClimbing);
        // The thing lies at ground height, so he really came down and did not just stop counting
        // as climbing.
        Assert.InRange(Disguise.Thing!.Position.Y, -0.1f, 0.1f);
    }

    [Fact]
    public void Where_all_is_covered_with_snow_props_are_too()
    {
        BeginRound("Crate", PropHuntPhase.Hiding, new(new(9, 0.5f), 0, "Building/Crate"), new(new(0, 5), 0, "Building/Snowifier"));
        Sprite snow = Resources.Load<Template>("Building/Crate")!.GetInChildren<SnowyObject>()!.snowSprite!;
        // Two snow sprites are expected: one on the crate of the level and one on the crate that
        // the local player is.
        Assert.Equal(2, Find.All<SpriteRenderer>().Count(seen => seen.Sprite == snow && seen.Owner.Name == "Snow"));
    }

    [Fact]
    public void Hunters_pull_and_push_props_who_feel_it_on_their_own_devices()
    {
        BeginRound("MetalCrate", PropHuntPhase.Hunting);
        Vector2 start = Disguise.Thing!.Position;
        others.Tell(Host, new PropHuntPacket(PropHuntAction.Push, Me, 1));
        Run(1);
        Assert.InRange(Disguise.Thing!.Position.X - start.X, 0.2f, 3);
        // Twenty packets, 0.05 seconds apart, make one second of steady pulling towards a point
        // six units above the start.
        for (int i = 0; i < 20; i++)
        {
            others.Tell(Host, new PlayerGrabPacket(true, GrabbedPart.Hitbox, 0, start + new Vector2(0, 6), new(0, 0.6f)));
            Run(0.05f);
        }
        Assert.InRange(Disguise.Thing!.Position.Y, 2, 7);
        Assert.True(Disguise.IsLoose);
        // His body can't be held.
        Run(3);
        // Three seconds without a pull have let the thing drop. The same pull at the body instead
        // of the hitbox must leave it on the ground.
        others.Tell(Host, new PlayerGrabPacket(true, GrabbedPart.Body, 0, start + new Vector2(0, 6), default));
        Run(0.1f);
        Assert.InRange(Disguise.Thing!.Position.Y, -0.1f, 0.1f);
    }

    [Fact]
    public void A_shot_tires_a_prop_until_he_can_run_no_more()
    {
        BeginRound("Crate", PropHuntPhase.Hunting);
        // Each shot is worth 0.4 of the full health. After the first he still moves, after the
        // second, 0.8 in all, he can't, yet he stays alive both times.
        foreach (bool canMove in (bool[])[true, false])
        {
            others.Tell(Host, new PropHuntPacket(PropHuntAction.Damage, Me, 0.4f * Own.maxHealth, [Host]));
            Run(0.1f);
            Assert.Equal((true, canMove), (Own.isAlive, Own.CanMove()));
        }
        Run(4);
        Assert.True(Own.CanMove());
    }

    [Fact]
    public void A_hunter_holds_a_prop_by_what_he_sees()
    {
        BeginRound(null, PropHuntPhase.Hunting);
        Vector2 thing = NetworkAvatarManager.RemoteBodyForPeer(Host)!.Get<PropHuntDisguise>()!.Thing!.Position;
        Own.rb.Position = new(4, Own.rb.Position.Y);
        // Aims for a second before the grab, and works out the place on the screen anew in each
        // step, as PointAt does.
        for (int i = 0; i < 50; i++)
        {
            ScriptedInput.Point(Camera.Main!.WorldToScreen(thing + new Vector2(0, 0.5f)));
            Run(0.02f);
        }
        ScriptedInput.Hold(Key.Mouse1);
        Run(0.1f);
        PacketReader fields = others.Expect(PacketType.PlayerGrab).Fields;
        Assert.Equal((true, GrabbedPart.Hitbox), (PlayerGrabPacket.Read(ref fields) is var grab && grab.IsGrabbing, grab.PartKind));
        ScriptedInput.Release(Key.Mouse1);
    }

    [Fact]
    public void Whatever_he_changes_into_wherever_he_is_no_player_ends_in_a_wall()
    {
        // The tiles at -9 and 17 are the outer walls. Between them are a low slab, a block, and a
        // slit of 0.9 units between the thin walls at 5 and 6.2, then water and a crate that can
        // be in the way of a change.
        BeginRound("Crate", PropHuntPhase.Hiding,
            Tile(-9, 3, 2, 6), Tile(-5, 2.4f, 3, 0.3f), Tile(2, 1, 2, 2), Tile(5, 2, 0.3f, 4), Tile(6.2f, 2, 0.3f, 4), Tile(9, 1.5f, 3, 0.2f), Tile(17, 3, 2, 6),
            new(new(14, 0.8f), 0, "Building/Water") { size = new(3, 1.6f) }, new(new(3.5f, 0.5f), 0, "Building/Crate"));
        string[] things = ["ChainlinkFence", "WheelPallet", "SmallCrate", "MetalCrate", "Pallet", "SafetyRailing", "MilitaryCrate"];
        // The seed is fixed, so the number in a failure message belongs to the same keys and waits
        // on the next run.
        Random random = new(7);
        for (int i = 0; i < 120; i++)
        {
            Key key = random.Next(2) == 0 ? Key.A : Key.D;
            ScriptedInput.Hold(key);
            if (i % 3 == 0) ScriptedInput.Hold(Key.Space);
            Run(0.1f + 0.7f * random.NextSingle());
            ScriptedInput.Release(key);
            ScriptedInput.Release(Key.Space);
            // The seven things take turns, so each change is into another shape than the last,
            // wherever the random steps and jumps have brought him.
            Tell(PropHuntPhase.Hiding, (Me, things[i % things.Length]));
            Run(1.5f * random.NextSingle());
            Assert.False(IsInGround(Own.Transform.Position), $"{i}: inside the ground as {things[i % things.Length]} at {Own.Transform.Position}");
        }

        // Takes the centre of the tile, not a corner: Tile(2, 1, 2, 2) stands on the ground and
        // reaches up to y = 2.
        static LevelPart Tile(float x, float y, float width, float height) => new(new(x, y), 0, "Building/WhiteTile") { size = new(width, height) };
    }

    static bool IsInGround(Vector2 place)
    {
        List<Collider> around = [];
        PhysicsWorld.OverlapPoint(place, Layers.Mask(Layers.Ground), around);
        // Below zero is under the floor. Above it only ground without a physics body counts, so
        // overlapping a loose crate is no failure.
        return place.Y < 0 || around.Exists(static ground => ground.Body == null);
    }

    [Fact]
    public void A_host_runs_the_round_and_grants_nothing_out_of_turn()
    {
        (rules.PropHunt, rules.PropHuntHunters) = (true, "5");
        parts = [new PropHuntSystem()];
        Begin();
        Run(0.5f);
        Assert.True(PropHuntSystem.BlocksInput);
        Join(Mirrored);
        Mirror();
        Until(static () => PropHuntSystem.TotalProps > 0);
        // Five hunters are asked for, but there are two players, and one of them still becomes the
        // prop.
        Assert.Equal((1, 1), (PropHuntSystem.TotalProps, PropHuntSystem.HunterBodies().Count()));
        float health = Own.health;
        string? thing = Thing();
        // Change and Stun are left out here. The other actions, sent by a guest and aimed at the
        // host, must leave his health, his thing and his control as they were.
        foreach (PropHuntAction action in Enum.GetValues<PropHuntAction>())
            if (action is not (PropHuntAction.Change or PropHuntAction.Stun)) others.Tell(Mirrored, new PropHuntPacket(action, Host, 1));
        // A change is tried as well, but with the epoch of another scene, so it must not count.
        others.Tell(Mirrored, new PropHuntPacket(PropHuntAction.Change) with { Epoch = -5 });
        Run(0.2f);
        Assert.Equal((health, thing, false), (Own.health, Thing(), Own.controlState != RagdollState.FullControl));

        // With him goes one of the sides, and the next round is for others.
        int scene = SceneList.Current.Handle;
        others.Tell(Mirrored, DisconnectPacket.ClientClosed());
        // The next round loads between 4.5 and 6.5 seconds after he has left. Until then the scene
        // stays and input is blocked.
        Run(4.5f);
        Assert.Equal((scene, true), (SceneList.Current.Handle, PropHuntSystem.BlocksInput));
        Run(2);
        Assert.NotEqual(scene, SceneList.Current.Handle);
        Assert.Equal(0, PropHuntSystem.TotalProps);

        // Single also checks that exactly one hitbox exists. The thing's name is that of the first
        // child below it.
        static string? Thing() => Find.All<PropHuntHitbox>().Single().Transform.Child(0).Owner.Name;
    }

    [Fact]
    public void Players_hide_as_what_stands_in_the_level_and_always_hear_what_came_of_a_change()
    {
        (rules.PropHunt, rules.PropHuntChangeCooldown) = (true, "0");
        parts = [new PropHuntSystem()];
        Begin(new LevelPart(new(9, 0.5f), 0, "Building/Crate"), new LevelPart(new(12, 0.5f), 0, "Building/Pallet"));
        foreach (ushort id in (ushort[])[2, 3])
        {
            Join(id);
            Mirror(id);
        }
        // With three players one of the two guests is a prop here, and the test needs the one who
        // is not hunting.
        ushort prop = PropHuntSystem.IsHunter(2) ? (ushort)3 : (ushort)2;
        HashSet<string> shown = [];
        for (int i = 0; i < 6; i++)
        {
            // The host has no picture of him just now.
            NetworkAvatarManager.ReplicaForBody(NetworkAvatarManager.RemoteBodyForPeer(prop))?.DestroyRemote();
            others.Tell(prop, new PropHuntPacket(PropHuntAction.Change));
            Run(0.04f);
            // The result must be read before the state, as Told throws away what it skips. Value 0
            // is expected each time, though the replica is gone.
            Assert.Equal((prop, 0), (Told(PropHuntAction.ChangeResult) is var result ? result.Player : default, result.Value));
            shown.Add(Told(PropHuntAction.State).Props.Single(known => known.Peer == prop).Thing);
        }
        // Six changes must show both things of the level and nothing else.
        Assert.Equal(["Crate", "Pallet"], shown.Order());
    }

    /// <summary>
    /// Reads on until a packet has the wanted action. Those passed over are lost to later calls.
    /// </summary>
    PropHuntPacket Told(PropHuntAction action)
    {
        while (true)
        {
            PacketReader fields = others.Expect(PacketType.PropHunt).Fields;
            PropHuntPacket packet = PropHuntPacket.Read(ref fields);
            if (packet.Action == action) return packet;
        }
    }

    (PropHuntAction, ushort) Asked()
    {
        // Takes the very next packet whatever its action, so an unexpected one fails the
        // comparison instead of being skipped.
        PacketReader fields = others.Expect(PacketType.PropHunt).Fields;
        PropHuntPacket packet = PropHuntPacket.Read(ref fields);
        return (packet.Action, packet.Player);
    }

    static void Shoot(Vector2 target)
    {
        PointAt(target);
        Own.weapon.Shoot();
        // Gives the shot time to arrive and the packet about it time to be sent.
        Run(0.5f);
    }

    /// <summary>Until the camera has come to rest.</summary>
    static void PointAt(Vector2 target)
    {
        // The camera moves while one points, so the same place in the world has another place on
        // the screen in each of the fifty steps, one second in all.
        for (int i = 0; i < 50; i++)
        {
            ScriptedInput.Point(Camera.Main!.WorldToScreen(target));
            Run(0.02f);
        }
    }

    static PropHuntDisguise Disguise => Own.Get<PropHuntDisguise>()!;

    [Fact]
    public void Who_hides_is_seen_as_a_thing_that_falls_like_others_until_he_moves_again()
    {
        BeginRound("WheelPallet", PropHuntPhase.Hiding, new LevelPart(new(6, 1), 0, "Building/WhiteTile") { size = new(2, 2) });
        Assert.DoesNotContain(Own.Transform.Root.Owner.GetAllInChildren<SpriteRenderer>(), static seen => !seen.IsHidden);
        // On the edge of a wall, and let go of.
        Own.rb.Position = new(7.1f, 3);
        // He is not loose at once: 0.4 seconds without a key are too few, while two more are
        // enough.
        Run(0.4f);
        Assert.False(Disguise.IsLoose);
        Run(2);
        Assert.True(Disguise.IsLoose);
        Transform thing = Disguise.Thing!;
        // The wall is two units high, so anything up to 1.8 means that the thing has slipped off
        // its edge.
        Assert.InRange(thing.Position.Y, -0.1f, 1.8f);
        Assert.Equal(thing.Position, LocalPlayerReplication.Serialize(0, Own).DisguisePose!.Value.Position);

        ScriptedInput.Hold(Key.D);
        Run(0.5f);
        ScriptedInput.Release(Key.D);
        Assert.False(Disguise.IsLoose);
        // Moving sets the thing upright again, and the body stands on the ground instead of where
        // the thing had tipped.
        Assert.Equal(0, thing.Angle);
        Assert.InRange(Own.Transform.Position.Y, 0.6f, 1.1f);

        // Without the mode he is himself.
        MultiplayerSession.Shutdown();
        Run(0.1f);
        Assert.DoesNotContain(Own.Transform.Root.Owner.GetAllInChildren<SpriteRenderer>(), static seen => seen.IsHidden);
        Assert.Empty(Find.All<PropHuntHitbox>());
    }
}
