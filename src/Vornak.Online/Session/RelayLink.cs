using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Vornak.Online;

/// <summary>
/// The open line of one session: a socket that the relay knows, and all that travels through it. With it ends everything on the way.
/// </summary>
sealed class RelayLink : IDisposable
{
    const int DefaultPort = 27015, AuthAttempts = 10, AuthWaitMs = 500;

    const long RelaySilenceTicks = 3 * TimeSpan.TicksPerSecond;

    /// <summary>A level arrives in bursts that the usual buffer does not hold.</summary>
    const int ReceiveBufferBytes = 4 << 20;

    /// <summary>On Windows a datagram to a closed port otherwise makes the next receive fail.</summary>
    const int SioUdpConnReset = -1744830452;

    public readonly Socket Socket;
    public readonly IPEndPoint Relay;

    /// <summary>Proves direct datagrams; nothing where the lobby allows none.</summary>
    public byte[]? P2PKey { get; private set; }

    /// <summary>This device's address on the way to the relay, for others behind the same router.</summary>
    public IPAddress? LocalAddress { get; private set; }

    readonly byte[] credentials;
    long shownTicks;

    /// <summary>When the relay sent something last.</summary>
    public long HeardTicks = Clock.Now;

    public readonly PacketSender Sender;
    public readonly FragmentReassembler Fragments = new(5), EditorFragments = new(30);
    public readonly CustomLevelSender Levels = new();

    RelayLink(IPEndPoint relay, byte[] credentials, Func<RelayLink, ushort, Route> findRoute, Action<PacketType, int> sent)
    {
        (Relay, this.credentials) = (relay, credentials);
        Socket = new(relay.AddressFamily, SocketType.Dgram, ProtocolType.Udp) { ReceiveBufferSize = ReceiveBufferBytes };
        if (OperatingSystem.IsWindows()) Socket.IOControl(SioUdpConnReset, [0, 0, 0, 0], null);
        Socket.Bind(new IPEndPoint(relay.AddressFamily == AddressFamily.InterNetwork ? IPAddress.Any : IPAddress.IPv6Any, 0));
        Sender = new(target => findRoute(this, target), (type, endpoint, datagram) =>
        {
            Socket.SendTo(datagram.Span, SocketFlags.None, endpoint);
            sent(type, datagram.Length);
        }, Thread.Sleep, static () => Clock.Now);
    }

    public int LocalPort => ((IPEndPoint)Socket.LocalEndPoint!).Port;

    /// <summary>
    /// Opens a line and shows the relay the lobby's credentials. Waits for its answer for up to 5 s; every failure is an exception that
    /// says what is wrong.
    /// </summary>
    /// <param name="expectedPeerId">The id that the directory gave this player; 0 for none.</param>
    public static RelayLink Open(string? address, string? lobbyId, string? relayKey, ushort expectedPeerId, Func<RelayLink, ushort, Route> findRoute, Action<PacketType, int> sent)
    {
        if (lobbyId?.Length != UdpDatagram.CredentialLength || relayKey?.Length != UdpDatagram.CredentialLength)
            throw new ArgumentException("Invalid relay credentials.");
        (string host, int port) = ReadAddress(address);
        Exception? lastError = null;
        foreach (IPAddress place in Dns.GetHostAddresses(host).Where(static a => a.AddressFamily is AddressFamily.InterNetwork or AddressFamily.InterNetworkV6)
            .OrderBy(static a => a.AddressFamily != AddressFamily.InterNetwork))
        {
            RelayLink link;
            try { link = new(new(place, port), UdpDatagram.Auth(lobbyId, relayKey), findRoute, sent); }
            catch (SocketException error)
            {
                lastError = error;
                continue;
            }
            try
            {
                link.Authenticate(expectedPeerId);
                return link;
            }
            catch
            {
                link.Dispose();
                throw;
            }
        }
        throw new IOException($"Could not create a UDP socket for {host}.", lastError);
    }

    internal static (string Host, int Port) ReadAddress(string? address)
    {
        address = address?.Trim() ?? "";
        if (!address.Contains("://")) address = "udp://" + address;
        if (!Uri.TryCreate(address, UriKind.Absolute, out Uri? place) || place.DnsSafeHost == "") throw new ArgumentException("Invalid UDP relay address.");
        if (place.Scheme != "udp") throw new ArgumentException("UDP relay address must start with udp://.");
        int port = place.Port < 0 ? DefaultPort : place.Port;
        return port == 0 ? throw new ArgumentException("Invalid UDP relay port.") : (place.DnsSafeHost, port);
    }

    void Authenticate(ushort expectedPeerId)
    {
        byte[] buffer = new byte[UdpDatagram.MaxDatagramLength];
        for (int attempt = 0; attempt < AuthAttempts; attempt++)
        {
            Socket.SendTo(credentials, Relay);
            if (!Socket.Poll(AuthWaitMs * 1000, SelectMode.SelectRead)) continue;
            EndPoint sender = Relay;
            ReadOnlySpan<byte> answer = buffer.AsSpan(0, Socket.ReceiveFrom(buffer, ref sender));
            if (answer.Length < UdpDatagram.RelayMetadataOffset || !Relay.Equals(sender)) continue;
            switch (UdpDatagram.Kind(answer))
            {
                case UdpDatagram.UdpAuthOk:
                    if (expectedPeerId != 0 && UdpDatagram.Peer(answer) != expectedPeerId) throw new IOException("UDP relay returned a different peer ID.");
                    if (answer.Length >= UdpDatagram.DirectMetadataOffset) P2PKey = answer[UdpDatagram.RelayMetadataOffset..UdpDatagram.DirectMetadataOffset].ToArray();
                    return;
                case UdpDatagram.UdpAuthFailed:
                    string reason = Encoding.UTF8.GetString(answer[UdpDatagram.RelayMetadataOffset..]).Trim();
                    throw new IOException(reason == "" ? "UDP relay rejected the lobby key." : reason);
            }
        }
        throw new IOException("UDP relay did not answer authentication.");
    }

    /// <summary>Asks the system on which address it would reach the relay. Nothing is sent.</summary>
    public void FindLocalAddress()
    {
        using Socket probe = new(Relay.AddressFamily, SocketType.Dgram, ProtocolType.Udp);
        probe.Connect(Relay);
        LocalAddress = ((IPEndPoint)probe.LocalEndPoint!).Address;
    }

    /// <summary>Sends a datagram that may get lost. Says why the system refused it.</summary>
    public SocketError TrySend(ReadOnlySpan<byte> datagram, IPEndPoint endpoint)
    {
        try
        {
            Socket.SendTo(datagram, SocketFlags.None, endpoint);
            return SocketError.Success;
        }
        catch (SocketException error) { return error.SocketErrorCode; }
        catch (ObjectDisposedException) { return SocketError.Success; }
    }

    public void SendControl(byte kind) => TrySend(UdpDatagram.Control(kind), Relay);

    /// <summary>The relay knows players by their addresses. One to whom it says nothing may have got another, and shows his key again.</summary>
    public void StayKnown(long now)
    {
        if (now - Math.Max(HeardTicks, shownTicks) < RelaySilenceTicks) return;
        shownTicks = now;
        TrySend(credentials, Relay);
    }

    /// <summary>Forgets all that is on its way to this peer or came from it.</summary>
    public void RemovePeer(ushort id)
    {
        Sender.RemovePeer(id);
        Levels.RemovePeer(id);
        Fragments.RemovePeer(id);
        EditorFragments.RemovePeer(id);
    }

    public void Dispose()
    {
        Socket.Dispose();
        Sender.Wake();
    }
}
