/*
 * Props that answer one activation by sending other numbers on at once, without the step of delay
 * that gates have. Begin turns the builder's text into ids through IdList, and Activated hands
 * them to LogicTickService.Send: the hub sends each id, the router one drawn from its list. Since
 * receivers may send in turn before Send returns, both keep a flag against re-entry.
 */
using System.Globalization;

namespace Vornak.Online;

/// <summary>Numbers as builders list them. What is none, or negative, is left out.</summary>
static class IdList
{
    static readonly char[] separators = [',', ';', ' ', '\t', '\r', '\n'];

    /// <summary>
    /// Unreadable pieces become -1, so one filter drops them with the negatives. Order and
    /// duplicates stay: "3,x,-2,3" gives [3, 3].
    /// </summary>
    public static int[] Parse(string text) =>
    [
        .. text.Split(separators, StringSplitOptions.RemoveEmptyEntries)
            .Select(static piece => int.TryParse(piece, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int id) ? id : -1)
            .Where(static id => id >= 0)
    ];
}

public sealed class HubData
{
    public int activationId;
    public string outputIds = "3,4,5";
}

public sealed class HubRuntime : CustomPropRuntime<HubData>
{
    int[] outputs = [];

    /// <summary>A ring of hubs ends where it began.</summary>
    bool isForwarding;

    private protected override int[] ListInputs() => [data.activationId];

    /// <summary>
    /// Distinct keeps a number that is listed twice from being sent twice for one activation.
    /// </summary>
    private protected override void Begin(Vector2 size) => outputs = [.. IdList.Parse(data.outputIds).Distinct()];

    private protected override void Activated(int input)
    {
        if (isForwarding) return;
        isForwarding = true;
        try { foreach (int id in outputs) LogicTickService.Send(id); }
        finally { isForwarding = false; }
    }
}

public sealed class RandomIdRouterData
{
    public int activationId;
    public string outputIds = "3,4,5";
}

public sealed class RandomIdRouterRuntime : CustomPropRuntime<RandomIdRouterData>
{
    /// <summary>One that is listed twice is twice as likely.</summary>
    int[] outputs = [];
    bool isForwarding;

    private protected override int[] ListInputs() => [data.activationId];

    private protected override void Begin(Vector2 size) => outputs = IdList.Parse(data.outputIds);

    private protected override void Activated(int input)
    {
        // An empty list leaves nothing to draw from, so it must be ruled out before Chance.Of.
        if (isForwarding || outputs.Length == 0) return;
        isForwarding = true;
        try { LogicTickService.Send(Chance.Of(outputs)); }
        finally { isForwarding = false; }
    }
}
