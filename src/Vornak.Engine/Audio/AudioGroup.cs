namespace Vornak.Engine.Audio;

/// <summary>
/// Sounds that are turned down, muffled or slowed together. The controls are set by name, as often as one likes, and
/// glide to their new values.
/// </summary>
public sealed class AudioGroup
{
    /// <summary>The highest frequency that the low-pass lets through unchanged, in hertz.</summary>
    public const float Open = 22000;

    /// <summary>Below this pitch a sound fades, or it would end as a standing pressure when time stops.</summary>
    const float LowestFullPitch = 0.05f;

    /// <summary>Part of the way to a new value that a control goes in one block: about 20 ms for most of it.</summary>
    const float Glide = 0.15f;

    readonly AudioGroup? volumeOf, soundsLike;

    // As set by the game, then as heard at the moment.
    float pitch = 1, cutoff = Open, decibels;
    float pitchNow = 1, cutoffNow = Open, volumeNow = 1;
    LowPass left, right;

    internal AudioGroup(string name, AudioGroup? volumeOf = null, AudioGroup? soundsLike = null) =>
        (Name, this.volumeOf, this.soundsLike) = (name, volumeOf, soundsLike);

    public string Name { get; }

    /// <summary>Samples of the block that is being mixed, left and right in turn.</summary>
    internal readonly float[] Block = new float[AudioMixer.BlockLength * 2];

    /// <summary>Something was mixed into the block.</summary>
    internal bool IsSounding { get; set; }

    /// <summary>Speed of all sounds of the group; at 0 they stand where they are.</summary>
    internal float Pitch => pitchNow;

    internal float PitchVolume => Math.Min(1, pitchNow / LowestFullPitch);

    /// <summary>
    /// "Pitch" (1 as recorded), "Cutoff" or "MusicLow" (low-pass in hertz, 22000 open), "OverallVolume" (decibels, 0 full).
    /// Returns false for any other name.
    /// </summary>
    public bool SetFloat(string name, float value)
    {
        if (!float.IsFinite(value)) return false;
        switch (name)
        {
            case "Pitch": pitch = Math.Max(0, value); return true;
            case "Cutoff" or "MusicLow": cutoff = Math.Clamp(value, 10, Open); return true;
            case "OverallVolume": decibels = Math.Clamp(value, -80, 20); return true;
            default: return false;
        }
    }

    /// <summary>The value that was set last, also while the control is still on its way there.</summary>
    public float GetFloat(string name) => name switch
    {
        "Pitch" => pitch,
        "Cutoff" or "MusicLow" => cutoff,
        "OverallVolume" => decibels,
        _ => 0,
    };

    internal void ArriveAtControls()
    {
        TakeOverControls();
        (pitchNow, cutoffNow, volumeNow) = (pitch, cutoff, Volume);
    }

    void TakeOverControls()
    {
        if (soundsLike != null) (pitch, cutoff) = (soundsLike.pitch, soundsLike.cutoff);
    }

    internal void BeginBlock()
    {
        TakeOverControls();
        pitchNow = MathF.Abs(pitch - pitchNow) < 0.001f ? pitch : pitchNow + (pitch - pitchNow) * Glide;
        if (IsSounding) Array.Clear(Block);
        IsSounding = false;
    }

    /// <summary>Filters what was mixed and adds it to the sum of all groups.</summary>
    internal void AddTo(Span<float> sum)
    {
        float volumeBefore = volumeNow;
        volumeNow += (Volume - volumeNow) * Glide;
        cutoffNow *= MathF.Pow(cutoff / cutoffNow, Glide);
        if (!IsSounding && left.IsQuiet && right.IsQuiet) return;

        LowPass.Shape shape = new(cutoffNow, AudioMixer.Rate);
        float volume = volumeBefore, step = (volumeNow - volumeBefore) / AudioMixer.BlockLength;
        for (int i = 0; i < sum.Length; i += 2)
        {
            sum[i] += left.Next(Block[i], shape) * volume;
            sum[i + 1] += right.Next(Block[i + 1], shape) * volume;
            volume += step;
        }
    }

    float Volume => MathF.Pow(10, decibels / 20) * (volumeOf?.Volume ?? 1);
}
