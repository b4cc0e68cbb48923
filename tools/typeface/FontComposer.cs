/*
 * Builds the glyphs of one weight from a GlyphSource and hands them on as a GlyphSet. Compose
 * fixes the order: drawn glyphs, then letters with accents, loose jamo and syllables. The steps
 * share the lists of glyphs, characters and heights, and AddBuilt looks up letters that were
 * stored there before. Jamo outlines are traced once per shape and box, kept in jamoPieces and
 * referred to as parts.
 */
using System.Text;
using Clipper2Lib;

namespace Vornak.Tools.Typeface;

class FontComposer(GlyphSource source, Weight weight)
{
    const int UnknownCharacter = 0xFFFF;
    const double Softening = 1;
    const double HangulSoftening = 0.7;
    const double Overshoot = 0.7;
    const double HangulAdvance = 72;
    const double JamoGrid = 12;
    const int FirstSyllable = 0xAC00;
    const string Initials = "ㄱㄲㄴㄷㄸㄹㅁㅂㅃㅅㅆㅇㅈㅉㅊㅋㅌㅍㅎ";
    const string Vowels = "ㅏㅐㅑㅒㅓㅔㅕㅖㅗㅘㅙㅚㅛㅜㅝㅞㅟㅠㅡㅢㅣ";
    const string Finals = "ㄱㄲㄳㄴㄵㄶㄷㄹㄺㄻㄼㄽㄾㄿㅀㅁㅂㅄㅅㅆㅇㅈㅊㅋㅌㅍㅎ";

    readonly List<Glyph> glyphs = [];
    readonly SortedDictionary<int, Glyph> characters = [];
    readonly Dictionary<Glyph, double> heights = [];
    readonly List<(Glyph Glyph, Silhouette Shape)> kerned = [];
    readonly Dictionary<string, Glyph> jamoPieces = [];

    public GlyphSet Compose()
    {
        foreach (DrawnGlyph drawn in source.Drawn)
            AddDrawn(drawn);
        foreach (BuiltGlyph built in source.Built)
            AddBuilt(built);
        AddLooseJamo();
        AddSyllables();
        // Numbers are given once the list is complete, and the font's tables refer to glyphs by
        // them. The first drawn glyph gets 0, the one a font shows for characters it lacks.
        for (int i = 0; i < glyphs.Count; i++)
            glyphs[i].Index = i;
        return new GlyphSet(glyphs, characters, KernPairs());
    }

    void Add(Glyph glyph, string names, double height)
    {
        glyphs.Add(glyph);
        heights[glyph] = height;
        // One glyph may serve several characters. U+FFFF enters no code, so a glyph named only by
        // it is stored but unmapped; a character named twice makes Add throw.
        foreach (Rune rune in names.EnumerateRunes().Where(r => r.Value != UnknownCharacter))
            characters.Add(rune.Value, glyph);
    }

    void AddDrawn(DrawnGlyph drawn)
    {
        Box box = new(0, 0, drawn.Width * weight.Wide, drawn.Height, weight.Wide, 1);
        Paths64 shape = Stroker.Draw(drawn.Strokes, box, new Pen(weight.Stem, weight.Bar, Overshoot));
        Glyph glyph = new() { Contours = Tracer.Trace(shape, Softening), Advance = Grid.Units(drawn.Width) };
        Add(glyph, drawn.Characters, drawn.Height);
        // A glyph without ink has no silhouette to space by, so it keeps the advance taken from
        // its drawn width.
        if (shape.Count == 0)
            return;
        Silhouette silhouette = new(shape);
        Spacing.Place(glyph, drawn, silhouette, weight);
        if (drawn.Characters.Any(c => char.IsLetter(c) || ".,-’”".Contains(c)))
            kerned.Add((glyph, silhouette));
    }

    /// <summary>
    /// Base and accent must already be in characters, or the lookup throws; a built glyph can
    /// therefore lean on one built before it. Only the first character of each name counts.
    /// </summary>
    void AddBuilt(BuiltGlyph built)
    {
        (Glyph? letter, Glyph? accent) = (characters[built.Base[0]], characters[built.Accent[0]]);
        ((int Left, int Bottom, int Right, int Top) letterBox, (int Left, int Bottom, int Right, int Top) accentBox) = (letter.Bounds(), accent.Bounds());
        // An accent that floats above the baseline is lifted by the difference between capital and
        // small letters when its letter is a capital. One that touches or crosses the baseline
        // stays where it is.
        double raise = accentBox.Bottom > 0 && heights[letter] == Grid.Capital ? Grid.Capital - Grid.Small : 0;
        // Brings the middles of both boxes together: a letter from 0 to 500 and an accent from 100
        // to 300 give a shift of 50, so the accent spans 150 to 350.
        int centred = (letterBox.Left + letterBox.Right - accentBox.Left - accentBox.Right) / 2;
        Part part = new(accent, centred + Grid.Units(built.ShiftX), Grid.Units(raise + built.ShiftY));
        Add(new Glyph { Parts = [new Part(letter), part], Advance = letter.Advance }, built.Characters, heights[letter]);
    }

