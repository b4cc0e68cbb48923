namespace Vornak.Creatures;

/// <summary>Has wings: jumps again in the air, weaker each time, falls softly, and aims better in flight.</summary>
public sealed class AvyScript : Component
{
    const float Pause = 0.25f, SkillInFlight = 1.5f;

    /// <summary>How much each flap takes from the next ones.</summary>
    const float Tiring = 0.75f;

    /// <summary>It glides so much slower than a fall that hurts.</summary>
    const float GlidingMargin = 5;

    public BodyScript body = null!;

    /// <summary>Since it left the ground.</summary>
    public float jumpsMade;
    public float cooldown;

    /// <summary>Seconds.</summary>
    internal float SinceFlap => Pause - cooldown;
    public float origAimSpeed;

    protected override void Started()
    {
        body = Get<BodyScript>()!;
        body.OnTryJump.Add(Jump);
        origAimSpeed = body.aimSpeedMult;
    }

    protected override void Frame()
    {
        cooldown -= Time.Delta;
        if (body.grounded) jumpsMade = 0;
        body.aimSpeedMult = origAimSpeed * (body.grounded ? 1 : SkillInFlight);
    }

    protected override void Step()
    {
        float fastest = -(body.minFallSpeedDamage - GlidingMargin);
        Vector2 velocity = body.rb.Velocity;
        if (body.controlState == RagdollState.FullControl && velocity.Y < fastest)
            body.rb.Velocity = velocity with { Y = Maths.Lerp(velocity.Y, fastest, 0.3f) };
    }

    public void Jump()
    {
        // Just off an edge the body still jumps by itself. Both at once would throw it out of sight.
        bool flies = !body.grounded && body.coyoteTime < 0 && !body.isClimbing;
        if (!flies || !body.CanMove() || cooldown >= 0) return;
        cooldown = Pause;
        body.rb.AddImpulse(new(0, body.jumpForce / (1 + Tiring * jumpsMade)));
        Sound.Play(Resources.Load<AudioClip>("Sounds/wingFlap"), Transform.Position, follow: Transform, volume: 1 / Math.Max(1, jumpsMade));
        jumpsMade++;
    }
}
