/*
 * Writes a GlyphSet as a TrueType font in memory. ToBytes has one method make each table, then
 * lays out the directory, the padded tables and last the checksum of the whole. The tables refer
 * to glyphs by Index, so the set must be numbered in list order beforehand. Several tables must
 * also agree with each other: the glyph offsets with the format named in Head, and the stored
 * advances with the count in HorizontalHeader.
 */
using System.Buffers.Binary;
using System.Text;

namespace Vornak.Tools.Typeface;

class FontFile(string family, Weight weight, GlyphSet set)
{
    readonly List<Glyph> glyphs = set.Glyphs;

    public int GlyphCount => glyphs.Count;
    public int KernCount => set.Kerning.Count;

    bool IsBold => weight.Name == "Bold";

    public byte[] ToBytes()
    {
        (byte[]? glyf, byte[]? loca) = GlyphData();
        // The directory must be sorted by tag in byte order, which the ordinal comparer gives:
        // "OS/2" stands before "cmap".
        SortedDictionary<string, byte[]> tables = new(StringComparer.Ordinal)
        {
            ["head"] = Head(),
            ["hhea"] = HorizontalHeader(),
            ["maxp"] = Maxima(),
            ["OS/2"] = Os2(),
            ["hmtx"] = Metrics(),
            ["cmap"] = CharacterMap(),
            ["loca"] = loca,
            ["glyf"] = glyf,
            ["name"] = Names(),
            ["post"] = Post(),
        };
        if (set.Kerning.Count > 0)
            tables["kern"] = Kerning();

        BigEndian file = new();
        // The format wants the largest power of two within the number of tables, for binary
        // search. Ten tables give a power of 3, a range of 128 and a rest of 160 - 128 = 32.
        int power = (int)Math.Log2(tables.Count);
        file.U32(0x00010000).U16(tables.Count).U16(16 << power).U16(power).U16(tables.Count * 16 - (16 << power));
        int offset = 12 + 16 * tables.Count;
        foreach ((string? tag, byte[]? data) in tables)
        {
            file.Text(tag).U32(Checksum(data)).U32((uint)offset).U32((uint)data.Length);
            // Rounds up to a multiple of four, as Align does when the data is written below; the
            // two must agree or the offsets go wrong. A table of 54 bytes takes 56, though its
            // entry says 54.
            offset += (data.Length + 3) & ~3;
        }
        int headOffset = 0;
        foreach ((string? tag, byte[]? data) in tables)
        {
            if (tag == "head")
                headOffset = file.Length;
            file.Bytes(data).Align(4);
        }
        byte[] bytes = file.ToArray();
        // The field lies 8 bytes into "head", where Head wrote zero. The sum has to be taken while
        // it is still zero; the subtraction wraps around as the format expects.
        BinaryPrimitives.WriteUInt32BigEndian(bytes.AsSpan(headOffset + 8), 0xB1B0AFBA - Checksum(bytes));
        return bytes;
    }

    static uint Checksum(byte[] data)
    {
        uint sum = 0u;
        // Adds big-endian words of four bytes and counts missing bytes as zero, so data gives the
        // same sum with or without its padding: 1, 2, 3, 4, 5 gives 0x01020304 + 0x05000000.
        for (int i = 0; i < data.Length; i += 4)
            for (int j = 0; j < 4; j++)
                sum += (i + j < data.Length ? data[i + j] : 0u) << (24 - 8 * j);
        return sum;
    }

    (byte[] Glyf, byte[] Loca) GlyphData()
    {
        (BigEndian? data, BigEndian? offsets) = (new BigEndian(), new BigEndian());
        foreach (Glyph glyph in glyphs)
        {
            offsets.U32((uint)data.Length);
            WriteGlyph(data, glyph);
            data.Align(4);
        }
        // One offset more than there are glyphs, because a glyph's length is the distance to the
        // next offset. A glyph without ink writes nothing, so its two offsets are equal.
        offsets.U32((uint)data.Length);
        return (data.ToArray(), offsets.ToArray());
    }

    static void WriteGlyph(BigEndian data, Glyph glyph)
    {
        if (glyph.Contours.Count == 0 && glyph.Parts.Count == 0)
            return;
        (int left, int bottom, int right, int top) = glyph.Bounds();
        // A contour count of -1 marks a glyph made of parts. When there are parts, the glyph's own
        // contours are not written.
        data.I16(glyph.Parts.Count > 0 ? -1 : glyph.Contours.Count).I16(left).I16(bottom).I16(right).I16(top);
        if (glyph.Parts.Count > 0)
            WriteParts(data, glyph.Parts);
        else
            WriteContours(data, glyph.Contours);
    }

