/*
 * Collects bytes in memory, most significant first; writing methods return the same object, so
 * that a table can be one chain. U8 keeps the low eight bits, which U16 relies on, while I16
 * throws on overflow.
 */
using System.Text;

namespace Vornak.Tools.Typeface;

class BigEndian
{
    readonly MemoryStream stream = new();

    public int Length => (int)stream.Length;
    public byte[] ToArray() => stream.ToArray();
    public BigEndian U8(int value) { stream.WriteByte((byte)value); return this; }
    public BigEndian U16(int value) => U8(value >> 8).U8(value);
    public BigEndian I16(int value) => U16(checked((short)value));
    public BigEndian U32(uint value) => U16((int)(value >> 16)).U16((int)value);
    public BigEndian Text(string text) => Bytes(Encoding.ASCII.GetBytes(text));
    public BigEndian Bytes(byte[] bytes) { stream.Write(bytes); return this; }
    public BigEndian Align(int size) { while (Length % size != 0) U8(0); return this; }
}
