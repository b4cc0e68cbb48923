namespace Vornak.Body;

// Standing bodies leave each other room for their heads. Whoever runs into one pushes it aside and gets past.
public sealed partial class BodyScript
{
    /// <summary>Between two that stand, and how far below or above each other they still are in the way.</summary>
    const float HeadRoom = 0.95f, SameLevel = 1.2f;

    /// <summary>Speed at which a body gives way, for each unit that is missing, and the most: a runner is faster and gets past.</summary>
    const float GivingWay = 5, MostGivingWay = 2;

    /// <summary>Of the speed of whoever has somebody in the way.</summary>
    const float ShovingShare = 0.8f;

    /// <summary>Whoever comes faster than this shoves.</summary>
    const float ShoveSpeed = 3.5f;

    /// <summary>Speed that a shove gives, and share that it leaves to the runner.</summary>
    const float ShovedSpeed = 1.5f, ShoveLoss = 0.8f;

    /// <summary>The shoved body ducks below the runner's head for so many seconds, and leans by so many degrees.</summary>
    const float DuckingTime = 0.35f, ShovedLean = 25;

    static readonly List<Collider> company = [];

    /// <summary>Speed away from those who stand too near.</summary>
    float wayAside;

    /// <summary>+1 or -1: on that side somebody is in the way.</summary>
    int crowdedSide;

    void LeaveRoom()
    {
        (wayAside, crowdedSide) = (0, 0);
        // In the air they meet with full force.
        coll.StepsAside = StandsInCompany;
        if (!coll.StepsAside) return;
        Vector2 here = Transform.Position;
        PhysicsWorld.OverlapBox(here, new Vector2(2 * HeadRoom, SameLevel) * characterScale, 0, Layers.Mask(Layers.Default), company);
        foreach (Collider near in company)
            if (near.Get<BodyScript>() is { StandsInCompany: true } other && other != this) GiveWayTo(other);
        if (wayAside != 0 && !HasGroundAt(MathF.Sign(wayAside) * HeadRoom / 2)) wayAside = 0;
    }

    bool StandsInCompany => grounded && CanMove() && !isClimbing;

    void GiveWayTo(BodyScript other)
    {
        Vector2 apart = Transform.Position - other.Transform.Position;
        float missing = HeadRoom * (characterScale + other.characterScale) / 2 - MathF.Abs(apart.X);
        if (missing <= 0 || MathF.Abs(apart.Y) > SameLevel * characterScale) return;
        // Of two in one place the later one goes to the right.
        int side = apart.X != 0 ? MathF.Sign(apart.X) : other.limbs[Head].Owner.Id < limbs[Head].Owner.Id ? 1 : -1;
        crowdedSide = -side;
        if (forcedCrouchTime <= 0 && (other.rb.Velocity.X - rb.Velocity.X) * side > ShoveSpeed
            && MathF.Abs(other.rb.Velocity.X) > MathF.Abs(rb.Velocity.X)) BeShovedBy(other, side);
        if (BodyHooks.StepsAsideFor.Call(this, other)) wayAside = Math.Clamp(wayAside + side * GivingWay * missing, -MostGivingWay, MostGivingWay);
    }

    void BeShovedBy(BodyScript runner, int side)
    {
        rb.Velocity += new Vector2(ShovedSpeed * side, 0);
        runner.rb.Velocity *= new Vector2(ShoveLoss, 1);
        forcedCrouchTime = DuckingTime;
        crouchAmount = Math.Max(crouchAmount, 0.7f);
        limbRotation -= ShovedLean * side;
        limbsTransform.Angle = limbRotation;
        PlayHere("Sounds/SmallHit");
    }

    /// <summary>Nobody is pushed off a ledge.</summary>
    bool HasGroundAt(float aside) =>
        PhysicsWorld.Raycast(Transform.Position + new Vector2(aside * characterScale, 0), -Vector2.UnitY, StandingHeight, ground, out _);
}
