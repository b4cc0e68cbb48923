namespace Vornak.Online;

/// <summary>A level that a player can choose, of the catalogue or of his own shelf. Whatever is not known of it is empty.</summary>
public sealed class CatalogEntry
{
    public string Name { get; init => field = OneLine(value); } = "";
    public string Author { get; init => field = OneLine(value); } = "";
    public string Code
    {
        get;
        init => (field, Hash) = (value, CustomLevelProgress.GetHash(value));
    } = "";

    /// <summary>Under it the rank of the level is kept. Whoever reads the level works beside the game, and has time for it.</summary>
    public string Hash { get; private init; } = "";

    public string Length { get; init => field = OneLine(value); } = "";
    public string Difficulty { get; init => field = OneLine(value); } = "";
    public string Type { get; init => field = OneLine(value); } = "";
    public string Info { get; init => field = OneLine(value); } = "";

    /// <summary>Later ones are greater as texts.</summary>
    public string Date { get; init => field = OneLine(value); } = "";

    /// <summary>As it stands in the file of the player's own levels; none for one of the catalogue.</summary>
    internal string? Line { get; init; }

    public bool IsLocal => Line != null;

    /// <summary>Levels come from strangers, and no card shows more.</summary>
    const int MostLetters = 400;

    static string OneLine(string text) => string.Concat(text.Take(MostLetters).Select(static letter => char.IsControl(letter) ? ' ' : letter)).Trim();
}
