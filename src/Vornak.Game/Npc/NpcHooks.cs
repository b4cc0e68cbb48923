namespace Vornak.Npc;

/// <summary>A call of an operation without arguments.</summary>
public struct BrainCall
{
    public AIScript Brain;
}

public struct ChatterCall
{
    public Chatter Speaker;
}

public struct SayCall
{
    public Chatter Speaker;
    public string Text;
    public int Priority;
    public float Time;
}

/// <summary>Where other layers step into the work of those who drive bodies by themselves, and the calls they may replace.</summary>
public static class NpcHooks
{
    public static readonly Operation<BrainCall> Started = new(), Step = new(), Frame = new();
    public static readonly Operation<ChatterCall> AllyDied = new(), Died = new();
    public static readonly Operation<SayCall> Say = new();

    /// <summary>Whether the first body is an enemy of the second, which looks for some.</summary>
    public static readonly Replaceable<Func<BodyScript, BodyScript, bool>> TeamsDiffer = new(static (candidate, own) => candidate.team != own.team);
}
