using System.Numerics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Audio;

/// <summary>
/// Plays clips from its object's place, or without a place. Falls silent as soon as it or its object is switched off.
/// </summary>
public sealed class AudioSource : Component
{
    /// <summary>A sound beside the view is still heard a little on the other side.</summary>
    const float FarthestToSide = 0.8f;

    static readonly List<AudioSource> sounding = [];

    readonly Voice voice = new();

    /// <summary>Clips played once over the source's own.</summary>
    readonly List<(Voice Voice, float Volume)> extras = [];
    float wantedVolume = 1;
    Vector2 sides = Vector2.One;
    bool isSounding;

    public AudioClip? Clip { get; set; }
    public bool PlayOnCreation { get; set; }

    /// <summary>0 without a place, 1 at the object's place.</summary>
    public float SpatialBlend { get; set; }

    /// <summary>Up to here a sound at a place has its full volume.</summary>
    public float MinDistance { get; set; } = 4;

    /// <summary>From here on it is silent.</summary>
    public float MaxDistance { get; set; } = 60;

    /// <summary>Evenly quieter between the two distances, instead of half the volume at twice the distance.</summary>
    public bool LinearRolloff { get; set; }

    public bool Mute { get; set { field = value; PassVolume(); } }

    /// <summary>0 to 1; other values are clamped.</summary>
    public float Volume
    {
        get => wantedVolume;
        set
        {
            wantedVolume = float.IsFinite(value) ? Math.Clamp(value, 0, 1) : 0;
            PassVolume();
        }
    }

    /// <summary>Speed and pitch together, 1 as recorded.</summary>
    public float Pitch
    {
        get => voice.Pitch;
        set => voice.Pitch = float.IsFinite(value) ? Math.Clamp(value, 0, 10) : 1;
    }

    public bool Loop { get => voice.Loops; set => voice.Loops = value; }
    public AudioGroup Group { get => voice.Group; set => voice.Group = value; }
    public bool PlaysThroughPause { get => voice.PlaysThroughPause; set => voice.PlaysThroughPause = value; }

    /// <summary>True while the source's own clip has not ended, also when nobody can hear it.</summary>
    public bool IsPlaying => voice.IsPlaying && !voice.IsPaused;

    /// <summary>Place in the clip, in samples. Values beyond the clip are clamped.</summary>
    [PlayOnly]
    public int TimeSamples
    {
        get => voice.Position;
        set
        {
            if (Clip != null) voice.Seek(Math.Clamp(value, 0, Clip.Samples - 1));
        }
    }

    /// <summary>Place in the clip, in seconds.</summary>
    [PlayOnly]
    public float Time
    {
        get => Clip == null ? 0 : (float)voice.Position / Clip.Rate;
        set
        {
            if (Clip != null) TimeSamples = (int)Math.Clamp((double)value * Clip.Rate, 0, Clip.Samples);
        }
    }

    /// <summary>From the start, also when it plays already.</summary>
    public void Play() => Start(0);

    /// <summary>Starts at a time of <see cref="AudioClock"/>: sources with the same time start on the same sample.</summary>
    public void PlayScheduled(double audioTime) => Start(Math.Max(1, (long)(audioTime * AudioMixer.Rate)));

    void Start(long clockFrame)
    {
        if (Clip == null || Clip.Samples == 0 || !IsActive) return;
        voice.IsPaused = false;
        BeHeard();
        voice.Play(Clip, clockFrame);
    }

    /// <summary>Plays a clip over whatever the source plays already.</summary>
    public void PlayOneShot(AudioClip? clip, float volume = 1)
    {
        if (clip == null || clip.Samples == 0 || !IsActive) return;
        extras.RemoveAll(static extra => !extra.Voice.IsPlaying);
        Voice extra = new() { Group = Group, Pitch = Pitch, PlaysThroughPause = PlaysThroughPause };
        extras.Add((extra, Math.Clamp(volume, 0, 1)));
        BeHeard();
        extra.Play(clip);
    }

    public void Stop()
    {
        voice.Stop();
        foreach ((Voice extra, _) in extras) extra.Stop();
    }

    public void Pause() => voice.IsPaused = true;
    public void UnPause() => voice.IsPaused = false;

    /// <summary>Goes on from where the other source is, to the fraction of a sample: inaudible when it is there already.</summary>
    public void Follow(AudioSource other) => voice.Follow(other.voice);

    protected internal override void Enabled()
    {
        if (PlayOnCreation) Play();
    }

    protected internal override void Disabled() => Stop();

    void BeHeard()
    {
        Place();
        if (isSounding) return;
        isSounding = true;
        sounding.Add(this);
    }

    /// <summary>All sources that play follow their objects and the view.</summary>
    internal static void PlaceAll()
    {
        for (int i = sounding.Count - 1; i >= 0; i--)
        {
            AudioSource source = sounding[i];
            if (source.IsSilent)
            {
                source.isSounding = false;
                sounding[i] = sounding[^1];
                sounding.RemoveAt(sounding.Count - 1);
            }
            else if (source.SpatialBlend > 0) source.Place();
        }
    }

    bool IsSilent
    {
        get
        {
            foreach ((Voice extra, _) in extras)
                if (extra.IsPlaying) return false;
            return !voice.IsPlaying;
        }
    }

    void Place()
    {
        sides = Vector2.One;
        if (SpatialBlend > 0)
        {
            (Vector2 centre, float z, float halfWidth) = AudioListener.View;
            Vector2 offset = Transform.Position - centre;
            float near = Near(new Vector3(offset, Transform.Z - z).Length());
            float side = Math.Clamp(offset.X / halfWidth, -FarthestToSide, FarthestToSide);
            sides = Vector2.Lerp(sides, near * new Vector2(MathF.Sqrt(1 - side), MathF.Sqrt(1 + side)), SpatialBlend);
        }
        PassVolume();
    }

    float Near(float distance)
    {
        if (distance <= MinDistance) return 1;
        if (distance >= MaxDistance) return 0;
        if (LinearRolloff) return (MaxDistance - distance) / (MaxDistance - MinDistance);
        // Lowered a little, so that nothing is cut off at the far end.
        float last = MinDistance / MaxDistance;
        return (MinDistance / distance - last) / (1 - last);
    }

    void PassVolume()
    {
        Vector2 heard = Mute ? Vector2.Zero : sides * wantedVolume;
        (voice.Left, voice.Right) = (heard.X, heard.Y);
        foreach ((Voice extra, float volume) in extras) (extra.Left, extra.Right) = (heard.X * volume, heard.Y * volume);
    }
}
