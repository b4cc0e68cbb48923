/*
 * Stateless gates, computed anew in each logic step from the inputs heard since the step before.
 * LogicRuntimeBase collects the inputs and calls Evaluate; a gate whose result is high reports its
 * output number, and a low one stays silent. What it reports is delivered after all nodes have
 * been evaluated, so the next gate sees it one step later.
 */
namespace Vornak.Online;

public sealed class BinaryLogicGateData
{
    /// <summary>
    /// With -1 nothing is connected: such an input gets no route and stays low, and such an output
    /// reaches nobody.
    /// </summary>
    public int inputA = -1, inputB = -1, output = -1;
}

public abstract class BinaryLogicGateRuntime : LogicRuntimeBase<BinaryLogicGateData>
{
    private protected override int[] ListInputs() => [data.inputA, data.inputB];

    private protected override void Evaluate(bool a, bool b, bool _)
    {
        if (IsHigh(a, b)) LogicTickService.OutputHigh(data.output);
    }

    private protected abstract bool IsHigh(bool a, bool b);
}

public sealed class AndGateRuntime : BinaryLogicGateRuntime
{
    private protected override bool IsHigh(bool a, bool b) => a && b;
}

public sealed class OrGateRuntime : BinaryLogicGateRuntime
{
    private protected override bool IsHigh(bool a, bool b) => a || b;
}

public sealed class XorGateRuntime : BinaryLogicGateRuntime
{
    private protected override bool IsHigh(bool a, bool b) => a != b;
}

public sealed class XnorGateRuntime : BinaryLogicGateRuntime
{
    private protected override bool IsHigh(bool a, bool b) => a == b;
}

public sealed class NandGateRuntime : BinaryLogicGateRuntime
{
    /// <summary>
    /// Silence counts as low, so this is high even with no input connected.
    /// </summary>
    private protected override bool IsHigh(bool a, bool b) => !(a && b);
}

public sealed class NorGateRuntime : BinaryLogicGateRuntime
{
    private protected override bool IsHigh(bool a, bool b) => !(a || b);
}

public sealed class NotGateData
{
    public int input = -1, output = -1;
}

public sealed class NotGateRuntime : LogicRuntimeBase<NotGateData>
{
    private protected override int[] ListInputs() => [data.input];

    private protected override void Evaluate(bool isHigh, bool _, bool __)
    {
        // Needs no activation to speak: it reports in each step in which nothing was heard.
        if (!isHigh) LogicTickService.OutputHigh(data.output);
    }
}

public sealed class ConstantGateData
{
    public int output = -1, value = 1;
}

public sealed class ConstantGateRuntime : LogicRuntimeBase<ConstantGateData>
{
    private protected override void Evaluate(bool _, bool __, bool ___)
    {
        if (data.value != 0) LogicTickService.OutputHigh(data.output);
    }
}
