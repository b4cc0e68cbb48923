using System.IO.Compression;

namespace Vornak.Online;

// A client's side: puppets of the host's NPCs.
public sealed partial class NpcReplication
{
    const int MaxDecompressedSnapshotBytes = 1 << 20;

    /// <summary>Seconds without a word of an NPC after which it is far from everybody, or gone. The host speaks of each once a second.</summary>
    const double Forgotten = 5;

    /// <summary>The same for a puppet that was made here: it is taken away, and made anew if the host should speak of that NPC again.</summary>
    const double Gone = 60;

    /// <summary>By the names of the host's NPCs. A puppet of one's own level that the host does not know of has its own.</summary>
    readonly Dictionary<ulong, NpcProxy> proxies = [];
    readonly Dictionary<BodyScript, NpcProxy> clientBodies = [];
    readonly Dictionary<ulong, NpcState> states = [];

    public static bool IsClientProxy(BodyScript? body) => ProxyOf(body) != null;

    internal static NpcProxy? ProxyOf(BodyScript? body) =>
        body != null && Instance is { role: Role.Client } npcs ? npcs.clientBodies.GetValueOrDefault(body) : null;

    NpcProxy AddProxy(ulong id, BodyScript body, bool isMade = false) => proxies[id] = clientBodies[body] = new(body) { Id = id, IsMade = isMade };

    void RestoreProxies()
    {
        foreach (NpcProxy proxy in clientBodies.Values) proxy.Restore();
        ForgetProxies();
    }

    void ForgetProxies()
    {
        proxies.Clear();
        clientBodies.Clear();
        states.Clear();
    }

    void TakeSnapshots()
    {
        MultiplayerSession.TakeAll<NpcSnapshotPacket>((_, packet) =>
        {
            // What comes while the next level loads must not fill this one.
            if (!VornakMultiplayerPlugin.IsWithHost || packet.ChunkCount != 1 || packet.TotalLength != packet.Data.Length) return;
            Apply(new PacketReader(Decompress(packet.Data)));
        });
    }

    static ArraySegment<byte> Decompress(byte[] payload)
    {
        if (payload is not [CompressedSnapshotMarker, ..]) return payload;
        using DeflateStream packed = new(new MemoryStream(payload, 1, payload.Length - 1), CompressionMode.Decompress);
        byte[] frame = new byte[4096];
        for (int filled = 0; ;)
        {
            int read = packed.Read(frame, filled, frame.Length - filled);
            filled += read;
            if (read == 0) return new(frame, 0, filled);
            if (filled == MaxDecompressedSnapshotBytes) throw new InvalidDataException("An NPC snapshot is too large.");
            if (filled == frame.Length) Array.Resize(ref frame, Math.Min(2 * filled, MaxDecompressedSnapshotBytes));
        }
    }

    void Apply(PacketReader reader)
    {
        bool isFull = reader.ReadBoolean();
        int sequence = reader.ReadInt32();
        if (!MultiplayerSession.IsSnapshotEpochCurrent(reader.ReadInt32())) return;
        int count = reader.ReadUInt16();
        MultiplayerPerformance.Add(MultiplayerPerformance.Figure.NpcPacketsReceived, 1);
        MultiplayerPerformance.Add(MultiplayerPerformance.Figure.NpcsReceived, count);
        for (int left = count; left > 0; left--)
        {
            ulong id = reader.ReadUInt64();
            NpcState state = StateOf(id);
            // Packets overtake one another, and a piece tells of some only.
            NpcState told = sequence > state.Sequence ? state : new(id);
            told.Read(ref reader);
            if (told != state) continue;
            state.Sequence = sequence;
            // Once a second is enough for those whom this player does not see.
            if (isFull || LoadDistanceSystem.IsNearView(state.Body.Position)) FindOrCreateProxy(state)?.Apply(state);
        }
    }

    /// <summary>Shown with the next word of that NPC.</summary>
    internal void Take(BulletHolesPacket told)
    {
        if (role == Role.Client && VornakMultiplayerPlugin.IsWithHost) StateOf(told.NpcId).Holes = told.Holes;
    }

    NpcState StateOf(ulong id)
    {
        if (!states.TryGetValue(id, out NpcState? state)) states[id] = state = new(id);
        return state;
    }

    /// <summary>Nothing for one that this level does not have, until the host has said who it is.</summary>
    NpcProxy? FindOrCreateProxy(NpcState state)
    {
        NpcProxy? known = proxies.GetValueOrDefault(state.Id);
        if (known is { Body.IsRemoved: false } && (known.IsBound || known.Fits(state))) return known;
        if (state.RootName == "") return null;
        // The name is somebody else's.
        known?.Id = 0;
        if (NetworkAvatarReplication.CharacterTemplate($"Enemies/{state.RootName}") is not { } template) return null;
        return AddProxy(state.Id, template.Create(state.Body.Position).GetInChildren<BodyScript>(includeInactive: true)!, isMade: true);
    }

    void ShowProxies()
    {
        foreach (NpcProxy proxy in clientBodies.Values)
        {
            double silence = Time.UnscaledNow - proxy.LastTold;
            if (proxy.IsMade && silence > Gone)
            {
                proxy.Root.Remove();
                clientBodies.Remove(proxy.Body);
                if (proxies.GetValueOrDefault(proxy.Id) == proxy) proxies.Remove(proxy.Id);
            }
            if (proxy.Root.IsRemoved || !proxy.Root.Active) continue;
            if (silence > Forgotten) proxy.Root.Active = false;
            else proxy.Show();
        }
    }
}
