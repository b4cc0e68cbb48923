/*
 * Follows a sprayed picture from its encoding through the checks on a packet and the waiting queue
 * to the players who join later. Spray makes a small valid packet that each test bends in one
 * respect, and Raw sends bytes that no proper packet would write. The first tests need only the
 * graffiti types themselves, while the last two run a lobby and send the packets as peers would.
 */
using System.Numerics;
using Vornak.Engine.Graphics;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Net;
using Vornak.Online;
using Vornak.Tests.Players;

namespace Vornak.Tests.Modes;

public sealed class GraffitiTests : MirrorGame
{
    /// <summary>
    /// The defaults give the smallest picture, one pixel, placed at (3, 4). The tests change only
    /// number, size or single fields.
    /// </summary>
    static GraffitiPacket Spray(uint id = 1, int width = 1, int height = 1) => new(0, 2, id, new(3, 4), 1, 0, GraffitiImage.Encode(new(width, height)));

    [Fact]
    public void A_picture_keeps_four_bits_of_each_colour_on_its_way()
    {
        Pixels picture = new(1, 1);
        ((byte[])[0x12, 0x34, 0x56, 0x78]).CopyTo(picture.Values);
        byte[] image = GraffitiImage.Encode(picture);
        // Four bytes of mark, width and height with the low byte first, then two bytes for the
        // pixel. Of 12 34 56 78 the upper halves 1, 3, 5, 7 are kept and packed as 57 13; decoding
        // doubles each half, so 1 becomes 11 and 7 becomes 77.
        Assert.Equal([(byte)'V', (byte)'K', (byte)'T', (byte)'2', 1, 0, 1, 0, 0x57, 0x13], image);
        Assert.Equal([0x11, 0x33, 0x55, 0x77], GraffitiImage.Decode(image).Values.ToArray());
        // The greatest size allowed; a width of 1281 is refused in the next test.
        Assert.True(Spray(width: 1280, height: 1280).IsValid);
    }

    [Fact]
    public void What_cannot_hang_on_a_wall_is_no_picture()
    {
        GraffitiPacket good = Spray(width: 2, height: 2);
        Assert.True(good.IsValid);
        // The image is copied before its mark is changed, as the good packet would otherwise be
        // spoiled too.
        byte[] otherMark = [.. good.Image], tooWide = GraffitiImage.Encode(new(1281, 1));
        otherMark[0]++;
        // Each packet differs from the good one in a single respect, so no other check can hide a
        // missing one. NaN needs a case of its own because comparisons with it are false.
        foreach (GraffitiPacket bad in (GraffitiPacket[])
        [
            good with { Image = good.Image[..^1] }, good with { Image = otherMark }, good with { Image = tooWide }, good with { Image = [] },
            good with { OwnerId = 0 }, good with { Id = 0 }, good with { Place = new(200_000, 0) }, good with { Place = new(0, float.NaN) },
            good with { Scale = 6 }, good with { Scale = float.NaN }, good with { Rotation = float.PositiveInfinity }
        ]) Assert.False(bad.IsValid, $"{bad}");
    }

    /// <summary>
    /// A file whose size cannot be found gives (0, 0) and no exception, even if it is cut short.
    /// The width of 1281 is told although it is more than a picture may have, so the caller can
    /// refuse it before unpacking.
    /// </summary>
    [Theory]
    [InlineData("89504E470D0A1A0A0000000D49484452000005010000000A", 1281, 10)]
    [InlineData("89504E470D0A1A0A0000000D49484452", 0, 0)]
    [InlineData("FFD8FFE000044A46FFFFC0000B080064012C0100000000", 300, 100)]
    [InlineData("FFD8FFDA0004FFFFFFC0000B080064012C0100000000", 0, 0)]
    [InlineData("FFD8FFE0FFFF00000000000000000000", 0, 0)]
    [InlineData("474946383961", 0, 0)]
    public void The_size_of_a_file_is_known_before_it_is_unpacked(string file, int width, int height) =>
        Assert.Equal((width, height), GraffitiLibrary.SizeOf(Convert.FromHexString(file)));

