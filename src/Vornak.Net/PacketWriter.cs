using System.Buffers.Binary;
using System.Numerics;
using System.Text;

namespace Vornak.Net;

/// <summary>Writes the fields of a packet, the low byte first. Pass it by reference: a copy no longer grows with the original.</summary>
public struct PacketWriter(int capacity)
{
    public byte[] data = new byte[Math.Max(1, capacity)];
    public int length;

    /// <summary>Makes room for so many more bytes.</summary>
    public void Reserve(int count)
    {
        int needed = checked(length + count);
        if (needed > data.Length) Array.Resize(ref data, (int)Math.Max(needed, Math.Min(data.Length * 2L, Array.MaxLength)));
    }

    Span<byte> Next(int count)
    {
        Reserve(count);
        length += count;
        return data.AsSpan(length - count, count);
    }

    public void WriteByte(byte value) => Next(1)[0] = value;

    public void WriteBoolean(bool value) => WriteByte(value ? (byte)1 : (byte)0);

    public void WriteInt16(short value) => BinaryPrimitives.WriteInt16LittleEndian(Next(2), value);

    public void WriteUInt16(ushort value) => BinaryPrimitives.WriteUInt16LittleEndian(Next(2), value);

    public void WriteInt32(int value) => BinaryPrimitives.WriteInt32LittleEndian(Next(4), value);

    public void WriteUInt32(uint value) => BinaryPrimitives.WriteUInt32LittleEndian(Next(4), value);

    public void WriteInt64(long value) => BinaryPrimitives.WriteInt64LittleEndian(Next(8), value);

    public void WriteUInt64(ulong value) => BinaryPrimitives.WriteUInt64LittleEndian(Next(8), value);

    public void WriteSingle(float value) => BinaryPrimitives.WriteSingleLittleEndian(Next(4), value);

    public void WriteVector(Vector2 value)
    {
        WriteSingle(value.X);
        WriteSingle(value.Y);
    }

    public void WriteBytes(ReadOnlySpan<byte> bytes) => bytes.CopyTo(Next(bytes.Length));

    /// <summary>The text alone: its reader takes all that is left.</summary>
    public void WriteUtf8(string? text)
    {
        text ??= "";
        Encoding.UTF8.GetBytes(text, Next(Encoding.UTF8.GetByteCount(text)));
    }

    /// <summary>The text after the number of its bytes, which is written in groups of seven bits.</summary>
    public void WriteBinaryString(string? text)
    {
        uint count = (uint)Encoding.UTF8.GetByteCount(text ?? "");
        for (; count >= 0x80; count >>= 7) WriteByte((byte)(count | 0x80));
        WriteByte((byte)count);
        WriteUtf8(text);
    }

    /// <summary>What was written; the buffer itself when it is exactly full.</summary>
    public readonly byte[] ToArray() => length == data.Length ? data : data.AsSpan(0, length).ToArray();
}
