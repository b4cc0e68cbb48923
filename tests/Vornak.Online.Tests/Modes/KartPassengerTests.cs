/*
 * Seats three players in one kart and checks that they ride, are teleported and get off together.
 * Meet builds the level, lets two peers join and seats them by snapshots through Sit, while the
 * local player gets in and out with a key. Meet has to come first, since it fills the kart and the
 * snapshot that Sit builds upon. The tests then compare the kart's occupant and passengers with
 * the state of the local body.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Input;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.Levels;
using Vornak.Online;
using Vornak.Tests.Players;
using Vornak.World;

namespace Vornak.Tests.Modes;

/// <summary>Another player drives the kart, and a third one sits beside him, as this host sees them.</summary>
public sealed class KartPassengerTests : MirrorGame
{
    const ushort Third = 3;
    /// <summary>
    /// The teleport zone's number, by which a test sets it off.
    /// </summary>
    const int Leap = 5;

    VehicleBase kart = null!;
    PlayerSnapshotPacket standing;

    static BodyScript Passenger => NetworkAvatarManager.RemoteBodyForPeer(Third)!;

    void Meet()
    {
        parts = [new KartPassengers()];
        rules.Pvp = true;
        // The kart stands within the zone, whose force holds the target: whoever is in it ends up
        // around x = -40. The tall tile at x = 7 is what the kart runs into in the crash.
        Begin(new LevelPart(new(0, 0.5f), 0, "Building/GoKart"), new(new(7, 3), 0, "Building/WhiteTile") { size = new(2, 6) },
            new(new(0, 1), 0, "Building/Triggers/TeleportZone") { id = Leap, size = new(4, 3), force = new(-40, 1) });
        Run(1);
        kart = Find.All<VehicleBase>()[0];
        // Taken from the own body once the level has settled, then moved to the kart, so that both
        // peers begin beside it.
        standing = LocalPlayerReplication.Serialize(++sequence, Own) with { Body = new(0, 1.5f, 0), MechanismId = 0 };
        Join(Mirrored);
        Join(Third);
        Sit(Mirrored, drives: true);
        Sit(Third, drives: false);
    }

    void Sit(ushort id, bool drives, bool inVehicle = true, EntityState way = EntityState.Idle)
    {
        int now = ++sequence;
        // Outside a vehicle its number is 0. The state tells which way the driver steers.
        others.Tell(id, standing with
        {
            Sequence = now, InVehicle = inVehicle, VehicleId = inVehicle ? WorldReplication.Instance!.VehicleWireId(kart) : 0, IsVehicleDriver = drives, EntityState = (byte)way
        });
        // Right after joining there is no body yet, and the tests use it at once.
        Until(() => NetworkAvatarManager.RemoteBodyForPeer(id) != null);
        Run(0.1f);
    }

    [Fact]
    public void Three_ride_and_whoever_gets_out_walks_as_before()
    {
        Meet();
        ScriptedInput.Tap(Key.G);
        Run(0.1f);
        Assert.Equal((kart, Puppet), (Own.curVehicle, kart.occupant));
        // The driver is the occupant and not among the passengers, who are listed in the order
        // they got in.
        Assert.Equal([Passenger, Own], kart.passengers);
        Assert.False(NetworkAvatarManager.MayHurt(MultiplayerSession.LocalPeerId, Mirrored));

        float before = kart.seatPos.Position.X;
        // Each call of Sit runs 0.1 seconds, so this is about a second of driving, with every
        // rider checked against his own seat at each step.
        for (int i = 0; i < 10; i++)
        {
            Sit(Mirrored, drives: true, way: EntityState.MoveRight);
            foreach (BodyScript rider in (BodyScript[])[Own, Puppet!, Passenger]) Assert.InRange(Vector2.Distance(rider.Transform.Position, kart.SeatOf(rider)), 0, 0.1f);
        }
        Assert.InRange(kart.seatPos.Position.X - before, 1, 20);

        // Without its driver it stands still, and is free.
        Sit(Mirrored, drives: false, inVehicle: false);
        Run(1);
        Assert.Equal((null, kart), (kart.occupant, Own.curVehicle));
        ScriptedInput.Tap(Key.G);
        Run(0.1f);
        // Getting out has to undo all that held him: the collider works again and the joint is
        // gone.
        Assert.Equal((null, true, null), (Own.curVehicle, Own.coll.Active, Own.Get<FixedJoint>()));
        Assert.True(NetworkAvatarManager.MayHurt(MultiplayerSession.LocalPeerId, Mirrored));
        Run(1);
        Assert.True(Own.CanMove());
        ScriptedInput.Tap(Key.G);
        Run(0.1f);
        // The same key now makes him the driver, as that seat is empty.
        Assert.Equal(Own, kart.occupant);
    }

    [Fact]
    public void A_full_kart_is_teleported_with_everybody_on_it()
    {
        Meet();
        ScriptedInput.Tap(Key.G);
        Run(0.1f);
        Activation.Send(Leap);
        Run(0.5f);
        Assert.All([kart.seatPos, Own.Transform, Puppet!.Transform, Passenger.Transform], static rider => Assert.InRange(rider.Position.X, -42, -38));
    }

    [Theory]
    [InlineData("crash")]
    [InlineData("wreck")]
    [InlineData("end of the lobby")]
    public void Nobody_is_stuck_after_the(string end)
    {
        Meet();
        ScriptedInput.Tap(Key.G);
        Run(0.1f);
        Assert.Equal(kart, Own.curVehicle);
        // All parts get the same speed, so the kart drives into the tile as a whole.
        if (end == "crash")
            foreach (VehiclePart part in kart.parts) part.rb.Velocity = new(80, 0);
        else if (end == "wreck") kart.health = 0;
        else MultiplayerSession.Shutdown();
        Run(1);
        Assert.Equal((null, null), (Own.curVehicle, Own.Get<FixedJoint>()));
        Assert.DoesNotContain(Own, kart.passengers);
        // Being off the kart is not enough: he may have fallen, and gets six seconds to be able to
        // move again.
        Run(6);
        Assert.True(Own.CanMove());
    }
}
