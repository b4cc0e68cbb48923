namespace Vornak.World;

/// <summary>Removes loose things and corpses that fall in, and burns the living.</summary>
public sealed class Incinerator : Component
{
    const float FlareTime = 3;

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
            if (!isLoose || other.Body is not { Type: not BodyType.Kinematic } body) return;
            body.Owner.Remove();
            Flare(fallen.Transform.Position);
        }
        // The first body of the level holds the player's telekinesis, also when it is dead.
        else if (limb is { body: { isAlive: false, isPlayer: false, Owner.Active: true } corpse } && corpse.Get<LevitatorScript>() == null)
        {
            Vanish(corpse);
            Flare(fallen.Transform.Position);
        }
    }

    /// <summary>The flames leap up where it went in.</summary>
    void Flare(Vector2 fallen)
    {
        Vector2 mouth = Vector2.Clamp(Transform.PointToLocal(fallen), new(-0.5f), new(0.5f));
        Template.Named("Spawnables/FurnaceGulp").Create(Transform.PointToWorld(mouth)).Remove(FlareTime);
    }

    /// <summary>With all that was cut off it, wherever that lies.</summary>
    static void Vanish(BodyScript corpse)
    {
        corpse.GetInChildren<Chatter>()?.Remove();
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
        if (other.Get<BodyScript>() is { } standing) standing.Hurt(new(90 * Time.Delta, 100 * Time.Delta));
        else if (other.Get<LimbScript>()?.Bearer is { } lying) lying.Hurt(new(20 * Time.Delta, 24 * Time.Delta));
    }
}
