using System.Text;

namespace Vornak.Net;

/// <summary>The number that packets carry instead of an object's text id: FNV-1a of its UTF-8 bytes; 0 for no text. Main thread.</summary>
public static class NetworkWireId
{
    const ulong OffsetBasis = 0xcbf29ce484222325, Prime = 0x100000001b3;

    /// <summary>The same objects are asked for with every snapshot.</summary>
    static readonly Dictionary<string, ulong> Cache = [];

    public static ulong FromString(string? value)
    {
        if (string.IsNullOrEmpty(value)) return 0;
        if (Cache.TryGetValue(value, out ulong known)) return known;
        ulong hash = OffsetBasis;
        foreach (byte letter in Encoding.UTF8.GetBytes(value)) hash = (hash ^ letter) * Prime;
        return Cache[value] = hash;
    }
}
