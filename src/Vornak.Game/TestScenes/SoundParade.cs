/*
 * Started makes two sources and starts the routine Play, which goes through its acts in order and
 * waits between steps by yielding. NewSource puts each source in the game's mixer group, which is
 * why the controls changed halfway act on the passing loop.
 */
namespace Vornak;

/// <summary>
/// Everything that can be heard, in a row of 30 seconds: families of sounds, a loop that passes by, the controls of the
/// game's group, and the layers of a fight that enter one by one.
/// </summary>
sealed class SoundParade : Component
{
    AudioSource speaker = null!, passing = null!;
    readonly List<AudioSource> layers = [];

    protected override void Started()
    {
        speaker = NewSource("Speaker", null);
        passing = NewSource("Passing", "Sounds/objects/sawIdle");
        passing.Loop = true;
        passing.SpatialBlend = 1;
        StartRoutine(Play());
    }

    /// <summary>
    /// The speaker has no clip of its own, because PlayOneShot is handed one each time.
    /// </summary>
    static AudioSource NewSource(string name, string? clip)
    {
        AudioSource source = new SceneObject(name).Add<AudioSource>();
        source.Group = AudioMixer.Game;
        source.Clip = Resources.Load<AudioClip>(clip);
        return source;
    }

    IEnumerator<Wait> Play()
    {
        foreach (string folder in (string[])["Sounds/weapons", "Sounds/Footstep/Concrete", "Sounds/Footstep/Metal", "Sounds/Casing", "Sounds/voices"])
            foreach (AudioClip clip in Resources.LoadAll<AudioClip>(folder).Take(5))
            {
                // A new clip starts every 0.3 seconds, so longer ones overlap. Five folders of at
                // most five clips take up to 7.5 seconds.
                speaker.PlayOneShot(clip);
                yield return Wait.Seconds(0.3f);
            }

        passing.Transform.Position = new(-30, 0);
        passing.Play();
        // 60 units at 20 a second: the loop passes in about 3 seconds.
        for (float x = -30; x < 30; x += 20 * Time.Delta)
        {
            passing.Transform.Position = new(x, 0);
            yield return Wait.Frame;
        }
        // Without spatial blend the loop is heard evenly although it has stopped far to the right,
        // so that only the controls change it.
        passing.SpatialBlend = 0;
        foreach ((string control, float value, float rest) in ((string, float, float)[])[("Cutoff", 600, 22000), ("Pitch", 0.33f, 1), ("OverallVolume", -30, 0)])
        {
            AudioMixer.Game.SetFloat(control, value);
            yield return Wait.Seconds(1);
            // Each control is put back before the next one is tried, so their effects do not add
            // up.
            AudioMixer.Game.SetFloat(control, rest);
            yield return Wait.Seconds(0.5f);
        }
        passing.Stop();

        // One start time for all layers keeps them in step. They all run silently from the start,
        // and only their volume changes later.
        double now = AudioClock.Time;
        foreach (string layer in Resources.PathsOf<AudioClip>("music").Where(static path => path.Contains("combat1-")))
        {
            AudioSource source = NewSource(layer, layer);
            source.Loop = true;
            source.Volume = 0;
            source.PlayScheduled(now);
            layers.Add(source);
        }
        // Each layer takes about 2 seconds to rise from 0 to 1, and the next waits until it is
        // done.
        foreach (AudioSource layer in layers)
            for (; layer.Volume < 1; layer.Volume += Time.Delta / 2) yield return Wait.Frame;
    }
}
