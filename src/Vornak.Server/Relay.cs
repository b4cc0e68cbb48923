using System.Buffers.Binary;
using System.Net;
using System.Net.Sockets;
using Vornak.Net;

namespace Vornak.Server;

/// <summary>
/// Passes datagrams on between the members of a lobby, and tells those who want to talk directly where the others are. Whoever
/// sends is known by the address from which he showed his key, never by what the datagram says. Passing on costs nearly all of the
/// time, so several threads do it, where the system gives all datagrams of one player to the same of them: they keep their order.
/// </summary>
sealed class Relay : IDisposable
{
    const int BufferBytes = 4 << 20, MostThreads = 4;

    /// <summary>Seconds for which a member gets nothing but the answer to his key.</summary>
    const double QuietSeconds = 1;

    const int StopReportingUnreachablePorts = -1744830452;

    /// <summary>Of Linux: several sockets of this program share one port.</summary>
    const int SocketLevel = 1, SharePort = 15;

    readonly LobbyTable lobbies;
    readonly BadLine line;
    readonly Socket[] sockets;
    readonly LateDatagrams late;
    readonly Dictionary<SocketAddress, (Lobby Lobby, Member Member)> senders = [];

    long forwarded, forwardedBytes, lost;

    public int Port { get; }

    public Relay(LobbyTable lobbies, ServerOptions options)
    {
        this.lobbies = lobbies;
        line = options.Line;
        // Fails if another program has the port; those that share it would not notice.
        using (Socket alone = Open(options.UdpPort, isShared: false)) Port = ((IPEndPoint)alone.LocalEndPoint!).Port;
        int threads = OperatingSystem.IsLinux() ? Math.Clamp(Environment.ProcessorCount / 2, 1, MostThreads) : 1;
        sockets = [.. Enumerable.Range(0, threads).Select(_ => Open(Port, isShared: threads > 1))];
        late = new((datagram, address) => Send(sockets[0], datagram, address));
        foreach (Socket socket in sockets) new Thread(() => Receive(socket)) { Name = "Relay", IsBackground = true }.Start();
    }

    static Socket Open(int port, bool isShared)
    {
        Socket socket = Socket.OSSupportsIPv6
            ? new(AddressFamily.InterNetworkV6, SocketType.Dgram, ProtocolType.Udp) { DualMode = true }
            : new(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp);
        socket.ReceiveBufferSize = socket.SendBufferSize = BufferBytes;
        if (OperatingSystem.IsWindows()) socket.IOControl(StopReportingUnreachablePorts, [0, 0, 0, 0], null);
        if (isShared) socket.SetRawSocketOption(SocketLevel, SharePort, [1, 0, 0, 0]);
        socket.Bind(new IPEndPoint(Socket.OSSupportsIPv6 ? IPAddress.IPv6Any : IPAddress.Any, port));
        return socket;
    }

    public void Dispose()
    {
        foreach (Socket socket in sockets) socket.Dispose();
    }

    /// <summary>Datagrams and bytes passed on since the last call, and datagrams lost on purpose.</summary>
    public (long Datagrams, long Bytes, long Lost) TakeCounts() =>
        (Interlocked.Exchange(ref forwarded, 0), Interlocked.Exchange(ref forwardedBytes, 0), Interlocked.Exchange(ref lost, 0));

    public void Forget(List<Member> members)
    {
        foreach (Member member in members)
            if (member.Address is { } address && senders.TryGetValue(address, out (Lobby Lobby, Member Member) sender) && sender.Member == member) senders.Remove(address);
    }

    /// <summary>A datagram on its way out. The number of whoever sent it is 0 for the relay itself.</summary>
    readonly record struct Outgoing(ushort From, ushort To, SocketAddress Address, ReadOnlyMemory<byte> Datagram);

    void Receive(Socket socket)
    {
        byte[] received = new byte[ushort.MaxValue];
        SocketAddress from = new(socket.AddressFamily);
        List<Outgoing> outgoing = [];
        while (true)
        {
            int length;
            try { length = socket.ReceiveFrom(received, SocketFlags.None, from); }
            catch (ObjectDisposedException) { return; }
            catch (SocketException) when (socket.SafeHandle.IsClosed) { return; }
            // About an earlier datagram, to somebody who is no longer there.
            catch (SocketException) { continue; }
            outgoing.Clear();
            lock (lobbies.Sync) Handle(received.AsMemory(0, length), from, Clock.Seconds, outgoing);
            // Nobody waits for the lobbies meanwhile.
            foreach (Outgoing next in outgoing) Pass(socket, next);
        }
    }

