namespace Vornak.Online;

/// <summary>
/// Something that holds while players are together: a mode, a rule, a display. It is told what happens in the lobby, on the main thread,
/// and need not look for itself in each frame. Whatever it changes it puts back in <see cref="LobbyEnded"/>.
/// </summary>
public abstract class LobbyPart
{
    /// <summary>The rules that hold, in <see cref="LobbyEnded"/> still those of the lobby. What the tuner changes it tells itself.</summary>
    protected internal SettingsPacket Rules { get; internal set; } = new();

    /// <summary>This player has opened a lobby, or the host of one has let him in and told his settings.</summary>
    protected internal virtual void LobbyBegan() { }

    protected internal virtual void RulesChanged(SettingsPacket before) { }

    /// <summary>A scene stands: each one of the lobby, a restart too, and the one in which the lobby began.</summary>
    protected internal virtual void SceneBegan(Scene scene) { }

    /// <summary>
    /// Another scene comes. All objects of this one are still there; what is kept of them is forgotten here, as those of the next enter
    /// themselves while it is built.
    /// </summary>
    protected internal virtual void SceneEnds() { }

    /// <summary>Also for those who were there before this player. An id may be that of one who has just left.</summary>
    protected internal virtual void PeerCame(ushort id) { }
    protected internal virtual void PeerLeft(ushort id) { }

    /// <summary>
    /// Each packet of a kind that goes to the parts (<c>ToParts</c> in the session's table); the others may want it too. It comes between
    /// the sender's coming and leaving, and never in a later scene than that in which it reached this device.
    /// </summary>
    protected internal virtual void PacketCame(ushort sender, IGamePacket packet) { }

    /// <summary>Each physics step.</summary>
    protected internal virtual void Step() { }

    protected internal virtual void Frame() { }

    /// <summary>When all objects have done their work of the frame.</summary>
    protected internal virtual void AfterFrame() { }

    protected internal virtual void LobbyEnded() { }
}
