/*
 * Drives a corpse's last movements and lets NPCs notice it. ActDead is the way in:
 * deathActionTimer and the death flags choose between a raised hand and repeated twitches, which
 * may bring up blood. Apart from that, a corpse that was no player alerts witnesses whenever
 * corpseCheck is at zero.
 */
namespace Vornak.Body;

// What a body still does when it is dead.
public sealed partial class BodyScript
{
    /// <summary>Strength of the dead hand, for each second of a frame.</summary>
    const float HandForce = 2000;

    /// <summary>Physics steps between two looks at who sees the corpse.</summary>
    const byte StepsBetweenAlerts = 25;
    const float AlertDistance = 15;

    /// <summary>
    /// Shared by all bodies, so its content counts only right after the search that fills it.
    /// </summary>
    static readonly List<Collider> nearby = [];

    void ActDead()
    {
        if (limbs.Count > 8)
        {
            // 999 lies beyond both time windows below, so a headless or badly hurt corpse stays
            // still.
            if (deHeaded || health < -50) deathActionTimer = 999;
            if (deathRaiseHand && deathActionTimer is > 0.5f and < 2) RaiseHand();
            if ((deathTwitch || deathVomit) && deathActionTimer < 30) Twitch();
        }
        if (!isPlayer && corpseCheck == 0) AlertWitnesses();
    }

    void RaiseHand()
    {
        RigidBody chest = limbs[Chest].rb, hand = limbs[FarHand].rb;
        Vector2 push = new(0, HandForce * Time.Delta);
        // The chest takes the opposite push, so that the raised hand does not lift the whole
        // corpse.
        chest.AddForce(-push);
        if (!limbs[FarUpperArm].dismembered) hand.AddForce(push);
        hand.Velocity = Maths.Lerp(hand.Velocity, chest.Velocity, 3 * Time.Delta);
    }

    void Twitch()
    {
        deathTwitchTimer += Time.Delta;
        if (deathTwitchTimer <= 3) return;
        // Starting again between 0 and 2 and firing above 3 leaves about 1 to 3 seconds between
        // twitches.
        deathTwitchTimer = Chance.Range(0f, 2);
        if (deathTwitch)
            foreach (LimbScript limb in limbs)
                if (!limb.dismembered) limb.rb.AddAngularImpulse(Chance.Range(-0.7f, 0.7f));
        if (deathVomit) Vomit();
    }

    void Vomit()
    {
        SceneObject? splash = Resources.Load<Template>("Spawnables/BloodSplashVomit")?.Create(headTransform);
        if (splash != null)
        {
            splash.Transform.LocalScale = new(Facing, 1);
            splash.Remove(5);
        }
        limbs[Head].rb.AddAngularImpulse(Chance.Range(-1.5f, 1.5f));
        Sound.Play(Resources.Load<AudioClip>("Sounds/vomit"), headTransform.Position, follow: headTransform, volume: 0.4f);
    }

    /// <summary>NPCs that see the corpse and have nothing else to fight become alert and look at it.</summary>
    void AlertWitnesses()
    {
        corpseCheck = StepsBetweenAlerts;
        Vector2 here = Transform.Position;
        PhysicsWorld.OverlapCircle(here, AlertDistance, Layers.Mask(Layers.Default), nearby);
        foreach (Collider collider in nearby)
        {
            if (collider.Get<BodyScript>() is not { isPlayer: false } witness) continue;
            if (witness.Brain is not { isFighting: false } brain) continue;
            Vector2 toHead = witness.headTransform.Position - here;
            // Ground between corpse and head blocks the view, whichever way the witness faces.
            if (PhysicsWorld.Raycast(here, toHead, toHead.Length(), ground, out _)) continue;
            brain.alerted = true;
            brain.CustomLook(here, 2, Transform);
        }
    }
}
