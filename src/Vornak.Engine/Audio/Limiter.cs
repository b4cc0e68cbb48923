namespace Vornak.Engine.Audio;

/// <summary>
/// Keeps the sum of many sounds below full scale. It hears each block before it is played, and is down in time: the
/// output is one block late.
/// </summary>
sealed class Limiter
{
    const float Ceiling = 0.95f;

    /// <summary>Part of the way back to full volume in one block: about 0.1 s for most of it.</summary>
    const float Recovery = 0.03f;

    readonly float[] waiting = new float[AudioMixer.BlockLength * 2];
    float allowed = 1, volume = 1;

    /// <summary>Takes the next block and leaves the one before in its place.</summary>
    public void Work(Span<float> block)
    {
        float peak = 0;
        foreach (float sample in block) peak = Math.Max(peak, MathF.Abs(sample));
        float allowedNext = peak > Ceiling ? Ceiling / peak : 1;

        // Between two values that both suit the waiting block, every value does.
        float goal = Math.Min(volume + (1 - volume) * Recovery, Math.Min(allowed, allowedNext));
        float step = (goal - volume) / AudioMixer.BlockLength;
        for (int i = 0; i < block.Length; i += 2)
        {
            volume += step;
            (block[i], waiting[i]) = (waiting[i] * volume, block[i]);
            (block[i + 1], waiting[i + 1]) = (waiting[i + 1] * volume, block[i + 1]);
        }
        volume = goal;
        allowed = allowedNext;
    }
}
