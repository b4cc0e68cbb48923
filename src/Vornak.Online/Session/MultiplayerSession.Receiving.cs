/*
 * Turns datagrams into packets for Dispatch. Receive blocks on the relay link's socket and passes
 * each datagram to TakeDatagram, where TryReadPacket tells by the remote address whether it came
 * through the relay or directly, and gathers fragments until a packet is whole. ReceivePacket then
 * unwraps it, sends any acknowledgement, dispatches it and marks its sender as heard.
 */
using System.Net;
using System.Net.Sockets;

namespace Vornak.Online;

/// <summary>What comes in: datagrams from the relay and from peers that proved themselves, put together to packets.</summary>
public static partial class MultiplayerSession
{
    /// <summary>Whoever sends rubbish must not fill the log as well.</summary>
    const int MostLinesASecond = 10;

    static long logSecond;
    static int linesThisSecond;

    static void Receive(RelayLink open)
    {
        // Refilled by each receive, so a slice of it holds its datagram only until the next one.
        byte[] buffer = new byte[2 * UdpDatagram.MaxDatagramLength];
        EndPoint remote = new IPEndPoint(open.Relay.Address, 0);
        while (link == open)
        {
            int length;
            try { length = open.Socket.ReceiveFrom(buffer, ref remote); }
            // A datagram that was too long, or one of ours that found a closed port.
            catch (SocketException error) when (error.SocketErrorCode is SocketError.MessageSize or SocketError.ConnectionReset) { continue; }
            catch (Exception error) when (error is SocketException or ObjectDisposedException)
            {
                DropRelay(open, hostLeft: !isHost, "UDP relay connection closed.");
                return;
            }
            TakeDatagram(open, new(buffer, 0, length), (IPEndPoint)remote);
        }
    }

    internal static void TakeDatagram(RelayLink open, ArraySegment<byte> datagram, IPEndPoint remote)
    {
        // Receive calls this outside its own try: an error let through here would end the loop,
        // while caught it costs one datagram.
        try
        {
            if (TryReadPacket(open, datagram, remote, out ushort sender, out ArraySegment<byte> packet)) ReceivePacket(open, sender, packet);
        }
        catch (Exception error) { LogSparingly($"Dropped a datagram from {remote}: {error.GetType().Name}: {error.Message}"); }
    }

    /// <summary>True when this datagram completes a packet.</summary>
    static bool TryReadPacket(RelayLink open, ArraySegment<byte> datagram, IPEndPoint remote, out ushort sender, out ArraySegment<byte> packet)
    {
        sender = 0;
        packet = default;
        int metadata = UdpDatagram.RelayMetadataOffset;
        if (open.Relay.Equals(remote))
        {
            open.HeardTicks = Clock.Now;
            byte kind = UdpDatagram.Kind(datagram);
            // It waits for a word from this player before it sends him anything else.
            if (kind == UdpDatagram.UdpAuthOk) open.SendControl(UdpDatagram.UdpKeepAlive);
            if (kind == UdpDatagram.UdpCandidate) RegisterCandidate(open, datagram);
            if (kind != UdpDatagram.UdpForwarded || datagram.Count < metadata + UdpDatagram.FragmentHeaderSize) return false;
            sender = UdpDatagram.Peer(datagram);
            if (TryAcceptLocalCandidate(open, datagram, sender)) return false;
        }
        else if (TryAcceptDirectPacket(open, datagram, remote, out sender)) metadata = UdpDatagram.DirectMetadataOffset;
        else return false;
        Count(Traffic.Received, datagram.Count);
        // The fragment header starts with the id, at an offset that differs between relayed and
        // direct datagrams.
        int messageId = BitConverter.ToInt32(datagram[metadata..]);
        return (UdpDatagram.IsEditorMessage(messageId) ? open.EditorFragments : open.Fragments).TryAccept(datagram, metadata, sender, Clock.Now, out packet);
    }

    static void ReceivePacket(RelayLink open, ushort sender, ArraySegment<byte> packet)
    {
        if (sender == localPeerId || IsBlocked(sender)) return;
        bool isNew = open.Sender.Reliable.TryUnwrap(packet, sender, Clock.Now, out ArraySegment<byte> inner, out ReliableAckPacket? acknowledgement);
        // Sent before isNew is looked at, so a packet that is not new can be answered too, though
        // it is not dispatched.
        if (acknowledgement is { } answer) Send(answer, sender);
        if (!isNew || !Dispatch(sender, inner)) return;
        // Also reached when Dispatch dropped the packet but returned true, as for a kind without a
        // row; a sender not yet known can become a peer here.
        lock (statusLock) TouchPeerLocked(sender);
    }

    internal static void LogSparingly(string line)
    {
        long second = Clock.Now / TimeSpan.TicksPerSecond;
        // The first line of a new second gets the former one back and resets the count. Unwritten
        // lines count too: the eleventh makes 11, more than 10, and is left out.
        if (Interlocked.Exchange(ref logSecond, second) != second) linesThisSecond = 0;
        if (Interlocked.Increment(ref linesThisSecond) <= MostLinesASecond) VornakMultiplayerPlugin.LogInfo(line);
    }
}
