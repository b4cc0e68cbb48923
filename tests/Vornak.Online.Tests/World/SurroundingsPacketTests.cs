/*
 * Checks how the packets about doors, interactions, fires and the environment look as bytes.
 * Written turns a packet into bytes and Read turns bytes back by the reading method it is given;
 * the tests compare sizes and contents on the way. They also cut or change the bytes, which must
 * end in an InvalidDataException and not in a half-filled packet.
 */
using System.Numerics;
using Vornak.Net;
using Vornak.Online;

namespace Vornak.Tests.World;

public sealed class SurroundingsPacketTests
{
    static byte[] Written(INetworkPacket packet)
    {
        // Only a size to start with: packets of 42 bytes pass through here as well.
        PacketWriter writer = new(16);
        packet.Write(ref writer);
        return writer.ToArray();
    }

    /// <summary>
    /// Func can't take its argument by ref, and the reader has to be passed so.
    /// </summary>
    delegate T Reading<T>(ref PacketReader reader);

    static T Read<T>(byte[] bytes, Reading<T> read)
    {
        PacketReader reader = new(bytes);
        return read(ref reader);
    }

    /// <summary>Each kind carries its own fields and no more.</summary>
    [Theory]
    [InlineData(InteractionType.WeaponPickup, 42)]
    [InlineData(InteractionType.WeaponDrop, 34)]
    [InlineData(InteractionType.ButtonActivate, 9)]
    [InlineData(InteractionType.ZoneActivate, 10)]
    [InlineData(InteractionType.VehicleDamage, 14)]
    [InlineData(InteractionType.DroneDamage, 13)]
    [InlineData(InteractionType.LampBreak, 17)]
    [InlineData(InteractionType.WorldHistoryRequest, 9)]
    [InlineData(InteractionType.StationUse, 9)]
    [InlineData(InteractionType.StationUsed, 20)]
    public void What_a_player_asks_arrives(InteractionType type, int size)
    {
        // All fields are filled whatever the kind, so a field that doesn't belong to it would show
        // in the size. ButtonActivate has 9 bytes: one for the kind and eight for the target.
        WorldInteractionPacket all = new(type, 77)
        {
            WeaponSlot = 1, PreviousWeaponId = 5, PreviousAmmo = 6, ClientOwnsWeapon = true, SeenWeaponId = 7, Position = new(3, 4), Damage = 8, Collision = true, Manual = true
        };
        byte[] bytes = Written(all);
        Assert.Equal(size, bytes.Length);
        WorldInteractionPacket read = Read(bytes, WorldInteractionPacket.Read);
        // A drop and a request for history have no target, so the 77 given above comes back as 0.
        Assert.Equal(type is InteractionType.WeaponDrop or InteractionType.WorldHistoryRequest ? 0ul : 77, read.TargetId);
        // Compared from byte 9 on, behind kind and target, as the target may have become 0.
        // ClientOwnsWeapon is set again first, so the result doesn't hang on what reading made of
        // it.
        Assert.Equal(bytes[9..], Written(read with { ClientOwnsWeapon = true })[9..]);
        Assert.Throws<InvalidDataException>(() => Read(bytes[..^1], WorldInteractionPacket.Read));
        // The first byte is the kind, and 6 is none that can be read here.
        Assert.Throws<InvalidDataException>(() => Read([6, .. bytes[1..]], WorldInteractionPacket.Read));
    }

    [Fact]
    public void Doors_tell_their_places_only_where_asked()
    {
        DoorStateEntry door = new(9, uint.MaxValue, true, true, new(1, 2), new(3, 4), 90);
        Assert.Equal(8 + 22, Written(DoorStatePacket.StatesUpdate(3, false, [door])).Length);
        // A place that is no number gets through the reading; it is IsFinite that tells the
        // receiver about it.
        byte[] full = Written(DoorStatePacket.StatesUpdate(3, true, [door, door with { Position = new(float.NaN) }]));
        DoorStateEntry[] read = Read(full, DoorStatePacket.Read).States;
        Assert.Equal(door, read[0]);
        Assert.Equal((true, false), (read[0].IsFinite, read[1].IsFinite));
        Assert.Equal("Truncated door states.", Assert.Throws<InvalidDataException>(() => Read(full[..^1], DoorStatePacket.Read)).Message);
        // As long as a proper request of 5 bytes, so it is the opcode 3 that is refused and not
        // the length.
        Assert.Equal("Invalid door state opcode.", Assert.Throws<InvalidDataException>(() => Read([3, 0, 0, 0, 0], DoorStatePacket.Read)).Message);
        Assert.Equal(5, Written(DoorStatePacket.RequestSnapshot(3)).Length);
    }

    [Fact]
    public void The_environment_is_compared_by_all_that_it_holds()
    {
        // Each list holds one item, so that changing or emptying a single list must be noticed.
        WorldEnvironmentPacket before = new(2, new(0, -25), [new(1, true, 3)], [8], 0.5f, 0, 1, 4, 9, [new(6, true, 1.2f, new(1, 2, 3, 4))], [11]);
        WorldEnvironmentPacket read = Read(Written(before), WorldEnvironmentPacket.Read);
        Assert.True(before.ContentEquals(read));
        Assert.False(before.ContentEquals(read with { Buttons = [new(1, true, 4)] }));
        Assert.False(before.ContentEquals(read with { DestroyedDroneIds = [] }));
        Assert.False(before.ContentEquals(read with { LampPower = [read.LampPower[0] with { Powered = false }] }));
        Assert.False(before.ContentEquals(read with { DisabledNoPvpZones = [] }));
        Assert.False(before.ContentEquals(read with { FogIntensity = 0.9f }));
        // Two bytes of 255 follow the first 12 and then nothing, which must throw rather than give
        // an environment with things missing.
        Assert.Throws<InvalidDataException>(() => Read([.. Written(before)[..12], 255, 255], WorldEnvironmentPacket.Read));
    }

    [Fact]
    public void A_fire_that_is_out_has_nothing_but_a_name()
    {
        WorldFirePacket fire = new(true, "runtime-fire/1", "runtime/2", new(1, 2), 3, 4, 5, 6, new(7, 8), 9, true);
        Assert.Equal(fire, Read(Written(fire), WorldFirePacket.Read));
        byte[] gone = Written(fire with { Exists = false });
        // Two bytes besides the 14 letters of the name make 16. What isn't sent gets defaults on
        // reading, and for DamageMult that is 1, not 0.
        Assert.Equal(2 + fire.Id.Length, gone.Length);
        Assert.Equal((fire.Id, "", 1f), (Read(gone, WorldFirePacket.Read).Id, Read(gone, WorldFirePacket.Read).ParentId, Read(gone, WorldFirePacket.Read).DamageMult));
        // Unlike a door's place, which is only marked, endless fuel makes the whole packet fail.
        Assert.Throws<InvalidDataException>(() => Read(Written(fire with { Fuel = float.PositiveInfinity }), WorldFirePacket.Read));
    }
}
