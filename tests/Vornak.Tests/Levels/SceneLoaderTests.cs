/*
 * Checks the scene loader's chapter banners and its handling of overlapping requests, and the
 * screen that halts the game on an error. The loader tests point the resource folder at a
 * temporary one with tiny scenes, so UseOwnScenes has to come before the first load. Dispose puts
 * back the folder and the hooks, because both are shared by the whole process.
 */
using System.Numerics;
using Vornak.Core;
using Vornak.Engine.Input;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;

namespace Vornak.Tests.Levels;

public sealed class SceneLoaderTests : IDisposable
{
    /// <summary>
    /// The game's folder is noted while the instance is built, before a test can change it.
    /// </summary>
    readonly string before = Resources.Folder, folder = Directory.CreateTempSubdirectory("vornak-scenes").FullName;
    readonly SceneLoader loader = SceneLoader.Ensure();

    /// <summary>Small scenes instead of the game's own.</summary>
    void UseOwnScenes()
    {
        Directory.CreateDirectory(Path.Combine(folder, "scenes"));
        Write("Menu", "{}");
        // The two scenes below extend this one and name the same child, so they differ from it in
        // progressToSet alone.
        Write("Mission5", """{ "children": [{ "name": "m", "components": [{ "type": "MissionManager", "progressToSet": 5 }] }] }""");
        Write("Mission15", """{ "extends": "Mission5", "children": [{ "name": "m", "components": [{ "type": "MissionManager", "progressToSet": 15 }] }] }""");
        Write("Mission25", """{ "extends": "Mission5", "children": [{ "name": "m", "components": [{ "type": "MissionManager", "progressToSet": 25 }] }] }""");
        Resources.Folder = folder;
        // What was read from the former folder may still be cached, so it is dropped after each
        // change of folder, here and in Dispose.
        Resources.Forget();
    }

    void Write(string scene, string text) => File.WriteAllText(Path.Combine(folder, "scenes", scene + ".json"), text);

    public void Dispose()
    {
        LevelHooks.LoadScene.Detach(1);
        Resources.Folder = before;
        Resources.Forget();
        Directory.Delete(folder, recursive: true);
    }

    void Load(string scene)
    {
        loader.LoadScene(scene);
        // At most 100 frames, or two seconds of game time: a load that hangs ends in the failed
        // comparison below.
        for (int i = 0; i < 100 && loader.isLoading; i++) Loop.RunFrame(0.02f);
        Assert.Equal(scene, SceneList.Current.Name);
    }

    [Fact]
    public void A_chapter_is_announced_where_it_begins()
    {
        UseOwnScenes();
        List<string> banners = [];
        foreach (string scene in (string[])["Menu", "Mission5", "Mission5", "Mission15", "Mission25", "Mission25", "Mission15", "Mission5"])
        {
            // Set to zero before each load, so that a time above zero afterwards comes from this
            // load.
            loader.chapterShowTime = 0;
            Load(scene);
            banners.Add(loader.chapterShowTime > 0 ? loader.chapterText.Text.Split('\n')[1] : "");
        }
        // The scene before matters too: Mission5 is announced after Menu and after Mission15 but
        // not after itself, Mission15 not when coming back from Mission25, and Mission25 even
        // twice in a row.
        Assert.Equal(["", "// BADLANDS //", "", "// FROSTBURN //", "// UNKNOWN //", "// UNKNOWN //", "", "// BADLANDS //"], banners);
    }

    [Fact]
    public void One_scene_loads_at_a_time_and_others_hear_what_became_of_a_wish()
    {
        UseOwnScenes();
        List<(string, bool, bool)> heard = [];
        bool refuse = false;
        // The lambda reads refuse at each call, so setting it later changes the answer. The end
        // callback hears of refused wishes too, with ran telling about the hook and Started about
        // the load.
        LevelHooks.LoadScene.Attach(1, (ref _, _, ref _) => !refuse, (ref call, ran, ref _) => heard.Add((call.Scene, ran, call.Started)));
        loader.LoadScene("Nowhere");
        Assert.False(loader.isLoading);
        loader.LoadScene("Menu");
        // Asked for while Menu is still loading: the call runs but starts nothing, and Menu stays
        // the scene that arrives.
        loader.LoadScene("Mission5");
        while (loader.isLoading) Loop.RunFrame(0.02f);
        refuse = true;
        loader.LoadScene("Mission5");
        Assert.Equal([("Nowhere", true, false), ("Menu", true, true), ("Mission5", true, false), ("Mission5", false, false)], heard);
        Assert.Equal("Menu", SceneList.Current.Name);
    }

    [Fact]
    public void An_error_stops_the_game_once_until_the_player_goes_on()
    {
        ErrorDetector screen = Template.Named("Base/ErrorDetector").Create(Vector2.Zero).Get<ErrorDetector>()!;
        SceneObject second = screen.Owner.Copy();
        Log.Warning("nothing bad");
        Loop.RunFrame(0.02f);
        // A removed object compares equal to null, which shows that the copy has given way to the
        // first screen. The warning must not have opened it.
        Assert.True(!screen.image.Active && second == null && screen != null);

        Log.Exception(new FormatException("It broke"));
        Assert.Equal("FormatException: It broke\n\n", screen!.errorText.Text);
        Loop.RunFrame(0.02f);
        // Time stands still, yet frames go on and keys are still read, or the player could not
        // leave the screen.
        Assert.Equal((true, 0), (screen.image.Active, Time.Scale));

        ScriptedInput.Tap(Key.C);
        Loop.RunFrame(0.02f);
        Assert.Equal(screen.errorText.Text, Clipboard.Text);
        ScriptedInput.Tap(Key.Semicolon);
        Loop.RunFrame(0.02f);
        Assert.Equal((false, 1), (screen.image.Active, Time.Scale));

        // An error already shown stays quiet when it comes again; one with another text opens the
        // screen.
        Log.Exception(new FormatException("It broke"));
        Assert.False(screen.image.Active);
        Log.Exception(new FormatException("Something else"));
        Assert.True(screen.image.Active);
    }
}
