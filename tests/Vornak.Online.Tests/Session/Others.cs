/*
 * Plays the relay and the other players on a loopback UDP socket. A background thread answers the
 * session's request for authentication, joins fragments, acknowledges reliable packets and queues
 * what it has decoded. Tests speak through Send, which dresses a packet as one forwarded by the
 * relay, and listen through Expect, which searches the queue by type. Session is null until a
 * request has been answered, so nothing may be sent before the session has started.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using Vornak.Net;
using Vornak.Online;

namespace Vornak.Tests.Session;

/// <summary>The relay and all other players of a lobby, played by the test. What the session sends is put together and acknowledged.</summary>
sealed class Others : IDisposable
{
    /// <summary>
    /// Sixteen bytes, 1 to 16, given to the session with the authentication. Tests need the same
    /// bytes to build direct probes that it accepts.
    /// </summary>
    public static readonly byte[] Key = [.. Enumerable.Range(1, 16).Select(static n => (byte)n)];

    readonly Socket socket = new(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp);
    readonly ConcurrentQueue<(ushort Target, PayloadPacket Packet)> packets = new();
    /// <summary>
    /// Belongs to the thread that calls Expect. The listening thread touches just the concurrent
    /// queue.
    /// </summary>
    readonly List<(ushort Target, PayloadPacket Packet)> unread = [];
    readonly ReliableChannel receipts = new();
    readonly FragmentReassembler pieces = new(5);
    readonly ushort sessionId;
    int messages, requests;

    public IPEndPoint? Session { get; private set; }
    public IPEndPoint Endpoint => (IPEndPoint)socket.LocalEndPoint!;
    public string Address => Endpoint.ToString();

    public Others(ushort sessionId, bool losesFirstRequest = false)
    {
        this.sessionId = sessionId;
        // Listen answers when the count goes above one. Starting at 1 answers the first request;
        // starting at 0 ignores it, so that the session has to ask again.
        requests = losesFirstRequest ? 0 : 1;
        // Port 0 lets the system pick a free one, and binding before the thread starts means that
        // Endpoint is known at once.
        socket.Bind(new IPEndPoint(IPAddress.Loopback, 0));
        new Thread(Listen) { IsBackground = true }.Start();
    }

    void Listen()
    {
        byte[] buffer = new byte[2000];
        EndPoint sender = new IPEndPoint(IPAddress.Any, 0);
        try
        {
            while (true)
            {
                ArraySegment<byte> datagram = new(buffer, 0, socket.ReceiveFrom(buffer, ref sender));
                switch (UdpDatagram.Kind(datagram))
                {
                    case UdpDatagram.UdpAuth when ++requests > 1:
                        // Set before the answer goes out, so whoever has seen the session
                        // authenticated can already send to it.
                        Session = (IPEndPoint)sender;
                        socket.SendTo(UdpDatagram.AuthOk(sessionId, Key), sender);
                        break;
                    case UdpDatagram.UdpData when pieces.TryAccept(datagram, UdpDatagram.RelayMetadataOffset, sessionId, 0, out ArraySegment<byte> packet):
                        ushort target = UdpDatagram.Peer(datagram);
                        // The packet is copied because the receive buffer is used again for the
                        // next datagram, while decoded packets wait in the queue.
                        bool isNew = receipts.TryUnwrap(packet.ToArray(), sessionId, 0, out ArraySegment<byte> inner, out ReliableAckPacket? acknowledgement);
                        if (isNew && PacketCodec.TryDecode(inner, out PayloadPacket decoded)) packets.Enqueue((target, decoded));
                        // Repeated packets are acknowledged too, though not queued again;
                        // otherwise the session would go on resending. The answer goes out in the
                        // name of the player to whom the packet was addressed.
                        if (acknowledgement is { } answer) Send(target, answer);
                        break;
                }
            }
        }
        catch (SocketException) { }
        catch (ObjectDisposedException) { }
    }

    /// <summary>A packet of another player.</summary>
    public void Send<TPacket>(ushort sender, TPacket packet) where TPacket : IGamePacket
    {
        OutboundPacket outbound = new(packet.Type, default, sender, PacketCodec.Encode(packet), false);
        byte[] buffer = new byte[UdpDatagram.MaxDatagramLength];
        // Both the test and the listening thread send, and two messages with one number could have
        // their fragments mixed up.
        int message = Interlocked.Increment(ref messages);
        for (int index = 0; index < UdpDatagram.FragmentCount(outbound.WireLength); index++)
        {
            int length = UdpDatagram.WriteFragment(buffer, outbound, message, index, 0, null);
            // WriteFragment marks the datagram as coming from a client; the relay's mark has to
            // replace that.
            buffer[UdpDatagram.KindOffset] = UdpDatagram.UdpForwarded;
            SendRaw(buffer.AsSpan(0, length));
        }
    }

    /// <summary>The same, and the session has it now: the next frame acts on it.</summary>
    public void Tell<TPacket>(ushort sender, TPacket packet) where TPacket : IGamePacket
    {
        Send(sender, packet);
        // The pong follows the handling of everything sent before the ping. A pong left unread
        // from an earlier ping would end the wait too soon, so each ping sent by hand needs its
        // own Expect.
        Send(sender, new PingPacket(0));
        Expect(PacketType.Pong);
    }

    public void SendRaw(ReadOnlySpan<byte> datagram) => socket.SendTo(datagram, SocketFlags.None, Session!);

    /// <summary>The next packet of this kind that the session sends, and to whom. Others wait to be asked for.</summary>
    public (ushort Target, PacketReader Fields) Expect(PacketType type)
    {
        long began = Stopwatch.GetTimestamp();
        while (Stopwatch.GetElapsedTime(began).TotalSeconds < 60)
        {
            while (packets.TryDequeue(out (ushort Target, PayloadPacket Packet) next)) unread.Add(next);
            // Takes the oldest of its kind. Packets of other kinds stay in unread in their order,
            // so a test may ask for kinds in another order than they were sent.
            int found = unread.FindIndex(sent => sent.Packet.PacketType == type);
            if (found < 0)
            {
                Thread.Yield();
                continue;
            }
            (ushort target, PayloadPacket packet) = unread[found];
            unread.RemoveAt(found);
            return (target, new(packet.Payload));
        }
        throw new TimeoutException($"The session sent no {type}.");
    }

    /// <summary>Whether such a packet has come that nobody has asked for yet.</summary>
    public bool HasCome(PacketType type) => unread.Concat(packets).Any(sent => sent.Packet.PacketType == type);

    /// <summary>
    /// Closing the socket makes the waiting ReceiveFrom throw, which ends the loop and with it the
    /// thread.
    /// </summary>
    public void Dispose() => socket.Dispose();
}
