using Vornak.Editor;
using Vornak.Player;

namespace Vornak.Online;

/// <summary>
/// Enemies, friends and creatures of a level, the same for all players: the host's live, and the clients have puppets of them. This file
/// has the order of the work, and who counts as an NPC.
/// </summary>
[Order(900)]
public sealed partial class NpcReplication : Component
{
    enum Role { Alone, Host, Client }

    Role role;

    /// <summary>Whose NPCs are known.</summary>
    int sceneHandle;

    /// <summary>All NPCs of the scene, also without a session: their names hold from its first frame on, whoever is gone later.</summary>
    readonly Dictionary<BodyScript, ulong> ids = [];
    readonly HashSet<ulong> usedIds = [];

    /// <summary>They have begun to live since the last frame.</summary>
    readonly List<BodyScript> newBodies = [];

    public static NpcReplication? Instance { get; private set; }

    protected override void Created() => Instance = this;

    protected override void Removed() => Instance = null;

    protected override void Frame()
    {
        using MultiplayerPerformance.Measurement time = MultiplayerPerformance.Measure(MultiplayerPerformance.Figure.Npcs);
        FollowScene();
        FollowSession();
        if (role == Role.Host) TakeRequests();
        else if (role == Role.Client)
        {
            TakeSnapshots();
            TakeSpeeches();
        }
    }

    /// <summary>When everything has its place in this frame.</summary>
    protected override void AfterFrame()
    {
        using MultiplayerPerformance.Measurement time = MultiplayerPerformance.Measure(MultiplayerPerformance.Figure.Npcs);
        if (role == Role.Host) TellOfNpcs();
        else if (role == Role.Client)
        {
            SendBlows();
            ShowProxies();
        }
    }

    void FollowScene()
    {
        Scene scene = SceneList.Current;
        if (scene.Handle != sceneHandle)
        {
            sceneHandle = scene.Handle;
            ids.Clear();
            usedIds.Clear();
            ForgetHostNpcs();
            ForgetProxies();
            newBodies.Clear();
            if (GameManager.IsInLevel) Find.All(newBodies, includeInactive: true);
        }
        foreach (BodyScript body in newBodies)
            if (body != null && body.Owner.Scene == scene && !ids.ContainsKey(body) && IsNpc(body)) Add(body);
        newBodies.Clear();
    }

    void FollowSession()
    {
        Role now = !MultiplayerSession.IsConnected || SceneList.Current.Name == LevelEditor.Scene ? Role.Alone : MultiplayerSession.IsHost ? Role.Host : Role.Client;
        if (now == role) return;
        if (role == Role.Client) RestoreProxies();
        ForgetHostNpcs();
        role = now;
        foreach ((BodyScript body, ulong id) in ids)
        {
            // Whoever played alone may have gone on in the body of one.
            if (body != null && IsNpc(body)) Share(id, body);
            else ids.Remove(body!);
        }
    }

    static bool IsNpc(BodyScript body) =>
        !body.isPlayer && !NetworkAvatarManager.IsRemoteAvatarBody(body) && PlayerScript.player?.bodyScript != body;

    void Add(BodyScript body)
    {
        // Spawners replace the dead for hours.
        foreach (BodyScript known in ids.Keys)
            if (known.IsRemoved) ids.Remove(known);
        string name = WorldReplication.Instance!.IdOnItsObject(body, "body");
        // The place of one that is gone may be taken again, its name is not.
        while (!usedIds.Add(NetworkWireId.FromString(name))) name += $"+{usedIds.Count}";
        Share(ids[body] = NetworkWireId.FromString(name), body);
    }

    void Share(ulong id, BodyScript body)
    {
        if (role == Role.Host) hostNpcs[id] = new(id, body);
        else if (role == Role.Client) AddProxy(id, body);
    }

    /// <summary>The name that all devices have for an NPC; 0 for any other body.</summary>
    public static ulong GetNpcId(BodyScript? body) => Instance is not { } npcs || body == null ? 0 : ProxyOf(body)?.Id ?? npcs.ids.GetValueOrDefault(body);

    /// <summary>Nothing for a name that nobody has, or nobody yet.</summary>
    public static BodyScript? GetNpcBody(ulong id) => Instance is not { } npcs ? null
        : npcs.role == Role.Host ? npcs.HostNpcForId(id)
        : npcs.proxies.GetValueOrDefault(id) is { IsBound: true, Body.IsRemoved: false } proxy ? proxy.Body : null;
}
