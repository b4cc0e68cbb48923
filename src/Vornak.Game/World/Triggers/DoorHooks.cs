namespace Vornak.World;

public struct DoorCall
{
    public DoorScript Door;
}

public struct DoorOpenerCall
{
    public QDoorOpen Opener;
}

/// <summary>Where other layers step into the work of doors.</summary>
public static class DoorHooks
{
    public static readonly Operation<DoorCall> Step = new();
    public static readonly Operation<DoorOpenerCall> OpenerFrame = new();
}
