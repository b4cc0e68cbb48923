using Vornak.Body;
using Vornak.Engine.Scenes;
using Vornak.Online;

namespace Vornak.Peer;

/// <summary>Sees the players in the level, and how evenly one of them moves.</summary>
sealed class Watcher
{
    readonly List<float> speeds = [];
    ushort watched;

    /// <summary>Where he stood at the end of the last frame; in the midst of one he may stand beside it.</summary>
    float? last;

    /// <summary>Seconds from one frame to the next that are too many for an even movement.</summary>
    const double Halt = 0.05;
    double lastFrame;

    /// <summary>How often the machine has held this game up.</summary>
    public int Halts { get; private set; }

    /// <summary>By the number of the player, this one's own too.</summary>
    public Dictionary<ushort, object> Bodies()
    {
        Dictionary<ushort, object> bodies = [];
        foreach (ushort id in MultiplayerSession.PeerIds().Append(MultiplayerSession.LocalPeerId))
            if (BodyOf(id) is { } body)
                bodies[id] = new { Character = body.speciesName, body.Transform.Position.X, body.Transform.Position.Y, IsRight = body.isRight };
        return bodies;
    }

    static BodyScript? BodyOf(ushort id) =>
        id == MultiplayerSession.LocalPeerId ? NetworkAvatarManager.LocalBody : NetworkAvatarManager.RemoteBodyForPeer(id);

    public void Begin(ushort id)
    {
        watched = id;
        speeds.Clear();
        last = null;
    }

    /// <summary>When everything has its place in this frame.</summary>
    public void Look()
    {
        if (Time.RealNow - lastFrame > Halt) Halts++;
        lastFrame = Time.RealNow;
        if (watched == 0 || BodyOf(watched) is not { } body) return;
        float now = body.Transform.Position.X;
        if (last is { } before) speeds.Add((now - before) / Time.UnscaledDelta);
        last = now;
    }

    public IReadOnlyList<float> Speeds() => speeds;
}
