using System.Buffers.Binary;
using System.Text;
using Vornak.Online;

namespace DiscordIPC.Internal;

enum Opcode { Handshake, Frame, Close, Ping, Pong }

/// <param name="RawJson">As it came.</param>
readonly record struct Packet(Opcode Opcode, IDictionary<string, object?> Data, string RawJson);

/// <summary>
/// The line to the Discord program on this machine. A frame is a kind, the length of its text, both as 32 bits with the low byte first, and
/// JSON. Whatever makes no sense ends the line.
/// </summary>
sealed class Connection(Stream stream) : IDisposable
{
    const int HeaderLength = 8, LongestText = 0x1000000;

    readonly Lock writing = new();
    readonly CancellationTokenSource ending = new();

    /// <summary>Hands on each frame, one after the other, until the line ends.</summary>
    public async Task Read(Action<Packet> received)
    {
        byte[] header = new byte[HeaderLength];
        try
        {
            while (true)
            {
                await stream.ReadExactlyAsync(header, ending.Token);
                (Opcode kind, int length) = ReadHeader(header);
                byte[] body = new byte[length];
                await stream.ReadExactlyAsync(body, ending.Token);
                string text = Encoding.UTF8.GetString(body);
                received(new(kind, MiniJson.Deserialize(text) as IDictionary<string, object?> ?? new OrderedDictionary<string, object?>(), text));
            }
        }
        // Whoever reads has to close it, whatever it was.
        catch (Exception) { }
    }

    internal static (Opcode Kind, int Length) ReadHeader(ReadOnlySpan<byte> header)
    {
        (int kind, int length) = (BinaryPrimitives.ReadInt32LittleEndian(header), BinaryPrimitives.ReadInt32LittleEndian(header[4..]));
        return kind is >= 0 and <= (int)Opcode.Pong && length is >= 0 and <= LongestText ? ((Opcode)kind, length) : throw new InvalidDataException("Invalid Discord IPC header.");
    }

    /// <summary>A command, with a number of its own.</summary>
    public void Write(OrderedDictionary<string, object?> command)
    {
        command["nonce"] = Guid.NewGuid();
        Write(Opcode.Frame, MiniJson.Serialize(command));
    }

    /// <summary>Any thread. On a line that has ended nothing comes of it.</summary>
    public void Write(Opcode kind, string text)
    {
        byte[] frame = new byte[HeaderLength + Encoding.UTF8.GetByteCount(text)];
        BinaryPrimitives.WriteInt32LittleEndian(frame, (int)kind);
        BinaryPrimitives.WriteInt32LittleEndian(frame.AsSpan(4), frame.Length - HeaderLength);
        Encoding.UTF8.GetBytes(text, frame.AsSpan(HeaderLength));
        try
        {
            lock (writing) stream.Write(frame);
        }
        catch (Exception error) when (error is IOException or ObjectDisposedException or InvalidOperationException) { Dispose(); }
    }

    public void Dispose()
    {
        ending.Cancel();
        stream.Dispose();
    }
}
