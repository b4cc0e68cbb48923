/*
 * Started reads the body's land values once, and Frame rewrites its fields from them, so bonuses
 * never pile up and end when it leaves the water or dies.
 */
namespace Vornak.Creatures;

/// <summary>At home in water: there it is faster in everything, heals and never drowns.</summary>
public sealed class SharkEnemy : Component
{
    const float SwimmingForce = 400, HealingInWater = 3, Skill = 1.7f;

    public BodyScript body = null!;

    /// <summary>The body's own values, on land.</summary>
    public float origMaxSpeed, origAccel, origHealthRegen, origAimspeed, origReloadspeed;

    protected override void Started()
    {
        body = Get<BodyScript>()!;
        (origMaxSpeed, origAccel, origHealthRegen) = (body.maxSpeed, body.runForce, body.healthRegen);
        (origAimspeed, origReloadspeed) = (body.aimSpeedMult, body.reloadSpeedMult);
    }

    protected override void Frame()
    {
        bool swims = body.isAlive && body.isInWater;
        float skill = swims ? Skill : 1;
        // This replaces the force instead of scaling it, so what others write to runForce lasts
        // only until the next Frame.
        body.runForce = swims ? SwimmingForce : origAccel;
        body.healthRegen = origHealthRegen + (swims ? HealingInWater : 0);
        // With origAimspeed at 1 this gives 1.7 in water and 1 again on land.
        body.aimSpeedMult = origAimspeed * skill;
        body.reloadSpeedMult = origReloadspeed * skill;
        if (swims) body.oxygen = BodyScript.FullOxygen;
    }
}
