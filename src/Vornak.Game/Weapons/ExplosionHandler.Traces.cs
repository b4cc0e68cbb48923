namespace Vornak.Weapons;

// Fire, cracks, noise: what an explosion leaves, and who notices it.
public static partial class ExplosionHandler
{
    /// <summary>Degrees by which a ray of fire may miss its place among the others.</summary>
    const float FireStray = 20;

    /// <summary>Its fires burn down so much faster than others: they stand in the way of whoever goes on, for twelve seconds at most.</summary>
    const float FireHaste = 3;

    /// <summary>Distance from the camera, and from the player's body, within which an explosion is felt.</summary>
    const float FeltDistance = 15;

    /// <summary>How much the camera shakes of one right before it.</summary>
    const float NearShake = 0.6f;

    /// <summary>Seconds that cracks last where they don't stay.</summary>
    const float CrackTime = 120;

    const float FloorDepth = 10;

    /// <summary>Those who hear it, those who go there, and seconds that they look.</summary>
    const float HearingDistance = 45, ComingDistance = 12, LookTime = 6.5f;

    static readonly List<Collider> listeners = [];

    static void ThrowFire(in ExplosionCall blast)
    {
        try
        {
            for (int i = 0; i < blast.FireAmount; i++)
            {
                float angle = i * 360f / blast.FireAmount + Chance.Range(-FireStray, FireStray);
                if (!FindFirst(blast.Position, Angles.Direction(angle), blast.Range, blast.Object, out RayHit hit)) continue;
                FireScript.Light(hit.Object, hit.Point).fuelConsMult = FireHaste;
            }
        }
        catch (Exception)
        {
            EngineCalls.LogError("Something went wrong with fire spawning.");
        }
    }

    static bool FindFirst(Vector2 from, Vector2 direction, float length, SceneObject? except, out RayHit first)
    {
        PhysicsWorld.RaycastAll(from, direction, length, ground, onWay);
        foreach (RayHit hit in onWay)
        {
            if (except != null && hit.Object.Transform.IsInside(except.Transform)) continue;
            first = hit;
            return true;
        }
        first = default;
        return false;
    }

    static void JoltPlayer(Vector2 place)
    {
        if (CameraFollow.cam is not { } camera || camera == null) return;
        float distance = camera.DistanceFromCam(place.X, place.Y);
        if (distance < FeltDistance)
        {
            camera.screenShakeAmount = Math.Max(camera.screenShakeAmount, NearShake * (1 - distance / FeltDistance));
            camera.AddRot(Chance.Range(-10f, 10));
            if (NewMusicManager.main is { } music) music.intensity += 0.25f;
        }
        // A far one must not silence the ringing of a near one.
        if (PlayerScript.player is { } player)
            player.actTin += Math.Max(0, FeltDistance - Vector2.Distance(player.bodyScript.Transform.Position, place));
    }

    static void CrackWall(Vector2 place)
    {
        if (!GameManager.HasWallAt(place)) return;
        SpriteRenderer crack = LeaveCrack("Spawnables/BackgroundCrack", place, Chance.Range(0, 360f));
        crack.FlipY = Chance.Happens(0.5f);
    }

    static void CrackFloor(Vector2 place)
    {
        PhysicsWorld.RaycastAll(place, -Vector2.UnitY, FloorDepth, ground, onWay);
        int floor = onWay.FindIndex(static hit => hit.Body == null);
        if (floor >= 0) LeaveCrack("Spawnables/FloorCrack", onWay[floor].Point, 0);
    }

    static SpriteRenderer LeaveCrack(string template, Vector2 place, float angle)
    {
        SceneObject crack = Template.Named(template).Create(place, angle);
        ExplosionHooks.CrackMade(crack, CrackTime);
        SpriteRenderer picture = crack.Get<SpriteRenderer>()!;
        picture.FlipX = Chance.Happens(0.5f);
        return picture;
    }

    /// <summary>Friends and enemies alike look there; those who are near come to see.</summary>
    static void Alert(Vector2 place)
    {
        PhysicsWorld.OverlapCircle(place, HearingDistance, Layers.Mask(Layers.Default), listeners);
        foreach (Collider collider in listeners)
        {
            if (collider.Get<BodyScript>() is not { isPlayer: false } listener) continue;
            if (listener.Brain is not { } brain) continue;
            brain.alerted = true;
            if (Vector2.Distance(listener.Transform.Position, place) < ComingDistance) brain.targetX = place.X;
            brain.CustomLook(place, LookTime);
        }
    }
}
