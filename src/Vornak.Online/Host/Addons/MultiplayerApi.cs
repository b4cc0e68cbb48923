using Vornak.Body;
using Vornak.Online;

namespace VornakMultiplayer;

/// <summary>What add-ons may ask of online play and add to it. Main thread.</summary>
public static class MultiplayerApi
{
    public static bool Offline => !MultiplayerSession.IsInLobby;
    public static bool IsHost => MultiplayerSession.IsHosting;
    public static ushort LocalPeerId => Offline ? (ushort)0 : MultiplayerSession.LocalPeerId;
    public static ushort HostPeerId => Offline ? (ushort)0 : MultiplayerSession.HostPeerId;
    public static ushort[] GetConnectedPeerIds() => Offline ? [] : MultiplayerSession.PeerIds();

    /// <summary>The own one, or another player's puppet. Null for whoever has no body here.</summary>
    public static BodyScript? GetPlayerBody(ushort peerId) =>
        Offline || peerId == 0 ? null
        : peerId == MultiplayerSession.LocalPeerId ? NetworkAvatarManager.LocalBody : NetworkAvatarManager.RemoteBodyForPeer(peerId);

    /// <summary>The name of an enemy, friend or creature, the same on all players' machines; 0 for any other body.</summary>
    public static ulong GetNpcId(BodyScript? body) => Offline ? 0 : NpcReplication.GetNpcId(body);
    public static BodyScript? GetNpcBody(ulong npcId) => Offline ? null : NpcReplication.GetNpcBody(npcId);

    /// <summary>A channel for bytes. The GUID is the add-on's own; only equal versions talk to each other.</summary>
    public static AddonChannel RegisterChannel(string pluginGuid, ushort version, Action<ushort, byte[]> onMessage, Action<ushort>? onPeerReady = null)
    {
        ArgumentNullException.ThrowIfNull(onMessage);
        return MultiplayerSession.RegisterAddonChannel(pluginGuid, version, onMessage, onPeerReady);
    }

    /// <summary>A channel for packets, whose types are registered on it next.</summary>
    public static AddonChannel RegisterPacketChannel(string pluginGuid, Action<ushort>? onPeerReady = null, ushort version = 1) =>
        MultiplayerSession.RegisterAddonChannel(pluginGuid, version, null, onPeerReady);

    /// <summary>An add-on's failure is its own: it is logged, and the game goes on.</summary>
    internal static void Invoke(string owner, Action callback)
    {
        try { callback(); }
        catch (Exception error) { VornakMultiplayerPlugin.LogInfo($"{owner}: {error}"); }
    }
}
