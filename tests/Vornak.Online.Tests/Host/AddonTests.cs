/*
 * Tests what add-ons can register: message channels, typed packets and sections of lobby settings.
 * The channel test hosts a session and writes the bytes of peer 2 by hand, so that it can also
 * send wrong versions and malformed content. Incoming messages wait until Update has made sure of
 * their arrival and lets the session deliver them. Channels have to be registered before the
 * session starts, and Dispose ends the session before the connection of the other player.
 */
using Vornak.Net;
using Vornak.Online;
using Vornak.Tests.Session;
using VornakMultiplayer;

namespace Vornak.Tests.Host;

public sealed class AddonTests : IDisposable
{
    readonly Others others = new(1);

    public void Dispose()
    {
        MultiplayerSession.Shutdown();
        others.Dispose();
    }

    /// <summary>Fields of an add-on's packet, as another player's game writes them.</summary>
    readonly record struct Raw(PacketType Type, Action<List<byte>> Fill) : IGamePacket
    {
        public DeliverySettings Settings => DeliverySettings.Default;

        public void Write(ref PacketWriter writer)
        {
            List<byte> bytes = [];
            Fill(bytes);
            writer.WriteBytes([.. bytes]);
        }
    }

    /// <summary>
    /// Writes a byte for the length, the name in UTF-8 and the version with its low byte first:
    /// "raw" with version 2 becomes 3, r, a, w, 2, 0. The length counts characters, so it fits
    /// names in ASCII, as used here.
    /// </summary>
    static void Channel(List<byte> bytes, string guid, ushort version) => bytes.AddRange([(byte)guid.Length, .. System.Text.Encoding.UTF8.GetBytes(guid), (byte)version, (byte)(version >> 8)]);

    void SendMessage(string guid, ushort version, params byte[] content) => others.Send(2, new Raw(PacketType.AddonMessage, bytes =>
    {
        Channel(bytes, guid, version);
        bytes.AddRange(content);
    }));

    readonly record struct Note(byte Value) : INetworkPacket
    {
        public DeliverySettings Settings => DeliverySettings.Lossless;
        public void Write(ref PacketWriter writer) => writer.WriteByte(Value);
        public static Note Read(ref PacketReader reader) => new(reader.ReadByte());
    }

    [Fact]
    public void Add_ons_of_one_version_talk_once_both_know_of_each_other()
    {
        List<string> heard = [];
        AddonChannel raw = MultiplayerApi.RegisterChannel("raw", 2, (peer, bytes) => heard.Add($"raw {peer}: {bytes.Length}"), peer => heard.Add($"raw ready {peer}"));
        // The callback for a ready peer throws on purpose; the channel must still work for that
        // peer afterwards. No version is given, and the manifest below matches it with 1.
        AddonChannel notes = MultiplayerApi.RegisterPacketChannel("notes", peer => throw new InvalidOperationException("of the add-on"));
        notes.RegisterPacket<Note>(7, Note.Read, (peer, note) => heard.Add($"note {peer}: {note.Value}"));
        // A packet number can be taken once in a channel, and a channel for raw bytes accepts no
        // typed packets at all.
        Assert.Throws<ArgumentException>(() => notes.RegisterPacket<Note>(7, Note.Read, static (_, _) => { }));
        Assert.Throws<InvalidOperationException>(() => raw.RegisterPacket<Note>(Note.Read, static (_, _) => { }));

        LobbySettings settings = new();
        MultiplayerSession.StartHost(new('l', 32), new('k', 32), others.Address, settings, settings.Parse(8), "Ann", 1);
        // With the session running the set of channels is closed.
        Assert.Throws<InvalidOperationException>(static () => MultiplayerApi.RegisterChannel("late", 1, static (_, _) => { }));
        others.Send(2, new HelloPacket("Cid"));
        others.Expect(PacketType.Accepted);
        // Comes before the list of channels, and waits for it.
        SendMessage("raw", 2, 1, 2, 3);
        Update();
        Assert.Empty(heard);
        // Until peer 2 has listed his channels, sending to him reports false instead of throwing.
        Assert.False(raw.TrySend(2, [1]));

        others.Send(2, new Raw(PacketType.AddonManifest, static bytes => { Channel(bytes, "raw", 2); Channel(bytes, "notes", 1); }));
        Update();
        // The early message was kept, and the add-on hears that the peer is ready before it gets
        // the three bytes.
        Assert.Equal(["raw ready 2", "raw 2: 3"], heard);
        heard.Clear();

        SendMessage("raw", 3, 1);
        // 7, 0 is the packet number with its low byte first, and 42 the value. The next two
        // messages fail: one has a byte left over, the other an unknown number.
        SendMessage("notes", 1, 7, 0, 42);
        SendMessage("notes", 1, 7, 0, 42, 0);
        SendMessage("notes", 1, 8, 0, 42);
        // The message with version 3 takes no place among the 32 of one Update. The good note, the
        // two bad ones and 29 of these fill the first, so 30 are heard; the other 11 come with the
        // second, which makes 1 + 40.
        for (int i = 0; i < 40; i++) SendMessage("raw", 2);
        Update();
        // Two of the first 32 made no sense.
        Assert.Equal(32 - 2, heard.Count);
        Assert.Equal("note 2: 42", heard[0]);
        Update();
        Assert.Equal(1 + 40, heard.Count);

        Assert.Equal([2], notes.GetCompatiblePeerIds());
        // Broadcast returns the number of peers it sent to.
        Assert.Equal(1, notes.Broadcast(new Note(9)));
        PacketReader sent = others.Expect(PacketType.AddonMessage).Fields;
        Assert.Equal(("notes", 1, 7, 9), (sent.ReadBinaryString(), sent.ReadUInt16(), sent.ReadUInt16(), sent.ReadByte()));
        // Too much content is a mistake of the caller and throws, unlike a peer who is not ready.
        Assert.Throws<ArgumentOutOfRangeException>(() => raw.TrySend(2, new byte[AddonChannel.MaxPayloadBytes + 1]));
    }