    static void WriteParts(BigEndian data, List<Part> parts)
    {
        const int wordOffsets = 1, offsets = 2, more = 0x20;
        for (int i = 0; i < parts.Count; i++)
        {
            (Glyph? glyph, int x, int y) = parts[i];
            // Offsets that both fit a signed byte take two bytes instead of four. Syllables are
            // many, so this counts.
            bool isShort = x is >= -128 and <= 127 && y is >= -128 and <= 127;
            data.U16(offsets | (isShort ? 0 : wordOffsets) | (i < parts.Count - 1 ? more : 0)).U16(glyph.Index);
            if (isShort)
                data.U8(x & 0xFF).U8(y & 0xFF);
            else
                data.I16(x).I16(y);
        }
    }

    static void WriteContours(BigEndian data, List<List<OutlinePoint>> contours)
    {
        const int onCurve = 1, shortX = 2, shortY = 4, repeat = 8, sameOrPositiveX = 16, sameOrPositiveY = 32;
        (List<int>? flags, BigEndian? xs, BigEndian? ys) = (new List<int>(), new BigEndian(), new BigEndian());
        (int lastX, int lastY, int end) = (0, 0, -1);
        // The format stores the number of each contour's last point, hence the start at -1:
        // contours of 4 and 3 points give 3 and 6.
        foreach (List<OutlinePoint> contour in contours)
            data.U16(end += contour.Count);
        // The length of the hinting instructions: there are none.
        data.U16(0);
        // Coordinates are stored as steps from the previous point, beginning at 0, 0 and carrying
        // on from one contour to the next.
        foreach (OutlinePoint point in contours.SelectMany(c => c))
        {
            int flag = point.OnCurve ? onCurve : 0;
            flag |= Step(xs, point.X - lastX, shortX, sameOrPositiveX) | Step(ys, point.Y - lastY, shortY, sameOrPositiveY);
            (lastX, lastY) = (point.X, point.Y);
            flags.Add(flag);
        }
        for (int i = 0; i < flags.Count;)
        {
            int run = 1;
            while (i + run < flags.Count && flags[i + run] == flags[i] && run < 256)
                run++;
            // A repeated flag costs two bytes, so it pays only from three equal flags on. Five
            // equal flags become the flag with the repeat bit and a 4; the count must fit a byte,
            // which limits a run to 256.
            if (run > 2)
                data.U8(flags[i] | repeat).U8(run - 1);
            else
                for (int j = 0; j < run; j++)
                    data.U8(flags[i]);
            i += run;
        }
        data.Bytes(xs.ToArray()).Bytes(ys.ToArray());

        // Writes one step and returns its flag bits. Zero writes no bytes; up to 255 takes one
        // byte with the sign in the flag, so 20 and -20 both write 20; larger steps take two
        // signed bytes and no bits.
        static int Step(BigEndian steps, int delta, int isShort, int sameOrPositive)
        {
            if (delta == 0)
                return sameOrPositive;
            if (Math.Abs(delta) > 255)
            {
                steps.I16(delta);
                return 0;
            }
            steps.U8(Math.Abs(delta));
            return isShort | (delta > 0 ? sameOrPositive : 0);
        }
    }

    byte[] Head()
    {
        List<(int Left, int Bottom, int Right, int Top)> all = glyphs.Select(g => g.Bounds()).ToList();
        // The third number is the checksum field that ToBytes fills in afterwards. The 1 near the
        // end announces 32-bit glyph offsets, which is how GlyphData writes them.
        return new BigEndian().U32(0x00010000).U32(0x00010000).U32(0).U32(0x5F0F3CF5).U16(0x000B).U16(Grid.UnitsPerEm)
            .U32(0).U32(0xE0000000).U32(0).U32(0xE0000000)
            .I16(all.Min(b => b.Left)).I16(all.Min(b => b.Bottom)).I16(all.Max(b => b.Right)).I16(all.Max(b => b.Top))
            .U16(IsBold ? 1 : 0).U16(8).I16(2).I16(1).I16(0).ToArray();
    }

    /// <summary>The syllables stand last and share one advance, which is stored once.</summary>
    int AdvanceCount => glyphs.FindLastIndex(g => g.Advance != glyphs[^1].Advance) + 2;

