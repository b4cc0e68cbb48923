/*
 * Checks the game's audio clips by their paths: that those loaded by a fixed path exist, that
 * folders with variants hold enough of them, and that file names are unique. Nothing is played;
 * the tests only ask Resources, so a clip newly loaded by path has to be added to the list by
 * hand.
 */
using Vornak.Engine.Audio;
using Vornak.Engine.Scenes;

namespace Vornak.Tests.Audio;

/// <summary>A missing clip is silence without a word, so what the game loads by its path is asked for here.</summary>
public class ClipPathTests
{
    [Fact]
    public void Every_clip_that_the_game_loads_by_path_is_there()
    {
        string[] names =
        [
            "ScrapeSound", "vomit", "SmallHit", "MinorFall", "MediumFall", "MajorFall", "crateCrush", "droneHit", "Pounce", "Slide",
            "Kick", "Hit", "boneCrunch", "bloodDrip", "robotDismember", "SmgReload1", "revolverRel5", "wepPickup", "Hitmark",
            "ExplosionBad", "fireLoop", "LightBreak", "Teleport", "Energy", "tongue", "spit", "webSplat", "wingFlap", "Underwater",
            "oxygenAlert", "FlatlineSound", "DeathBass", "pbStart",
            .. Row("breath", 6), .. Row("gasp", 3), .. Row("dismember", 3), .. Row("Casing/", 20), .. Row("gundrop", 8),
        ];
        // Only the names above get the Sounds folder in front; the last two are full paths.
        string[] paths = [.. names.Select(static name => "Sounds/" + name), "QVPlaza/Seven", "MusicPref/PbAmbience"];
        Assert.All(paths, static path => Assert.True(Resources.Exists<AudioClip>(path), path));
    }

    /// <summary>
    /// Numbers start at 1: "gasp" with 3 gives gasp1, gasp2 and gasp3.
    /// </summary>
    static IEnumerable<string> Row(string name, int count) => Enumerable.Range(1, count).Select(number => name + number);

    [Theory]
    [InlineData("Sounds/Footstep", 4, "Concrete", "Gravel", "Wood", "Metal", "Body", "Snow", "Chainlink", "Ice")]
    [InlineData("Sounds/Splash", 3, "Small", "Medium", "Big")]
    public void Folders_hold_several_clips_to_choose_from(string folder, int least, params string[] kinds)
    {
        foreach (string kind in kinds) Assert.InRange(Resources.PathsOf<AudioClip>($"{folder}/{kind}").Count, least, 20);
    }

    /// <summary>Peers tell each other which sound they play by the file's name alone.</summary>
    [Fact]
    public void No_two_clips_share_a_name()
    {
        // Takes what follows the last slash; without one, -1 + 1 = 0 keeps the whole path. Names
        // that differ only in case clash too.
        IEnumerable<string> names = Resources.PathsOf<AudioClip>().Select(static path => path[(path.LastIndexOf('/') + 1)..]);
        Assert.All(names.GroupBy(static name => name, StringComparer.OrdinalIgnoreCase), static group => Assert.Single(group));
    }
}
