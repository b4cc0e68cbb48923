/*
 * Gives a test its own world: Resources reads from a new temporary folder, the current scene is
 * empty, and log lines gather in Reports. Dispose stops listening, empties the scene and puts the
 * old folder back before it deletes the temporary one.
 */
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Tests.Scenes;

/// <summary>A content folder of its own, an empty scene, and the warnings that reading it brings.</summary>
public sealed class ContentFixture : IDisposable
{
    /// <summary>
    /// Field initializers run before the constructor body, so this still catches the folder that
    /// was set earlier.
    /// </summary>
    readonly string before = Resources.Folder;
    readonly string folder = Directory.CreateTempSubdirectory("vornak-content").FullName;

    public ContentFixture()
    {
        Resources.Folder = folder;
        Resources.Forget();
        SceneList.Open("", static _ => { });
        Log.Written += Listen;
    }

    public List<string> Reports { get; } = [];

    public void Write(string path, string text)
    {
        string file = Path.Combine(folder, path);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, text);
        // Drops what was read before, so that a file written in mid-test is seen.
        Resources.Forget();
    }

    void Listen(LogLine line) => Reports.Add(line.Text);

    public void Dispose()
    {
        Log.Written -= Listen;
        SceneList.Open("", static _ => { });
        Resources.Folder = before;
        Resources.Forget();
        Directory.Delete(folder, recursive: true);
    }
}
