using System.Diagnostics;
using Vornak.Engine.Audio;
using Vornak.Engine.Scenes;

namespace Vornak.Bench;

/// <summary>
/// 64 different sounds at once, pitched and placed, for a minute of play. The least that such a mixer can do is to add
/// the same samples up as they are; the difference is what pitch, smooth volumes and filters cost.
/// </summary>
static class SoundBench
{
    const int Sounds = 64, Seconds = 60;

    public static void Run()
    {
        Random random = new(1);
        short[][] samples = new short[Sounds][];
        for (int i = 0; i < Sounds; i++)
        {
            samples[i] = new short[AudioMixer.Rate * 2];
            for (int n = 0; n < samples[i].Length; n++) samples[i][n] = (short)random.Next(-400, 400);
            AudioSource source = new SceneObject("Speaker").Add<AudioSource>();
            source.Clip = AudioClip.FromSamples("noise", samples[i], channels: 1);
            source.Group = AudioMixer.Game;
            source.Pitch = 0.75f + random.NextSingle() / 2;
            source.Loop = true;
            source.SpatialBlend = 1;
            source.Play();
        }

        float[] output = new float[AudioMixer.Rate / 100 * 2];
        double mixing = Measure(() => AudioMixer.Mix(output));
        int place = 0;
        double adding = Measure(() => place = Add(samples, output, place));
        Table.Line($"{Sounds} sounds at once", $"{mixing:P1} of a core", $"adding up samples alone {adding:P1}; below 5 %");
    }

    /// <summary>Part of a core's time, after a minute to warm up.</summary>
    static double Measure(Action tenMilliseconds)
    {
        Stopwatch watch = new();
        for (int round = 0; round < 2; round++)
        {
            watch.Restart();
            for (int i = 0; i < Seconds * 100; i++) tenMilliseconds();
        }
        return watch.Elapsed.TotalSeconds / Seconds;
    }

    static int Add(short[][] samples, float[] output, int place)
    {
        Array.Clear(output);
        int frames = output.Length / 2;
        if (place + frames > samples[0].Length) place = 0;
        foreach (short[] sound in samples)
            for (int i = 0; i < frames; i++)
            {
                float sample = sound[place + i] * (1f / 32768);
                output[i * 2] += sample;
                output[i * 2 + 1] += sample;
            }
        return place + frames;
    }
}
