using System.Text;
using Vornak.Levels;

namespace Vornak.Online;

/// <summary>Levels that not everybody has: the host sends their codes, and clients put them together before they follow him.</summary>
public static partial class MultiplayerSession
{
    const int MostChunksAtOnce = 16;

    /// <summary>The level that the host plays, as code, and its hash; empty in any other scene.</summary>
    static string hostCustomLevel = "", hostCustomLevelHash = "";

    /// <summary>The level that takes their place as soon as its load has begun.</summary>
    static (string Code, string Hash)? comingLevel;
    static int customLevelTransferId;

    static CustomLevelReceiver levelReceiver = new();
    static (string Code, int TransferId)? receivedLevel;

    /// <summary>
    /// Plays a custom level with everybody. Fails with the reason when nothing comes of it; then all stay where they are.
    /// </summary>
    /// <param name="load">Begins the host's own load; true when it has begun.</param>
    public static void StartHostCustomLevel(string levelJson, string levelCode, Func<bool> load)
    {
        SetComingLevel(levelJson, levelCode);
        try
        {
            if (!load()) throw new InvalidOperationException("Another scene is loading.");
        }
        finally { ForgetComingLevel(); }
        SendSettingsToAll();
    }

    /// <summary>The level that the host loads next is this one. Fails with the reason when it can't be sent.</summary>
    internal static void SetComingLevel(string levelJson, string levelCode)
    {
        if (!IsHosting) throw new InvalidOperationException("Only the host can start a custom level.");
        if (string.IsNullOrWhiteSpace(levelJson) || Encoding.UTF8.GetByteCount(levelJson) > CustomLevelSender.MaxLevelBytes)
            throw new InvalidOperationException("Custom level data is empty or too large.");
        if (string.IsNullOrWhiteSpace(levelCode)) throw new InvalidOperationException("Custom level code is empty.");
        levelCode = levelCode.Trim();
        if (Encoding.UTF8.GetByteCount(levelCode) > CustomLevelSender.MaxLevelBytes) throw new InvalidDataException("Custom level is too large.");
        comingLevel = (levelCode, CustomLevelProgress.GetHash(levelCode));
    }

    internal static void ForgetComingLevel() => comingLevel = null;

    /// <summary>The lobby has begun in a level that nobody else has, or all come back to it.</summary>
    static void ShareOpenLevel()
    {
        if (SceneLoader.main is not { levelEditString: { Length: > 0 } json }) return;
        // Players know a shared level by its own code.
        string code = VornakMultiplayerPlugin.Instance is { } plugin && plugin.customLevelJson == json ? plugin.customLevelCode : Compression.Compress(json);
        try { SetComingLevel(json, code); }
        catch (Exception error) when (error is InvalidOperationException or InvalidDataException) { SetStatus($"Nobody can follow you into this level: {error.Message}"); }
    }

    /// <summary>Sends the host's level. The caller holds the lock, so that nobody gets an older one after it.</summary>
    static void QueueCustomLevelTransfer(params ReadOnlySpan<ushort> targets)
    {
        if (hostCustomLevel == "" || link is not { } open) return;
        open.Levels.Enqueue(Encoding.UTF8.GetBytes(hostCustomLevel), ++customLevelTransferId, targets);
        open.Sender.Wake();
    }

    /// <summary>The sending thread asks for more while there is room for everything else.</summary>
    static void PumpLevels(RelayLink open)
    {
        for (int sent = 0; sent < MostChunksAtOnce && open.Sender.Queue.Available > PacketSendQueue.Capacity / 2; sent++)
            if (!open.Levels.TrySendNext(
                open.Sender.Reliable.HasRoom,
                (chunk, target) => open.Sender.TryPost(chunk.Type, chunk.Settings, PacketCodec.Encode(chunk), target)))
                return;
    }

    static void ReceiveCustomLevelChunk(in CustomLevelPacket chunk)
    {
        lock (statusLock)
        {
            if (levelReceiver.Accept(chunk) is { } code) receivedLevel = (code, chunk.TransferId);
        }
    }

    /// <summary>On a client: the host's level, once it is here.</summary>
    public static bool TryTakeCustomLevel(out string code, out int transferId)
    {
        lock (statusLock)
        {
            bool any = receivedLevel != null;
            (code, transferId) = receivedLevel ?? ("", 0);
            receivedLevel = null;
            return any;
        }
    }

    /// <summary>On a client: asks the host to play this level. Fails with the reason when it can't be sent.</summary>
    public static void SuggestCustomLevel(string levelCode, int sizeKiB)
    {
        if (!IsGuest || string.IsNullOrWhiteSpace(levelCode)) return;
        // The size and the length of the code have a few bytes of their own.
        if (Encoding.UTF8.GetByteCount(levelCode) > CustomLevelSuggestionPacket.MostBytes - 16) throw new InvalidDataException("The level is larger than 512 KB.");
        if (!Send(new CustomLevelSuggestionPacket(levelCode, sizeKiB), HostPeerId, true)) throw new IOException("The connection is overloaded.");
    }
}
