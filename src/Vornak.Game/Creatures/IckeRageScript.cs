/*
 * Stores the body's speed, aim and reload values once at the start, then blends from those stored
 * values by missing stamina, so the boost doesn't compound from frame to frame.
 */
namespace Vornak.Creatures;

/// <summary>The more exhausted, the faster.</summary>
public sealed class IckeRageScript : Component
{
    /// <summary>Without any stamina left.</summary>
    const float TopSpeed = 13.5f, TopSkill = 2.2f;

    /// <summary>More stamina than this leaves the body calm.</summary>
    const float CalmStamina = 100;

    public BodyScript body = null!;
    public float origSpeed, origAim, origReload;

    protected override void Started()
    {
        body = Get<BodyScript>()!;
        (origSpeed, origAim, origReload) = (body.maxSpeed, body.aimSpeedMult, body.reloadSpeedMult);
    }

    protected override void Frame()
    {
        // Off screen the body keeps the values last set.
        if (!body.onScreen) return;
        // Stamina 100 gives 0, and 0 gives 1; at 50, maxSpeed lies halfway between origSpeed and
        // 13.5.
        float rage = 1 - body.stamina / CalmStamina;
        body.maxSpeed = Maths.Lerp(origSpeed, TopSpeed, rage);
        body.aimSpeedMult = Maths.Lerp(origAim, TopSkill, rage);
        body.reloadSpeedMult = Maths.Lerp(origReload, TopSkill, rage);
    }
}