    byte[] HorizontalHeader()
    {
        // Glyphs without ink are left out, since their empty box would distort the smallest
        // bearings.
        List<(int Advance, (int Left, int Bottom, int Right, int Top) Box)> inked = glyphs.Where(g => g.Contours.Count + g.Parts.Count > 0).Select(g => (g.Advance, Box: g.Bounds())).ToList();
        return new BigEndian().U32(0x00010000).I16(Grid.Units(Grid.Ascent)).I16(Grid.Units(Grid.Descent)).I16(Grid.Units(Grid.LineGap))
            .U16(glyphs.Max(g => g.Advance)).I16(inked.Min(g => g.Box.Left)).I16(inked.Min(g => g.Advance - g.Box.Right)).I16(inked.Max(g => g.Box.Right))
            .I16(1).I16(0).I16(0).U32(0).U32(0).I16(0).U16(AdvanceCount).ToArray();
    }

    byte[] Metrics()
    {
        BigEndian data = new();
        for (int i = 0; i < glyphs.Count; i++)
        {
            // Glyphs beyond the count reuse the last stored advance and write only their left
            // bearing. Advances 50, 60, 72, 72, 72 give a count of 3, so 72 is written once.
            if (i < AdvanceCount)
                data.U16(glyphs[i].Advance);
            data.I16(glyphs[i].Bounds().Left);
        }
        return data.ToArray();
    }

    byte[] Maxima()
    {
        // Parts are counted through to their outlines, however deeply they nest.
        static int Points(Glyph g) => g.Contours.Sum(c => c.Count) + g.Parts.Sum(p => Points(p.Glyph));
        static int Contours(Glyph g) => g.Contours.Count + g.Parts.Sum(p => Contours(p.Glyph));
        (List<Glyph>? simple, List<Glyph>? composite) = (glyphs.Where(g => g.Parts.Count == 0).ToList(), glyphs.Where(g => g.Parts.Count > 0).ToList());
        // Max throws on an empty list, so the set needs at least one simple and one composite
        // glyph.
        return new BigEndian().U32(0x00010000).U16(glyphs.Count).U16(simple.Max(Points)).U16(simple.Max(Contours))
            .U16(composite.Max(Points)).U16(composite.Max(Contours)).U16(1).U16(0).U16(0).U16(0).U16(0).U16(0).U16(0)
            .U16(composite.Max(g => g.Parts.Count)).U16(1).ToArray();
    }

    byte[] Os2()
    {
        int average = (int)glyphs.Where(g => g.Advance > 0).Average(g => g.Advance);
        int em = Grid.UnitsPerEm;
        (int lowest, int highest) = (glyphs.Min(g => g.Bounds().Bottom), glyphs.Max(g => g.Bounds().Top));
        // The sorted keys give the lowest and highest character; the field has 16 bits, so the
        // highest is capped at 0xFFFF. The lowest edge is negated because the last of these
        // heights is a distance below the baseline.
        return new BigEndian().U16(4).I16(average).U16(IsBold ? 700 : 400).U16(5).U16(0)
            .I16(em * 65 / 100).I16(em * 60 / 100).I16(0).I16(em * 8 / 100).I16(em * 65 / 100).I16(em * 60 / 100).I16(0).I16(em * 35 / 100)
            .I16(Grid.Units(5)).I16(Grid.Units(20)).I16(0)
            .Bytes([2, 0, (byte)(IsBold ? 8 : 5), 6, 0, 0, 0, 0, 0, 0])
            .U32(0x80000207).U32(0x01102060).U32(0).U32(0).Text("VRNK")
            .U16(IsBold ? 0x20 : 0x40).U16(set.Characters.Keys.First()).U16(Math.Min(0xFFFF, set.Characters.Keys.Last()))
            .I16(Grid.Units(Grid.Ascent)).I16(Grid.Units(Grid.Descent)).I16(Grid.Units(Grid.LineGap)).U16(highest).U16(-lowest)
            .U32(0x00080005).U32(0).I16(Grid.Units(Grid.Small)).I16(Grid.Units(Grid.Capital)).U16(0).U16(32).U16(0).ToArray();
    }

