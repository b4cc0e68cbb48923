/*
 * AfterFrame runs the engine sound, the smoke and the check for the explosion through a
 * VehicleHooks operation. All three depend on health: less of it brings thicker smoke, none
 * silences the engine, and below ExplodingHealth the vehicle blows up.
 */
namespace Vornak.World;

// What is heard and seen of the engine, and its end.
public sealed partial class VehicleBase
{
    /// <summary>Health of a wreck that blows up.</summary>
    const float ExplodingHealth = -100;

    /// <summary>Seconds that the flying pieces stay.</summary>
    const float DebrisTime = 60;

    static readonly Color charred = new(0.25f, 0.25f, 0.25f);

    protected override void AfterFrame()
    {
        VehicleCall call = new() { Vehicle = this };
        VehicleHooks.AfterFrame.Run(ref call, static (ref c) =>
        {
            c.Vehicle.HearEngine();
            c.Vehicle.Smoke();
            if (c.Vehicle.health < ExplodingHealth && !c.Vehicle.exploded) c.Vehicle.Explode();
        });
    }

    void HearEngine()
    {
        float spin = 0;
        // Adds up to the mean of the wheels: 300 and -500 give 400, as backward spin counts like
        // forward.
        foreach (VehiclePart wheel in wheels) spin += MathF.Abs(wheel.rb.AngularVelocity) / wheels.Length;
        engineSound.Pitch = Maths.Lerp(engineSound.Pitch, engineIdlePitch + spin * enginePitchPerWheelSpeed, 10 * Time.Delta);
        // A dead or disabled engine is silent at once; other changes of volume glide.
        engineSound.Volume = health <= 0 || engineDisabled ? 0
            : Maths.Lerp(engineSound.Volume, gasPressed ? engineVolActive : engineVolIdle, 7.5f * Time.Delta);
    }

    void Smoke()
    {
        // Of 100 health, 50 gives light smoke, 20 swaps it for the big one, and 10 adds fire.
        float left = health / maxHealth;
        if (left >= 0.6f) return;
        if (left >= 0.3f) { Begin(miniSmoke); return; }
        if (miniSmoke.IsPlaying) miniSmoke.Stop();
        Begin(bigSmoke);
        if (left < 0.15f) Begin(fireSmoke);
    }

    static void Begin(ParticleSystem smoke)
    {
        // Asked for again in each frame, so a system that already plays is left alone.
        if (!smoke.IsPlaying) smoke.Play();
    }

    void Explode()
    {
        // Stays set, so the check in AfterFrame passes only once although health remains below the
        // limit.
        exploded = true;
        foreach (VehiclePart part in parts)
        {
            part.Damage(9999);
            if (part.Get<SpriteRenderer>() is { } picture) picture.Color = charred;
        }
        Vector2 place = mainPart.Transform.Position;
        ExplosionHandler.CreateExplosion(Owner, place, range: 5, force: 30, damage: 50, fireAmount: 25, explodeSound);
        objOnExplode?.Create(place).Remove(DebrisTime);
    }
}
