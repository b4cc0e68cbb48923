/*
 * Decodes the game's clips a second time with Raylib and compares sample count, channels and rate
 * with what AudioClip read from the same file. Clips whose recipe has a line "loop" must also join
 * end to beginning without a jump.
 */
using Raylib_cs;
using Vornak.Engine.Audio;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Tests.Audio;

/// <summary>All sounds and music of the game, as they lie in its content.</summary>
public class ClipTests
{
    [Fact]
    public void Every_clip_has_the_length_it_claims_and_loops_close_without_a_step()
    {
        IReadOnlyList<string> paths = Resources.PathsOf<AudioClip>();
        Assert.NotEmpty(paths);
        string folder = Resources.Folder;
        Parallel.ForEach(paths, path =>
        {
            string file = Path.Combine(folder, path + ".ogg"), recipe = Path.Combine(folder, path + ".sound");
            AudioClip clip = AudioClip.FromFile(file);
            Wave wave = Raylib.LoadWaveFromMemory(".ogg", File.ReadAllBytes(file));
            Assert.Equal((clip.Samples, clip.Channels, clip.Rate), ((int)wave.SampleCount, (int)wave.Channels, (int)wave.SampleRate));
            if (File.Exists(recipe) && File.ReadLines(recipe).Contains("loop")) AssertClosed(path, wave);
            Raylib.UnloadWave(wave);
        });
    }

    static unsafe void AssertClosed(string path, Wave wave)
    {
        int channels = (int)wave.Channels, largest = 0;
        ReadOnlySpan<short> samples = new(wave.Data, (int)wave.SampleCount * channels);
        // Channels are interleaved, so the previous sample of the same channel lies `channels`
        // places back: in stereo, 2 is compared with 0 and 3 with 1.
        for (int i = channels; i < samples.Length; i++) largest = Math.Max(largest, Math.Abs(samples[i] - samples[i - channels]));
        // With two channels and 1000 values, samples 0 and 1 are compared with 998 and 999.
        for (int i = 0; i < channels; i++)
            Assert.True(Math.Abs(samples[i] - samples[i - channels + samples.Length]) <= largest, $"{path} clicks where it begins again");
    }
}
