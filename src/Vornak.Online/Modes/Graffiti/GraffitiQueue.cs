namespace Vornak.Online;

/// <summary>
/// Pictures of others that are still to be shown: one a second, and each player's only every few seconds, so that nobody's flood costs the
/// others their picture or their frames. The session uses it under its status lock.
/// </summary>
sealed class GraffitiQueue : LobbyMemory
{
    const int Most = 32, MostOfOne = 3;
    public const double Pause = 1;
    const double PauseOfOne = 3;

    readonly List<PeerPacket<GraffitiPacket>> waiting = [];
    readonly Dictionary<ushort, double> nextOf = [];
    double next;

    /// <summary>Asked before a picture is unpacked. The host speaks for many.</summary>
    public bool HasRoomFor(ushort sender, bool isFromHost) => waiting.Count < Most && (isFromHost || waiting.Count(w => w.PeerId == sender) < MostOfOne);

    public void Add(ushort sender, GraffitiPacket packet) => waiting.Add(new(sender, packet));

    public bool TryTake(double now, bool isFromHost, out ushort sender, out GraffitiPacket packet)
    {
        int place = now < next ? -1 : waiting.FindIndex(w => isFromHost || nextOf.GetValueOrDefault(w.PeerId) <= now);
        (sender, packet) = place < 0 ? default : waiting[place];
        if (place < 0) return false;
        waiting.RemoveAt(place);
        (next, nextOf[sender]) = (now + Pause, now + PauseOfOne);
        return true;
    }

    public override void Clear()
    {
        waiting.Clear();
        nextOf.Clear();
        next = 0;
    }

    public override void Forget(ushort peerId)
    {
        waiting.RemoveAll(w => w.PeerId == peerId);
        nextOf.Remove(peerId);
    }
}
