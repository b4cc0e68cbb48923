/*
 * Reads character mappings, outlines, advance widths and kerning straight from the bytes of a
 * font. The constructor indexes the tables by tag and notes where the character map and the
 * kerning pairs begin; later calls look up what they need from there without caching glyphs. A
 * caller turns a character into a glyph number with GlyphOf and passes that number to AdvanceOf,
 * KerningOf or AddShape. AddShape decodes plain contours into the given shape, or calls itself for
 * the parts of a compound glyph, with a matrix that carries the scale from font units to the em.
 */
using System.Buffers.Binary;
using System.Numerics;

namespace Vornak.Engine.Interface;

/// <summary>
/// The outlines and measures in a TrueType file. All lengths are shares of the em, y upwards from the baseline.
/// </summary>
sealed class FontFile
{
    readonly byte[] data;
    readonly Dictionary<string, int> tables = [];
    /// <summary>
    /// The first, third and fifth fields differ in kind: characters and kerning are byte positions
    /// in data, while kernPairs and advances are counts of entries.
    /// </summary>
    readonly int characters, characterFormat, kerning, kernPairs, advances;
    readonly float toEm;
    readonly bool hasLongOffsets;

    public readonly float Ascent, Descent;

    /// <summary>Height of a capital H.</summary>
    public readonly float CapitalHeight;

    public FontFile(byte[] data)
    {
        // Set before anything else, because U16, I16 and U32 read through this field. The array is
        // kept, not copied, so it must not change afterwards.
        this.data = data;
        try
        {
            int count = U16(4);
            // The directory starts at byte 12 with 16 bytes per table: the tag comes first, the
            // table's position 8 bytes later.
            for (int i = 0; i < count; i++)
                tables[System.Text.Encoding.ASCII.GetString(data, 12 + 16 * i, 4)] = (int)U32(12 + 16 * i + 8);
            int head = Table("head"), header = Table("hhea");
            toEm = 1f / U16(head + 18);
            hasLongOffsets = U16(head + 50) != 0;
            Ascent = I16(header + 4) * toEm;
            // The file stores the descent below the baseline as a negative number, so the sign is
            // turned: -200 of 1000 units becomes 0.2.
            Descent = -I16(header + 6) * toEm;
            advances = U16(header + 34);
            (characters, characterFormat) = FindCharacters(Table("cmap"));
            (kerning, kernPairs) = FindKerning();
            // Comes last, since it needs the character map, toEm and the offset format.
            CapitalHeight = TopOf(GlyphOf('H'));
        }
        catch (Exception error) when (error is IndexOutOfRangeException or ArgumentOutOfRangeException)
        {
            throw new InvalidDataException("This is no TrueType font.", error);
        }
    }

    /// <summary>0 for a character that the font does not have.</summary>
    public int GlyphOf(int character) => characterFormat == 12 ? FindInGroups(character) : FindInSegments(character);

    /// <summary>
    /// Glyphs past the last full entry share its advance. With 3 advances, glyph 7 reads entry 2,
    /// at byte 8 of the table.
    /// </summary>
    public float AdvanceOf(int glyph) => U16(Table("hmtx") + 4 * Math.Min(glyph, advances - 1)) * toEm;

    /// <summary>How much further right the second glyph stands after the first one, mostly below 0.</summary>
    public float KerningOf(int first, int second)
    {
        // Both glyphs form one number in the order by which the pairs are sorted, which the binary
        // search relies on: 1 and 2 give 65538.
        long wanted = (uint)first << 16 | (uint)second;
        int low = 0, high = kernPairs - 1;
        while (low <= high)
        {
            int middle = (low + high) / 2;
            long pair = U32(kerning + 6 * middle);
            if (pair == wanted) return I16(kerning + 6 * middle + 4) * toEm;
            if (pair < wanted) low = middle + 1;
            else high = middle - 1;
        }
        return 0;
    }

    /// <summary>Adds the closed curves of a glyph: on-curve points, and control points of quadratic curves between them.</summary>
    public void AddShape(int glyph, GlyphShape shape) => AddShape(glyph, shape, Matrix3x2.CreateScale(toEm), depth: 0);

