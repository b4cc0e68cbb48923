namespace Vornak.World;

/// <summary>Removes loose things and corpses that fall in, and burns the living.</summary>
public sealed class Incinerator : Component
{
    protected override void TriggerEntered(Collider other)
    {
        IncineratorCall call = new() { Incinerator = this, Other = other };
        FireHooks.Entered.Run(ref call, static (ref c) => c.Incinerator.Swallow(c.Other));
    }

    void Swallow(Collider other)
    {
        SceneObject fallen = other.Owner;
        LimbScript? limb = fallen.Get<LimbScript>();
        if (limb == null && fallen.Get<BodyScript>() == null)
        {
            bool isLoose = fallen.Layer != Layers.Cosmetic && fallen.Get<VehiclePart>() == null;
            if (isLoose && other.Body is { Type: not BodyType.Kinematic } body) body.Owner.Remove();
        }
        // The first body of the level holds the player's telekinesis, also when it is dead.
        else if (limb is { body: { isAlive: false, isPlayer: false } corpse } && corpse.Get<LevitatorScript>() == null) Vanish(corpse);
    }

    /// <summary>With all that was cut off it, wherever that lies.</summary>
    static void Vanish(BodyScript corpse)
    {
        corpse.Owner.Active = false;
        foreach (LimbScript limb in corpse.limbs) limb.Owner.Active = false;
        foreach (Transform tail in corpse.tails) tail.Owner.Active = false;
    }

    protected override void TriggerStays(Collider other)
    {
        IncineratorCall call = new() { Incinerator = this, Other = other };
        FireHooks.Stays.Run(ref call, static (ref c) => Scorch(c.Other));
    }

    static void Scorch(Collider other)
    {
        if (other.Get<BodyScript>() is { } standing) Hurt(standing, 90, 100);
        else if (other.Get<LimbScript>() is { } limb) Hurt(limb.body, 20, 24);
    }

    /// <summary>Losses are for each second.</summary>
    static void Hurt(BodyScript body, float health, float stamina)
    {
        body.health -= health * Time.Delta;
        body.stamina -= stamina * Time.Delta;
        body.Damaged(false);
    }
}
