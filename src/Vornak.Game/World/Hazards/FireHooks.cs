namespace Vornak.World;

public struct FireCall
{
    public FireScript Fire;
}

public struct IncineratorCall
{
    public Incinerator Incinerator;
    public Collider Other;
}

/// <summary>Where other layers step into the work of fire.</summary>
public static class FireHooks
{
    public static readonly Operation<FireCall> Created = new();
    public static readonly Operation<IncineratorCall> Entered = new(), Stays = new();

    /// <summary>May take out some of what a fire burns.</summary>
    public static readonly Replaceable<Action<FireScript, List<Collider>>> Filter = new(static (_, _) => { });
}
