/*
 * Carries one sprayed picture with its owner, place, size and turn. Write and Read must keep the
 * same order of fields. Read checks only the picture's length; ranges and the picture's form are
 * left to IsValid, which the receiver has to ask.
 */
namespace Vornak.Online;

/// <summary>A picture that somebody has sprayed onto the level.</summary>
/// <param name="Id">Drawn by its owner, never 0.</param>
/// <param name="Rotation">Degrees.</param>
/// <param name="Image">See <see cref="GraffitiImage"/>.</param>
public readonly record struct GraffitiPacket(int SceneEpoch, ushort OwnerId, uint Id, Vector2 Place, float Scale, float Rotation, byte[] Image) : IGamePacket
{
    /// <summary>
    /// The bytes before the picture: 4 for the epoch, 2 and 4 for the ids, 16 for four floats and 4
    /// for the length.
    /// </summary>
    const int Head = 30;
    const float Farthest = 100_000;

    public const int Least = Head + GraffitiImage.LeastBytes, Most = Head + GraffitiImage.MostBytes;
    public const float LeastScale = 0.1f, MostScale = 5;

    public PacketType Type => PacketType.Graffiti;
    public DeliverySettings Settings => new(Reliable: true, Replaceable: false, Priority: false, Compress: true);

    /// <summary>
    /// NaN fails these comparisons, so it is refused along with numbers out of range.
    /// </summary>
    public bool IsValid => OwnerId != 0 && Id != 0 && MathF.Abs(Place.X) <= Farthest && MathF.Abs(Place.Y) <= Farthest
        && Scale is >= LeastScale and <= MostScale && Rotation is >= -360 and <= 360 && GraffitiImage.IsValid(Image);

    public void Write(ref PacketWriter writer)
    {
        writer.WriteInt32(SceneEpoch);
        writer.WriteUInt16(OwnerId);
        writer.WriteUInt32(Id);
        writer.WriteSingle(Place.X);
        writer.WriteSingle(Place.Y);
        writer.WriteSingle(Scale);
        writer.WriteSingle(Rotation);
        writer.WriteInt32(Image.Length);
        writer.WriteBytes(Image);
    }

    public static GraffitiPacket Read(ref PacketReader reader)
    {
        GraffitiPacket read = new(reader.ReadInt32(), reader.ReadUInt16(), reader.ReadUInt32(), reader.ReadVector(), reader.ReadSingle(), reader.ReadSingle(), []);
        int length = reader.ReadInt32();
        // The picture is read only once its stated length matches what is left, so neither a cut
        // nor a padded packet gets through.
        return length == reader.Remaining ? read with { Image = reader.ReadRemainingBytes() } : throw new InvalidDataException("A picture of another length than it says.");
    }
}
