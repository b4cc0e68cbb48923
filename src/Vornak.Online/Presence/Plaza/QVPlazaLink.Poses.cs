/*
 * Writes and reads the plaza's binary messages and turns the poses of others into puppets. When
 * the line opens, SendHello introduces the player, and poses flow either way only after
 * TakeWelcome has accepted the answer. AdvanceLine then calls FindBody before SendPose, which
 * relies on the body and renderers cached there. Packets enter at Take; a relayed pose goes
 * through TakePose and Meet to the guest's puppet. The ids and times noted on the way let
 * GiveUpAuthority decide whether to drop the line.
 */
using LiteNetLib;
using Vornak.Engine.Graphics;
using Vornak.Player;

namespace Vornak.Online;

/// <summary>
/// The messages of the plaza. Poses travel in the partner's units: this game's are multiplied by <see cref="scale"/>, and its
/// <see cref="vkAnchor"/> lies at the partner's <see cref="yxAnchor"/>.
/// </summary>
public sealed partial class QVPlazaLink
{
    /// <summary>
    /// The number is a message's first byte, counted up from Hello, so a new kind put in the middle
    /// would renumber those after it.
    /// </summary>
    enum Msg : byte { Hello = 1, Welcome, PlayerState, PlayerStateRelay, PlayerLeft, SceneChange, Chat, Error, Extension }

    const int Protocol = 9000, MostParts = 32, MostGuests = 64, MostLettersOfName = 24, MostLettersOfPlatform = 32;
    const byte ModePlaza = 2;

    /// <summary>What a guest may look like without being in everybody's way: his size, and that of his parts and their distance from him, in units.</summary>
    const float SmallestBody = 0.1f, LargestBody = 10, LargestPart = 5, FarthestPart = 10;

    /// <summary>Where a figure has the middle of its body when it stands at the entrance, here and in the partner's game.</summary>
    static readonly Vector2 vkAnchor = new(0, -3.05f), yxAnchor = new(0, -3.5f);

    readonly List<(uint Hash, SpriteRenderer Renderer)> localParts = [];
    /// <summary>
    /// Refilled by each TakePose; Apply has read it to the end when it returns, so one list serves
    /// all guests.
    /// </summary>
    readonly List<QVXCPartState> scratch = new(MostParts);
    readonly float scale = ScaleOfPartner();
    PacketWriter pose = new(600);
    BodyScript? cachedBody;
    int localCharIndex, localId, authorityId = -1;

    /// <summary>Somebody came while this player led the partner's world; and when one of its players was seen last.</summary>
    bool hasJoinedUnderAuthority;
    /// <summary>
    /// Far enough back that GiveUpAuthority sees no recent guest even while the clock is near zero;
    /// from 0, a clock at 3 would count as a sighting.
    /// </summary>
    double lastForeignSeen = -100;

    /// <summary>
    /// Heights of 1.8 there and 1.2 here give 1.5. A missing manifest or character, or an own
    /// height not above zero, gives 1.
    /// </summary>
    static float ScaleOfPartner() =>
        QVCrossplay.Manifest(QVCrossplay.GameYX)?.Get(0) is { } partner && QVCrossplay.Manifest(QVCrossplay.GameVornak)?.Get(0) is { height: > 0 } own ? partner.height / own.height : 1;

    /// <summary>False while the player has none.</summary>
    bool FindBody()
    {
        if (PlayerScript.player?.bodyScript is not { } body || body == null || !body.Owner.IsActive) return false;
        if (body == cachedBody) return true;
        cachedBody = body;
        localParts.Clear();
        QVXCManifest own = QVCrossplay.Manifest(QVCrossplay.GameVornak)!;
        // An unlisted figure gives -1, which becomes the first character. Receivers look this
        // place up in their own manifest.
        localCharIndex = Math.Max(0, own.IndexOf(Path.GetFileName(Settings.GetText("charPrefab"))));
        QVXCCharacter character = own.characters[localCharIndex];
        foreach (SpriteRenderer renderer in body.Owner.GetAllInChildren<SpriteRenderer>(includeInactive: true))
        {
            // Receivers find parts by this hash, so renderers that the manifest doesn't list are
            // left out. Inactive ones stay, since SendPose asks each time whether they show.
            uint hash = QVCrossplay.HashOf(character.key, body.Transform, renderer.Transform);
            if (Array.Exists(character.parts, part => part.hash == hash)) localParts.Add((hash, renderer));
        }
        return true;
    }

