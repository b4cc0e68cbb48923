/*
 * Carries out a change of level once a vote or the operator has settled it. StartMapChange hands
 * names of built-in scenes to the scene loader and looks up others in the downloaded catalogue.
 * There LoadCatalogMap starts the match through StartCustomLevel or, without one, suggests similar
 * names. Failures to load are told to the lobby in the chat.
 */
using System.Text.RegularExpressions;
using Vornak.Levels;

namespace Vornak.Online;

/// <summary>The levels that a server can go to: its own, those of the game, and those of the catalogue.</summary>
public sealed partial class HeadlessLobbyService
{
    const int MostSuggestions = 3;

    void StartCustomLevel(string json)
    {
        try
        {
            plugin.StartLevelForLobby(json, Compression.Compress(json));
            // Set only after the start has succeeded, so a level that fails leaves the former JSON
            // in place.
            plugin.customLevelJson = json;
        }
        catch (Exception error) { MapFailed(error.Message); }
    }

    static void MapFailed(string reason) => MultiplayerSession.BroadcastInOrder($"Could not load map: {reason}");

    /// <summary>
    /// The whole name must fit: "campaign6" is a scene, while "campaign" or "campaign6b" is looked
    /// up in the catalogue.
    /// </summary>
    [GeneratedRegex(@"^(actualLevel|campaign)\d+$", RegexOptions.IgnoreCase)]
    private static partial Regex BuiltInScene();

    void StartMapChange(string name)
    {
        if (BuiltInScene().IsMatch(name))
        {
            if (!SceneList.Exists(name)) MultiplayerSession.BroadcastInOrder($"Could not load scene: there is no scene {name}");
            else if (!SceneLoader.Ensure().LoadScene(name)) MultiplayerSession.BroadcastInOrder("Could not load scene: a scene change is already in progress");
            return;
        }
        MultiplayerSession.BroadcastInOrder($"Looking up map: {name}...");
        plugin.Beside(() => LevelCatalog.Download(plugin.AddressOf(VornakMultiplayerPlugin.CustomLevelsUrl)), catalog => LoadCatalogMap(catalog, name), MapFailed);
    }

    void LoadCatalogMap(IReadOnlyList<CatalogEntry> levels, string requested)
    {
        string wanted = Normalize(requested);
        if (levels.FirstOrDefault(l => Normalize(l.Name) == wanted) is { Code.Length: > 0 } found)
        {
            // StartCustomLevel reports its own failures; this catch is for codes that can't be
            // decoded.
            try { StartCustomLevel(CustomLevelCode.DecodeAndValidateLevelCode(found.Code, int.MaxValue)); }
            catch (Exception error) { MapFailed(error.Message); }
            return;
        }
        // Compares normalized names but shows them as they stand: "tower" suggests "Dark Tower 2",
        // since "darktower2" contains it.
        string[] alike = [.. levels.Select(static l => l.Name).Where(n => Normalize(n).Contains(wanted, StringComparison.Ordinal)).Take(MostSuggestions)];
        MapFailed(alike.Length == 0 ? "map not found" : $"map not found; try: {string.Join(" | ", alike)}");
    }

    /// <summary>Nobody types blanks and capitals as they stand in the catalogue.</summary>
    static string Normalize(string name) => string.Concat(name.Where(char.IsLetterOrDigit)).ToLowerInvariant();
}
