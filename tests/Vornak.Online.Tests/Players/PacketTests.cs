/*
 * Sends player snapshots and states through memory instead of a network and checks what arrives.
 * Bytes writes one value, Back reads it and demands that no byte is left over, so each round trip
 * also proves that writer and reader agree on the length. Snapshot builds a valid packet in which
 * the tests change single values. Two helpers for avatars, pellet spread and clean names, are
 * checked against fixed results.
 */
using System.Numerics;
using Vornak.Net;
using Vornak.Online;

namespace Vornak.Tests.Players;

public sealed class PacketTests
{
    /// <summary>
    /// Func and Action have no ref parameters, and the writer must go by ref so that ToArray
    /// afterwards sees what was written.
    /// </summary>
    delegate void Writing<T>(ref PacketWriter writer, T value);
    delegate T Reading<T>(ref PacketReader reader);

    static byte[] Bytes<T>(T value, Writing<T> write)
    {
        PacketWriter writer = new(64);
        write(ref writer, value);
        return writer.ToArray();
    }

    static T Back<T>(byte[] bytes, Reading<T> read)
    {
        PacketReader reader = new(bytes);
        T value = read(ref reader);
        Assert.Equal(0, reader.Remaining);
        return value;
    }

    /// <summary>
    /// A full turn is spread over 0 to 65535 and rounded: 270 / 360 * 65535 = 49151.25 gives 49151.
    /// Angles wrap first, so -90 counts as 270, 360 as 0, and a hair below zero ends at 65535. NaN
    /// and infinity become 0.
    /// </summary>
    [Theory]
    [InlineData(0, 0), InlineData(90, 16384), InlineData(180, 32768), InlineData(270, 49151), InlineData(-90, 49151), InlineData(360, 0)]
    [InlineData(45.5f, 8283), InlineData(359.99f, 65533), InlineData(-0.000001f, 65535), InlineData(float.NaN, 0), InlineData(float.PositiveInfinity, 0)]
    public void A_turn_takes_two_bytes(float degrees, int code) =>
        Assert.Equal(code, BitConverter.ToUInt16(Bytes(degrees, PlayerSnapshotPacket.WriteRotation)));

    /// <summary>
    /// Offsets travel as signed 16-bit steps of 1/1024 and stop at the ends: 40 becomes 32767 /
    /// 1024 = 31.9990234, and -40 becomes -32768 / 1024 = -32. Half a step falls to 0.
    /// </summary>
    [Theory]
    [InlineData(40, 31.9990234f), InlineData(-40, -32), InlineData(0.5f / 1024, 0), InlineData(-1.25f, -1.25f), InlineData(float.NaN, 0)]
    public void Limbs_stay_near_their_body(float offset, float read) =>
        Assert.Equal(read, Back(Bytes(offset, PlayerSnapshotPacket.WriteTailOffset), PlayerSnapshotPacket.ReadTailOffset));

    static PlayerSnapshotPacket Snapshot(bool inVehicle = false, float feet = 0.5f, ulong mechanism = 0, float offset = 2, float x = 1) => new(
        7, inVehicle, 9, false, 1, false, true, 90, new(x, 2, 180), new(3, 4, 0), new(5, 6, 90), new(7, 8, 0), [new(new(1.5f, 2.25f, 0))],
        [new(1, 2, -170, true, [new(1, 2, 3, 4)])], [], feet, new(1, 1, 0), mechanism, offset, 0, true);

    static void Write<T>(ref PacketWriter writer, T packet) where T : IGamePacket => packet.Write(ref writer);

    [Fact]
    public void A_snapshot_arrives_as_it_was_sent()
    {
        PlayerSnapshotPacket sent = Snapshot(mechanism: 5), read = Back(Bytes(sent, Write), PlayerSnapshotPacket.Read);
        Assert.Equal((sent.Sequence, sent.MechanismId, sent.Grounded, sent.FeetOffsetY, sent.IsRight), (read.Sequence, read.MechanismId, read.Grounded, read.FeetOffsetY, read.IsRight));
        Assert.Equal(sent.Limbs[0].Body.Position, read.Limbs[0].Body.Position);
        // -170 must keep its sign and not come back as 190.
        Assert.Equal((-170, true, new Color32(1, 2, 3, 4)), (read.TailBases[0].Rotation, read.TailBases[0].Flipped, read.TailBases[0].Colors[0]));
        Assert.Equal(sent.GunAnimationTransform.Position, read.GunAnimationTransform.Position);
        Assert.True(Back(Bytes(Snapshot(inVehicle: true), Write), PlayerSnapshotPacket.Read).IsRight);
    }

