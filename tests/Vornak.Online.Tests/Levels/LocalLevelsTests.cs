/*
 * Checks the list of levels kept on disk: adding, replacing, removing and saving from the editor,
 * and what survives when the file is changed from outside, cut short, missing or impossible to
 * write. LocalLevels works on static state and finds its file through Files.Data, so each test
 * gets a fresh temporary folder there and the former path is put back afterwards. Calling Load
 * before the last check shows what is really on disk and not just in memory.
 */
using Vornak.Engine.Platform;
using Vornak.Levels;
using Vornak.Online;

namespace Vornak.Tests.Levels;

public sealed class LocalLevelsTests : IDisposable
{
    readonly string before = Files.Data;

    public LocalLevelsTests() => Files.Data = Directory.CreateTempSubdirectory().FullName;

    public void Dispose()
    {
        // The folder must go first, while Files.Data still points to it.
        Directory.Delete(Files.Data, recursive: true);
        Files.Data = before;
    }

    /// <summary>
    /// The text lands in the team of a single part, so different texts give valid but different
    /// codes.
    /// </summary>
    static string CodeOf(string text) => Compression.Compress(new Level { parts = [new() { team = text }] }.Write());

    static IEnumerable<string> Names => LocalLevels.All.Select(static level => level.Name);

    [Fact]
    public void Levels_are_kept_changed_and_removed_one_by_one()
    {
        string first = CodeOf("1"), second = CodeOf("2");
        LocalLevels.Add("탑 | Tower", "", first);
        LocalLevels.Add("Twin", "same", first);
        LocalLevels.Add("Twin", "same", first);
        // Both Twins are equal in every field, yet only the one handed over may go.
        LocalLevels.Remove(LocalLevels.All[2]);
        LocalLevels.Replace(LocalLevels.All[1], "Other", "same", second);
        // The level is found by its old code, here held by Tower alone, and keeps its name
        // although another is passed. After that no level has the first code, so the next save
        // throws.
        LocalLevels.SaveFromEditor(first, "called otherwise meanwhile", second);
        Assert.Throws<InvalidDataException>(() => LocalLevels.SaveFromEditor(first, "Twin", second));
        Assert.Throws<InvalidDataException>(static () => LocalLevels.Add("No level", "", "nonsense"));
        LocalLevels.Load();
        Assert.Equal([("탑 | Tower", "", second), ("Other", "same", second)], LocalLevels.All.Select(static level => (level.Name, level.Info, level.Code)));
    }

    [Fact]
    public void Another_window_a_damaged_file_and_a_crash_lose_no_level()
    {
        string file = LocalLevels.LocalLevelsPath;
        LocalLevels.Add("One", "", CodeOf("1"));
        LocalLevels.Add("Two", "", CodeOf("2"));
        // The first line serves twice: as a pattern for the level from the other window, and as a
        // measure of where to cut the file.
        string[] lines = File.ReadAllLines(file);

        // Another window has added a level, and a later version one that this one can't read.
        File.AppendAllLines(file, [lines[0].Replace("T25l", "VGhyZWU="), "later|format"]);
        LocalLevels.Add("Four", "", CodeOf("4"));
        Assert.Equal(["One", "Two", "Three", "Four"], Names);
        Assert.Contains("later|format", File.ReadAllLines(file));

        // Cut in the middle.
        File.WriteAllText(file, File.ReadAllText(file)[..(lines[0].Length + 20)]);
        // The cut leaves only One whole. Two and Three have to come from the previous file, which
        // was set aside before Four was written, so Four is gone.
        LocalLevels.Add("Five", "", CodeOf("5"));
        Assert.Equal(["One", "Two", "Three", "Five"], Names);

        // The last moment before the new file has its name.
        File.Move(file, Files.Previous(file), overwrite: true);
        // With the file itself missing, Load has to fall back on the previous one.
        Assert.Equal(4, LocalLevels.Load().Count);
    }

    [Fact]
    public void What_cannot_be_written_changes_nothing()
    {
        LocalLevels.Add("One", "", CodeOf("1"));
        // A folder with the name of the temporary file makes the write fail. The removal must then
        // show neither in memory nor on disk.
        Directory.CreateDirectory(LocalLevels.LocalLevelsPath + ".tmp");
        Assert.ThrowsAny<Exception>(static () => LocalLevels.Remove(LocalLevels.All[0]));
        Assert.Equal(["One"], Names);
        Assert.Single(LocalLevels.Load());
    }
}
