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

    static readonly float[] crackSizes = [1, 0.65f, 0.4f];

    /// <summary>How far cracks of full size reach, in a wall and down into a floor.</summary>
    static readonly Vector2[] wallTips = [.. Enumerable.Range(0, 8).Select(static i => 1.5f * Angles.Direction(i * 45))],
        floorTips = [new(-1.3f, -0.1f), new(-0.8f, -0.6f), new(0, -1), new(0.8f, -0.6f), new(1.3f, -0.1f)];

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
                FireScript.Light(hit.Object, PlaceOn(hit)).fuelConsMult = FireHaste;
            }
        }
        catch (Exception)
        {
            EngineCalls.LogError.Call("Something went wrong with fire spawning.");
        }
    }

    /// <summary>Flames stand on a box or platform, not beside its edge.</summary>
    static Vector2 PlaceOn(in RayHit hit)
    {
        const float half = 0.25f, highest = 1;
        Bounds thing = hit.Collider.Bounds;
        if (hit.Collider is not BoxCollider || hit.Normal.Y < -0.5f || thing.Max.Y - hit.Point.Y > highest) return hit.Point;
        float room = Math.Max(0, thing.Size.X / 2 - half);
        return new(Math.Clamp(hit.Point.X, thing.Centre.X - room, thing.Centre.X + room), thing.Max.Y);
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

    /// <summary>The player hears and feels an explosion there.</summary>
    public static void JoltPlayer(Vector2 place)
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

    /// <summary>In the wall behind a place, if there is one.</summary>
    public static void CrackWall(Vector2 place, CrackLook? look)
    {
        if (!GameManager.HasWallAt(place)) return;
        float size = SizeOn(wallTips, place, GameManager.HasWallAt);
        if (size > 0) LeaveCrack("Spawnables/BackgroundCrack", place, look?.WallAngle ?? Chance.Range(0, 360f), size, look?.WallFlipX, look?.WallFlipY);
    }

    /// <summary>The ground below a place, if it is near.</summary>
    public static Vector2? FloorBelow(Vector2 place)
    {
        PhysicsWorld.RaycastAll(place, -Vector2.UnitY, FloorDepth, ground, onWay);
        int floor = onWay.FindIndex(static hit => hit.Body == null);
        return floor < 0 ? null : onWay[floor].Point;
    }

    public static void CrackFloor(Vector2 floor, CrackLook? look)
    {
        float size = SizeOn(floorTips, floor, static tip => PhysicsWorld.OverlapPoint(tip, ground) is { Body: null });
        if (size > 0) LeaveCrack("Spawnables/FloorCrack", floor, 0, size, look?.FloorFlipX, false);
    }

    /// <summary>The largest size at which a crack lies wholly on what has cracked: it would go on in the air. 0 if none fits.</summary>
    static float SizeOn(Vector2[] tips, Vector2 place, Func<Vector2, bool> isThere)
    {
        foreach (float size in crackSizes)
            if (Array.TrueForAll(tips, tip => isThere(place + size * tip))) return size;
        return 0;
    }

    static void LeaveCrack(string template, Vector2 place, float angle, float size, bool? flipX, bool? flipY)
    {
        SceneObject crack = Template.Named(template).Create(place, angle);
        crack.Transform.LocalScale = new(size);
        SpriteRenderer picture = crack.Get<SpriteRenderer>()!;
        picture.FlipX = flipX ?? Chance.Happens(0.5f);
        picture.FlipY = flipY ?? Chance.Happens(0.5f);
        ExplosionHooks.CrackMade.Call(crack, CrackTime);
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
