/*
 * Plays the Discord program on a Unix socket, so that tests can see what the game tells it. A
 * background task accepts one connection after another and Listen reads its frames: four bytes of
 * kind, four of length, both little-endian, then UTF-8 text. The frames gather in heard, which is
 * locked because the tests read it from another thread. Say sends frames back on the latest
 * connection.
 */
using System.Buffers.Binary;
using System.Net.Sockets;
using System.Text;
using System.Text.Json.Nodes;

namespace Vornak.Tests.Presence;

/// <summary>Speaks the frames of the Discord program, which no test machine has. Whoever looks for it in the folder finds this one.</summary>
sealed class DiscordStandIn : IDisposable
{
    readonly Socket door = new(AddressFamily.Unix, SocketType.Stream, ProtocolType.Unspecified);
    readonly List<(int Kind, string Text)> heard = [];
    Socket? line;

    public DiscordStandIn(string folder)
    {
        Directory.CreateDirectory(folder);
        door.Bind(new UnixDomainSocketEndPoint(Path.Combine(folder, "discord-ipc-0")));
        // Listening starts before the constructor returns, so a client may connect at once, even
        // before the task accepts.
        door.Listen(1);
        Task.Run(() =>
        {
            try
            {
                while (true) Listen(line = door.Accept());
            }
            catch (Exception error) when (error is SocketException or ObjectDisposedException) { }
        });
    }

    /// <summary>Everything so far, the kinds of frames and their texts.</summary>
    public (int Kind, string Text)[] Heard
    {
        get { lock (heard) return [.. heard]; }
    }

    /// <summary>What friends read, each time that it changed.</summary>
    public JsonNode[] Activities =>
        [.. Heard.Where(static frame => frame.Text.Contains("SET_ACTIVITY", StringComparison.Ordinal)).Select(static frame => JsonNode.Parse(frame.Text)!["args"]!["activity"]!)];

    /// <summary>
    /// A socket that is readable but has no bytes has been closed by the other side.
    /// </summary>
    public bool IsOpen => line is { } open && !(open.Poll(0, SelectMode.SelectRead) && open.Available == 0);

    void Listen(Socket from)
    {
        using NetworkStream stream = new(from);
        byte[] header = new byte[8];
        try
        {
            while (true)
            {
                stream.ReadExactly(header);
                byte[] text = new byte[BinaryPrimitives.ReadInt32LittleEndian(header.AsSpan(4))];
                stream.ReadExactly(text);
                lock (heard) heard.Add((BinaryPrimitives.ReadInt32LittleEndian(header), Encoding.UTF8.GetString(text)));
                // Kind 0 is the greeting, and the client gets its READY at once.
                if (header[0] == 0) Say(1, """{"cmd":"DISPATCH","evt":"READY","data":{"user":{"id":"7","username":"Ann"}}}""");
            }
        }
        catch (IOException) { }
    }

    /// <summary>
    /// With length the header can claim another size than the text has.
    /// </summary>
    public void Say(int kind, string text, int? length = null)
    {
        byte[] body = Encoding.UTF8.GetBytes(text), header = new byte[8];
        BinaryPrimitives.WriteInt32LittleEndian(header, kind);
        BinaryPrimitives.WriteInt32LittleEndian(header.AsSpan(4), length ?? body.Length);
        line!.Send([.. header, .. body]);
    }

    public void Dispose()
    {
        // Closing the door makes Accept throw, which ends the task.
        door.Dispose();
        line?.Dispose();
    }
}
