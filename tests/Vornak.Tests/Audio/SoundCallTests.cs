/*
 * Checks Sound.Play, which puts a clip on a new scene object and returns a length in seconds. Each
 * test starts in an empty scene, plays a one-second clip and finds the source through Heard, which
 * looks it up anew at each use. Frames of 0.05 s then show how long the object lives.
 */
using System.Numerics;
using Vornak.Audio;
using Vornak.Engine.Audio;
using Vornak.Engine.Scenes;

namespace Vornak.Tests.Audio;

public sealed class SoundCallTests
{
    /// <summary>
    /// As many samples as the mixer plays in a second, on one channel, so lengths can be read as
    /// multiples of 1.
    /// </summary>
    static readonly AudioClip second = AudioClip.FromSamples("second", new short[AudioMixer.Rate], channels: 1);

    public SoundCallTests() => SceneList.Open("", static _ => { });

    static AudioSource? Heard => Find.First<AudioSource>();

    static void Pass(float seconds)
    {
        for (float t = 0; t < seconds - 0.001f; t += 0.05f) Loop.RunFrame(0.05f);
    }

    [Fact]
    public void Without_a_clip_nothing_happens()
    {
        Assert.Equal(0, Sound.Play(null, Vector2.Zero));
        Assert.Null(Heard);
    }

    /// <summary>The answer tells callers how long a cry lasts: it ignores a fixed pitch, while the sound itself rings out.</summary>
    [Theory]
    [InlineData(1, 1)]
    [InlineData(2, 1)]
    [InlineData(0.5f, 2)]
    public void A_fixed_pitch_is_heard_to_its_end(float pitch, float lives)
    {
        Assert.Equal(1, Sound.Play(second, new(3, 4), pitchShift: false, volume: 0.5f, pitch: pitch));
        Assert.Equal((new Vector2(3, 4), 1f, 0.5f, pitch), (Heard!.Transform.Position, Heard.SpatialBlend, Heard.Volume, Heard.Pitch));
        // The object lives for the longer of 1 second and 1 / pitch: 2 seconds at pitch 0.5, but
        // still 1 at pitch 2. It is looked for 0.1 s before and after that end.
        Pass(lives - 0.1f);
        Assert.Equal("Quick Audio", Heard!.Owner.Name);
        Pass(0.2f);
        Assert.Null(Heard);
    }

    [Fact]
    public void A_random_pitch_sets_the_length()
    {
        HashSet<float> pitches = [];
        for (int i = 0; i < 50; i++)
        {
            // The pitch of 3 has no effect while the random shift is on; the returned length
            // follows the drawn pitch, so 0.8 gives 1.25 seconds.
            float length = Sound.Play(second, Vector2.Zero, twoDimensional: true, pitch: 3);
            Assert.Equal(1 / Heard!.Pitch, length, 4);
            Assert.Equal(0, Heard.SpatialBlend);
            pitches.Add(Heard.Pitch);
            // Removed at once, so that Heard finds the next sound and not this one.
            Heard.Owner.RemoveNow();
        }
        Assert.InRange(pitches.Min(), 0.75f, 0.85f);
        Assert.InRange(pitches.Max(), 1.15f, 1.25f);
    }

    [Fact]
    public void A_sound_moves_and_ends_with_what_it_follows()
    {
        SceneObject body = new("Body");
        body.Transform.Position = new(10, 0);
        Sound.Play(second, new(11, 1), follow: body.Transform);
        Assert.Equal(new(11, 1), Heard!.Transform.Position);
        body.Transform.Position = new(20, 0);
        // The offset at the start, (1, 1), is kept: the body at (20, 0) puts the sound at (21, 1).
        Assert.Equal(new(21, 1), Heard!.Transform.Position);
        body.RemoveNow();
        Assert.Null(Heard);
    }

    /// <summary>Also after a scene that was left, or lost what its sounds followed, in the middle of them.</summary>
    [Fact]
    public void Thousands_of_sounds_at_once_stay_a_few_hundred()
    {
        for (int scene = 0; scene < 3; scene++)
        {
            SceneList.Open("", static _ => { });
            SceneObject body = new("Body");
            for (int i = 0; i < 1000; i++) Assert.Equal(1, Sound.Play(second, Vector2.Zero, pitchShift: false, follow: i % 2 == 0 ? body.Transform : null));
            Assert.Equal(200, Find.All<AudioSource>().Length);
            // Half of the sounds follow this body and go with it; the next scene must still reach
            // exactly 200, so they may not go on counting towards the limit.
            if (scene == 1) body.RemoveNow();
        }
        Pass(1.1f);
        Sound.Play(second, Vector2.Zero);
        Assert.Single(Find.All<AudioSource>());
    }
}
