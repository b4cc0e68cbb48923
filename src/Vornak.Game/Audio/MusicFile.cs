namespace Vornak.Audio;

/// <summary>
/// What the game reads of the file that a piece of music is written in: lines at the margin that begin with a known word.
/// The clips lie beside it, one of the same name or one for each layer ("combat1-2-bass").
/// </summary>
static class MusicFile
{
    /// <summary>What stands behind a word, or nothing.</summary>
    public static string Read(string file, string word) =>
        File.ReadLines(file).FirstOrDefault(line => line.StartsWith(word + " ", StringComparison.Ordinal))?.Split('#')[0][word.Length..].Trim() ?? "";
}
