namespace Vornak.World;

// What it looks for around itself, now and then, as long as it can be seen.
public sealed partial class CrateScript
{
    const float LookPeriod = 0.45f, WedgePeriod = 0.15f;

    /// <summary>Squared speed from which others look up.</summary>
    const float NoticedSpeed = 5;

    /// <summary>Those nearer than the first have no time to look; those beyond the second don't notice.</summary>
    const float TooNear = 2.5f, LookRadius = 15;

    /// <summary>A press that leaves it less than twice this above the floor breaks it.</summary>
    const float LeastRoom = 0.06f;

    static readonly List<Collider> around = [];
    static readonly List<RayHit> between = [];

    protected override void WillBeDrawn()
    {
        CrateCall call = new() { Crate = this };
        CrateHooks.Drawn.Run(ref call, static (ref c) => c.Crate.LookAround());
    }

    void LookAround()
    {
        checkTime -= Time.Delta;
        colCheckTime -= Time.Delta;
        hitCooldown -= Time.Delta;
        if (checkTime < 0)
        {
            checkTime = LookPeriod;
            if (rb.Velocity.LengthSquared() > NoticedSpeed) DrawLooks();
        }
        if (colCheckTime < 0)
        {
            colCheckTime = WedgePeriod;
            if (!IsUnbreakable && IsWedged()) Damage(Unbreakable);
        }
    }

    void DrawLooks()
    {
        PhysicsWorld.OverlapCircle(Transform.Position, LookRadius, Layers.Mask(Layers.Default), around);
        foreach (Collider collider in around)
        {
            if (collider.Get<BodyScript>() is not { isPlayer: false } body || body.Brain is not { } brain) continue;
            Vector2 way = body.Transform.Position - Transform.Position;
            if (way.Length() > TooNear && IsFree(way)) DrawLookOf(brain);
        }
    }

    bool IsFree(Vector2 way)
    {
        PhysicsWorld.RaycastAll(Transform.Position, way, way.Length(), Layers.Mask(Layers.Ground), between);
        return between.TrueForAll(hit => hit.Object == Owner);
    }

    bool IsWedged()
    {
        PhysicsWorld.OverlapCircle(Transform.Position, LeastRoom, Layers.Mask(Layers.Ground), around);
        int marks = Get<Collider>()!.Marks;
        foreach (Collider ground in around)
            if (ground.Owner != Owner && ground.Owner.Tag != "Platform" && (ground.Passes & marks) == 0) return true;
        return false;
    }
}
