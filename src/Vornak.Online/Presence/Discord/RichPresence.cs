using DiscordIPC.Internal;

namespace DiscordIPC;

/// <summary>What friends of the player read in Discord, and what they ask of him there. Any thread.</summary>
public static class RichPresence
{
    static readonly Lock sync = new();

    static readonly DiscordIpcClient client = new()
    {
        Tick = Drafts.Roll,
        Log = static line => VornakMultiplayerPlugin.LogInfo(line),
        Join = static secret => OnJoin?.Invoke(secret),
        JoinRequest = static user => OnJoinRequest?.Invoke(user)
    };

    static Activity activity = new();
    static long? appId;

    /// <summary>Somebody wants this player to join, with the secret of the other one's activity. On a thread of the line.</summary>
    public static event Action<string>? OnJoin;

    /// <summary>Somebody asks to join this player. On a thread of the line.</summary>
    public static event Action<IPCUser>? OnJoinRequest;

    public static bool IsConnected => client.IsConnected;

    /// <summary>Told soon after it has changed.</summary>
    public static Activity Activity
    {
        get { lock (sync) return activity; }
        set
        {
            lock (sync)
            {
                if (value == activity) return;
                activity = value;
            }
            client.QueueActivity(value);
        }
    }

    /// <summary>
    /// The number under which Discord knows the game. Setting it begins a session, also with the same number when the last one is over;
    /// null ends it, and friends read nothing more. It takes its time: never on the main thread.
    /// </summary>
    public static long? AppId
    {
        get { lock (sync) return appId; }
        set
        {
            lock (sync)
            {
                if (value == appId && (value == null || client.IsConnected)) return;
                appId = value;
            }
            if (value is not { } id)
            {
                client.Stop();
                return;
            }
            Register(id);
            client.QueueActivity(Activity);
            client.Start(id);
        }
    }

    /// <summary>Only the game's own program can be started by its path alone.</summary>
    static void Register(long id)
    {
        if (Environment.ProcessPath is not { } program || Path.GetFileNameWithoutExtension(program) != "Vornak") return;
        string outcome;
        try { outcome = GameRegistration.Register(id, program) ? "registered" : "failed to register"; }
        catch (Exception error) { outcome = $"{error.Message} So it failed to register"; }
        VornakMultiplayerPlugin.LogInfo($"Discord IPC: {outcome} discord-{id} launch handler");
    }

    public static void AnswerJoinRequest(IPCUser user, bool isAccepted) => client.AnswerJoinRequest(user, isAccepted);
}
