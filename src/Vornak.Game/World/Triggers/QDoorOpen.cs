namespace Vornak.World;

/// <summary>Beside a door that the player opens with a key, once.</summary>
public sealed class QDoorOpen : Component
{
    /// <summary>Only doors of this number have the lock.</summary>
    const int LockedDoor = 69;

    const float Reach = 28;

    /// <summary>Shows above the lock until it is open.</summary>
    public SceneObject keyIcon = null!;

    protected override void Started()
    {
        if (Settings.GetInt("keyPrompts") == 0) keyIcon.Active = false;
    }

    protected override void Frame()
    {
        DoorOpenerCall call = new() { Opener = this };
        DoorHooks.OpenerFrame.Run(ref call, static (ref c) => c.Opener.LookForKey());
    }

    /// <summary>It is the key of slow motion, whichever the player has chosen.</summary>
    internal static bool IsKeyTurned =>
        PlayerScript.player is { } player && !PlayerScript.IsHeldStill && (QVInput.GetKeyDown(Key.Q) || player.Pressed("Slowmo"));

    void LookForKey()
    {
        if (IsKeyTurned && IsInReach(PlayerScript.player!.bodyScript)) Open();
    }

    internal bool IsInReach(BodyScript body) => Vector2.Distance(body.Transform.Position, Transform.Position) < Reach;

    internal void Open()
    {
        if (!Active) return;
        PutAway();
        Get<DoorScript>()!.Activate(LockedDoor);
    }

    /// <summary>The door has no lock any more.</summary>
    internal void PutAway()
    {
        Active = false;
        Remove();
        keyIcon.Active = false;
    }
}
