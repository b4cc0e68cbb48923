using Vornak.Tools.Typeface;

// Draws the letters described in vornak.txt and writes one font file for each weight beside it.
string folder = args.Length == 1 ? args[0] : Path.Combine("content", "fonts");
var source = GlyphSource.Read(Path.Combine(folder, "vornak.txt"));
foreach (var weight in source.Weights)
{
    var font = new FontFile("Vornak", weight, new FontComposer(source, weight).Compose());
    File.WriteAllBytes(Path.Combine(folder, weight.Name + ".ttf"), font.ToBytes());
    Console.WriteLine($"{weight.Name}: {font.GlyphCount} glyphs, {font.KernCount} kerning pairs");
}
