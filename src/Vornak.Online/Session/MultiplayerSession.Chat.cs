namespace Vornak.Online;

/// <summary>What players and the game say. Nobody reads a line twice.</summary>
public static partial class MultiplayerSession
{
    const int RememberedChatIds = 128;
    const string Gold = "<color=#D4AF37>", EndOfColor = "</color>";

    static readonly EventQueue<ChatPacket> chatMessages = new();
    static readonly List<(ushort Sender, int MessageId)> receivedChatIds = [];

    /// <summary>The host's game speaks for the game, and a client's only of its own player's death. All else a player says himself.</summary>
    static void ReceiveChat(ushort sender, in ChatPacket packet)
    {
        string text = ChatService.Clean(packet.Text);
        lock (statusLock)
        {
            if (text == "" || receivedChatIds.Contains((sender, packet.MessageId))) return;
            if (receivedChatIds.Count == RememberedChatIds) receivedChatIds.RemoveAt(0);
            receivedChatIds.Add((sender, packet.MessageId));
            bool isOfGame = packet.IsSystem && (!isHost && sender == hostPeerId || KillMessageService.IsAbout(PlayerName(sender), text));
            chatMessages.Add(sender, packet with { IsSystem = isOfGame, Text = text });
        }
    }

    /// <summary>The next line to show. The game itself is peer 0, called "SYSTEM".</summary>
    public static bool TryTakeChat(out ushort peerId, out string sender, out string message)
    {
        lock (statusLock)
        {
            bool any = chatMessages.TryTake(out peerId, out ChatPacket line);
            if (line.IsSystem) peerId = 0;
            sender = line.IsSystem ? "SYSTEM" : PlayerName(peerId);
            message = line.Text ?? "";
            return any;
        }
    }

    /// <summary>Says something to a player, or with 0 to all.</summary>
    public static void SendChat(string text, ushort target = 0)
    {
        // A code that all can read would prove nothing.
        if (text.StartsWith(HeadlessLobbyService.OperatorPrefix, StringComparison.OrdinalIgnoreCase)) target = HostPeerId;
        if (ChatService.TryCreate(text, false, out ChatPacket packet)) Send(packet, target);
    }

    /// <summary>Tells something to this player alone.</summary>
    public static void ShowSystemChat(string text)
    {
        foreach (string line in SystemChat.FormatPlain(text)) AddSystemChat(line);
    }

    static void AddSystemChat(string line)
    {
        lock (statusLock) chatMessages.Add(0, new(0, true, line));
    }

    /// <summary>Tells something to one player only.</summary>
    public static void SendSystemChat(ushort target, string text)
    {
        foreach (string line in SystemChat.FormatPlain(text))
            if (ChatService.TryCreate(line, true, out ChatPacket packet)) Send(packet, target);
    }

    /// <summary>Tells something to this player and to everybody else in the lobby.</summary>
    /// <param name="richText">Colours in the text are meant; otherwise all of it is shown as it stands.</param>
    public static void BroadcastSystemChat(string message, bool yellow = false, bool richText = false)
    {
        foreach (string part in richText ? SystemChat.FormatColored(message) : SystemChat.FormatPlain(message))
        {
            string line = yellow ? Gold + part + EndOfColor : part;
            AddSystemChat(line);
            if (IsInLobby && ChatService.TryCreate(line, true, out ChatPacket packet)) Send(packet, 0);
        }
    }

    /// <summary>What each player is still to read, line by line. More is left out, as when somebody floods a server with votes.</summary>
    static readonly Dictionary<ushort, Queue<string>> linesDue = [];
    internal const int MostLinesDue = 128;

    /// <summary>Tells all of them something that makes sense in its order only. What is too long for one line comes in several.</summary>
    public static void BroadcastInOrder(string text)
    {
        foreach (ushort peer in PeerIds()) linesDue.TryAdd(peer, []);
        foreach (string line in SystemChat.FormatPlain(text))
        {
            AddSystemChat(line);
            foreach (Queue<string> due in linesDue.Values)
                if (due.Count < MostLinesDue) due.Enqueue(line);
        }
    }

    /// <summary>Reliable packets may overtake one another: whoever has not acknowledged the last line gets the next one only then. Once a frame.</summary>
    public static void SendDueLines()
    {
        foreach ((ushort peer, Queue<string> due) in linesDue)
            if (!IsHosting || !HasPeer(peer) || due.Count == 0) linesDue.Remove(peer);
            else if (!HasPendingReliablePacket(peer, PacketType.Chat) && (!ChatService.TryCreate(due.Peek(), true, out ChatPacket packet) || Send(packet, peer))) due.Dequeue();
    }
}
