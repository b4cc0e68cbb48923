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
        Offline || peerId == 0 ? null : NetworkAvatarManager.BodyOf(peerId);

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

    /// <summary>In the order of their registration, by the add-on's GUID.</summary>
    internal static OrderedDictionary<string, LobbySection> LobbySections { get; } = [];

    /// <summary>A line that players can type into the chat. The handler gets what stands behind its name, which begins with "/".</summary>
    public static void RegisterChatCommand(string command, Action<string> handler) => ChatCommandSystem.Register(command, handler);

    /// <summary>Tells this player alone.</summary>
    public static void AddLocalChatMessage(string message) => MultiplayerHud.AddSystemMessage(message);

    /// <summary>Adds a part to the settings of the lobby window.</summary>
    /// <param name="build">Adds the controls.</param>
    /// <param name="onHostSettingsApplied">On the host, each time the lobby settings come into force.</param>
    public static void RegisterLobbySection(string pluginGuid, string title, Action<LobbySection> build, Action? onHostSettingsApplied = null)
    {
        if (string.IsNullOrWhiteSpace(pluginGuid)) throw new ArgumentException("A plugin GUID is required.", nameof(pluginGuid));
        if (string.IsNullOrWhiteSpace(title)) throw new ArgumentException("A section title is required.", nameof(title));
        ArgumentNullException.ThrowIfNull(build);
        if (LobbySections.ContainsKey(pluginGuid)) throw new ArgumentException("Lobby section is already registered.", nameof(pluginGuid));
        LobbySection section = new(title, onHostSettingsApplied);
        build(section);
        section.Seal();
        LobbySections.Add(pluginGuid, section);
    }

    internal static void NotifyHostSettingsApplied()
    {
        foreach (LobbySection section in LobbySections.Values)
            if (section.OnApplied is { } tell) Invoke(section.Title, tell);
    }

    /// <summary>An add-on's failure is its own: it is logged, and the game goes on.</summary>
    internal static void Invoke(string owner, Action callback)
    {
        try { callback(); }
        catch (Exception error) { VornakMultiplayerPlugin.LogInfo($"{owner}: {error}"); }
    }
}
