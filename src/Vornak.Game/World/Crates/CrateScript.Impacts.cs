namespace Vornak.World;

// What happens when it hits something.
public sealed partial class CrateScript
{
    /// <summary>Slower impacts neither hurt it nor are heard.</summary>
    const float HardImpact = 6;

    /// <summary>Seconds between two hits on bodies.</summary>
    const float HitPause = 0.33f;

    /// <summary>Squared speeds that it needs to hurt a body.</summary>
    const float PlayerHitSpeed = 67, BodyHitSpeed = 50;

    /// <summary>Seconds that somebody looks at what has hit or passed them.</summary>
    const float LookTime = 4;

    protected override void ContactLasts(in Contact contact)
    {
        if (contact.Other.Owner.Tag != "Body") lastRelVel += contact.Velocity.Length();
    }

    protected override void ContactBegan(in Contact contact)
    {
        float speed = prevFrameSpeed.LengthSquared();
        // A tail doesn't stop it on its way to the body.
        if (speed <= minDamageSpeed || contact.Other.Owner.Layer == Layers.Cosmetic) return;
        float impact = contact.Velocity.Length();
        if (impact > HardImpact)
        {
            Damage(impact * impactDamageMult);
            Sound.Play(crateHit, Transform.Position);
        }
        if (hitCooldown < 0 && VictimOf(contact.Other.Owner) is { crateDamage: true } victim && speed > (victim.isPlayer ? PlayerHitSpeed : BodyHitSpeed))
            Hurt(victim, impact * bodyDamageMult, contact.Point);
    }

    static BodyScript? VictimOf(SceneObject hit) =>
        hit.Tag == "Body" ? hit.Get<BodyScript>() : hit.Layer == Layers.Entity ? hit.Get<LimbScript>()?.Bearer : null;

    /// <summary>Whoever plays bears a little more.</summary>
    void Hurt(BodyScript victim, float strength, Vector2 point)
    {
        hitCooldown = HitPause;
        (float health, float stamina, float shock) = victim.isPlayer ? (1.5f, 2, 0.045f) : (1.8f, 2.2f, 0.4f);
        victim.ShowDamage(point, health * strength);
        victim.Hurt(new(health * strength, stamina * strength) { Shock = shock * strength });
        Sound.Play(Resources.Load<AudioClip>("Sounds/crateCrush"), victim.Transform.Position);
        if (victim.isPlayer) Jolt(strength);
        else if (victim.Brain is { } brain) DrawLookOf(brain);
    }

    void Jolt(float strength)
    {
        if (CameraFollow.cam is not { } camera || camera == null) return;
        camera.AddOffset(0.15f * prevFrameSpeed.X, 0.15f * prevFrameSpeed.Y);
        camera.AddRot(strength * Chance.Range(-0.2f, 0.2f));
    }

    void DrawLookOf(AIScript brain)
    {
        brain.targetX = Transform.Position.X;
        brain.CustomLook(Transform.Position, LookTime, Transform);
    }
}
