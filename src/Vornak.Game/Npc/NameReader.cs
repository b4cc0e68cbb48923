namespace Vornak.Npc;

/// <summary>Draws names from the text "NameList": a species in square brackets, its names below it, line by line.</summary>
public static class NameReader
{
    const string Nameless = "C";

    static string? text;

    public static string NameList()
    {
        string file = Path.Combine(Resources.Folder, "texts", "NameList.txt");
        return text ??= File.Exists(file) ? File.ReadAllText(file) : "";
    }

    public static string RandomName(string species)
    {
        string list = NameList(), header = $"[{species.ToUpperInvariant()}]";
        int start = list.LastIndexOf(header, StringComparison.Ordinal);
        int end = start < 0 ? -1 : list.IndexOf('[', start + 1);
        if (end < 0) return Nameless;
        // The first line is the header itself, the last is what stands before the next one.
        string[] lines = list[start..end].Split('\n');
        return lines.Length > 2 ? lines[Chance.Range(1, lines.Length - 2)] : Nameless;
    }
}
