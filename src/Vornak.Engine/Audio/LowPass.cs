namespace Vornak.Engine.Audio;

/// <summary>Takes 12 dB away per octave above a frequency that may change at any time without a click.</summary>
struct LowPass
{
    /// <summary>Numbers that belong to one frequency, for all samples of a block.</summary>
    public readonly struct Shape
    {
        public readonly float A, B, C;

        public Shape(float cutoff, int rate)
        {
            // Half the sampling rate is the end of what exists.
            float g = MathF.Tan(MathF.PI * Math.Min(cutoff / rate, 0.49f));
            A = 1 / (1 + g * (g + MathF.Sqrt(2)));
            B = g * A;
            C = g * B;
        }
    }

    float first, second;

    /// <summary>What still rings can no longer be heard.</summary>
    public bool IsQuiet
    {
        get
        {
            if (MathF.Abs(first) + MathF.Abs(second) > 1e-6f) return false;
            first = second = 0;
            return true;
        }
    }

    public float Next(float sample, in Shape shape)
    {
        float rest = sample - second;
        float band = shape.A * first + shape.B * rest;
        float low = second + shape.B * first + shape.C * rest;
        first = 2 * band - first;
        second = 2 * low - second;
        return low;
    }
}
