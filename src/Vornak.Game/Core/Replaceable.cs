namespace Vornak.Core;

/// <summary>
/// A call of the game that other layers may do in another way. Each is given the call as the layers before it have left it, and decides
/// whether to go on with that: whoever comes last does not put the others out of work.
/// </summary>
public sealed class Replaceable<TCall>(TCall plain) where TCall : Delegate
{
    public TCall Call { get; private set; } = plain;

    public void Wrap(Func<TCall, TCall> layer) => Call = layer(Call);
}
