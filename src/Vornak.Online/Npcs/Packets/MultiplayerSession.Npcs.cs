namespace Vornak.Online;

/// <summary>News of the host's NPCs, and what the clients do to them.</summary>
public static partial class MultiplayerSession
{
    internal static readonly EventQueue<NpcSnapshotPacket> NpcSnapshots = new();
    internal static readonly EventQueue<NpcSpeechPacket> NpcSpeeches = new();
    internal static readonly EventQueue<NpcDamagePacket> NpcDamages = new();
    internal static readonly EventQueue<NpcGrabPacket> NpcGrabs = new();
    internal static readonly EventQueue<NpcImpulsePacket> NpcImpulses = new();
}