    /// <summary>
    /// Depth counts the nesting of compound glyphs; parts deeper than 5 are skipped, which also
    /// ends a glyph that contains itself.
    /// </summary>
    void AddShape(int glyph, GlyphShape shape, Matrix3x2 placement, int depth)
    {
        if (DataOf(glyph) is not { } at || depth > 5) return;
        int contours = I16(at);
        if (contours < 0) AddParts(at + 10, shape, placement, depth);
        else AddContours(at + 10, contours, shape, placement);
    }

    void AddParts(int at, GlyphShape shape, Matrix3x2 placement, int depth)
    {
        const int wordOffsets = 1, isOffset = 2, oneScale = 8, more = 0x20, twoScales = 0x40, fourScales = 0x80;
        int flags;
        do
        {
            flags = U16(at);
            int glyph = U16(at + 2);
            at += 4;
            bool words = (flags & wordOffsets) != 0;
            Vector2 offset = words ? new(I16(at), I16(at + 2)) : new((sbyte)data[at], (sbyte)data[at + 1]);
            at += words ? 4 : 2;
            // Without this flag the two numbers are not a distance but point numbers, so the part
            // stays at the origin.
            if ((flags & isOffset) == 0) offset = default;
            Matrix3x2 part = Matrix3x2.Identity;
            if ((flags & oneScale) != 0) { part.M11 = part.M22 = Scale(at); at += 2; }
            else if ((flags & twoScales) != 0) { (part.M11, part.M22) = (Scale(at), Scale(at + 2)); at += 4; }
            else if ((flags & fourScales) != 0)
            {
                (part.M11, part.M12, part.M21, part.M22) = (Scale(at), Scale(at + 2), Scale(at + 4), Scale(at + 6));
                at += 8;
            }
            part.Translation = offset;
            // The part's own matrix applies first, then that of the enclosing glyph, which already
            // holds the scale to the em.
            AddShape(glyph, shape, part * placement, depth + 1);
        } while ((flags & more) != 0);
    }

    void AddContours(int at, int contours, GlyphShape shape, Matrix3x2 placement)
    {
        const int shortX = 2, shortY = 4, repeated = 8, sameOrPositiveX = 16, sameOrPositiveY = 32;
        // Each contour stores the number of its last point, so the last contour gives the count:
        // ends 3 and 7 mean 8 points.
        int points = contours == 0 ? 0 : U16(at + 2 * (contours - 1)) + 1;
        // Skips the contour ends, the two-byte length of the instructions and the instructions
        // themselves.
        int flagsAt = at + 2 * contours + 2 + U16(at + 2 * contours);
        Span<byte> flags = points <= 512 ? stackalloc byte[points] : new byte[points];
        for (int i = 0; i < points;)
        {
            byte flag = data[flagsAt++];
            int run = (flag & repeated) != 0 ? data[flagsAt++] + 1 : 1;
            while (run-- > 0 && i < points) flags[i++] = flag;
        }
        int xs = flagsAt, ys = xs;
        // All x steps lie before all y steps, so the x bytes must be added up to find where y
        // begins: one for a short step, none for a repeated coordinate, otherwise two.
        foreach (byte flag in flags) ys += (flag & shortX) != 0 ? 1 : (flag & sameOrPositiveX) != 0 ? 0 : 2;

        // Declared outside the loop because coordinates are steps from the previous point, even
        // across contours.
        int x = 0, y = 0, point = 0;
        for (int contour = 0; contour < contours; contour++)
        {
            int end = U16(at + 2 * contour);
            shape.Begin();
            for (; point <= end; point++)
            {
                x += Step(flags[point], shortX, sameOrPositiveX, ref xs);
                y += Step(flags[point], shortY, sameOrPositiveY, ref ys);
                shape.Add(Vector2.Transform(new(x, y), placement), (flags[point] & 1) != 0);
            }
        }
    }

