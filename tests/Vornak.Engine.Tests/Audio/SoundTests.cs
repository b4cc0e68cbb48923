/*
 * Plays sounds without an audio device: Listen takes finished stereo samples from AudioMixer.Mix,
 * and Loop.RunFrame moves time on where only positions matter. What was heard is then judged by
 * its loudness, pitch and largest step between samples. Mixer, groups, clock and listener are
 * static and shared by the tests, so a test begins with an empty scene and ends by mixing half a
 * second more. A change is often followed by a Listen whose result is dropped, so that the
 * measurement after it sees the settled sound.
 */
using System.Numerics;
using Vornak.Engine.Audio;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Tests.Audio;

public sealed class SoundTests : IDisposable
{
    const int Rate = AudioMixer.Rate;

    static AudioSource NewSource(AudioClip clip, Vector2 place = default)
    {
        SceneObject o = new("Speaker");
        o.Transform.Position = place;
        AudioSource source = o.Add<AudioSource>();
        source.Clip = clip;
        return source;
    }

    /// <summary>
    /// The phase counts in whole turns: 0.25 begins at the peak, where sample 0 is sin(π/2) * 0.5 *
    /// 32767, cut to 16383.
    /// </summary>
    static AudioClip Tone(float hertz, float seconds = 1, float volume = 0.5f, float phase = 0)
    {
        short[] samples = new short[(int)(seconds * Rate)];
        for (int i = 0; i < samples.Length; i++) samples[i] = (short)(MathF.Sin((i * hertz / Rate + phase) * MathF.Tau) * volume * 32767);
        return AudioClip.FromSamples("tone", samples, channels: 1);
    }

    /// <summary>What a device would play during that time.</summary>
    static (float[] Left, float[] Right) Listen(float seconds)
    {
        // Left and right alternate, hence two values per moment; even places go to the left, odd
        // ones to the right.
        float[] both = new float[(int)(seconds * Rate) * 2];
        AudioMixer.Mix(both);
        return ([.. both.Where((_, i) => i % 2 == 0)], [.. both.Where((_, i) => i % 2 == 1)]);
    }

    /// <summary>
    /// Root mean square: a sine with peak 0.2 gives 0.2 / √2, about 0.141.
    /// </summary>
    static float Loudness(float[] sound) => MathF.Sqrt(sound.Average(x => x * x));
    static float LargestStep(float[] sound) => sound.Zip(sound.Skip(1), (a, b) => MathF.Abs(b - a)).Max();
    /// <summary>
    /// Counts upward passes through zero per second. In half a second one pass more or less shifts
    /// the result by 2 Hz, so 100 Hz means about 50 passes.
    /// </summary>
    static float Pitch(float[] sound) => sound.Zip(sound.Skip(1), (a, b) => a < 0 && b >= 0 ? 1 : 0).Sum() * (float)Rate / sound.Length;

    public SoundTests() => SceneList.Open("", static _ => { });

    public void Dispose()
    {
        Listen(0.5f);
    }

    [Fact]
    public void Without_a_device_sounds_take_their_time()
    {
        AudioClip clip = Tone(440);
        AudioSource plain = NewSource(clip), silent = NewSource(clip), looping = NewSource(clip), fast = NewSource(clip),
            paused = NewSource(clip), later = NewSource(clip), slowed = NewSource(clip);
        // A volume below zero must silence the source without stopping its time.
        silent.Volume = -3;
        looping.Loop = true;
        fast.Pitch = 2;
        slowed.Group = AudioMixer.Game;
        // At pitch 0 the group's sources count as playing but stay at sample 0.
        AudioMixer.Game.SetFloat("Pitch", 0);
        foreach (AudioSource source in (AudioSource[])[plain, silent, looping, fast, paused, slowed]) source.Play();
        later.PlayScheduled(AudioClock.Time + 0.5);
        paused.Pause();

        Loop.RunFrame(0.4f);
        Assert.Equal(0.4f, plain.Time, 3);
        Assert.Equal(0.4f, silent.Time, 3);
        Assert.Equal(0.8f, fast.Time, 3);
        Assert.Equal((0, 0, 0), (paused.TimeSamples, later.TimeSamples, slowed.TimeSamples));
        Assert.True(later.IsPlaying && slowed.IsPlaying && !paused.IsPlaying);

        // The group is static, so its pitch has to go back to 1; `slowed` then advances by the
        // second frame alone.
        AudioMixer.Game.SetFloat("Pitch", 1);
        paused.UnPause();
        // After 0.8 s in all, `later` is 0.3 s past its start at 0.5, and `fast`, which needs half
        // a second for the one-second clip, is over.
        Loop.RunFrame(0.4f);
        Assert.Equal(0.3f, later.Time, 3);
        Assert.Equal(0.4f, paused.Time, 3);
        Assert.Equal(0.4f, slowed.Time, 3);
        Assert.False(fast.IsPlaying);

        AudioListener.IsPaused = true;
        looping.PlaysThroughPause = true;
        // Only `looping` goes on through the pause: 0.8 + 0.4 = 1.2, which wraps to 0.2 in a clip
        // of one second.
        Loop.RunFrame(0.4f);
        Assert.Equal(0.8f, plain.Time, 3);
        Assert.Equal(0.2f, looping.Time, 3);

        AudioListener.IsPaused = false;
        Loop.RunFrame(0.4f);
        Assert.False(plain.IsPlaying || silent.IsPlaying);
        Assert.True(looping.IsPlaying);
    }