    byte[] CharacterMap()
    {
        List<(int First, int Last, int Glyph)> runs = new();
        foreach ((int code, Glyph? glyph) in set.Characters)
        {
            // A run grows only while codes and glyph numbers both rise by one. Codes 65 and 66
            // with glyphs 10 and 11 form one run; code 67 with glyph 20 starts another. This needs
            // the characters in sorted order.
            if (runs.Count > 0 && runs[^1] is var (first, last, start) && code == last + 1 && glyph.Index == start + code - first)
                runs[^1] = (first, code, start);
            else
                runs.Add((code, code, glyph.Index));
        }
        // Format 4 knows only 16-bit codes and must end with a segment for 0xFFFF. Runs that reach
        // beyond are left to format 12.
        List<(int First, int Last, int Glyph)> basic = runs.Where(r => r.Last < 0xFFFF).Append((First: 0xFFFF, Last: 0xFFFF, Glyph: 0)).ToList();
        int power = (int)Math.Log2(basic.Count);
        BigEndian format4 = new BigEndian().U16(4).U16(16 + 8 * basic.Count).U16(0).U16(basic.Count * 2).U16(2 << power).U16(power).U16(basic.Count * 2 - (2 << power));
        basic.ForEach(r => format4.U16(r.Last));
        format4.U16(0);
        basic.ForEach(r => format4.U16(r.First));
        // Readers add this number to the code and keep 16 bits. A run from 0xAC00 at glyph 500
        // stores 22004, as 44032 + 22004 - 65536 = 500. The 1 for 0xFFFF leads to glyph 0 in the
        // same way.
        basic.ForEach(r => format4.U16(r.First == 0xFFFF ? 1 : (r.Glyph - r.First) & 0xFFFF));
        basic.ForEach(_ => format4.U16(0));
        BigEndian format12 = new BigEndian().U16(12).U16(0).U32((uint)(16 + 12 * runs.Count)).U32(0).U32((uint)runs.Count);
        runs.ForEach(r => format12.U32((uint)r.First).U32((uint)r.Last).U32((uint)r.Glyph));

        // The size of the table's head with its three records. The first two share the format 4
        // data right behind it; the third points past that to format 12.
        const int header = 4 + 3 * 8;
        (byte[]? unicode, byte[]? full) = (format4.ToArray(), format12.ToArray());
        return new BigEndian().U16(0).U16(3)
            .U16(0).U16(3).U32(header)
            .U16(3).U16(1).U32(header)
            .U16(3).U16(10).U32((uint)(header + unicode.Length))
            .Bytes(unicode).Bytes(full).ToArray();
    }

    byte[] Kerning()
    {
        // Readers search the pairs by left and then right glyph number, so they must be sorted
        // that way. ToBytes calls this only with pairs present, as the logarithm needs a count
        // above zero.
        List<KernPair> pairs = set.Kerning.OrderBy(k => k.Left.Index).ThenBy(k => k.Right.Index).ToList();
        int power = (int)Math.Log2(pairs.Count);
        BigEndian data = new BigEndian().U16(0).U16(1).U16(0).U16(14 + 6 * pairs.Count).U16(1)
            .U16(pairs.Count).U16(6 << power).U16(power).U16(pairs.Count * 6 - (6 << power));
        pairs.ForEach(k => data.U16(k.Left.Index).U16(k.Right.Index).I16(k.Shift));
        return data.ToArray();
    }

    byte[] Names()
    {
        (int Id, string Text)[] names = new (int Id, string Text)[]
        {
            (1, family), (2, weight.Name), (3, $"{family} {weight.Name} 1.0"), (4, $"{family} {weight.Name}"), (5, "Version 1.0"), (6, $"{family}-{weight.Name}"),
        };
        (BigEndian? records, BigEndian? texts) = (new BigEndian().U16(0).U16(names.Length).U16(6 + 12 * names.Length), new BigEndian());
        foreach ((int id, string? text) in names)
        {
            byte[] bytes = Encoding.BigEndianUnicode.GetBytes(text);
            // The offset counts from the start of the texts, so it must be taken before this text
            // is appended.
            records.U16(3).U16(1).U16(0x409).U16(id).U16(bytes.Length).U16(texts.Length);
            texts.Bytes(bytes);
        }
        return records.Bytes(texts.ToArray()).ToArray();
    }

    /// <summary>
    /// Version 3 of this table stores no glyph names.
    /// </summary>
    static byte[] Post() => new BigEndian().U32(0x00030000).U32(0).I16(Grid.Units(-8)).I16(Grid.Units(5)).U32(0).U32(0).U32(0).U32(0).U32(0).ToArray();
}
