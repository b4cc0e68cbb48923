using System.Buffers.Binary;

namespace Vornak.Engine.Audio;

/// <summary>Size of an OGG Vorbis file, read from its first and its last page.</summary>
readonly record struct OggInfo(int Frames, int Channels, int Rate)
{
    const int LargestPage = 65307, HeaderLength = 58;

    static ReadOnlySpan<byte> PageStart => "OggS"u8;
    static ReadOnlySpan<byte> VorbisStart => "\x01vorbis"u8;

    public static OggInfo Read(Stream stream)
    {
        Span<byte> header = stackalloc byte[HeaderLength];
        if (stream.ReadAtLeast(header, HeaderLength, throwOnEndOfStream: false) < HeaderLength
            || !header.StartsWith(PageStart) || !header[28..].StartsWith(VorbisStart))
            throw new InvalidDataException("not an OGG Vorbis file");
        int channels = header[39], rate = BinaryPrimitives.ReadInt32LittleEndian(header[40..]);

        stream.Seek(-Math.Min(stream.Length, LargestPage), SeekOrigin.End);
        byte[] end = new byte[LargestPage];
        ReadOnlySpan<byte> read = end.AsSpan(0, stream.ReadAtLeast(end, LargestPage, throwOnEndOfStream: false));
        // The last page says how many frames end on it, counted from the start of the stream.
        long frames = BinaryPrimitives.ReadInt64LittleEndian(read[(read.LastIndexOf(PageStart) + 6)..]);
        if (channels is not (1 or 2) || rate <= 0 || frames is <= 0 or > int.MaxValue / 2)
            throw new InvalidDataException($"{channels} channels, {rate} Hz, {frames} samples cannot be played");
        return new((int)frames, channels, rate);
    }
}