    [Fact]
    public void A_switched_off_source_falls_silent_and_one_on_a_template_starts_again()
    {
        AudioSource source = NewSource(Tone(440));
        source.Loop = true;
        source.PlayOnCreation = true;
        source.Play();
        source.Owner.Active = false;
        Assert.False(source.IsPlaying);
        // Play on an inactive owner must not start the source. Once the owner is active again, the
        // source plays without another call, with PlayOnCreation set.
        source.Play();
        Assert.False(source.IsPlaying);
        // The first hundredth of a second may still hold the end of the sound; after it, exact
        // silence is expected.
        Listen(0.01f);
        Assert.Equal(0, Loudness(Listen(0.1f).Left));
        source.Owner.Active = true;
        Assert.True(source.IsPlaying);
        source.Owner.RemoveNow();
        Listen(0.01f);
        Assert.Equal(0, Loudness(Listen(0.1f).Left));
    }

    [Fact]
    public void Groups_change_everything_that_runs_through_them()
    {
        AudioSource low = NewSource(Tone(200, volume: 0.2f));
        low.Loop = true;
        low.Group = AudioMixer.Game;
        low.Play();
        float open = Loudness(Listen(0.5f).Left);
        Assert.Equal(0.2f / MathF.Sqrt(2), open, 2);

        // The value is in decibels: -20 leaves a tenth of the amplitude, hence open / 10 below.
        AudioMixer.Game.SetFloat("OverallVolume", -20);
        Listen(0.3f);
        Assert.Equal(open / 10, Loudness(Listen(0.5f).Left), 3);
        AudioMixer.Game.SetFloat("OverallVolume", 0);

        // Half speed turns the 200 Hz tone into 100 Hz.
        AudioMixer.Game.SetFloat("Pitch", 0.5f);
        Listen(0.3f);
        Assert.Equal(100, Pitch(Listen(0.5f).Left), 4f);

        low.Pitch = 20;     // clamped to 10: 1000 Hz
        AudioMixer.Game.SetFloat("Cutoff", 250);
        Listen(0.3f);
        // The tone is now 200 * 10 * 0.5 = 1000 Hz, two octaves above the cutoff. A filter falling
        // by 12 dB an octave leaves about a sixteenth, which lies within these bounds.
        Assert.InRange(Loudness(Listen(0.5f).Left), open / 20, open / 12);

        AudioMixer.Game.SetFloat("Pitch", 0);
        Listen(0.3f);
        // A stopped group has to fall silent, not hold its last sample as a constant level.
        Assert.InRange(Listen(0.1f).Left.Max(MathF.Abs), 0, 1e-4f);
        Assert.False(AudioMixer.Game.SetFloat("Volume", 1));
    }

    [Theory]
    [InlineData(0, 4, false, 1, 1)]         // the depth of the view alone
    [InlineData(-5, 4, false, 0.717, 0.439)]  // 6.4 away, half a view to the left
    [InlineData(100, 4, false, 0, 0)]
    [InlineData(0, 2, true, 0.5, 0.5)]      // 4 away, between 2 and 6
    public void A_place_is_heard_as_distance_and_side(float x, float fullUpTo, bool linear, float left, float right)
    {
        AudioSource source = NewSource(Tone(440, volume: 0.2f), new(x, 0));
        source.SpatialBlend = 1;
        source.MinDistance = fullUpTo;
        source.LinearRolloff = linear;
        // In the linear case the gain is (6 - 4) / (6 - 2) = 0.5.
        if (linear) source.MaxDistance = 6;
        Loop.RunFrame(0);
        source.Play();
        (float[] onLeft, float[] onRight) = Listen(0.5f);
        // Dividing by the loudness of the unchanged tone leaves the bare gain of either side.
        float full = 0.2f / MathF.Sqrt(2);
        Assert.Equal(left, Loudness(onLeft) / full, 0.01f);
        Assert.Equal(right, Loudness(onRight) / full, 0.01f);
    }

