using System.IO.Compression;
using Vornak.World;

namespace Vornak.Online;

// The host's side: what the clients are told.
public sealed partial class NpcReplication
{
    /// <summary>Seconds.</summary>
    const double SnapshotInterval = 0.035, FullSnapshotInterval = 1;

    /// <summary>
    /// A snapshot goes out in pieces that make sense alone: of one in ten datagrams, a line that loses one in ten would hardly ever let it
    /// pass. A piece ends with the record that passes this size. Deflated, it fits into one datagram.
    /// </summary>
    const int PieceSize = 1300;

    /// <summary>Stands before deflated bytes. A snapshot itself begins with 0 or 1.</summary>
    const byte CompressedSnapshotMarker = 255;

    /// <summary>Not worth deflating.</summary>
    const int CompressionThresholdBytes = 256;

    readonly Dictionary<ulong, HostNpc> hostNpcs = [];
    readonly List<FireScript> fires = [];
    readonly HashSet<LimbScript> burning = [];
    double nextSnapshot, nextFullSnapshot;
    int sendSequence;

    /// <summary>Limbs follow their bones now for the clients, whoever looks here.</summary>
    internal static bool IsEvaluatingAuthoritativePose { get; private set; }

    void ForgetHostNpcs()
    {
        hostNpcs.Clear();
        nextSnapshot = nextFullSnapshot = 0;
    }

    public static bool IsHostNpc(BodyScript? body) => Instance is { role: Role.Host } && GetNpcId(body) != 0;

    /// <summary>Where those are whom the others see.</summary>
    internal static IEnumerable<Vector2> ToldPlaces() => Instance?.hostNpcs.Values.Where(static npc => npc.IsActive).Select(static npc => npc.Body.Transform.Position) ?? [];

    void TellOfNpcs()
    {
        AnimateHostNpcs();
        double now = Time.UnscaledNow;
        if (now < nextSnapshot) return;
        nextSnapshot = now + SnapshotInterval;
        bool fully = now >= nextFullSnapshot;
        if (fully) nextFullSnapshot = now + FullSnapshotInterval;
        Send(fully);
    }

    /// <summary>Limbs follow their bones when they are drawn, which not all are whom a client sees. Planted feet count on each frame.</summary>
    void AnimateHostNpcs()
    {
        IsEvaluatingAuthoritativePose = true;
        try
        {
            foreach (HostNpc npc in hostNpcs.Values)
                if (npc.IsActive)
                    foreach (LimbScript limb in npc.Body.limbs)
                        if (limb.Owner.IsActive) limb.FollowPose();
        }
        finally { IsEvaluatingAuthoritativePose = false; }
    }

    void Send(bool fully)
    {
        int generation = PacketSequences.NextNpcTransfer(), piece = 0;
        PacketWriter records = new(2 * PieceSize);
        ushort count = 0;
        sendSequence++;
        FindBurningLimbs();
        foreach (HostNpc npc in hostNpcs.Values)
        {
            if (npc.HasNewHoles) MultiplayerSession.Send(new BulletHolesPacket(npc.Id, BulletHoles.In(npc.Body)), 0);
            npc.HasNewHoles = false;
            if (npc.IsForgotten) hostNpcs.Remove(npc.Id);
            if (!npc.Describe(fully, burning)) continue;
            records.WriteBytes(npc.Record);
            count++;
            if (records.length < PieceSize) continue;
            SendPiece(records, count, fully, generation, piece++);
            (records.length, count) = (0, 0);
        }
        if (count > 0) SendPiece(records, count, fully, generation, piece);
    }

    /// <summary>To somebody who has just come. All else that he must know of NPCs is told once a second.</summary>
    internal void SendHoles(ushort peer)
    {
        foreach (HostNpc npc in hostNpcs.Values)
            if (npc.Body != null && BulletHoles.In(npc.Body) is { Length: > 0 } holes) MultiplayerSession.Send(new BulletHolesPacket(npc.Id, holes), peer);
    }

    void FindBurningLimbs()
    {
        burning.Clear();
        fires.Clear();
        Find.All(fires);
        foreach (FireScript fire in fires)
            if (fire.GetInParents<LimbScript>() is { } limb) burning.Add(limb);
    }

    void SendPiece(in PacketWriter records, ushort count, bool fully, int generation, int piece)
    {
        MultiplayerPerformance.Add(MultiplayerPerformance.Figure.NpcPacketsSent, 1);
        MultiplayerPerformance.Add(MultiplayerPerformance.Figure.NpcsSent, count);
        PacketWriter frame = new(records.length + 11);
        frame.WriteBoolean(fully);
        frame.WriteInt32(sendSequence);
        frame.WriteInt32(MultiplayerSession.SnapshotEpoch);
        frame.WriteUInt16(count);
        frame.WriteBytes(records.data.AsSpan(0, records.length));
        byte[] payload = CompressSnapshot(frame.ToArray());
        NpcSnapshotPacket packet = new(PacketSequences.NextNpcTransfer(), 0, 1, payload.Length, payload);
        MultiplayerSession.TrySendSerialized(packet.Type, packet.Settings, PacketCodec.Encode(packet), 0, generation: generation, slot: piece);
    }

    internal static byte[] CompressSnapshot(byte[] frame)
    {
        if (frame.Length < CompressionThresholdBytes) return frame;
        using MemoryStream packed = new(frame.Length);
        packed.WriteByte(CompressedSnapshotMarker);
        using (DeflateStream deflate = new(packed, CompressionLevel.SmallestSize, leaveOpen: true)) deflate.Write(frame);
        return packed.Length < frame.Length ? packed.ToArray() : frame;
    }
}
