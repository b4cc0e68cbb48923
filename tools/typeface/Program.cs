using Vornak.Tools.Typeface;

// Draws the letters described in vornak.txt and writes one font file for each weight beside it.
// Wants the content folder.
string folder = Path.Combine(args[0], "fonts");
GlyphSource source = GlyphSource.Read(Path.Combine(folder, "vornak.txt"));
foreach (Weight weight in source.Weights)
{
    FontFile font = new("Vornak", weight, new FontComposer(source, weight).Compose());
    File.WriteAllBytes(Path.Combine(folder, weight.Name + ".ttf"), font.ToBytes());
    Console.WriteLine($"{weight.Name}: {font.GlyphCount} glyphs, {font.KernCount} kerning pairs");
}
