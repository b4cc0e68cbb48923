namespace Vornak.Audio;

/// <summary>The one call for short sounds.</summary>
public sealed partial class Sound : Component
{
    /// <summary>Distances up to which a sound, and a blast, has its full volume.</summary>
    const float Reach = 4, BlastReach = 12;

    /// <summary>The group of everything that sounds in the world.</summary>
    static AudioGroup Group => ResourceManager.main?.mixer ?? AudioMixer.Game;

    /// <summary>
    /// Plays a clip once at a place, or everywhere alike. With a pitch shift the pitch is random and the given one does not
    /// count; a sound that follows something moves with it and ends with it. Returns the seconds that it lasts, 0 without a clip.
    /// </summary>
    public static float Play(
        AudioClip? clip, Vector2 pos, bool twoDimensional = false, bool pitchShift = true, Transform? follow = null, float volume = 1, float pitch = 1) =>
        Play(Group, clip, pos, twoDimensional, pitchShift, follow, volume, pitch);

    /// <summary>For explosions: louder than the shots before them, also to the ears that ring from them.</summary>
    public static float PlayBlast(AudioClip? clip, Vector2 pos) =>
        Play(AudioMixer.Loud, clip, pos, twoDimensional: false, pitchShift: true, follow: null, volume: 1, pitch: 1, BlastReach);

    /// <summary>For menus: heard as it is, also while the world and its sounds stand still.</summary>
    public static float PlayInterface(AudioClip? clip) =>
        Play(AudioMixer.Default, clip, Vector2.Zero, twoDimensional: true, pitchShift: false, follow: null, volume: 1, pitch: 1);

    /// <summary>A sound that goes on at an object, silent and at rest until somebody turns it up and plays it.</summary>
    public static AudioSource AddLoop(SceneObject at, AudioClip? clip, bool twoDimensional = false)
    {
        AudioSource source = at.Add<AudioSource>();
        source.Clip = clip;
        source.Loop = true;
        source.Volume = 0;
        source.SpatialBlend = twoDimensional ? 0 : 1;
        source.Group = Group;
        return source;
    }

    static float Play(
        AudioGroup group, AudioClip? clip, Vector2 pos, bool twoDimensional, bool pitchShift, Transform? follow, float volume, float pitch,
        float reach = Reach)
    {
        if (clip == null) return 0;
        if (pitchShift) pitch = Chance.Range(0.75f, 1.25f);
        float length = pitchShift ? clip.Length / pitch : clip.Length;
        if (!ShortSound.HasRoom) return length;
        ShortSound sound = ShortSound.Take(pos, follow);
        AudioSource source = sound.Source;
        source.Clip = clip;
        source.SpatialBlend = twoDimensional ? 0 : 1;
        source.MinDistance = reach;
        source.Group = group;
        source.Volume = volume;
        source.Pitch = pitch;
        source.Play();
        // Callers take a fixed pitch for the clip's own length; a deep voice still rings out.
        sound.EndAfter(pitch is > 0 and < 1 ? clip.Length / pitch : length);
        return length;
    }
}
