/*
 * Checks the snapshots that carry the state of loose bodies: their bytes, the comparison that
 * decides whether a body has changed, and the merging of two snapshots. The three sample bodies
 * are shared by the tests and changed only as copies by `with`. Snapshot puts them into a packet
 * of epoch 4, whose sample time equals its sequence number.
 */
using System.Numerics;
using Vornak.Engine.Physics;
using Vornak.Net;
using Vornak.Online;

namespace Vornak.Tests.World;

public sealed class WorldSnapshotTests
{
    /// <summary>
    /// Rotation is more than two turns and must not be wrapped. VehicleEngineDisabled is set
    /// although a crate has no engine, to see that it isn't carried.
    /// </summary>
    static readonly WorldBodySnapshot crate = new()
    {
        Id = 7, IsCrate = true, CratePrefabId = 9, Position = new(1, 2), Rotation = 725, Velocity = new(3, -4), AngularVelocity = 90, GravityScale = 1,
        Constraints = BodyConstraints.FreezeAll, BodyType = BodyType.Static, Simulated = true, Awake = true, VehicleEngineDisabled = true
    };

    static readonly WorldBodySnapshot weapon = new() { Id = 8, IsDroppedWeapon = true, WeaponId = 5, Ammo = 6, MechanismTarget = new(1, 1), Simulated = true };
    static readonly WorldBodySnapshot wheel = new() { Id = 9, IsVehiclePart = true, VehiclePartHealth = 20, VehicleHealth = -5, VehicleEngineDisabled = true, VehicleJointAttached = true };

    static byte[] Written(WorldSnapshotPacket packet)
    {
        PacketWriter writer = new(16);
        packet.Write(ref writer);
        return writer.ToArray();
    }

    static WorldSnapshotPacket Read(byte[] bytes)
    {
        PacketReader reader = new(bytes);
        return WorldSnapshotPacket.Read(ref reader);
    }

    static WorldSnapshotPacket Snapshot(int sequence, params WorldBodySnapshot[] bodies) => new(4, sequence, bodies, sequence);

    [Fact]
    public void Things_arrive_as_they_are()
    {
        WorldBodySnapshot[] sent = [crate, weapon, wheel, new() { Id = 10, Destroyed = true }];
        byte[] bytes = Written(Snapshot(1, sent));
        // In order: the head, the crate, the weapon, the wheel, the destroyed body and the sample
        // time, 166 bytes together. What is destroyed needs only 9, as its state no longer
        // matters.
        Assert.Equal(10 + 39 + (38 + 8 + 12) + (38 + 8) + 9 + 4, bytes.Length);
        WorldSnapshotPacket read = Read(bytes);
        Assert.Equal((4, 1, 1f), (read.SceneEpoch, read.Sequence, read.SampleTime));
        // Only vehicles have engines.
        Assert.Equal([crate with { VehicleEngineDisabled = false }, .. sent[1..]], read.Bodies);
        // The time is the last four bytes and may be absent as a whole. One byte less cuts into a
        // body, and a time below zero is refused.
        Assert.Null(Read(bytes[..^4]).SampleTime);
        Assert.Throws<InvalidDataException>(() => Read(bytes[..^5]));
        Assert.Throws<InvalidDataException>(() => Read([.. bytes[..^4], .. BitConverter.GetBytes(-1f)]));
        Assert.False(Read(Written(Snapshot(1, crate with { Position = new(float.NaN) }))).Bodies[0].IsFinite);
    }

    [Fact]
    public void Only_what_others_would_see_is_news()
    {
        // Fields that a crate doesn't send may differ without making news.
        Assert.True(crate.WireEquals(crate with { VehicleHealth = 3, Ammo = 4 }));
        Assert.False(crate.WireEquals(crate with { Velocity = new(3, -4.0001f) }));
        // 0 and -0 are equal as floats but differ in their bits, and it is the bits that are
        // compared.
        Assert.False((crate with { Rotation = 0f }).WireEquals(crate with { Rotation = -0f }));
        Assert.False(weapon.WireEquals(weapon with { Ammo = 5 }));
    }

    [Fact]
    public void A_newer_snapshot_takes_along_what_still_waits()
    {
        WorldBodySnapshot moved = weapon with { Ammo = 1 };
        WorldSnapshotPacket old = Snapshot(10, crate, weapon), next = Snapshot(11, moved, wheel);
        // The weapon is in both: it keeps its place from the older list but takes the newer state,
        // and the wheel is added behind.
        Assert.Equal([crate, moved, wheel], WorldSnapshotPacket.Merge(old, next).Bodies);
        WorldSnapshotPacket swapped = WorldSnapshotPacket.Merge(next, old);
        Assert.Equal(11, swapped.Sequence);
        Assert.Equal([crate, moved, wheel], swapped.Bodies);
        // Nothing is merged across epochs: the snapshot of epoch 4 comes out unchanged, although
        // the other has the higher sequence.
        Assert.Equal(old, WorldSnapshotPacket.Merge(next with { SceneEpoch = 3 }, old));
        // Sequence numbers may overflow: after int.MaxValue comes int.MinValue, which still counts
        // as newer.
        Assert.True(WorldSnapshotPacket.IsNewer(int.MinValue, int.MaxValue));
    }
}
