using LiteNetLib;
using Vornak.Net;

namespace Vornak.Server;

/// <summary>
/// The place where players of two games see each other. It knows nobody's body: it hands on each pose with the number and name of its sender.
/// </summary>
sealed class Plaza : IDisposable
{
    const int Protocol = 9000, LongestMessage = 600, LongestName = 24, MostGuests = 64;
    const byte Mode = 2, Hello = 1, Welcome = 2, Pose = 3, PoseOfOther = 4, Left = 5;

    static readonly string[] keys = ["YX-Vornak-plaza-1.0.3", "YX-Vornak-plaza-1.0.2", "YX-Vornak-plaza-1.0.1", "YX-Vornak-plaza-1.0.0", "YX-Vornak-plaza"];

    /// <summary>Poses come 15 times a second; a line may hold up one and bring it with the next.</summary>
    static readonly TimeSpan leastTimeBetweenPoses = TimeSpan.FromMilliseconds(20);

    sealed record Guest(int Id, string Name)
    {
        public long LastPose;
    }

    /// <summary>Else the library writes of each trouble on the console, for pages.</summary>
    sealed class Silence : INetLogger
    {
        public void WriteNet(NetLogLevel level, string str, params object[] args) { }
    }

    readonly EventBasedNetListener listener = new();
    readonly NetManager manager;
    int lastId;

    public int Port => manager.LocalPort;

    /// <summary>Fails with an <see cref="IOException"/> if somebody has the port.</summary>
    public Plaza(int port)
    {
        NetDebug.Logger ??= new Silence();
        // Its own threads tell what comes, one after the other.
        manager = new(listener) { DisconnectTimeout = 4500, ChannelsCount = 2, UnsyncedEvents = true, AutoRecycle = true, IPv6Enabled = false };
        listener.ConnectionRequestEvent += request =>
        {
            if (manager.ConnectedPeersCount < MostGuests && request.Data.TryGetString(out string key) && keys.Contains(key)) request.Accept();
            else request.Reject();
        };
        listener.NetworkReceiveEvent += (peer, packet, _, _) =>
        {
            if (packet.AvailableBytes > LongestMessage) return;
            try { Take(peer, new(packet.GetRemainingBytesSegment())); }
            catch (Exception error) when (error is InvalidDataException or ArgumentOutOfRangeException) { peer.Disconnect(); }
        };
        listener.PeerDisconnectedEvent += (peer, _) =>
        {
            if (peer.Tag is not Guest guest) return;
            PacketWriter message = new(5);
            message.WriteByte(Left);
            message.WriteInt32(guest.Id);
            SendToOthers(peer, message, DeliveryMethod.ReliableOrdered);
        };
        if (!manager.Start(port)) throw new IOException($"Port {port} is taken.");
    }

    void Take(NetPeer peer, PacketReader message)
    {
        byte kind = message.ReadByte();
        if (kind == Hello && peer.Tag == null) Greet(peer, message);
        else if (kind == Pose && peer.Tag is Guest guest && Clock.Now - guest.LastPose > leastTimeBetweenPoses.Ticks)
        {
            guest.LastPose = Clock.Now;
            PacketWriter pose = new(LongestMessage + 100);
            pose.WriteByte(PoseOfOther);
            pose.WriteInt32(guest.Id);
            pose.WriteBinaryString(guest.Name);
            pose.WriteBytes(message.ReadRemainingSegment());
            SendToOthers(peer, pose, DeliveryMethod.Unreliable);
        }
    }

    /// <summary>Who speaks another language is told so, and gets no place.</summary>
    void Greet(NetPeer peer, PacketReader hello)
    {
        int protocol = hello.ReadInt32();
        string name = hello.ReadBinaryString();
        byte mode = hello.ReadByte();
        Guest guest = new(Interlocked.Increment(ref lastId), name.Length > LongestName ? name[..LongestName] : name);
        if (protocol == Protocol && mode == Mode) peer.Tag = guest;
        PacketWriter answer = new(14);
        answer.WriteByte(Welcome);
        answer.WriteInt32(Protocol);
        answer.WriteInt32(guest.Id);
        answer.WriteInt32(0);
        answer.WriteByte(Mode);
        peer.Send(answer.ToArray(), DeliveryMethod.ReliableOrdered);
    }

    void SendToOthers(NetPeer sender, PacketWriter message, DeliveryMethod delivery)
    {
        List<NetPeer> peers = [];
        manager.GetConnectedPeers(peers);
        foreach (NetPeer peer in peers)
            if (peer != sender && peer.Tag is Guest) peer.Send(message.data, 0, message.length, delivery);
    }

    public void Dispose() => manager.Stop();
}
