/*
 * Plays a guest in a one-crate level and feeds him the host's packets by hand. Snapshots, fires
 * and environment settings go out through the inherited connection, Run lets the game take them
 * in, and the tests then read the scene or the replication's list of bodies. Packets carry the
 * level's epoch, which decides whether they still apply.
 */
using System.Numerics;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.Levels;
using Vornak.Net;
using Vornak.Online;
using Vornak.Tests.Players;
using Vornak.Weapons;
using Vornak.World;

namespace Vornak.Tests.World;

/// <summary>What a guest makes of the host's word on a level with one crate.</summary>
public sealed class GuestWorldTests : MirrorGame
{
    static readonly LevelPart crate = new(new(10, 0.7f), 0, "Building/MetalCrate");

    static CrateScript Crate => Find.All<CrateScript>().Single();

    /// <summary>The crate is elsewhere, a fire burns, things are light.</summary>
    void TellOfLevel(int epoch)
    {
        WorldBody known = WorldReplication.Instance!.bodies.All.Single();
        // Five units from where the level puts the crate, so a snapshot that was applied shows in
        // its position.
        WorldBodySnapshot elsewhere = new() { Id = known.WireId, IsCrate = true, Position = new(15, 0.7f), GravityScale = 1, BodyType = BodyType.Dynamic, Simulated = true };
        others.Send(Host, new WorldSnapshotPacket(epoch, 1, [elsewhere], 1));
        others.Send(Host, Lightness(epoch));
        others.Tell(Host, new WorldFirePacket(true, "runtime-fire/1", "", new(5, 0.3f), 0, 100, 1, 1, default, 0, false));
    }

    static WorldEnvironmentPacket Lightness(int epoch) => new(epoch, new(0, -5), [], [], 0, 0, 0, -1, -1, [], []);

    /// <summary>
    /// X is rounded because the crate may shift a little while physics runs. An untouched level
    /// gives (10, 0, -25), one that took in TellOfLevel gives (15, 1, -5).
    /// </summary>
    static (float Crate, int Fires, float Gravity) Level => (MathF.Round(Crate.Transform.Position.X), Find.All<FireScript>().Length, PhysicsWorld.Gravity.Y);

    [Fact]
    public void The_hosts_word_holds_in_its_own_level_and_as_long_as_he_is_host()
    {
        BeginAsGuest(crate);
        Run(0.1f);
        TellOfLevel(1);
        Run(0.5f);
        Assert.Equal((15, 1, -5), Level);

        // Some of it comes when he has gone on already, or even this player.
        Follow(epoch: 2);
        // The guest has been told of epoch 2 but has not loaded it yet, so this word on epoch 1
        // must not carry over into the new level.
        TellOfLevel(1);
        Play(crate);
        // Arrives after the guest's own change of level, when only its old epoch gives it away.
        others.Tell(Host, Lightness(1));
        Run(0.5f);
        Assert.Equal((10, 0, -25), Level);
        TellOfLevel(2);
        Run(0.5f);
        Assert.Equal((15, 1, -5), Level);

        MultiplayerSession.Shutdown();
        Run(0.5f);
        Assert.Equal(0, Level.Fires);
    }

    /// <summary>Spawners make new ones for hours.</summary>
    [Fact]
    public void Nothing_is_kept_of_a_crate_that_has_come_and_gone()
    {
        BeginAsGuest(crate);
        Run(0.1f);
        // Held across both snapshots and counted again after each, so it has to be a live view and
        // not a copy.
        IReadOnlyCollection<WorldBody> things = WorldReplication.Instance!.bodies.All;
        WorldBodySnapshot known = new() { Id = things.Single().WireId, IsCrate = true, Position = new(10, 0.7f), GravityScale = 1, BodyType = BodyType.Dynamic, Simulated = true };
        WorldBodySnapshot made = known with { Id = 5, CratePrefabId = WorldCratePrefabIds.GetId("SmallCrate"), Position = new(15, 0.7f) };
        others.Tell(Host, new WorldSnapshotPacket(1, 1, [known, made], 1));
        Run(0.1f);
        Assert.Equal(2, things.Count);
        // The second snapshot needs a higher sequence number than the first, and names the made
        // crate once more only to report it destroyed.
        others.Tell(Host, new WorldSnapshotPacket(1, 2, [known, new() { Id = 5, Destroyed = true }], 1.1f));
        Run(0.1f);
        Assert.Single(things);
        Assert.Single(Find.All<CrateScript>());
    }

    /// <summary>He joins the host in the level where he was alone.</summary>
    [Fact]
    public void What_a_guest_has_dropped_before_he_came_is_there_again_when_he_is_alone()
    {
        BeginAsGuest(crate);
        Run(0.1f);
        MultiplayerSession.Shutdown();
        Run(0.1f);
        // Made while he is alone, so the host knows nothing of it. Joining must hide it rather
        // than destroy it, or the last assertion could not find it active and simulated again.
        DroppedWeapon lying = Template.Named("Spawnables/PickupWeapon").Create(new Vector2(5, 1)).Get<DroppedWeapon>()!;
        lying.ChangeWeapon(WeaponPresetProvider.AllWeapons[0], 5);
        ComeBack();
        Run(0.1f);
        Assert.False(lying.IsActive);
        MultiplayerSession.Shutdown();
        Run(0.5f);
        Assert.True(lying.IsActive && lying.Get<RigidBody>()!.Simulated);
    }

    /// <summary>The host listens to one at a time, and to nobody who speaks of another place.</summary>
    [Fact]
    public void What_two_players_push_at_once_does_not_stay_in_two_places()
    {
        BeginAsGuest(crate);
        Run(0.1f);
        WorldBody known = WorldReplication.Instance!.bodies.All.Single();
        known.Body.Velocity = new(1, 0);
        // Marks the crate as the guest's to move, which is why the host's position does not win at
        // once.
        WorldReplication.Instance.bodies.Take(known);
        for (int i = 1; i < 100; i++)
        {
            // Both move it to and fro.
            known.Body.Velocity = new(i % 20 < 10 ? 1 : -1, 0);
            others.Tell(Host, new WorldSnapshotPacket(1, i, [new() { Id = known.WireId, IsCrate = true, Position = new(20, 0.7f), GravityScale = 1, BodyType = BodyType.Dynamic, Simulated = true, Awake = true }], 0.02f * i));
            Run(0.02f);
            // After 25 steps of 0.02 s, half a second, the guest's own pushing still counts: the
            // crate is near 10 although each snapshot says 20.
            if (i == 25) Assert.InRange(known.Body.Position.X, 9, 12);
        }
        // The pushes cancel out, ten steps each way, so only giving in to the host within the 99
        // steps, about two seconds, can bring the crate to 20.
        Assert.Equal(20, known.Body.Position.X, 1f);
    }
}
