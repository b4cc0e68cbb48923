namespace Vornak.Online;

/// <summary>
/// A prop that computes. An input is high in a step when its number has been heard since the step before: a press lasts one
/// step, and whoever wants to stay high says so in each.
/// </summary>
public abstract class LogicRuntimeBase<TData> : CustomPropRuntime<TData>, ILogicTickNode
{
    /// <summary>A bit for each input.</summary>
    int high;

    private protected override void Begin(Vector2 size) => LogicTickService.Register(this);

    private protected override void Activated(int input) => high |= 1 << input;

    void ILogicTickNode.LogicEvaluate()
    {
        if (!IsActive) return;
        int now = high;
        high = 0;
        Evaluate((now & 1) != 0, (now & 2) != 0, (now & 4) != 0);
    }

    /// <summary>Once each step, with its inputs in their order.</summary>
    private protected abstract void Evaluate(bool first, bool second, bool third);
}
