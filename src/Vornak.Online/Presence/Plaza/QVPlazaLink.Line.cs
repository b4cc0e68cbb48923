using System.Net;
using System.Net.Sockets;
using LiteNetLib;

namespace Vornak.Online;

/// <summary>The line to a server: all that may have one are tried in turn, for as long as the player is here.</summary>
public sealed partial class QVPlazaLink
{
    /// <summary>Seconds between two poses, and until a line is tried again.</summary>
    const double PoseInterval = 1 / 15.0, AfterFailure = 0.1, AfterLoss = 2, AfterAllFailed = 10, AfterAuthority = 0.2;

    /// <summary>A name server may keep silent for much longer.</summary>
    static readonly TimeSpan longestLookup = TimeSpan.FromSeconds(5);

    /// <summary>The server that players meet through has a plaza too; else there may be one on this machine.</summary>
    internal static Func<string[]> Hosts { get; set; } = static () => [VornakMultiplayerPlugin.Instance!.DirectoryHost, "127.0.0.1"];
    internal static int[] Ports { get; set; } = [19132, 7790];

    /// <summary>By which a server knows whom it may let in, the newest first.</summary>
    internal static string[] Keys { get; } = ["YX-Vornak-plaza-1.0.3", "YX-Vornak-plaza-1.0.2", "YX-Vornak-plaza-1.0.1", "YX-Vornak-plaza-1.0.0", "YX-Vornak-plaza"];

    NetManager? manager;
    NetPeer? server;
    Task<IPAddress[]>? lookup;

    /// <summary>The place in the row of all hosts, ports and keys that is tried now.</summary>
    int candidate;
    string[] hosts = [];
    double retryAt, nextSend, connectedAt;
    bool isWelcomed, isRefused;

    void AdvanceLine()
    {
        manager?.PollEvents();
        if (isWelcomed)
        {
            if (Time.UnscaledNow >= nextSend && FindBody())
            {
                nextSend = Time.UnscaledNow + PoseInterval;
                SendPose();
            }
            GiveUpAuthority();
        }
        else if (lookup is { IsCompleted: true }) Connect();
        else if (lookup == null && server == null && !isRefused && Time.UnscaledNow >= retryAt) LookUp();
    }

    /// <summary>Beside the game, which would stand still until the name server answers.</summary>
    void LookUp()
    {
        hosts = Hosts();
        string host = hosts[candidate / (Keys.Length * Ports.Length) % hosts.Length];
        status = $"QV 광장 서버에 연결 중… ({candidate + 1})";
        NetManager socket = manager ??= MakeSocket();
        lookup = Task.Run(() =>
        {
            if (!socket.IsRunning && !socket.Start()) throw new IOException("No socket can be opened.");
            return Dns.GetHostAddressesAsync(host, AddressFamily.InterNetwork).WaitAsync(longestLookup);
        });
    }

    void Connect()
    {
        IPAddress? address = lookup!.IsCompletedSuccessfully ? lookup.Result.FirstOrDefault() : null;
        lookup = null;
        if (address == null) TryNext("UnknownHost", isKeyWrong: false);
        else server = manager!.Connect(new IPEndPoint(address, Ports[candidate / Keys.Length % Ports.Length]), Keys[candidate % Keys.Length]);
    }

    NetManager MakeSocket()
    {
        EventBasedNetListener listener = new();
        listener.PeerConnectedEvent += peer =>
        {
            if (peer != server) return;
            SendHello();
            status = "QV 광장 인증 중…";
        };
        listener.PeerDisconnectedEvent += (peer, why) =>
        {
            if (peer == server) LineEnded(why.Reason);
        };
        listener.NetworkReceiveEvent += (peer, packet, _, _) =>
        {
            if (peer != server) return;
            try { Take(new(packet.GetRemainingBytesSegment())); }
            catch (Exception error) { MultiplayerSession.LogSparingly($"[QV Plaza] packet: {error.Message}"); }
        };
        // Five attempts last two seconds, in which any server answers.
        return new(listener) { AutoRecycle = true, IPv6Enabled = false, DisconnectTimeout = 4500, MaxConnectAttempts = 5, UpdateTime = 15, ChannelsCount = 2 };
    }

    void LineEnded(LiteNetLib.DisconnectReason reason)
    {
        bool wasWelcomed = isWelcomed;
        Disconnect();
        if (wasWelcomed) retryAt = Time.UnscaledNow + AfterLoss;
        else TryNext(reason.ToString(), isKeyWrong: reason == LiteNetLib.DisconnectReason.ConnectionRejected);
    }

    /// <summary>Where nobody answers, no other key will do.</summary>
    void TryNext(string reason, bool isKeyWrong)
    {
        retryAt = Time.UnscaledNow + AfterFailure;
        candidate += isKeyWrong ? 1 : Keys.Length - candidate % Keys.Length;
        if (candidate < hosts.Length * Ports.Length * Keys.Length) return;
        candidate = 0;
        status = $"QV 광장 서버에 연결할 수 없습니다 ({reason})";
        retryAt = Time.UnscaledNow + AfterAllFailed;
    }

    void Disconnect()
    {
        NetPeer? before = server;
        (server, isWelcomed, authorityId, hasJoinedUnderAuthority) = (null, false, -1, false);
        before?.Disconnect();
    }

    /// <summary>It waits for its threads, which takes three frames. The server hears of it at once.</summary>
    void CloseLine()
    {
        if (manager is { } open) (lookup ?? Task.CompletedTask).ContinueWith(_ => open.Stop(), TaskScheduler.Default);
        (manager, server) = (null, null);
    }

    protected override void Quitting() => manager?.Stop();

    /// <summary>The partner's world is led by one of its players. A server that chose this one chooses again when he comes back.</summary>
    void GiveUpAuthority()
    {
        if (localId != authorityId || Time.UnscaledNow <= connectedAt + 1 || !hasJoinedUnderAuthority && Time.UnscaledNow > lastForeignSeen + 5) return;
        Log.Information("[QV Plaza] holding YX world authority with YX players present; reconnecting");
        Disconnect();
        ForgetAll();
        status = "광장 재연결 중…";
        retryAt = Time.UnscaledNow + AfterAuthority;
    }
}
