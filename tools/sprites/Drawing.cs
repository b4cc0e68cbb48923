using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using System.Text.RegularExpressions;

namespace Vornak.Tools.Sprites;

/// <summary>One picture to export: an SVG with all its colours written into it.</summary>
sealed partial class Drawing
{
    const float UnitsPerDrawingUnit = 0.01f;

    public string Name { get; }
    public string Source { get; }
    public int Zoom { get; }

    /// <summary>Left, top, width and height, in drawing units.</summary>
    public float[] ViewBox { get; }

    /// <summary>The point of the drawing that lies where the game puts the picture: 0,0 if nothing else is said.</summary>
    public float[] Pivot { get; private set; } = [0, 0];

    /// <summary>Left, top, right and bottom edge that keeps its size when the picture is stretched; empty when it is not sliced.</summary>
    public float[] Border { get; }

    public float PixelsPerUnit => Zoom / UnitsPerDrawingUnit;

    /// <summary>Changes with the drawing, its colours and its scale.</summary>
    public string Fingerprint => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(Zoom + Source)))[..8];

    public Drawing(string name, string source, int zoom)
    {
        Name = name;
        Source = source;
        Zoom = zoom;
        ViewBox = Numbers(ViewBoxAttribute().Match(source));
        Border = Numbers(BorderAttribute().Match(source));
        if (ViewBox.Length != 4 || Border.Length is not (0 or 4))
            throw new InvalidDataException($"{name}.svg: viewBox and data-border need four numbers.");
    }

    public static List<Drawing> LoadAll(string folder)
    {
        Dictionary<string, Drawing> drawings = new();
        foreach (string path in Directory.EnumerateFiles(folder, "*.svg", SearchOption.AllDirectories))
        {
            string name = NameOf(folder, path);
            drawings.Add(name, new Drawing(name, WithColours(path, skin: ""), ZoomOf(path)));
        }

        Skins skins = Skins.Load(folder);
        foreach (Skin skin in skins.List)
        {
            string palette = File.ReadAllText(Path.Combine(folder, skin.Palette));
            foreach (string path in Directory.EnumerateFiles(Path.Combine(folder, skin.Drawings), "*.svg"))
            {
                string name = skin.Into + "/" + Path.GetFileNameWithoutExtension(path);
                if (!drawings.ContainsKey(name))
                    drawings.Add(name, new Drawing(name, WithColours(path, palette), ZoomOf(path)));
            }
        }
        foreach (Drawing drawing in drawings.Values)
            drawing.Pivot = skins.MiddleOfLimb(drawing.Name) ?? drawing.Pivot;
        return [.. drawings.Values, .. Intro.Frames(folder)];
    }

    /// <summary>
    /// Puts the linked palette into the drawing itself, because the renderer refuses links to other folders.
    /// A skin comes first and wins only where it says !important: the other colours of the drawing stay.
    /// </summary>
    public static string WithColours(string path, string skin)
    {
        string source = File.ReadAllText(path);
        Match link = StylesheetLink().Match(source);
        string palette = link.Success ? File.ReadAllText(Path.Combine(Path.GetDirectoryName(path)!, link.Groups[1].Value)) : "";
        source = StylesheetLink().Replace(source, "");
        int inside = source.IndexOf('>', source.IndexOf("<svg", StringComparison.Ordinal)) + 1;
        return source.Insert(inside, $"<style>{skin}{palette}</style>");
    }

    // Far layers stand behind haze and fill the whole view: half the resolution is enough.
    static int ZoomOf(string path) => Path.GetFileName(path).StartsWith("far-", StringComparison.Ordinal) ? 1 : 2;

    static string NameOf(string folder, string path) =>
        Path.ChangeExtension(Path.GetRelativePath(folder, path), null).Replace('\\', '/');

    static float[] Numbers(Match attribute) => attribute.Success
        ? [.. attribute.Groups[1].Value.Split(' ', ',').Select(number => float.Parse(number, CultureInfo.InvariantCulture))]
        : [];

    [GeneratedRegex("""<\?xml-stylesheet[^>]*href="([^"]+)"[^>]*\?>\s*""")]
    private static partial Regex StylesheetLink();

    [GeneratedRegex("""<svg[^>]*\sviewBox="([^"]+)""")]
    private static partial Regex ViewBoxAttribute();

    [GeneratedRegex("""<svg[^>]*\sdata-border="([^"]+)""")]
    private static partial Regex BorderAttribute();
}