    List<KernPair> KernPairs()
    {
        // A small letter followed by a capital-height glyph is left out of the pairs, as are pairs
        // whose shift comes out as zero.
        bool IsSmall(Glyph glyph) => heights[glyph] < Grid.Capital;
        IEnumerable<KernPair> pairs = from left in kerned
                    from right in kerned
                    where !IsSmall(left.Glyph) || IsSmall(right.Glyph)
                    select new KernPair(left.Glyph, right.Glyph, Spacing.Kern(left.Glyph, left.Shape, right.Glyph, right.Shape, weight));
        return [.. pairs.Where(p => p.Shift != 0)];
    }

    void AddLooseJamo()
    {
        // Some consonants stand in both Initials and Finals; Distinct keeps them from being added
        // twice, which would throw.
        foreach (char jamo in (Initials + Vowels + Finals).Distinct().Order())
        {
            // Consonants are looked up in the Vowels field too, so a frame with the finals "alone"
            // must list each loose jamo.
            Frame frame = source.Frames.First(f => f.Vowels.Contains(jamo) && f.Finals == "alone");
            List<Part> parts = frame.Boxes.Select(b => new Part(JamoPiece(PartOf(jamo, b.Key), b.Value))).ToList();
            Add(new Glyph { Parts = parts, Advance = Grid.Units(HangulAdvance) }, jamo.ToString(), Grid.Capital);
        }
    }

    /// <summary>Syllables come last and in the order of their code points, which keeps the file small.</summary>
    void AddSyllables()
    {
        // The nesting follows Unicode's order, with "-" for no final. That makes 28 finals per
        // vowel and 588 syllables per initial: 가 is 0xAC00, 각 0xAC01, 개 0xAC1C and 까 0xAE4C.
        IEnumerable<Glyph> syllables = from initial in Initials
                        from vowel in Vowels
                        from final in "-" + Finals
                        select Syllable(initial, vowel, final);
        int code = FirstSyllable;
        // ToList composes the syllables before the first is added. JamoPiece appends new pieces to
        // glyphs meanwhile, and without this they would land between the syllables and break their
        // unbroken run of numbers.
        foreach (Glyph? syllable in syllables.ToList())
            Add(syllable, char.ToString((char)code++), Grid.Capital);
    }

    Glyph Syllable(char initial, char vowel, char final)
    {
        // The first matching frame wins, so a frame with "*" must stand after the more specific
        // ones for the same vowel.
        Frame frame = source.Frames.First(f => f.Vowels.Contains(vowel) && (f.Finals.Contains(final) || f.Finals == "*"));
        IEnumerable<Part> parts = frame.Boxes.Select(b => new Part(JamoPiece(b.Key switch
        {
            "first" => $"{initial}",
            "beside" => $"{initial}'",
            "last" => $"{final}",
            var role => PartOf(vowel, role),
        }, b.Value)));
        return new Glyph { Parts = [.. parts], Advance = Grid.Units(HangulAdvance) };
    }

    Glyph JamoPiece(string jamo, double[] box)
    {
        // The key joins the shape's name, marks included, and its box, so syllables with the same
        // piece in the same place share one glyph.
        string key = jamo + string.Join(',', box);
        if (jamoPieces.TryGetValue(key, out Glyph? known))
            return known;
        Glyph piece = new() { Contours = Tracer.Trace(DrawJamo(jamo, box), HangulSoftening), Advance = Grid.Units(HangulAdvance) };
        glyphs.Add(piece);
        return jamoPieces[key] = piece;
    }

    /// <summary>ㅘ and its like are drawn as a vowel below and a vowel on the right.</summary>
    static string PartOf(char vowel, string role)
    {
        // A simple vowel is doubled so that either half yields the vowel itself. For ㅘ, "below"
        // gives ㅗ, "aside" gives ㅏ' and "tucked" gives ㅏ''; the marks ask for a variant of the
        // shape.
        string parts = vowel switch
        {
            'ㅘ' => "ㅗㅏ",
            'ㅙ' => "ㅗㅐ",
            'ㅚ' => "ㅗㅣ",
            'ㅝ' => "ㅜㅓ",
            'ㅞ' => "ㅜㅔ",
            'ㅟ' => "ㅜㅣ",
            'ㅢ' => "ㅡㅣ",
            _ => $"{vowel}{vowel}",
        };
        return role switch
        {
            "below" => parts[..1],
            "aside" => parts[1..] + "'",
            "tucked" => parts[1..] + "''",
            _ => parts[1..],
        };
    }

