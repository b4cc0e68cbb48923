namespace Vornak.Engine.Graphics.Drawing;

/// <summary>Puts renderers in the order in which they are drawn; equals keep theirs.</summary>
static class DrawingOrder
{
    struct Entry
    {
        public ulong Key;
        public Renderer Renderer;
    }

    static Entry[] entries = [], others = [];
    static readonly int[] starts = new int[256];

    public static void Sort(List<Renderer> renderers)
    {
        int count = renderers.Count;
        if (count > entries.Length) (entries, others) = (new Entry[count * 2], new Entry[count * 2]);
        ulong all = 0, common = ulong.MaxValue;
        for (int i = 0; i < count; i++)
        {
            ulong key = KeyOf(renderers[i]);
            entries[i] = new() { Key = key, Renderer = renderers[i] };
            all |= key;
            common &= key;
        }
        // Byte by byte from the last one, skipping those in which all are alike.
        for (int shift = 0; shift < 64; shift += 8)
            if ((byte)(all >> shift) != (byte)(common >> shift)) SortByByte(count, shift);
        for (int i = 0; i < count; i++) renderers[i] = entries[i].Renderer;
    }

    static void SortByByte(int count, int shift)
    {
        Array.Clear(starts);
        for (int i = 0; i < count; i++) starts[(byte)(entries[i].Key >> shift)]++;
        int place = 0;
        for (int i = 0; i < starts.Length; i++) (starts[i], place) = (place, place + starts[i]);
        for (int i = 0; i < count; i++) others[starts[(byte)(entries[i].Key >> shift)]++] = entries[i];
        (entries, others) = (others, entries);
    }

    /// <summary>Two bits of layer, 32 of order, 30 of depth with the far ones first.</summary>
    static ulong KeyOf(Renderer renderer)
    {
        uint order = (uint)renderer.Order ^ 0x80000000;
        uint depth = BitConverter.SingleToUInt32Bits(renderer.Transform.Z + 0f);
        uint nearFirst = depth >> 31 == 0 ? depth | 0x80000000 : ~depth;
        return (ulong)renderer.SortingLayer << 62 | (ulong)order << 30 | ~nearFirst >> 2;
    }
}