    /// <summary>Layers of a piece begin and are cut off in the middle of a wave, turned up and down, and set to the same place again.</summary>
    [Fact]
    public void Nothing_clicks()
    {
        // Starting at the peak makes a missing fade show as the largest possible jump.
        AudioClip clip = Tone(100, phase: 0.25f);
        // Read once, so that the layers share one starting time.
        double now = AudioClock.Time;
        AudioSource[] layers = [.. Enumerable.Range(0, 3).Select(_ => NewSource(clip))];
        foreach (AudioSource layer in layers)
        {
            layer.Loop = true;
            layer.Volume = 0.3f;
            layer.PlayScheduled(now);
        }
        // 0.1031 s holds 10.31 waves of 100 Hz, so the changes fall on different points of the
        // wave instead of near its zero.
        List<float> heard = [.. Listen(0.1031f).Left];
        layers[1].Volume = 0;
        layers[2].Volume = 1;
        heard.AddRange(Listen(0.1031f).Left);
        AudioMixer.Default.SetFloat("Pitch", 0.7f);
        heard.AddRange(Listen(0.1031f).Left);
        layers[1].Follow(layers[0]);
        layers[2].Follow(layers[0]);
        heard.AddRange(Listen(0.1031f).Left);
        Assert.Equal(layers[0].TimeSamples, layers[1].TimeSamples);
        layers[0].Pause();
        heard.AddRange(Listen(0.1031f).Left);
        layers[0].UnPause();
        // A quarter of a wave: the jump leads from wherever the layer stands to a point where the
        // tone passes zero.
        layers[2].Time = 0.0025f;
        heard.AddRange(Listen(0.1031f).Left);
        foreach (AudioSource layer in layers) layer.Stop();
        heard.AddRange(Listen(0.1f).Left);

        // The loudest wave moves by 0.0093 from one sample to the next; the fastest fade adds as much again.
        Assert.InRange(LargestStep([.. heard]), 0.005f, 0.02f);
    }

    [Fact]
    public void Many_loud_sounds_stay_below_full_scale_and_start_at_once()
    {
        short[] blow = new short[Rate / 2];
        // A square wave with a period of 40 samples that decays to about a third after 3000. Forty
        // at once would add up to some 36 times full scale.
        for (int i = 0; i < blow.Length; i++) blow[i] = (short)(30000 * MathF.Exp(-i / 3000f) * (i / 20 % 2 == 0 ? 1 : -1));
        AudioClip clip = AudioClip.FromSamples("blow", blow, channels: 1);
        AudioSource source = NewSource(clip);
        Listen(0.05f);
        for (int i = 0; i < 40; i++) source.PlayOneShot(clip);
        float[] heard = Listen(0.5f).Left;
        Assert.InRange(heard.Max(MathF.Abs), 0.8f, 1);
        // FindIndex returns -1 if nothing gets loud, which the range rejects too; otherwise the
        // blow must be heard within a hundredth of a second.
        Assert.InRange(Array.FindIndex(heard, static x => x > 0.5f), 0, Rate / 100);
    }

    /// <summary>Short clips stay in memory, long ones are decoded for as long as they play.</summary>
    [Theory]
    [InlineData("Sounds/deathBASS", 3)]
    [InlineData("Fight1", 139.35)]
    public void A_clip_is_found_without_regard_to_case_and_heard_once_it_is_decoded(string path, float seconds)
    {
        AudioClip clip = Resources.Load<AudioClip>(path)!;
        Assert.Equal(seconds, clip.Length, 2);
        Assert.Null(Resources.Load<AudioClip>(path + "?"));
        AudioSource source = NewSource(clip);
        // The second round shows that a stopped clip can be played again from its beginning.
        for (int round = 0; round < 2; round++)
        {
            source.Play();
            // The sound may not be ready at the first mix, so short pieces are mixed until
            // something is heard or the patience runs out.
            Assert.True(SpinWait.SpinUntil(static () => Loudness(Listen(0.01f).Left) > 0.001f, Patience.Milliseconds));
            // Decoding takes nothing away from the beginning.
            Assert.InRange(source.Time, 0.001f, 0.2f);
            source.Stop();
            Listen(0.01f);
        }
    }
}
