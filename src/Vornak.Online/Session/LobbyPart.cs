namespace Vornak.Online;

/// <summary>
/// Something that holds while players are together: a mode, a rule, a display. It is told what happens in the lobby, on the main thread
/// and in this order, and need not look for itself in each frame. Whatever it changes it puts back in <see cref="LobbyEnded"/>.
/// </summary>
public abstract class LobbyPart
{
    /// <summary>This player has opened a lobby, or the host of one has let him in.</summary>
    protected internal virtual void LobbyBegan() { }

    /// <summary>Also for those who were there before this player. An id may be that of one who has just left.</summary>
    protected internal virtual void PeerCame(ushort id) { }
    protected internal virtual void PeerLeft(ushort id) { }

    /// <summary>A scene stands: each one of the lobby, a restart too, and the one in which the lobby began.</summary>
    protected internal virtual void SceneBegan(Scene scene) { }

    /// <summary>Each packet of a kind that goes to the parts (<c>ToParts</c> in the session's table); the others may want it too.</summary>
    protected internal virtual void PacketCame(ushort sender, IGamePacket packet) { }

    /// <summary>Once a frame, in a lobby only.</summary>
    protected internal virtual void Frame() { }

    protected internal virtual void LobbyEnded() { }
}

/// <summary>Tells the parts of a lobby what happens in it. They stand in the order of their work.</summary>
public sealed class LobbyParts(params LobbyPart[] parts)
{
    /// <summary>The line of the lobby that they know of; nothing outside.</summary>
    RelayLink? lobby;
    Scene? scene;

    /// <summary>Once a frame.</summary>
    public void Update()
    {
        RelayLink? now = MultiplayerSession.IsInLobby ? MultiplayerSession.link : null;
        if (now != lobby)
        {
            if (lobby != null) Tell(static (part, _) => part.LobbyEnded(), 0, backwards: true);
            (lobby, scene) = (now, null);
            if (now != null) Tell(static (part, _) => part.LobbyBegan(), 0);
        }
        if (now == null) return;
        while (MultiplayerSession.TryTakePeerChange(out ushort id, out bool came))
            if (came) Tell(static (part, id) => part.PeerCame(id), id);
            else Tell(static (part, id) => part.PeerLeft(id), id);
        if (SceneList.Current != scene) Tell(static (part, scene) => part.SceneBegan(scene), scene = SceneList.Current);
        while (MultiplayerSession.TryTakePacketForParts(out ushort sender, out IGamePacket packet))
            Tell(static (part, told) => part.PacketCame(told.sender, told.packet), (sender, packet));
        Tell(static (part, _) => part.Frame(), 0);
    }

    /// <summary>A part that fails costs the others nothing.</summary>
    /// <param name="backwards">Whoever changed something last puts it back first.</param>
    void Tell<T>(Action<LobbyPart, T> what, T about, bool backwards = false)
    {
        for (int i = 0; i < parts.Length; i++)
        {
            LobbyPart part = parts[backwards ? parts.Length - 1 - i : i];
            try { what(part, about); }
            catch (Exception error) { Log.Warning($"{part.GetType().Name} failed in the lobby: {error}"); }
        }
    }
}
