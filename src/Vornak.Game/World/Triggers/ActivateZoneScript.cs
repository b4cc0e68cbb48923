namespace Vornak.World;

/// <summary>Switches something on when somebody comes in.</summary>
public sealed class ActivateZoneScript : Component, IFromLevel
{
    public int id;
    public bool activateOnce;

    /// <summary>Only they count; empty = everybody.</summary>
    public string team = "";
    public bool activated;

    public void TakeFrom(LevelPart part)
    {
        (id, team, activateOnce) = (part.id, part.team, true);
        Get<BoxCollider>()!.Size = part.size;
    }

    protected override void TriggerEntered(Collider other)
    {
        ZoneCall call = new() { Zone = this, Entered = other };
        TriggerHooks.ZoneEntered.Run(ref call, static (ref c) => c.Zone.Notice(c.Entered));
    }

    /// <summary>He may stand where only those of his new side count, such as in the exit: he comes in now.</summary>
    internal static void NoticeNewSide(BodyScript body)
    {
        foreach (ActivateZoneScript zone in Find.All<ActivateZoneScript>())
            if (zone.team == body.team && PhysicsWorld.Distance(zone.Get<Collider>()!, body.coll, out _) < 0) zone.TriggerEntered(body.coll);
    }

    void Notice(Collider entered)
    {
        if (activated || !Counts(entered)) return;
        Activation.Send(id);
        if (!activateOnce) return;
        activated = true;
        Remove();
    }

    /// <summary>A ragdoll comes in limb by limb: that would set a repeating zone off many times.</summary>
    bool Counts(Collider entered)
    {
        if (entered.Get<BodyScript>() is { } body) return IsOfTeam(body);
        return activateOnce && entered.Get<LimbScript>()?.Bearer is { } lying && IsOfTeam(lying);
    }

    bool IsOfTeam(BodyScript body) => team.Length == 0 || body.team == team;
}