    /// <summary>Whatever was sent has arrived when its sender gets an answer; then comes a frame.</summary>
    void Update()
    {
        // The answer to the ping shows that the packets sent before it have been received.
        others.Send(2, new PingPacket(1));
        others.Expect(PacketType.Pong);
        MultiplayerSession.UpdateAddonChannels();
    }

    /// <summary>
    /// A name must not start with a space, be blank or be too long. In the last one each ä takes
    /// two bytes in UTF-8, so it is almost twice as long in bytes as in characters.
    /// </summary>
    [Theory]
    [InlineData(" a")]
    [InlineData(" ")]
    [InlineData("ääääääääääääääääääääääääääääääääääääääääääääääääx")]
    public void An_add_on_needs_a_name_of_its_own(string guid) => Assert.Throws<ArgumentException>(() => MultiplayerApi.RegisterChannel(guid, 1, static (_, _) => { }));

    [Fact]
    public void A_section_of_settings_takes_only_what_makes_sense()
    {
        (int count, float speed, char side) = (3, 1.5f, 'b');
        // Held beyond the callback to show that the section takes no more entries once its
        // registration is over.
        LobbySection kept = null!;
        MultiplayerApi.RegisterLobbySection("sense", "Sense", section =>
        {
            kept = section;
            section.AddInt("Count", () => count, value => count = value, 0, 10);
            section.AddFloat("Speed", () => speed, value => speed = value, minimum: 0);
            section.AddChoice("Side", [('a', "Left"), ('b', "Right")], () => side, value => side = value);
            // A range must not be reversed, and no two choices may share a value.
            Assert.Throws<ArgumentOutOfRangeException>(() => section.AddInt("Count", () => count, static _ => { }, 10, 5));
            Assert.Throws<ArgumentException>(() => section.AddChoice("Side", [('a', "Left"), ('a', "Right")], () => side, static _ => { }));
        });
        Assert.Equal(["[0..10]", "≥ 0"], kept.Inputs.Select(static input => input.Range));
        // Spaces are ignored and 99 is limited to 10, which counts as success; text that is no
        // number is refused and leaves the value alone.
        Assert.Equal([true, false], [kept.Inputs[0].Write(" 99 "), kept.Inputs[0].Write("abc")]);
        // A comma is read as the decimal point and comes back as a point in Read.
        Assert.Equal([true, false], [kept.Inputs[1].Write("7,5"), kept.Inputs[1].Write("Infinity")]);
        Assert.Equal((10, "7.5", 1), (count, kept.Inputs[1].Read(), kept.Choices[0].Read()));
        side = 'c';
        // A choice is read as its index, 1 for 'b'. The add-on has since set a value that is not
        // offered, which gives -1.
        Assert.Equal(-1, kept.Choices[0].Read());
        Assert.Throws<InvalidOperationException>(() => kept.AddButton("Late", static () => { }));
        Assert.Throws<ArgumentException>(static () => MultiplayerApi.RegisterLobbySection("sense", "Again", static _ => { }));
        // The list is static and would carry this section into other tests.
        MultiplayerApi.LobbySections.Clear();
    }
}