    Paths64 DrawJamo(string jamo, double[] place)
    {
        string pair = jamo[0] switch
        {
            'ㄲ' => "ㄱㄱ",
            'ㄸ' => "ㄷㄷ",
            'ㅃ' => "ㅂㅂ",
            'ㅆ' => "ㅅㅅ",
            'ㅉ' => "ㅈㅈ",
            'ㄳ' => "ㄱㅅ",
            'ㄵ' => "ㄴㅈ",
            'ㄶ' => "ㄴㅎ",
            'ㄺ' => "ㄹㄱ",
            'ㄻ' => "ㄹㅁ",
            'ㄼ' => "ㄹㅂ",
            'ㄽ' => "ㄹㅅ",
            'ㄾ' => "ㄹㅌ",
            'ㄿ' => "ㄹㅍ",
            'ㅀ' => "ㄹㅎ",
            'ㅄ' => "ㅂㅅ",
            _ => "",
        };
        if (pair == "")
            return DrawSimpleJamo(jamo, place, 1);
        (double left, double right) = (place[0] - 1.5, place[2] + 1.5);
        // With edges at 10 and 60 the gap is 5 and the middle 35, so the halves span 10 to 32.5
        // and 37.5 to 60.
        double gap = Math.Max(4, (right - left) * 0.1);
        double middle = (left + right) / 2;
        // Two letters side by side get thinner pens, the more so the narrower the room: a stem of
        // 9 in 45 units of width gives 1 / 1.2, about 0.83.
        double lighter = 1 / (1 + weight.HangulStem / (right - left - gap));
        Paths64 shape = DrawSimpleJamo(pair[..1], [left, place[1], middle - gap / 2, place[3]], lighter);
        shape.AddRange(DrawSimpleJamo(pair[1..], [middle + gap / 2, place[1], right, place[3]], lighter));
        return shape;
    }

    Paths64 DrawSimpleJamo(string jamo, double[] place, double scale)
    {
        // A marked variant that the source does not draw falls back to the plain shape.
        if (!source.Jamo.TryGetValue(jamo, out List<Stroke>? strokes))
            strokes = source.Jamo[jamo[..1]];
        (double width, double height) = (place[2] - place[0], place[3] - place[1]);
        Box box = new(place[0], place[1], width, height, width / JamoGrid, height / JamoGrid);
        List<(Node First, Node Second)> runs = strokes.SelectMany(s => s.Nodes.Zip(s.Nodes.Skip(1))).ToList();
        List<(double X, double, double)> uprights = runs.Where(r => r.First.X == r.Second.X).Select(r => (r.First.X, r.First.Y, r.Second.Y)).ToList();
        List<(double Y, double, double)> levels = runs.Where(r => r.First.Y == r.Second.Y).Select(r => (r.First.Y, r.First.X, r.Second.X)).ToList();
        bool isSlanted = runs.Any(r => r.First.X != r.Second.X && r.First.Y != r.Second.Y);
        // Slanted strokes have no single distance to measure, so a fixed share of the width limits
        // the pen instead.
        double stem = Math.Min(weight.HangulStem * scale, isSlanted ? width * 0.42 : WidestPen(uprights, width));
        double bar = Math.Min(weight.HangulBar * scale, WidestPen(levels, height));
        return Stroker.Draw(strokes, box, new Pen(stem, bar, 0));
    }

    /// <summary>The pen that still leaves white between the two closest of these parallel strokes.</summary>
    static double WidestPen(List<(double Place, double From, double To)> strokes, double size)
    {
        const double whiteAndInk = 1.55;
        // Only strokes that overlap along their length can close up on each other; others are
        // ignored. Distances are shares of the grid.
        IEnumerable<double> distances = from a in strokes
                        from b in strokes
                        where a.Place < b.Place
                        where Math.Max(Math.Min(a.From, a.To), Math.Min(b.From, b.To)) < Math.Min(Math.Max(a.From, a.To), Math.Max(b.From, b.To))
                        select (b.Place - a.Place) / JamoGrid;
        double closest = distances.DefaultIfEmpty(double.PositiveInfinity).Min();
        // Solves (size - pen) * closest = 1.55 * pen for the pen. Strokes at 3 and 9 on the grid
        // are 0.5 apart, so a size of 60 allows about 14.6. Without such a pair the size itself is
        // the limit.
        return double.IsInfinity(closest) ? size : size * closest / (whiteAndInk + closest);
    }
}
