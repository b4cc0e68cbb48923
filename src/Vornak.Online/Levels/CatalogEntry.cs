namespace Vornak.Online;

/// <summary>A level that a player can choose, of the catalogue or of his own shelf. Whatever is not known of it is empty.</summary>
public sealed class CatalogEntry
{
    public string Name { get; init; } = "";
    public string Author { get; init; } = "";
    public string Code { get; init; } = "";
    public string Length { get; init; } = "";
    public string Difficulty { get; init; } = "";
    public string Type { get; init; } = "";
    public string Info { get; init; } = "";

    /// <summary>Later ones are greater as texts.</summary>
    public string Date { get; init; } = "";

    /// <summary>As it stands in the file of the player's own levels; none for one of the catalogue.</summary>
    internal string? Line { get; init; }

    public bool IsLocal => Line != null;

    /// <summary>Under it the rank of the level is kept.</summary>
    public string Hash => field ??= CustomLevelProgress.GetHash(Code);
}