    [Fact]
    public void What_makes_no_sense_is_refused()
    {
        // Mechanism 5 with offset 2 is valid on foot, as the test above shows, but not in a
        // vehicle.
        foreach ((PlayerSnapshotPacket packet, string complaint) in ((PlayerSnapshotPacket, string)[])
            [(Snapshot(feet: 50.0001f), "Invalid player feet offset."), (Snapshot(feet: float.NaN), "Invalid player feet offset."),
             (Snapshot(inVehicle: true, mechanism: 5), "Invalid player mechanism offset."), (Snapshot(mechanism: 5, offset: float.NaN), "Invalid player mechanism offset.")])
            Assert.Equal(complaint, Assert.Throws<InvalidDataException>(() => Back(Bytes(packet, Write), PlayerSnapshotPacket.Read)).Message);
        byte[] whole = Bytes(Snapshot(), Write);
        // No field at the end is optional: every shorter beginning, from no bytes to one too few,
        // is refused.
        for (int length = 0; length < whole.Length; length++)
            Assert.Throws<InvalidDataException>(() => Back(whole[..length], PlayerSnapshotPacket.Read));
    }

    [Fact]
    public void A_state_carries_what_is_due()
    {
        PlayerSnapshotLineState laser = new(true, false, new(1, 2, 3, 4), default, 0.1f, 0.2f, [new(1, 2, 3), Vector3.Zero]);
        PlayerSnapshotVisualState visuals = new([new("0/1#0", true, true, false, new(9, 8, 7, 6))], [new("2", false, 1.5f, default)], [3, 0]);
        PlayerStatePacket sent = new(true, 1, true, false, true, -1, 0, 80, 70, 0.5f, 1, 1.25f, [1, 2, 3], false, laser, default, visuals,
            PlayerDeathCause.Saw, [true, false], [false, true], [], []);
        PlayerStatePacket read = Back(Bytes(sent, Write), PlayerStatePacket.Read);
        // InventoryChanged is false, so the ids 1, 2, 3 are not told; the reader knows only how
        // many there are and fills in zeros.
        Assert.Equal([0, 0, 0], read.InventorySpriteIds);
        Assert.Equal((sent.Health, sent.CharacterScale, sent.DeathCause, sent.IsDecapitated), (read.Health, read.CharacterScale, read.DeathCause, read.IsDecapitated));
        Assert.Equal(laser.Points, read.WeaponLaser.Points);
        Assert.Equal(visuals.Renderers, read.VisualState!.Value.Renderers);
        Assert.Equal((visuals.Lights[0], visuals.FacialExpressions[0]), (read.VisualState.Value.Lights[0], read.VisualState.Value.FacialExpressions[0]));
        Assert.Equal(sent.LimbDismembered, read.LimbDismembered);
        Assert.Equal(sent.LimbBurning, read.LimbBurning);
        Assert.Equal([1ul, 2, 3], Back(Bytes(sent with { InventoryChanged = true, VisualState = null }, Write), PlayerStatePacket.Read).InventorySpriteIds);
    }

    /// <summary>
    /// The numbers are fixed because seed and index alone must give the same spread on each
    /// machine. Seed 0 gives none.
    /// </summary>
    [Theory]
    [InlineData(0, 5, 0), InlineData(1, 0, 0.2576118f), InlineData(1, 1, 0.4727651f), InlineData(2, 0, -0.4835287f)]
    public void Pellets_stray_alike_everywhere(int seed, int index, float share) => Assert.Equal(share, NetworkAvatarUtilities.SpreadValue(seed, index), 6);

    /// <summary>
    /// Angle brackets go, a line break becomes a space and the ends are trimmed, but the slash
    /// stays. 40 digits are cut to 32.
    /// </summary>
    [Theory]
    [InlineData(null, "Player"), InlineData(" \n", "Player"), InlineData("<b>A\nB</b> ", "bA B/b")]
    [InlineData("1234567890123456789012345678901234567890", "12345678901234567890123456789012")]
    public void Names_are_cleaned(string? name, string clean) => Assert.Equal(clean, NetworkAvatarUtilities.SanitizePlayerName(name));
}