    /// <summary>As on a full disk.</summary>
    [Fact]
    public void Where_no_pictures_can_be_laid_out_there_are_none()
    {
        // A plain file under the folder's name makes it impossible to create the folder. A real
        // folder has to go first, and the file goes at the end whatever happens, or later
        // libraries would find no place either.
        string folder = Path.Combine(Paths.PluginPath, "Graffiti");
        if (Directory.Exists(folder)) Directory.Delete(folder, recursive: true);
        File.WriteAllText(folder, "");
        try
        {
            using GraffitiLibrary library = new();
            Assert.Empty(library.Images);
        }
        finally { File.Delete(folder); }
    }

    [Fact]
    public void A_flood_of_one_player_delays_nobody_elses_picture()
    {
        GraffitiQueue queue = new();
        // Eight pictures are offered, but only three of this player's come out below: the rest
        // find no room.
        for (uint i = 1; i < 9; i++)
            if (queue.HasRoomFor(2, isFromHost: false)) queue.Add(2, Spray(i));
        Assert.True(queue.HasRoomFor(3, isFromHost: false));
        queue.Add(3, Spray());
        List<(double, ushort)> taken = [];
        // Looked at every half second, the queue gives nothing at 0.5, the other player's picture
        // at 1, and the first player's next ones at 3 and 6. So one player waits three seconds
        // between his own, and another need not wait for them.
        for (double now = 100; now < 120; now += 0.5)
            if (queue.TryTake(now, isFromHost: false, out ushort sender, out _)) taken.Add((now - 100, sender));
        Assert.Equal([(0, 2), (1, 3), (3, 2), (6, 2)], taken);
    }

    [Fact]
    public void Damaged_pictures_cost_their_packet_only()
    {
        Begin();
        Join(2);
        byte[] whole = PacketCodec.Encode(Spray(width: 2, height: 2));
        // One packet lacks its last byte and one is shorter than the least length. Both come
        // before the whole one, so that number 7 is the first to be taken only if they were
        // dropped.
        others.Tell(2, new Raw(whole[PacketHeader.Size..^1]));
        others.Tell(2, new Raw(new byte[GraffitiPacket.Least - 1]));
        others.Tell(2, Spray(7, 2, 2));
        Assert.True(MultiplayerSession.TryTakeGraffiti(out ushort sender, out GraffitiPacket packet));
        Assert.Equal((2, 7u, new Vector2(3, 4), true), (sender, packet.Id, packet.Place, packet.IsValid));
        Run(0.04f);
        Assert.True(MultiplayerSession.HasPeer(2));
    }

    [Fact]
    public void Whoever_comes_later_sees_what_has_been_sprayed()
    {
        Begin();
        // Hiding graffiti on one's own screen must not keep the host from remembering them for
        // others.
        Settings.SetInt("showgraffiti", 0);
        new SceneObject("Graffiti").Add<GraffitiSystem>();
        Run(0.04f);
        Join(2);
        // The picture carries the epoch of the present scene, which the other tests do not need.
        others.Tell(2, Spray(7) with { SceneEpoch = MultiplayerSession.CurrentSceneEpoch });
        Run(0.04f);
        Join(3);
        others.Tell(3, new WorldInteractionPacket(InteractionType.WorldHistoryRequest));
        Run(0.04f);
        (ushort target, PacketReader fields) = others.Expect(PacketType.Graffiti);
        GraffitiPacket told = GraffitiPacket.Read(ref fields);
        // It goes to player 3 but still names player 2 as its owner.
        Assert.Equal((3, 2, 7u, new Vector2(3, 4), true), (target, told.OwnerId, told.Id, told.Place, told.IsValid));
    }

    /// <summary>
    /// Writes its bytes as they are under the type of a graffiti packet, which lets a test send a
    /// damaged one.
    /// </summary>
    sealed record Raw(byte[] Content) : IGamePacket
    {
        public PacketType Type => PacketType.Graffiti;
        public DeliverySettings Settings => default;
        public void Write(ref PacketWriter writer) => writer.WriteBytes(Content);
    }
}
