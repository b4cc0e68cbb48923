using Vornak.Player;

namespace Vornak.Online;

/// <summary>A species that players may choose, and the template of its bodies.</summary>
public readonly record struct Character(string Name, string Prefab);

/// <summary>The species that players of a lobby can name and be.</summary>
public static class Characters
{
    const string Folder = "Enemies/";

    /// <summary>The first is the one with which everybody begins. A blank in a template's name marks a variant for the game's own levels.</summary>
    public static IReadOnlyList<Character> All { get; } =
    [
        .. Resources.PathsOf<Template>(Folder).Select(static path => Folder + Path.GetFileName(path)).Where(static path => !path.Contains(' '))
            .Select(static path => new Character(Resources.Load<Template>(path)?.GetInChildren<BodyScript>()?.speciesName ?? "", path))
            .Where(static character => character.Name.Length > 0)
            .OrderByDescending(static character => character.Prefab == PlayerScript.FirstCharacter),
    ];

    /// <summary>By the name of the species or of its template, in any letters.</summary>
    public static bool TryFind(string name, out Character found)
    {
        name = name.Trim();
        foreach (Character character in All)
            if (name.Equals(character.Name, StringComparison.OrdinalIgnoreCase) || name.Equals(character.Prefab[Folder.Length..], StringComparison.OrdinalIgnoreCase))
            {
                found = character;
                return true;
            }
        found = default;
        return false;
    }
}
