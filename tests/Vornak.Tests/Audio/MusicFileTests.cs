/*
 * Loads the music content by path and checks what playback relies on: pieces with a name and
 * usable start times, and layered tracks whose clips can run side by side.
 */
using Vornak.Audio;
using Vornak.Engine.Scenes;

namespace Vornak.Tests.Audio;

/// <summary>The pieces as they lie in the game's content.</summary>
public class MusicFileTests
{
    [Theory]
    [InlineData("ambient", 3)]
    [InlineData("fight", 3)]
    [InlineData("dying", 1)]
    [InlineData("dead", 1)]
    [InlineData("finish", 3)]
    [InlineData("MusicPref/PbAmbience")]
    [InlineData("MusicPref/PbFight")]
    public void Pieces_have_a_name_and_begin_inside_their_clip(string name, int count = 0)
    {
        // A count of 0 takes the name as the whole path; otherwise numbers from 1 are appended, so
        // "ambient" with 3 gives ambient1, ambient2 and ambient3.
        string[] paths = count == 0 ? [name] : [.. Enumerable.Range(1, count).Select(number => name + number)];
        foreach (string path in paths)
        {
            MusicClip piece = Resources.Load<MusicClip>(path)!;
            Assert.NotEqual("", piece.trackName);
            Assert.NotEmpty(piece.startTimes);
            Assert.All(piece.startTimes, start => Assert.InRange(start, 0, piece.clip!.Length - 10));
        }
    }

    [Theory]
    [InlineData("combat1", 5)]
    [InlineData("combat2", 5)]
    [InlineData("combat3", 5)]
    [InlineData("scary", 4)]
    public void Layers_are_equally_long_and_come_in_several_orders(string path, int layers)
    {
        ProcTrack track = Resources.Load<ProcTrack>(path)!;
        Assert.Equal(3, track.progressions.Length);
        // Clip names joined in order serve as the key, so two progressions with the same clips in
        // another order count as different.
        Assert.Equal(3, track.progressions.DistinctBy(static order => string.Join(' ', order.Clips.Select(static clip => clip.Name))).Count());
        foreach (Progression order in track.progressions)
        {
            Assert.Equal(layers, order.Clips.Distinct().Count());
            // One shared sample count keeps layers that start together in step to the end.
            Assert.Single(order.Clips.Select(static clip => clip.Samples).Distinct());
        }
    }
}