    // ---- Out ----

    void SendHello()
    {
        PacketWriter hello = new(64);
        hello.WriteByte((byte)Msg.Hello);
        hello.WriteInt32(Protocol);
        hello.WriteBinaryString(Cut(QVPlazaNicknameDialog.PlazaName(), MostLettersOfName));
        hello.WriteByte(ModePlaza);
        hello.WriteBinaryString(Cut("Vornak" + Environment.OSVersion.Platform, MostLettersOfPlatform));
        server!.Send(hello.ToArray(), DeliveryMethod.ReliableOrdered);
    }

    static string Cut(string text, int most) => text.Length > most ? text[..most] : text;

    internal void SendPose()
    {
        Vector2 torso = cachedBody!.mainTorso.Transform.Position;
        pose.length = 0;
        pose.WriteByte((byte)Msg.PlayerState);
        // With a scale of 1.5, a torso at (2, -1.05) lies (2, 2) from the anchor and goes out as
        // (3, -0.5); TakePose undoes this.
        pose.WriteVector(yxAnchor + (torso - vkAnchor) * scale);
        pose.WriteSingle(0);
        pose.WriteVector(new(scale));
        // Where the number of parts stands. It starts at 1 for the marker and is raised in place,
        // as hidden renderers are skipped on the way; so at most 31 parts of the body fit.
        int count = pose.length;
        pose.WriteByte(1);
        // It says what the others are part of.
        WritePart(QVCrossplay.VornakMarker, (short)localCharIndex, 1, 0, 0, 0, 0, 0);
        foreach ((uint hash, SpriteRenderer renderer) in localParts)
        {
            if (renderer == null || !renderer.IsActive || pose.data[count] == MostParts) continue;
            pose.data[count]++;
            Transform part = renderer.Transform;
            // Distances stay unscaled, since the puppet's root carries the body's size. A part's
            // size contains it, and Apply divides it out: 1 goes out as 1500 and ends as 1.5 /
            // 1.5.
            Vector2 away = part.Position - torso, size = part.WorldScale * scale;
            WritePart(hash, Whole(away.X * 100), Whole(away.Y * 100), Whole(Angles.Wrap180(part.Angle) * 100), Whole(size.X * 1000), Whole(size.Y * 1000),
                (byte)((renderer.FlipX ? 1 : 0) | (renderer.FlipY ? 2 : 0) | 4), Whole(renderer.Order));
        }
        server!.Send(pose.data, 0, pose.length, DeliveryMethod.Unreliable);
    }

    void WritePart(uint hash, short x, short y, short angle, short scaleX, short scaleY, byte flags, short order)
    {
        pose.WriteUInt32(hash);
        pose.WriteInt16(x);
        pose.WriteInt16(y);
        pose.WriteInt16(angle);
        pose.WriteInt16(scaleX);
        pose.WriteInt16(scaleY);
        pose.WriteByte(flags);
        pose.WriteInt16(order);
    }

    /// <summary>
    /// Without the clamp the cast could not hold large values: 400 units make 40000 and go out as
    /// 32767.
    /// </summary>
    static short Whole(float value) => (short)Math.Clamp(MathF.Round(value), short.MinValue, short.MaxValue);

    // ---- In ----

    /// <summary>What makes no sense fails, and is dropped.</summary>
    void Take(PacketReader message)
    {
        switch ((Msg)message.ReadByte())
        {
            case Msg.Welcome: TakeWelcome(message); break;
            case Msg.PlayerStateRelay when isWelcomed: TakePose(message); break;
            case Msg.PlayerLeft: Forget(message.ReadInt32()); break;
            case Msg.Error: status = "QV 광장: " + Cut(message.ReadBinaryString(), 200); break;
            case Msg.Extension:
                // "DAUTH|7" makes 7 the leader; an unreadable number leaves the old one. DSJOIN
                // counts only while this player leads, and then holds until Disconnect.
                string text = message.ReadBinaryString();
                if (text.StartsWith("DAUTH|", StringComparison.Ordinal)) authorityId = int.TryParse(text.AsSpan(6), out int id) ? id : authorityId;
                else if (text.StartsWith("DSJOIN|", StringComparison.Ordinal)) hasJoinedUnderAuthority |= localId == authorityId;
                break;
        }
    }

