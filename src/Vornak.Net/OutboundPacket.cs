using System.Buffers.Binary;

namespace Vornak.Net;

/// <summary>An encoded packet on its way out.</summary>
/// <param name="TargetId">A peer, or 0 for all.</param>
/// <param name="Priority">Its lane, whatever its kind usually takes.</param>
/// <param name="SequenceId">Of a reliable packet; else 0.</param>
/// <param name="StateGeneration">A replaceable packet drops all waiting ones of another generation,</param>
/// <param name="StateSlot">and replaces the one in its slot.</param>
public readonly record struct OutboundPacket(
    PacketType Type, DeliverySettings Policy, ushort TargetId, byte[] Data, bool Priority, int SequenceId = 0, int StateGeneration = 0, int StateSlot = 0)
{
    /// <summary>What stands before a reliable packet: a packet header and the sequence id.</summary>
    public const int ReliableHeaderSize = PacketHeader.Size + 4;

    public bool Reliable => Policy.Reliable;

    public int WireLength => Data.Length + (Reliable ? ReliableHeaderSize : 0);

    /// <summary>A part of what goes over the wire. The first part of a reliable packet must hold its whole header.</summary>
    public void CopyWireBytes(int offset, Span<byte> destination)
    {
        if (Reliable && offset == 0)
        {
            PacketHeader.Write(destination, PacketType.Reliable);
            BinaryPrimitives.WriteInt32LittleEndian(destination[PacketHeader.Size..], SequenceId);
            destination = destination[ReliableHeaderSize..];
        }
        else if (Reliable) offset -= ReliableHeaderSize;
        Data.AsSpan(offset, destination.Length).CopyTo(destination);
    }
}
