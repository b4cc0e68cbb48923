using System.Buffers.Binary;
using System.Numerics;
using System.Text;

namespace Vornak.Net;

/// <summary>
/// Reads the fields of a packet in the order in which <see cref="PacketWriter"/> wrote them. What is cut off or makes no sense
/// raises an <see cref="InvalidDataException"/> or an <see cref="ArgumentOutOfRangeException"/>: the packet is then dropped.
/// </summary>
public struct PacketReader
{
    public byte[] data;
    public int offset;
    public int end;

    public PacketReader(ArraySegment<byte> bytes)
    {
        data = bytes.Array ?? [];
        offset = bytes.Offset;
        end = bytes.Offset + bytes.Count;
    }

    public readonly int Remaining => end - offset;

    public readonly void Require(int count)
    {
        if (count < 0 || count > Remaining) throw new InvalidDataException("Truncated packet.");
    }

    ReadOnlySpan<byte> Next(int count)
    {
        Require(count);
        offset += count;
        return data.AsSpan(offset - count, count);
    }

    public byte ReadByte() => Next(1)[0];

    public bool ReadBoolean() => ReadByte() != 0;

    public short ReadInt16() => BinaryPrimitives.ReadInt16LittleEndian(Next(2));

    public ushort ReadUInt16() => BinaryPrimitives.ReadUInt16LittleEndian(Next(2));

    public int ReadInt32() => BinaryPrimitives.ReadInt32LittleEndian(Next(4));

    public uint ReadUInt32() => BinaryPrimitives.ReadUInt32LittleEndian(Next(4));

    public long ReadInt64() => BinaryPrimitives.ReadInt64LittleEndian(Next(8));

    public ulong ReadUInt64() => BinaryPrimitives.ReadUInt64LittleEndian(Next(8));

    public float ReadSingle() => BinaryPrimitives.ReadSingleLittleEndian(Next(4));

    /// <summary>What is applied to the game as it comes: infinity and what is no number are refused.</summary>
    public float ReadFinite()
    {
        float value = ReadSingle();
        return float.IsFinite(value) ? value : throw new InvalidDataException("A number is not finite.");
    }

    public Vector2 ReadVector() => new(ReadFinite(), ReadFinite());

    public byte[] ReadBytes(int length)
    {
        if (length < 0 || length > Remaining) throw new ArgumentOutOfRangeException(nameof(length));
        return Next(length).ToArray();
    }

    public byte[] ReadRemainingBytes() => Next(Remaining).ToArray();

    /// <summary>All that is left, without a copy.</summary>
    public ArraySegment<byte> ReadRemainingSegment()
    {
        ArraySegment<byte> rest = new(data, offset, Remaining);
        offset = end;
        return rest;
    }

    public string ReadRemainingUtf8() => Encoding.UTF8.GetString(Next(Remaining));

    public string ReadBinaryString() => Encoding.UTF8.GetString(ReadBinaryText());

    /// <summary>The bytes of a text, which need not become one if it is known.</summary>
    public ReadOnlySpan<byte> ReadBinaryText()
    {
        uint count = 0;
        for (int shift = 0; ; shift += 7)
        {
            byte group = ReadByte();
            if (shift == 28 && group >= 8) throw new InvalidDataException("Invalid string length.");
            count |= (uint)(group & 0x7F) << shift;
            if (group < 0x80) return Next((int)count);
        }
    }
}