    void TakeWelcome(PacketReader message)
    {
        int protocol = message.ReadInt32();
        localId = message.ReadInt32();
        message.ReadInt32();
        if (protocol == Protocol && message.ReadByte() == ModePlaza)
        {
            // A server that began anew gives its numbers to others.
            ForgetAll();
            (isWelcomed, candidate, connectedAt, status) = (true, 0, Time.UnscaledNow, "QV 광장 연결됨");
            return;
        }
        // Keeps AdvanceLine from looking up another server. Disconnect clears the peer first, so
        // its end doesn't reach TryNext.
        isRefused = true;
        status = "광장 프로토콜이 다릅니다";
        Disconnect();
    }

    void TakePose(PacketReader message)
    {
        int sender = message.ReadInt32();
        ReadOnlySpan<byte> name = message.ReadBinaryText();
        if (sender == localId) return;
        Vector2 place = message.ReadVector();
        float rotation = message.ReadFinite();
        Vector2 size = message.ReadVector(), amount = Vector2.Abs(size);
        // Mirrored sizes pass by their amount; the lower bound also keeps Apply from dividing by
        // zero.
        if (Math.Min(amount.X, amount.Y) < SmallestBody || Math.Max(amount.X, amount.Y) > LargestBody) return;
        int count = Math.Min((int)message.ReadByte(), MostParts), character = 0;
        bool isOwn = false;
        scratch.Clear();
        for (int i = 0; i < count; i++)
        {
            uint hash = message.ReadUInt32();
            short x = message.ReadInt16();
            Vector2 offset = new Vector2(x, message.ReadInt16()) / 100;
            float angle = message.ReadInt16() / 100f;
            Vector2 partSize = new Vector2(message.ReadInt16(), message.ReadInt16()) / 1000;
            byte flags = message.ReadByte();
            short order = message.ReadInt16();
            // Only the first entry can be the marker, whose x is the character's place; without it
            // the pose is the partner's and takes character 0. All fields are read by now, so a
            // part left out doesn't shift the next.
            if (i == 0 && hash == QVCrossplay.VornakMarker) (isOwn, character) = (true, x);
            else if (offset.Length() < FarthestPart && partSize.Length() < LargestPart) scratch.Add(new(hash, offset, angle, partSize, (flags & 1) != 0, (flags & 2) != 0, (flags & 4) != 0, order));
        }
        if (!isOwn) lastForeignSeen = Time.UnscaledNow;
        if (QVCrossplay.Manifest(isOwn ? QVCrossplay.GameVornak : QVCrossplay.GameYX)?.Get(character) is { } looks && Meet(sender, looks, name, isOwn) is { } guest)
            guest.Puppet.Apply((place - yxAnchor) / scale + vkAnchor, rotation, size / scale, scratch, size);
    }

    Guest? Meet(int id, QVXCCharacter looks, ReadOnlySpan<byte> name, bool isOwn)
    {
        // Manifest keeps what it has read, so an unchanged character is the same object; a
        // different one needs a new puppet.
        if (!guests.TryGetValue(id, out Guest? guest) || guest.Puppet.Character != looks)
        {
            Forget(id);
            if (guests.Count == MostGuests) return null;
            guests[id] = guest = new(new(looks, localParts.Count > 0 ? localParts[0].Renderer : null), MakeText("Name"));
        }
        // Comparing raw bytes spares decoding the name and setting the text again with each pose.
        if (name.SequenceEqual(guest.NameBytes)) return guest;
        guest.NameBytes = name.ToArray();
        guest.Name.Text = (isOwn ? "" : "[Y:X] ") + Cut(System.Text.Encoding.UTF8.GetString(name), MostLettersOfName).ReplaceLineEndings(" ");
        return guest;
    }
}