    void Handle(Memory<byte> datagram, SocketAddress from, double now, List<Outgoing> outgoing)
    {
        byte kind = UdpDatagram.Kind(datagram.Span);
        if (kind == UdpDatagram.UdpAuth)
        {
            Welcome(datagram.Span, from, now, outgoing);
            return;
        }
        if (kind == 0 || !senders.TryGetValue(from, out (Lobby Lobby, Member Member) sender)) return;
        (Lobby lobby, Member member) = sender;
        // The host of a closed lobby still says so to everybody.
        if (!member.IsPresent || (!lobby.IsOpen && member != lobby.Host)) return;
        member.LastHeard = now;
        member.QuietUntil = 0;
        if (kind == UdpDatagram.UdpData && datagram.Length is >= UdpDatagram.RelayMetadataOffset + UdpDatagram.FragmentHeaderSize and <= UdpDatagram.MaxDatagramLength)
            Forward(lobby, member, datagram, now, outgoing);
        else if (kind == UdpDatagram.UdpP2PEnable && lobby.DirectKey != null) Introduce(lobby, member, now, outgoing);
    }

    void Welcome(ReadOnlySpan<byte> datagram, SocketAddress from, double now, List<Outgoing> outgoing)
    {
        if (!UdpDatagram.TryReadAuth(datagram, out string lobbyId, out string key)) return;
        if (lobbies.FindMember(lobbyId, key) is not { } found)
        {
            outgoing.Add(new(0, 0, from, UdpDatagram.AuthFailed("The lobby is closed or does not know this player.")));
            return;
        }
        (Lobby lobby, Member member) = found;
        if (!from.Equals(member.Address))
        {
            Forget([member]);
            member.Address = new(from.Family, from.Size);
            from.Buffer.CopyTo(member.Address.Buffer);
        }
        senders[member.Address!] = found;
        member.LastHeard = now;
        member.QuietUntil = now + QuietSeconds;
        outgoing.Add(new(0, member.Id, member.Address!, UdpDatagram.AuthOk(member.Id, lobby.DirectKey)));
    }

    static void Forward(Lobby lobby, Member sender, Memory<byte> datagram, double now, List<Outgoing> outgoing)
    {
        ushort target = UdpDatagram.Peer(datagram.Span);
        datagram.Span[UdpDatagram.KindOffset] = UdpDatagram.UdpForwarded;
        BinaryPrimitives.WriteUInt16LittleEndian(datagram.Span[UdpDatagram.PeerOffset..], sender.Id);
        foreach (Member member in lobby.Members)
            if (member != sender && (target == 0 || member.Id == target) && member.Address is { } address && now >= member.QuietUntil)
                outgoing.Add(new(sender.Id, member.Id, address, datagram));
        if (!sender.MaySendTo(outgoing.Count, now)) outgoing.Clear();
    }

    /// <summary>The member and all others who want direct links learn each other's addresses, if they can reach them.</summary>
    void Introduce(Lobby lobby, Member member, double now, List<Outgoing> outgoing)
    {
        member.WantsDirectLinks = true;
        IPEndPoint own = EndPoint(member.Address!);
        foreach (Member other in lobby.Members)
        {
            if (other == member || !other.WantsDirectLinks || !other.IsPresent || now < other.QuietUntil) continue;
            IPEndPoint others = EndPoint(other.Address!);
            if (others.AddressFamily != own.AddressFamily) continue;
            outgoing.Add(new(other.Id, member.Id, member.Address!, UdpDatagram.Candidate(other.Id, others)));
            outgoing.Add(new(member.Id, other.Id, other.Address!, UdpDatagram.Candidate(member.Id, own)));
        }
    }

    IPEndPoint EndPoint(SocketAddress address)
    {
        IPEndPoint point = (IPEndPoint)sockets[0].LocalEndPoint!.Create(address);
        return point.Address.IsIPv4MappedToIPv6 ? new(point.Address.MapToIPv4(), point.Port) : point;
    }

    void Pass(Socket socket, in Outgoing next)
    {
        Span<int> delays = stackalloc int[2];
        int copies = line.Draw(next.From, next.To, delays);
        if (copies == 0) Interlocked.Increment(ref lost);
        foreach (int delay in delays[..copies])
            if (delay == 0) Send(socket, next.Datagram.Span, next.Address);
            else late.Add(next.Datagram.ToArray(), next.Address, delay);
    }

    void Send(Socket socket, ReadOnlySpan<byte> datagram, SocketAddress address)
    {
        try { socket.SendTo(datagram, SocketFlags.None, address); }
        // Nobody is there any more, or the way is blocked: as good as lost.
        catch (Exception error) when (error is SocketException or ObjectDisposedException) { return; }
        Interlocked.Increment(ref forwarded);
        Interlocked.Add(ref forwardedBytes, datagram.Length);
    }
}
