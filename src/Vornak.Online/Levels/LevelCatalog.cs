using System.Text;
using System.Text.RegularExpressions;

namespace Vornak.Online;

/// <summary>The list of the levels that players share.</summary>
public static partial class LevelCatalog
{
    const int MostBytes = 256 << 20;

    /// <summary>Fails with the reason when there is none.</summary>
    public static async Task<IReadOnlyList<CatalogEntry>> Download(string address)
    {
        IReadOnlyList<CatalogEntry> levels = Parse(Encoding.UTF8.GetString(await DirectoryClient.Download(address, MostBytes)));
        return levels.Count > 0 ? levels : throw new InvalidDataException("The catalog contains no levels.");
    }

    /// <summary>What follows a key. Nothing of it is looked at twice, however long it is.</summary>
    internal const string Value = """\s*:\s*"((?>[^"\\]*(?:\\.[^"\\]*)*))"\s*""";

    [GeneratedRegex($$"""\{\s*"name"{{Value}},\s*"author"{{Value}},\s*"code"{{Value}},\s*"length"{{Value}},\s*"difficulty"{{Value}},\s*"type"{{Value}},\s*"info"{{Value}},\s*"date"{{Value}}""")]
    private static partial Regex ListedLevel();

    /// <summary>In the order of the text. What is no level is passed over.</summary>
    public static IReadOnlyList<CatalogEntry> Parse(string text) => [.. ListedLevel().Matches(text).Select(Read).OfType<CatalogEntry>()];

    static CatalogEntry? Read(Match match)
    {
        try
        {
            return new()
            {
                Name = Word(1),
                Author = Word(2),
                Code = Word(3).Trim(),
                Length = Word(4),
                Difficulty = Word(5),
                Type = Word(6),
                Info = Word(7),
                Date = Word(8),
            };
        }
        catch (ArgumentException) { return null; }

        string Word(int group) => Regex.Unescape(match.Groups[group].Value);
    }
}
