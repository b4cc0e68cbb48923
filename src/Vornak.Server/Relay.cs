using System.Net;
using System.Net.Sockets;
using Vornak.Net;

namespace Vornak.Server;

/// <summary>
/// Passes datagrams on between the members of a lobby, and tells those who want to talk directly where the others are. Whoever
/// sends is known by the address from which he showed his key, never by what the datagram says.
/// </summary>
sealed class Relay : IDisposable
{
    const int BufferBytes = 4 << 20;

    /// <summary>Seconds for which a member gets nothing but the answer to his key.</summary>
    const double QuietSeconds = 1;

    const int StopReportingUnreachablePorts = -1744830452;

    readonly LobbyTable lobbies;
    readonly BadLine line;
    readonly Socket socket;
    readonly LateDatagrams late;
    readonly Dictionary<SocketAddress, (Lobby Lobby, Member Member)> senders = [];
    readonly byte[] received = new byte[ushort.MaxValue];

    long forwarded, forwardedBytes, lost;

    public int Port { get; }

    public Relay(LobbyTable lobbies, ServerOptions options)
    {
        this.lobbies = lobbies;
        line = options.Line;
        socket = Socket.OSSupportsIPv6
            ? new(AddressFamily.InterNetworkV6, SocketType.Dgram, ProtocolType.Udp) { DualMode = true }
            : new(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp);
        socket.ReceiveBufferSize = socket.SendBufferSize = BufferBytes;
        if (OperatingSystem.IsWindows()) socket.IOControl(StopReportingUnreachablePorts, [0, 0, 0, 0], null);
        socket.Bind(new IPEndPoint(Socket.OSSupportsIPv6 ? IPAddress.IPv6Any : IPAddress.Any, options.UdpPort));
        Port = ((IPEndPoint)socket.LocalEndPoint!).Port;
        late = new(Send);
        new Thread(Receive) { Name = "Relay", IsBackground = true }.Start();
    }

    public void Dispose() => socket.Dispose();

    /// <summary>Datagrams and bytes passed on since the last call, and datagrams lost on purpose.</summary>
    public (long Datagrams, long Bytes, long Lost) TakeCounts() =>
        (Interlocked.Exchange(ref forwarded, 0), Interlocked.Exchange(ref forwardedBytes, 0), Interlocked.Exchange(ref lost, 0));

    public void Forget(List<Member> members)
    {
        foreach (Member member in members)
            if (member.Address is { } address && senders.TryGetValue(address, out (Lobby Lobby, Member Member) sender) && sender.Member == member) senders.Remove(address);
    }

    void Receive()
    {
        SocketAddress from = new(socket.AddressFamily);
        while (true)
        {
            int length;
            try { length = socket.ReceiveFrom(received, SocketFlags.None, from); }
            catch (ObjectDisposedException) { return; }
            catch (SocketException) when (socket.SafeHandle.IsClosed) { return; }
            // About an earlier datagram, to somebody who is no longer there.
            catch (SocketException) { continue; }
            lock (lobbies.Sync) Handle(received.AsSpan(0, length), from, Clock.Seconds);
        }
    }

    void Handle(Span<byte> datagram, SocketAddress from, double now)
    {
        byte kind = UdpDatagram.Kind(datagram);
        if (kind == UdpDatagram.UdpAuth)
        {
            Welcome(datagram, from, now);
            return;
        }
        if (kind == 0 || !senders.TryGetValue(from, out (Lobby Lobby, Member Member) sender)) return;
        (Lobby lobby, Member member) = sender;
        // The host of a closed lobby still says so to everybody.
        if (!member.IsPresent || (!lobby.IsOpen && member != lobby.Host)) return;
        member.LastHeard = now;
        member.QuietUntil = 0;
        if (kind == UdpDatagram.UdpData && datagram.Length is >= UdpDatagram.RelayMetadataOffset + UdpDatagram.FragmentHeaderSize and <= UdpDatagram.MaxDatagramLength)
            Forward(lobby, member, datagram, now);
        else if (kind == UdpDatagram.UdpP2PEnable && lobby.DirectKey != null) Introduce(lobby, member, now);
    }

    void Welcome(ReadOnlySpan<byte> datagram, SocketAddress from, double now)
    {
        if (!UdpDatagram.TryReadAuth(datagram, out string lobbyId, out string key)) return;
        if (lobbies.FindMember(lobbyId, key) is not { } found)
        {
            Pass(0, 0, from, UdpDatagram.AuthFailed("The lobby is closed or does not know this player."));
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
        Pass(0, member.Id, member.Address!, UdpDatagram.AuthOk(member.Id, lobby.DirectKey));
    }

    void Forward(Lobby lobby, Member sender, Span<byte> datagram, double now)
    {
        ushort target = UdpDatagram.Peer(datagram);
        datagram[UdpDatagram.KindOffset] = UdpDatagram.UdpForwarded;
        System.Buffers.Binary.BinaryPrimitives.WriteUInt16LittleEndian(datagram[UdpDatagram.PeerOffset..], sender.Id);
        foreach (Member member in lobby.Members)
            if (member != sender && (target == 0 || member.Id == target) && member.Address is { } address && now >= member.QuietUntil)
                Pass(sender.Id, member.Id, address, datagram);
    }

    /// <summary>The member and all others who want direct links learn each other's addresses, if they can reach them.</summary>
    void Introduce(Lobby lobby, Member member, double now)
    {
        member.WantsDirectLinks = true;
        IPEndPoint own = EndPoint(member.Address!);
        foreach (Member other in lobby.Members)
        {
            if (other == member || !other.WantsDirectLinks || !other.IsPresent || now < other.QuietUntil) continue;
            IPEndPoint others = EndPoint(other.Address!);
            if (others.AddressFamily != own.AddressFamily) continue;
            Pass(other.Id, member.Id, member.Address!, UdpDatagram.Candidate(other.Id, others));
            Pass(member.Id, other.Id, other.Address!, UdpDatagram.Candidate(member.Id, own));
        }
    }

    IPEndPoint EndPoint(SocketAddress address)
    {
        IPEndPoint point = (IPEndPoint)socket.LocalEndPoint!.Create(address);
        return point.Address.IsIPv4MappedToIPv6 ? new(point.Address.MapToIPv4(), point.Port) : point;
    }

    void Pass(ushort from, ushort to, SocketAddress address, ReadOnlySpan<byte> datagram)
    {
        Span<int> delays = stackalloc int[2];
        int copies = line.Draw(from, to, delays);
        if (copies == 0) Interlocked.Increment(ref lost);
        foreach (int delay in delays[..copies])
            if (delay == 0) Send(datagram, address);
            else late.Add(datagram.ToArray(), address, delay);
    }

    void Send(ReadOnlySpan<byte> datagram, SocketAddress address)
    {
        try { socket.SendTo(datagram, SocketFlags.None, address); }
        // Nobody is there any more, or the way is blocked: as good as lost.
        catch (Exception error) when (error is SocketException or ObjectDisposedException) { return; }
        Interlocked.Increment(ref forwarded);
        Interlocked.Add(ref forwardedBytes, datagram.Length);
    }
}
