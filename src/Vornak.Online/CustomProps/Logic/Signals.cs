/*
 * Sources and shapers of signals over time: an edge detector, a clock and a pulse at the start.
 * All are evaluated once per logic step by LogicRuntimeBase and keep what they need between steps
 * in their own fields.
 */
namespace Vornak.Online;

public sealed class EdgeDetectorData
{
    public int input = -1, output = -1, mode;
}

/// <summary>Makes one press of a level that changes.</summary>
public sealed class EdgeDetectorRuntime : LogicRuntimeBase<EdgeDetectorData>
{
    const int Rising = 0, Falling = 1, Both = 2;

    bool wasHigh;

    private protected override int[] ListInputs() => [data.input];

    private protected override void Evaluate(bool isHigh, bool _, bool __)
    {
        // The input was low before the first step, so one that is high at once is a rising edge.
        // The output is high for a single step per change.
        if (isHigh != wasHigh && (data.mode == Both || data.mode == (isHigh ? Rising : Falling))) LogicTickService.OutputHigh(data.output);
        wasHigh = isHigh;
    }
}

public sealed class ClockSignalData
{
    public int output = -1;

    /// <summary>Seconds.</summary>
    public float period = 1;
    public int initialHigh;
}

/// <summary>High for half of its period, then low for as long.</summary>
public sealed class ClockSignalRuntime : LogicRuntimeBase<ClockSignalData>
{
    double elapsed;
    bool isHigh;

    private protected override void Begin(Vector2 size)
    {
        base.Begin(size);
        isHigh = data.initialHigh != 0;
    }

    private protected override void Evaluate(bool _, bool __, bool ___)
    {
        // Half a period is at least one step, so a very short period flips in each step and never
        // needs two flips in one.
        double half = Math.Max(Time.StepLength, data.period / 2);
        elapsed += Time.StepLength;
        // A hair less, or sums of steps would come a step late.
        if (elapsed >= half - 1e-6)
        {
            // The remainder is kept so that the rhythm does not drift. With steps of 0.02 and a
            // half of 0.05, it flips in step 3 with 0.01 left over, then in step 5.
            elapsed -= half;
            isHigh = !isHigh;
        }
        if (isHigh) LogicTickService.OutputHigh(data.output);
    }
}

public sealed class ActivateOnStartData
{
    public int output = -1;
}

public sealed class ActivateOnStartRuntime : LogicRuntimeBase<ActivateOnStartData>
{
    bool hasFired;

    private protected override void Evaluate(bool _, bool __, bool ___)
    {
        // Fires in the first step in which the prop is evaluated; while it is inactive, the pulse
        // waits.
        if (!hasFired) LogicTickService.OutputHigh(data.output);
        hasFired = true;
    }
}
