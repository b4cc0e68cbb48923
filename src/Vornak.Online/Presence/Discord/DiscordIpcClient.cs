/*
 * Keeps a single line to the local Discord program, over a named pipe on Windows and a Unix socket
 * elsewhere. Start opens it, sends the handshake and leaves two tasks behind: one reads frames and
 * passes them to Take, the other sends the queued activity once per UpdatePeriod. Activities go
 * out only after Discord has answered READY, which sets isReady. Both tasks remember the
 * connection they were started for and compare it with the current one to learn that their session
 * is over. EndSession is where every session ends, be it by Start, Stop or a broken line.
 */
using System.IO.Pipes;
using System.Net.Sockets;
using Vornak.Online;

namespace DiscordIPC.Internal;

/// <summary>
/// Tells the Discord program on this machine what the player does, and hears of it who wants to join. It is looked for once; whoever finds
/// none, or loses it, has to start again.
/// </summary>
sealed class DiscordIpcClient
{
    const int MostLines = 10;

    /// <summary>A program that has a socket and accepts nobody holds up its callers for ever.</summary>
    const int MillisecondsToConnect = 1000;

    /// <summary>Name the folders in which the socket may lie.</summary>
    static readonly string[] unixTempVariables = ["XDG_RUNTIME_DIR", "TMPDIR", "TMP", "TEMP"];

    /// <summary>
    /// Held for changes to connection, queuedActivity, isReady and generation. Sending and
    /// callbacks happen outside it, so a slow line or handler does not block the other threads.
    /// </summary>
    readonly Lock sync = new();
    /// <summary>
    /// Taken once per client, so that a new Start does not set the shown playing time back to zero.
    /// </summary>
    readonly long startTime = DateTimeOffset.UtcNow.ToUnixTimeSeconds();
    Connection? connection;
    /// <summary>
    /// Null when nothing waits. What is queued before READY stays here until then.
    /// </summary>
    Activity? queuedActivity;
    bool isReady;

    /// <summary>Counts starts and stops, so that a search that takes long knows whether anybody still waits for it.</summary>
    int generation;

    /// <summary>So often is told what has changed, and no oftener.</summary>
    internal TimeSpan UpdatePeriod { get; init; } = TimeSpan.FromSeconds(5);

    // On threads of the client.
    public Action? Tick { get; init; }
    public Action<string> Log { get; init; } = static _ => { };
    public Action<string>? Join { get; init; }
    public Action<IPCUser>? JoinRequest { get; init; }

    /// <summary>
    /// True as soon as the line is open, which is before Discord has said READY.
    /// </summary>
    public bool IsConnected
    {
        get { lock (sync) return connection != null; }
    }

    /// <summary>Takes its time: never on the main thread.</summary>
    public void Start(long applicationId)
    {
        // Ends any earlier session and keeps the number of this start for the comparison after the
        // search.
        int mine = EndSession(null);
        if (Open() is not { } opened)
        {
            Log("Discord IPC: Discord pipe/socket was not found.");
            return;
        }
        lock (sync)
        {
            // If Start or Stop was called during the search, the number has moved on and the new
            // line is thrown away. For example, this start got 4, Stop made it 5, and 4 no longer
            // matches.
            if (generation == mine) connection = opened;
            else
            {
                opened.Dispose();
                return;
            }
        }
        // The handshake has to be the first frame. Nothing else can get ahead of it, since the
        // other writers wait for isReady or answer what was read.
        opened.Write(Opcode.Handshake, $$"""{"v":1,"client_id":"{{applicationId}}","nonce":"{{Guid.NewGuid()}}"}""");
        Task.Run(async () =>
        {
            // Read returns however the line ends. EndSession then does nothing if another
            // connection has taken over.
            await opened.Read(packet => Take(packet, opened));
            EndSession(opened);
        });
        Task.Run(() => Update(opened));
    }

    public void Stop()
    {
        // Otherwise the next session would publish an activity from before the stop.
        lock (sync) queuedActivity = null;
        EndSession(null);
    }

    /// <param name="only">Nothing happens if there is another one by now.</param>
    int EndSession(Connection? only)
    {
        Connection? ended;
        int now;
        lock (sync)
        {
            if (only != null && connection != only) return generation;
            ended = connection;
            (connection, isReady) = (null, false);
            // Counted even when there was no connection, because this is how a search still under
            // way is called off.
            now = ++generation;
        }
        // Disposing also cancels the pending read, so the reading task comes to its end.
        ended?.Dispose();
        return now;
    }

    /// <summary>The last one before the next update counts.</summary>
    public void QueueActivity(Activity activity)
    {
        lock (sync) queuedActivity = activity;
    }

    // ---- The way to the program ----

    Connection? Open()
    {
        // The first place that answers is taken. One that fails in an expected way is passed over,
        // and null means that none was left.
        foreach (string place in OperatingSystem.IsWindows() ? PipeNames : SocketPaths())
            try
            {
                Stream line = OperatingSystem.IsWindows() ? OpenPipe(place) : OpenSocket(place);
                Log($"Discord IPC: connected to {place}");
                return new(line);
            }
            catch (Exception error) when (error is SocketException or IOException or TimeoutException or OperationCanceledException or UnauthorizedAccessException or ArgumentException) { }
        return null;
    }

    internal static IEnumerable<string> PipeNames => Enumerable.Range(0, MostLines).Select(static i => $"discord-ipc-{i}");

