/*
 * Reads the text that describes the typeface, one entry per line, into lists of weights, drawn
 * glyphs, built glyphs, jamo shapes and frames. Read skips blank lines and comments and passes the
 * words of each other line to ReadLine, which picks the kind of entry. Strokes and ReadNode then
 * parse the small language for shapes that drawn glyphs and jamo share. File order is kept in the
 * lists, and FontComposer depends on it.
 */
using System.Globalization;

namespace Vornak.Tools.Typeface;

record Weight(string Name, double Stem, double Bar, double Wide, double Gap, double HangulStem, double HangulBar);

/// <summary>A corner or an end of a stroke. Radius 0 is a sharp corner. Cut: h level, v upright, n square to the stroke, blank as fits.</summary>
record Node(double X, double Y, double Radius, char Cut);

/// <summary>A single node is a dot; a filled stroke is the area between its nodes.</summary>
record Stroke(List<Node> Nodes, bool Closed, bool Filled, double Scale, bool ThinStart, bool ThinEnd);

record DrawnGlyph(string Characters, double Width, double Height, double? Advance, (double Left, double Right)? Bearings, List<Stroke> Strokes);

record BuiltGlyph(string Characters, string Base, string Accent, double ShiftX, double ShiftY);

record Frame(string Vowels, string Finals, Dictionary<string, double[]> Boxes);

class GlyphSource
{
    const double DefaultRadius = 17;

    public List<Weight> Weights { get; } = [];
    public List<DrawnGlyph> Drawn { get; } = [];
    public List<BuiltGlyph> Built { get; } = [];
    public Dictionary<string, List<Stroke>> Jamo { get; } = [];
    public List<Frame> Frames { get; } = [];

    public static GlyphSource Read(string path)
    {
        GlyphSource source = new();
        int number = 0;
        foreach (string raw in File.ReadLines(path))
        {
            // Skipped lines are counted as well, so the number in an error message matches the
            // file.
            number++;
            string line = raw.Trim();
            if (line.Length == 0 || line.StartsWith("//"))
                continue;
            // Bad numbers, missing words and names given twice surface as these exceptions; they
            // are thrown again with the path and line.
            try
            {
                source.ReadLine(line.Split(' ', StringSplitOptions.RemoveEmptyEntries));
            }
            catch (Exception error) when (error is FormatException or IndexOutOfRangeException or ArgumentException)
            {
                throw new FormatException($"{path}, line {number}: {error.Message}");
            }
        }
        return source;
    }

    /// <summary>
    /// The keywords are tested first, so a glyph's line cannot begin with one of them. A built
    /// glyph has "=" as its second word, its base third and its accent fifth; the word between
    /// those two is not read, and the shifts are optional.
    /// </summary>
    void ReadLine(string[] words)
    {
        if (words[0] == "weight")
            Weights.Add(ReadWeight(words));
        else if (words[0] == "frame")
            Frames.Add(new Frame(words[1], words[2], Boxes(words[3..])));
        else if (words[0] == "jamo")
            Jamo.Add(words[1], Strokes(words[2..]));
        else if (words[1] == "=")
            Built.Add(new BuiltGlyph(Characters(words[0]), words[2], words[4], words.Length > 5 ? Number(words[5]) : 0, words.Length > 6 ? Number(words[6]) : 0));
        else
            Drawn.Add(ReadDrawn(words));
    }

    static Weight ReadWeight(string[] words)
    {
        // Takes the word after the name, so the values may come in any order. For a missing name
        // the index is -1, the word "weight" itself is parsed, and that fails as a bad number.
        double Value(string name) => Number(words[Array.IndexOf(words, name) + 1]);
        return new Weight(words[1], Value("stem"), Value("bar"), Value("wide"), Value("gap"), Value("hangul-stem"), Value("hangul-bar"));
    }

    static Dictionary<string, double[]> Boxes(string[] words)
    {
        Dictionary<string, double[]> boxes = new();
        // Words come in pairs, a role and its numbers joined by commas. A role without numbers or
        // given twice throws, which Read reports.
        for (int i = 0; i < words.Length; i += 2)
            boxes.Add(words[i], [.. words[i + 1].Split(',').Select(Number)]);
        return boxes;
    }

    static DrawnGlyph ReadDrawn(string[] words)
    {
        string[] size = words[1].Split('x');
        double? advance = null;
        (double, double)? bearings = null;
        int next = 2;
        // The advance and the bearings are both optional and may come in either order, but must
        // stand before the strokes. In "A 60x70 =64 [4,5] 0,0 60,70" the strokes begin at "0,0".
        for (; next < words.Length && words[next][0] is '=' or '['; next++)
        {
            if (words[next][0] == '=')
                advance = Number(words[next][1..]);
            else
            {
                string[] sides = words[next].Trim('[', ']').Split(',');
                bearings = (Number(sides[0]), Number(sides[1]));
            }
        }
        return new DrawnGlyph(Characters(words[0]), Number(size[0]), Number(size[1]), advance, bearings, Strokes(words[next..]));
    }

    /// <summary>A word of characters, or of code points such as U+00A0 joined by commas.</summary>
    static string Characters(string word) => word.Length > 2 && word.StartsWith("U+")
        ? string.Concat(word.Split(',').Select(code => char.ConvertFromUtf32(int.Parse(code[2..], NumberStyles.HexNumber))))
        : word;

    static List<Stroke> Strokes(string[] words)
    {
        List<Stroke> strokes = new();
        // Joining with single spaces leaves no empty words within a stroke, which the test of
        // word[0] below needs. No words at all give an empty list, a glyph without ink.
        foreach (string part in string.Join(' ', words).Split('|', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
        {
            List<Node> nodes = new();
            (bool closed, bool filled, double scale, bool thinStart, bool thinEnd) = (false, false, 1.0, false, false);
            foreach (string word in part.Split(' '))
            {
                // Markers and nodes may be mixed freely, but the nodes keep their order, which is
                // the path of the stroke.
                if (word == "o")
                    closed = true;
                else if (word == "fill")
                    filled = true;
                else if (word[0] == '*')
                    scale = Number(word[1..]);
                else if (word == "<")
                    thinStart = true;
                else if (word == ">")
                    thinEnd = true;
                else
                    nodes.Add(ReadNode(word));
            }
            strokes.Add(new Stroke(nodes, closed, filled, scale, thinStart, thinEnd));
        }
        return strokes;
    }

    static Node ReadNode(string word)
    {
        // The letter for the cut is taken off before the numbers are parsed. "10,20~5h" is the
        // point 10, 20 with radius 5 and a level cut; "10,20~" takes the default radius 17, and
        // "10,20" is a sharp corner.
        char cut = word[^1] is 'h' or 'v' or 'n' ? word[^1] : ' ';
        string[] halves = word.TrimEnd('h', 'v', 'n').Split('~');
        string[] place = halves[0].Split(',');
        double radius = halves.Length == 1 ? 0 : halves[1] == "" ? DefaultRadius : Number(halves[1]);
        return new Node(Number(place[0]), Number(place[1]), radius, cut);
    }

    /// <summary>
    /// The invariant culture keeps the decimal point independent of the machine's language; commas
    /// separate numbers here.
    /// </summary>
    static double Number(string text) => double.Parse(text, CultureInfo.InvariantCulture);
}
