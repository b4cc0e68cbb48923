/*
 * Tests the static Settings store against a settings.json in a temporary folder. The constructor
 * opens that file, and Dispose opens null before it deletes the folder, because the store outlives
 * the test instance. Most tests save and then open the file again, so that what they read comes
 * from disk and not from memory.
 */
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Tests.Platform;

public sealed class SettingsTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("vornak-settings").FullName;
    string File => Path.Combine(folder, "settings.json");

    public SettingsTests() => Settings.Open(File);

    public void Dispose()
    {
        Settings.Open(null);
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void Values_return_exactly_and_only_as_the_kind_they_are()
    {
        Settings.SetFloat("hue", 0.9805555f);
        Settings.SetInt("kills", int.MinValue);
        Settings.SetText("name", "Ä \"quoted\"\n");
        // One key is set first as text and then as an integer. The later kind replaces the
        // earlier, so GetText must give "" and GetInt 1.
        Settings.SetText("changed", "1");
        Settings.SetInt("changed", 1);
        Settings.Save();
        Settings.Open(File);
        Assert.Equal((0.9805555f, int.MinValue, "Ä \"quoted\"\n"), (Settings.GetFloat("hue"), Settings.GetInt("kills"), Settings.GetText("name")));
        Assert.Equal((7, "", 1), (Settings.GetInt("hue", 7), Settings.GetText("changed"), Settings.GetInt("changed")));
        Assert.False(Settings.Has("other"));
    }

    [Fact]
    public void Changes_reach_the_file_by_themselves_but_not_each_at_once()
    {
        Loop.RunFrame(6);
        Settings.SetInt("shots", 1);
        Loop.RunFrame(6);
        // The file may appear only after RunFrame has returned, so the test polls for it with a
        // time limit.
        Assert.True(SpinWait.SpinUntil(() => System.IO.File.Exists(File), Patience.Milliseconds));
        // A hundred frames of 0.01 make one second. In that time shots climbs to 101 in memory
        // while the file must still say 1.
        for (int i = 0; i < 100; i++)
        {
            Settings.SetInt("shots", 2 + i);
            Loop.RunFrame(0.01f);
        }
        Assert.Contains("\"shots\": 1\n", System.IO.File.ReadAllText(File).ReplaceLineEndings("\n"));
    }

    [Theory]
    [InlineData("{ \"Integers\": { \"progress\": 12")]
    [InlineData("{ \"Texts\": { \"progress\": \"12\" }, \"Integers\": null }")]
    [InlineData("\0\0\0 12")]
    public void After_a_damaged_file_the_last_good_settings_come_back(string damaged)
    {
        SaveProgress(10);
        SaveProgress(11);
        // The damage replaces the file that held 11, so the save before it, 10, is what must come
        // back. The second case holds progress as text, which must not leak through either.
        System.IO.File.WriteAllText(File, damaged);
        // The second round shows that the recovered state opens again, and that doing so leaves
        // the .damaged copy as it was.
        for (int start = 0; start < 2; start++)
        {
            Settings.Open(File);
            Assert.Equal((10, ""), (Settings.GetInt("progress"), Settings.GetText("progress")));
        }
        Assert.Equal(damaged, System.IO.File.ReadAllText(File + ".damaged"));
        SaveProgress(12);
        Settings.Open(File);
        Assert.Equal(12, Settings.GetInt("progress"));
    }

    [Fact]
    public void A_write_that_fails_loses_nothing_and_is_made_up_for()
    {
        SaveProgress(1);
        // A folder under the temporary file's name makes the next write fail. The file keeps 1,
        // and the later Save must write 2 although nothing was set in between.
        string blocked = Directory.CreateDirectory(File + ".tmp").FullName;
        SaveProgress(2);
        Assert.Contains("\"progress\": 1", System.IO.File.ReadAllText(File));
        Directory.Delete(blocked);
        Settings.Save();
        Settings.Open(File);
        Assert.Equal(2, Settings.GetInt("progress"));
    }

    [Fact]
    public void Two_games_on_one_file_keep_what_the_other_has_saved()
    {
        Settings.SetText("old", "1");
        SaveProgress(1);
        // The other game goes on.
        System.IO.File.WriteAllText(File, System.IO.File.ReadAllText(File).Replace("\"progress\": 1", "\"progress\": 2, \"kills\": 5"));
        // Memory still says progress 1 here. Only the keys changed on this side, volume and old,
        // may go over the file, so the other game's 2 and 5 survive.
        Settings.SetFloat("volume", 0.5f);
        Settings.Remove("old");
        Settings.Save();
        Settings.Open(File);
        Assert.Equal((2, 5, 0.5f, false), (Settings.GetInt("progress"), Settings.GetInt("kills"), Settings.GetFloat("volume"), Settings.Has("old")));
    }

    static void SaveProgress(int progress)
    {
        Settings.SetInt("progress", progress);
        Settings.Save();
    }
}
