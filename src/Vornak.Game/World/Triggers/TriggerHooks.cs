namespace Vornak.World;

public struct ButtonCall
{
    public ButtonScript Button;
}

public struct ZoneCall
{
    public ActivateZoneScript Zone;
    public Collider Entered;
}

/// <summary>Made for every number that the zone hears, also for those of others.</summary>
public struct TeleportCall
{
    public TeleportZone Zone;
    public int Id;
}

/// <summary>Where other layers step into what switches things on, and the calls they may replace.</summary>
public static class TriggerHooks
{
    public static readonly Operation<ButtonCall> ButtonPressed = new();
    public static readonly Operation<ZoneCall> ZoneEntered = new();
    public static readonly Operation<TeleportCall> Teleport = new();

    /// <summary>A number is sent. Who knows already by whom it is heard need not ask everybody.</summary>
    public static readonly Replaceable<Action<int>> Activate = new(Activation.TellAll);

    /// <summary>How often a button of a level can be used, by the number in its record.</summary>
    public static readonly Replaceable<Action<ButtonScript, int>> ButtonMode = new(static (button, mode) => button.activateOnce = mode > 0);

    /// <summary>Told before a trigger kills a team, or stuns one for so many seconds.</summary>
    public static readonly Replaceable<Action<string>> TeamDies = new(static _ => { });
    public static readonly Replaceable<Action<string, float>> TeamIsStunned = new(static (_, _) => { });
}
