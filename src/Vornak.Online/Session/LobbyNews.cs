namespace Vornak.Online;

/// <summary>Something that the parts of a lobby are told: a packet, or else that a player has come or gone.</summary>
readonly record struct LobbyNews(ushort Peer, IGamePacket? Packet, bool Came = false);

/// <summary>
/// All of it in one row, so that nobody is told of a player's packet after he has left. The session uses it under its status lock.
/// </summary>
sealed class LobbyNewsQueue : LobbyMemory
{
    /// <summary>So much waits of one kind from one player, as while a level loads. The oldest go, so that a flood costs only itself.</summary>
    const int MostAlike = 256;

    readonly List<LobbyNews> waiting = [];

    public bool TellsOfScene => waiting.Exists(static news => news.Packet is ScenePacket);

    public void Add(LobbyNews news)
    {
        if (news.Packet != null && waiting.Count(IsAlike) >= MostAlike) waiting.RemoveAt(waiting.FindIndex(IsAlike));
        waiting.Add(news);

        bool IsAlike(LobbyNews other) => other.Peer == news.Peer && other.Packet?.Type == news.Packet.Type;
    }

    public bool TryTake(out LobbyNews news)
    {
        bool any = waiting.Count > 0;
        news = any ? waiting[0] : default;
        if (any) waiting.RemoveAt(0);
        return any;
    }

    public override void Clear() => waiting.Clear();
}
