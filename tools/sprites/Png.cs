using System.Buffers.Binary;

namespace Vornak.Tools.Sprites;

static class Png
{
    /// <summary>Width and height stand at a fixed place behind the signature.</summary>
    public static (int Width, int Height) SizeOf(string path)
    {
        Span<byte> head = stackalloc byte[24];
        using FileStream file = File.OpenRead(path);
        file.ReadExactly(head);
        return (BinaryPrimitives.ReadInt32BigEndian(head[16..]), BinaryPrimitives.ReadInt32BigEndian(head[20..]));
    }
}
