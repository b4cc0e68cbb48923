using System.Net;
using System.Security.Cryptography;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;

namespace Vornak.Tools.Levels;

/// <summary>
/// The game's own levels as if players had shared them: what the program finds at a lobby server that serves such a folder
/// (Vornak.Server --files FOLDER). For trying out; nothing of it belongs to the game.
/// </summary>
static class Catalog
{
    static readonly JsonSerializerOptions format = new() { WriteIndented = true, Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    /// <param name="pictures">Where <see cref="Painting"/> has left them; levels without one have no cover.</param>
    public static void Write(IReadOnlyList<(Level, Mission)> levels, string folder, string? pictures)
    {
        string images = Directory.CreateDirectory(Path.Combine(folder, "Images")).FullName;
        List<object> listed = [], files = [];
        List<string> names = [];
        DateTime day = new(2026, 1, 1);
        foreach ((Level level, Mission mission) in levels)
        {
            string code = Compression.Compress(level.Write());
            int enemies = level.parts.Count(static part => part.path.StartsWith("Enemies/", StringComparison.Ordinal));
            // The keys, in this order, are what the game looks for.
            listed.Add(new
            {
                name = mission.Name,
                author = "Vornak",
                code,
                length = level.parts.Length switch { < 150 => "short", < 350 => "medium", _ => "long" },
                difficulty = enemies switch { < 5 => "easy", < 15 => "normal", _ => "hard" },
                type = enemies == 0 ? "parkour" : enemies < 10 ? "hybrid" : "elimination",
                info = "",
                date = (day = day.AddDays(9)).ToString("yyyy-MM-dd")
            });
            names.Add($"{Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(code)))},{mission.Name.Replace(',', ' ')}");
            string? picture = pictures == null ? null : Directory.GetFiles(pictures, $"{mission.Scene}-*.png").Order().FirstOrDefault();
            if (picture == null) continue;
            File.Copy(picture, Path.Combine(images, $"{mission.Name}.png"), overwrite: true);
            files.Add(new { path = $"Images/{mission.Name}.png", type = "blob" });
        }
        File.WriteAllText(Path.Combine(folder, "Levels.json"), JsonSerializer.Serialize(listed, format));
        File.WriteAllText(Path.Combine(folder, "files.json"), JsonSerializer.Serialize(new { tree = files }, format));
        File.WriteAllText(Path.Combine(folder, "hashes.txt"), string.Join(",\n", names));
        File.WriteAllText(Path.Combine(folder, "levels.html"), $"<!doctype html><title>Levels</title><ul>{string.Concat(levels.Select(static made => $"<li>{WebUtility.HtmlEncode(made.Item2.Name)}"))}</ul>");
    }
}
