/*
 * Tests how packet fields are written and read, and how PacketCodec wraps, deflates and refuses
 * whole packets. Note is a packet with free content and an optional wish to be packed, which lets
 * the tests choose size and compressibility. The encoded form is a four-byte marker, a type byte
 * whose top bit says that the payload is deflated, and the payload.
 */
using System.Text;
using Vornak.Net;

namespace Vornak.Tests.Net;

public class PacketTests
{
    readonly record struct Note(PacketType Type, byte[] Bytes, bool Packed = false) : IGamePacket
    {
        public DeliverySettings Settings => new(false, false, false, Packed);

        public void Write(ref PacketWriter writer) => writer.WriteBytes(Bytes);
    }

    /// <summary>
    /// The fixed seed gives the same bytes on each run, and random bytes do not shrink when
    /// deflated.
    /// </summary>
    static byte[] Noise(int count)
    {
        byte[] noise = new byte[count];
        new Random(1).NextBytes(noise);
        return noise;
    }

    [Fact]
    public void Fields_are_read_as_they_were_written()
    {
        // Starting with room for one byte makes the writer grow as the fields come.
        PacketWriter writer = new(1);
        writer.WriteInt16(-2);
        writer.WriteUInt32(0x01020304);
        writer.WriteInt64(long.MinValue);
        writer.WriteSingle(1.5f);
        writer.WriteBoolean(true);
        writer.WriteBinaryString(null);
        writer.WriteBinaryString(new string('é', 150));
        writer.WriteUtf8("ž!");
        byte[] bytes = writer.ToArray();
        Assert.Equal([0xFE, 0xFF, 4, 3, 2, 1], bytes[..6]);
        // The fixed fields take 2 + 4 + 8 + 4 + 1 = 19 bytes. Null is written as length 0, so it
        // is read back as an empty string. Then 150 two-byte letters make 300 bytes, written seven
        // bits at a time: 0xAC is 44 plus the continuation bit, and 2 * 128 + 44 = 300.
        Assert.Equal([0, 0xAC, 0x02], bytes[19..22]);

        PacketReader reader = new(bytes);
        Assert.Equal(-2, reader.ReadInt16());
        Assert.Equal(0x01020304u, reader.ReadUInt32());
        Assert.Equal(long.MinValue, reader.ReadInt64());
        Assert.Equal(1.5f, reader.ReadSingle());
        Assert.True(reader.ReadBoolean());
        Assert.Equal("", reader.ReadBinaryString());
        Assert.Equal(150, reader.ReadBinaryString().Length);
        Assert.Equal("ž!", reader.ReadRemainingUtf8());
        Assert.Equal("Truncated packet.", Assert.Throws<InvalidDataException>(() => reader.ReadByte()).Message);
    }

    /// <summary>
    /// The first length is the largest int, valid but far beyond the data; the second no longer
    /// fits a positive int. The third claims two bytes and has one.
    /// </summary>
    [Theory]
    [InlineData(new byte[] { 0xFF, 0xFF, 0xFF, 0xFF, 0x07 }, "Truncated packet.")]
    [InlineData(new byte[] { 0xFF, 0xFF, 0xFF, 0xFF, 0x08 }, "Invalid string length.")]
    [InlineData(new byte[] { 2, 65 }, "Truncated packet.")]
    public void A_text_that_claims_too_much_is_refused(byte[] bytes, string message) =>
        Assert.Equal(message, Assert.Throws<InvalidDataException>(() => new PacketReader(bytes).ReadBinaryString()).Message);

    /// <summary>
    /// Packing begins at 1024 bytes, and noise is sent as it is because deflating gains nothing.
    /// </summary>
    [Theory]
    [InlineData(1023, false, false)]
    [InlineData(1024, false, true)]
    [InlineData(5000, true, false)]
    public void Large_packets_are_deflated_where_that_gains(int count, bool noise, bool packed)
    {
        byte[] content = noise ? Noise(count) : new byte[count], bytes = PacketCodec.Encode(new Note(PacketType.Graffiti, content, true));
        Assert.Equal(packed, bytes.Length < count);
        Assert.Equal(packed ? 0x80 | 51 : 51, bytes[4]);
        Assert.True(PacketCodec.TryDecode(bytes, out PayloadPacket packet));
        Assert.Equal(PacketType.Graffiti, packet.PacketType);
        Assert.Equal(content, packet.Payload.ToArray());
    }

    [Fact]
    public void What_is_too_large_is_not_sent()
    {
        // The limit counts the payload: 3,276,838 bytes pass and become five longer with the
        // header; one more is refused.
        Assert.Equal(3_276_843, PacketCodec.Encode(new Note(PacketType.Graffiti, new byte[3_276_838])).Length);
        InvalidDataException refusal = Assert.Throws<InvalidDataException>(() => PacketCodec.Encode(new Note(PacketType.Graffiti, new byte[3_276_839])));
        Assert.Equal("Packet payload is too large.", refusal.Message);
    }

    [Fact]
    public void Damaged_packets_do_not_decode()
    {
        byte[] good = PacketCodec.Encode(new Note(PacketType.Graffiti, new byte[2000], true));
        // A header without payload is a valid packet.
        Assert.True(PacketCodec.TryDecode("VMP1\u0006"u8.ToArray(), out PayloadPacket empty));
        Assert.Equal(0, empty.Payload.Count);
        // A packed payload starts with its unpacked length in four bytes, low byte first; 2000
        // begins with 0xD0. The cases claim 1999, 2001 and a negative length, cut the data short,
        // or put text where the stream belongs. Types 24 and 25 are refused when marked as packed.
        foreach (byte[] bad in (byte[][])
        [
            [], "VMP1"u8.ToArray(), "VMP2\u0006"u8.ToArray(),
            [.. "VMP1"u8, 0x86, 1, 2, 3],
            [.. good[..4], 0x80 | 24, .. good[5..]], [.. good[..4], 0x80 | 25, .. good[5..]],
            [.. good[..5], 0xCF, .. good[6..]], [.. good[..5], 0xD1, .. good[6..]], [.. good[..8], 0x80, .. good[9..]],
            good[..^3], [.. good[..9], .. Encoding.ASCII.GetBytes("no deflate stream")]
        ])
            Assert.False(PacketCodec.TryDecode(bad, out _), Convert.ToHexString(bad));
    }

    [Fact]
    public void Objects_are_numbered_by_their_text()
    {
        // Literal values pin the numbering, so a changed hash shows here; an accented letter must
        // not be folded into its plain one.
        Assert.Equal(0ul, NetworkWireId.FromString(""));
        Assert.Equal(0xaf63dc4c8601ec8cul, NetworkWireId.FromString("a"));
        Assert.NotEqual(NetworkWireId.FromString("é"), NetworkWireId.FromString("e"));
    }
}