    int Step(byte flag, int isShort, int sameOrPositive, ref int at)
    {
        // In a short step the second flag is the sign of the byte; in a long one it means that the
        // coordinate stays.
        if ((flag & isShort) != 0) return (flag & sameOrPositive) != 0 ? data[at++] : -data[at++];
        if ((flag & sameOrPositive) != 0) return 0;
        at += 2;
        return I16(at - 2);
    }

    /// <summary>Null for a glyph without ink.</summary>
    int? DataOf(int glyph)
    {
        int places = Table("loca");
        // Short offsets are stored halved. A glyph ends where the next begins, so equal offsets
        // mean no ink.
        long from = hasLongOffsets ? U32(places + 4 * glyph) : 2 * U16(places + 2 * glyph);
        long to = hasLongOffsets ? U32(places + 4 * glyph + 4) : 2 * U16(places + 2 * glyph + 2);
        return to > from ? Table("glyf") + (int)from : null;
    }

    float TopOf(int glyph) => DataOf(glyph) is { } at ? I16(at + 8) * toEm : Ascent;

    // ---- Characters and pairs ----

    (int, int) FindCharacters(int table)
    {
        (int At, int Format) best = default;
        for (int i = 0; i < U16(table + 2); i++)
        {
            int at = table + (int)U32(table + 4 + 8 * i + 4), format = U16(at);
            // Format 12 wins over 4, as it also reaches characters above 65535.
            if (format is 4 or 12 && format > best.Format) best = (at, format);
        }
        return best.Format > 0 ? best : throw new InvalidDataException("The font has no Unicode characters.");
    }

    int FindInGroups(int character)
    {
        int low = 0, high = (int)U32(characters + 12) - 1;
        while (low <= high)
        {
            int middle = (low + high) / 2, group = characters + 16 + 12 * middle;
            // A group holds its first character, last character and first glyph. If 65 to 90 start
            // at glyph 36, character 67 gives 38.
            if (character < U32(group)) high = middle - 1;
            else if (character > U32(group + 4)) low = middle + 1;
            else return (int)(U32(group + 8) + character - U32(group));
        }
        return 0;
    }

    int FindInSegments(int character)
    {
        // Four arrays of equal length follow each other, with two spare bytes after the ends;
        // twice is their length in bytes.
        int twice = U16(characters + 6), ends = characters + 14, starts = ends + twice + 2, shifts = starts + twice, ranges = shifts + twice;
        for (int i = 0; i < twice; i += 2)
        {
            // Ends ascend, so the first segment that ends at or after the character is the only
            // one that can hold it.
            if (character > U16(ends + i)) continue;
            if (character < U16(starts + i)) return 0;
            int range = U16(ranges + i);
            // A range other than 0 is a distance in bytes from its own place in the array to the
            // segment's glyph numbers.
            int glyph = range == 0 ? character : U16(ranges + i + range + 2 * (character - U16(starts + i)));
            // The sum is taken first and then wraps at 65536: character 65 with shift 65507 gives
            // glyph 36.
            return glyph == 0 ? 0 : glyph + U16(shifts + i) & 0xFFFF;
        }
        return 0;
    }

    (int, int) FindKerning()
    {
        const int horizontalPairs = 1;
        // Only the first subtable is looked at. The default leaves kernPairs at 0, so KerningOf
        // returns 0 without reading.
        if (!tables.TryGetValue("kern", out int table) || U16(table + 2) == 0 || U16(table + 8) != horizontalPairs) return default;
        return (table + 18, U16(table + 10));
    }

    int Table(string tag) =>
        tables.TryGetValue(tag, out int at) ? at : throw new InvalidDataException($"The font has no table \"{tag}\".");

    int U16(int at) => BinaryPrimitives.ReadUInt16BigEndian(data.AsSpan(at));
    int I16(int at) => BinaryPrimitives.ReadInt16BigEndian(data.AsSpan(at));
    uint U32(int at) => BinaryPrimitives.ReadUInt32BigEndian(data.AsSpan(at));
    /// <summary>
    /// Scales are fixed-point numbers with 14 binary places: 8192 is 0.5.
    /// </summary>
    float Scale(int at) => I16(at) / 16384f;
}
