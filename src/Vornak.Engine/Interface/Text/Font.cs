using Vornak.Engine.Scenes;

namespace Vornak.Engine.Interface;

/// <summary>
/// A typeface with an ordinary and perhaps a bold cut. Characters that it lacks are taken from its fallbacks, the first
/// one that has them.
/// </summary>
public sealed class Font
{
    static Font() => Resources.AddKind("fonts", ".ttf", static (path, file) => FromFile(path, file));

    internal readonly FontFile regular, bold;

    Font(string name, FontFile regular, FontFile bold) => (Name, this.regular, this.bold) = (name, regular, bold);

    public string Name { get; }
    public List<Font> Fallbacks { get; } = [];

    /// <summary>The game's own typeface.</summary>
    public static Font Default =>
        Resources.Load<Font>("Regular") ?? throw new FileNotFoundException("The game's typeface fonts/Regular.ttf is missing.");

    /// <summary>The bold cut of "Name-Regular.ttf" is "Name-Bold.ttf" beside it.</summary>
    static Font FromFile(string path, string file)
    {
        FontFile regular = new(File.ReadAllBytes(file));
        string name = Path.GetFileName(path), boldName = name.Replace("Regular", "Bold", StringComparison.OrdinalIgnoreCase);
        string boldFile = Path.Combine(Path.GetDirectoryName(file)!, boldName + ".ttf");
        return new(name, regular, boldName != name && File.Exists(boldFile) ? new(File.ReadAllBytes(boldFile)) : regular);
    }

    /// <summary>The glyph of a character and the cut it comes from; an empty box when no font has it.</summary>
    internal (FontFile Cut, int Glyph) Find(int character, bool isBold)
    {
        FontFile cut = isBold ? bold : regular;
        int glyph = cut.GlyphOf(character);
        if (glyph != 0) return (cut, glyph);
        foreach (Font fallback in Fallbacks)
        {
            (FontFile Cut, int Glyph) found = fallback.Find(character, isBold);
            if (found.Glyph != 0) return found;
        }
        return (cut, 0);
    }
}