    /// <summary>
    /// Folders are tried in the order of the variables, with /tmp last. Each is used once even if
    /// several variables name it, and only paths that exist are returned.
    /// </summary>
    static IEnumerable<string> SocketPaths() =>
        from folder in unixTempVariables.Select(Environment.GetEnvironmentVariable).Append("/tmp").Where(static folder => !string.IsNullOrEmpty(folder)).Distinct()
        from name in PipeNames
        let path = Path.Combine(folder, name)
        where File.Exists(path)
        select path;

    internal static Stream OpenPipe(string name)
    {
        // Asynchronous lets a write go through while a read is waiting, and lets that read be
        // cancelled.
        NamedPipeClientStream pipe = new(".", name, PipeDirection.InOut, PipeOptions.Asynchronous);
        try
        {
            // 0 asks once: most of the names belong to nobody.
            pipe.Connect(0);
            return pipe;
        }
        catch
        {
            pipe.Dispose();
            throw;
        }
    }

    static NetworkStream OpenSocket(string path)
    {
        Socket socket = new(AddressFamily.Unix, SocketType.Stream, ProtocolType.Unspecified);
        try
        {
            using CancellationTokenSource patience = new(MillisecondsToConnect);
            // GetResult throws the error itself and not an AggregateException, which the filter in
            // Open would not catch. Running out of time arrives there as
            // OperationCanceledException.
            socket.ConnectAsync(new UnixDomainSocketEndPoint(path), patience.Token).AsTask().GetAwaiter().GetResult();
            // The stream owns the socket, so disposing the connection closes both.
            return new(socket, ownsSocket: true);
        }
        catch
        {
            socket.Dispose();
            throw;
        }
    }

    // ---- Out ----

    async Task Update(Connection mine)
    {
        while (true)
        {
            // After a session has ended the loop notices it here, up to one UpdatePeriod later.
            lock (sync)
                if (connection != mine) return;
            try
            {
                if (isReady)
                {
                    SendActivity(mine);
                    // Called each period while ready, whether or not an activity was waiting. An
                    // exception from it is logged below and the loop goes on.
                    Tick?.Invoke();
                }
            }
            catch (Exception error) { Log($"Discord IPC update error: {error.Message}"); }
            await Task.Delay(UpdatePeriod);
        }
    }

    void SendActivity(Connection to)
    {
        Activity? activity;
        // Taken and cleared in one step: each activity is sent once, and one queued right
        // afterwards waits for the next round.
        lock (sync) (activity, queuedActivity) = (queuedActivity, null);
        if (activity == null) return;
        to.Write(new()
        {
            ["cmd"] = "SET_ACTIVITY",
            ["args"] = new OrderedDictionary<string, object?> { ["pid"] = Environment.ProcessId, ["activity"] = activity.ToJson(startTime) }
        });
    }

    public void AnswerJoinRequest(IPCUser user, bool isAccepted)
    {
        Connection? to;
        // Without a ready session the answer is dropped.
        lock (sync) to = isReady ? connection : null;
        to?.Write(new()
        {
            ["cmd"] = isAccepted ? "SEND_ACTIVITY_JOIN_INVITE" : "CLOSE_ACTIVITY_REQUEST",
            ["args"] = new OrderedDictionary<string, object?> { ["user_id"] = user.Id }
        });
    }

    // ---- In ----

    void Take(Packet packet, Connection from)
    {
        switch (packet.Opcode)
        {
            // The text goes back just as it came.
            case Opcode.Ping: from.Write(Opcode.Pong, packet.RawJson); break;
            case Opcode.Close:
                LogError("Discord IPC closed", packet);
                // Stop also discards the queued activity, whereas a line that merely breaks leaves
                // it for the next session.
                Stop();
                break;
            case Opcode.Frame when Says(packet, "evt", "ERROR"): LogError("Discord IPC error", packet); break;
            case Opcode.Frame when Says(packet, "cmd", "DISPATCH"): TakeEvent(packet, from); break;
        }
    }

    static bool Says(Packet packet, string key, string word) => DirectoryJson.Text(packet.Data, key).Equals(word, StringComparison.OrdinalIgnoreCase);
    static IDictionary<string, object?>? Inner(IDictionary<string, object?> json, string key) => json.TryGetValue(key, out object? value) ? value as IDictionary<string, object?> : null;

    void LogError(string what, Packet packet)
    {
        // The code and message are looked for under "data" first, else at the top level of the
        // packet.
        IDictionary<string, object?> data = Inner(packet.Data, "data") ?? packet.Data;
        Log($"{what} {DirectoryJson.Text(data, "code")}: {DirectoryJson.Text(data, "message")}");
    }

    void TakeEvent(Packet packet, Connection from)
    {
        IDictionary<string, object?>? data = Inner(packet.Data, "data");
        if (Says(packet, "evt", "READY"))
        {
            // A late READY from a line that has been replaced must not mark the new one as ready.
            lock (sync) isReady = connection == from;
            // Discord sends these events only to those who subscribe, and takes subscriptions only
            // after READY.
            foreach (string wanted in (string[])["ACTIVITY_JOIN", "ACTIVITY_JOIN_REQUEST"]) from.Write(new() { ["cmd"] = "SUBSCRIBE", ["evt"] = wanted });
            // Sends what was queued during the handshake at once, without waiting for the next
            // update.
            SendActivity(from);
        }
        else if (data == null) return;
        else if (Says(packet, "evt", "ACTIVITY_JOIN") && DirectoryJson.Text(data, "secret") is { Length: > 0 } secret) Join?.Invoke(secret);
        else if (Says(packet, "evt", "ACTIVITY_JOIN_REQUEST") && Inner(data, "user") is { } user && DirectoryJson.Text(user, "id") is { Length: > 0 } id)
            JoinRequest?.Invoke(new(id, DirectoryJson.Text(user, "username"), DirectoryJson.Text(user, "avatar")));
    }
}
