using System.Text;
using Vornak.Editor;
using Vornak.Levels;
using Vornak.Menu;

namespace Vornak.Online;

/// <summary>What players call the scenes of the game, and levels that they share. Any thread.</summary>
static class LevelNames
{
    const int HashLength = 64, MostBytes = 16 << 20;

    static readonly TimeSpan retry = TimeSpan.FromMinutes(1), lifetime = TimeSpan.FromDays(1);
    static readonly Dictionary<string, string> names = new()
    {
        ["ViolenceWarning"] = "Just started", [MainMenuManager.Scene] = "Host chooses level", [LevelLoader.Scene] = "Custom level", [LevelEditor.Scene] = "Level editor"
    };
    static readonly Lock sync = new();

    /// <summary>By the hashes of their codes; missing until the list has been read.</summary>
    static Dictionary<string, string>? shared;
    static bool isLoading;
    static DateTime nextLoad;

    /// <summary>The menu knows the missions.</summary>
    public static void Learn(IEnumerable<Mission> missions)
    {
        foreach (Mission mission in missions) names[mission.sceneName] = mission.name;
    }

    /// <summary>The scene's own name where it has no other.</summary>
    public static string Resolve(string scene) => names.GetValueOrDefault(scene, scene);

    /// <summary>The fallback for a level that nobody has shared, and until that is known.</summary>
    /// <param name="hash">Of its code.</param>
    public static string ResolveCustom(string hash, string fallback)
    {
        lock (sync)
        {
            if (shared != null) return shared.GetValueOrDefault(hash, fallback);
            if (hash.Length == 0 || isLoading || DateTime.UtcNow < nextLoad || VornakMultiplayerPlugin.Instance is not { } plugin) return fallback;
            isLoading = true;
            string address = plugin.AddressOf(VornakMultiplayerPlugin.LevelHashesUrl);
            Task.Run(() => Load(address));
            return fallback;
        }
    }

    static async Task Load(string address)
    {
        Dictionary<string, string>? read = null;
        string file = Path.Combine(Paths.ConfigPath, "hashes-to-name.txt");
        try
        {
            if (DateTime.UtcNow - File.GetLastWriteTimeUtc(file) > lifetime)
                try { Files.Replace(file, Encoding.UTF8.GetString(await DirectoryClient.Download(address, MostBytes))); }
                catch (Exception error) when (File.Exists(file)) { VornakMultiplayerPlugin.LogInfo($"Hashes to level name download failed: {error.Message}"); }
            read = Parse(File.ReadAllText(file));
        }
        catch (Exception error) { VornakMultiplayerPlugin.LogInfo($"Hashes to level name loading failed: {error.Message}"); }
        lock (sync) (shared, isLoading, nextLoad) = (read, false, DateTime.UtcNow + retry);
    }

    /// <summary>A hash, a comma, a name, a comma, and so on.</summary>
    internal static Dictionary<string, string> Parse(string text)
    {
        Dictionary<string, string> read = new(StringComparer.OrdinalIgnoreCase);
        foreach (string[] pair in text.Split(',', StringSplitOptions.TrimEntries).Chunk(2))
            if (pair is [{ Length: HashLength } hash, { Length: > 0 } name]) read[hash] = name;
        return read;
    }
}
