/*
 * Activate hands each number it hears to the Teleport operation, whose usual work compares it with
 * id and runs MoveAll. MoveAll asks the physics which colliders overlap the box at that moment and
 * moves the bodies they lead to, directly or through a limb's Bearer. The static Move needs no
 * zone and takes a vehicle along.
 */
namespace Vornak.World;

/// <summary>When activated, moves everybody who stands in it to another place.</summary>
public sealed class TeleportZone : Component, IFromLevel
{
    public Transform teleportPoint = null!;
    public int id;

    readonly List<Collider> inside = [];
    readonly List<BodyScript> moved = [];

    public void TakeFrom(LevelPart part)
    {
        id = part.id;
        teleportPoint.Position = part.force;
        Get<BoxCollider>()!.Size = part.size;
    }

    public void Activate(int idd)
    {
        TeleportCall call = new() { Zone = this, Id = idd };
        TriggerHooks.Teleport.Run(ref call, static (ref c) =>
        {
            if (c.Id == c.Zone.id) c.Zone.MoveAll();
        });
    }

    void MoveAll()
    {
        moved.Clear();
        PhysicsWorld.OverlapBox(Transform.Position, Get<BoxCollider>()!.Size, Transform.Angle, Layers.All, inside);
        foreach (Collider collider in inside)
        {
            if (collider.Get<BodyScript>() is { } standing) Move(standing);
            else if (collider.Get<LimbScript>()?.Bearer is { } body && !moved.Contains(body))
            {
                // Several limbs of one body may lie in the box. With three inside, the first moves
                // the body and the other two find it in the list, so it makes one move and one
                // sound.
                moved.Add(body);
                Move(body);
            }
        }
    }

    void Move(BodyScript body) => Move(body, teleportPoint.Position);

    public static void Move(BodyScript body, Vector2 place)
    {
        // The way must be measured before the body is placed, or it would be zero and the vehicle
        // would stay behind.
        if (body.curVehicle is { } vehicle) TakeAlong(vehicle, place - body.Transform.Position);
        // Somebody whom TakeAlong has already shifted ends at the same place, since this sets the
        // position and adds nothing.
        body.Transform.Position = place;
        if (body.IsMine) ShowArrival();
        Sound.Play(Resources.Load<AudioClip>("Sounds/Teleport"), place, pitchShift: false);
    }

    /// <summary>With everybody on it: whatever stayed behind would pull the rest back.</summary>
    static void TakeAlong(VehicleBase vehicle, Vector2 way)
    {
        vehicle.Transform.Position += way;
        vehicle.occupant?.Transform.Position += way;
        foreach (BodyScript passenger in vehicle.passengers) passenger.Transform.Position += way;
    }

    /// <summary>The picture is there at once, and so are the things that rested far from it.</summary>
    static void ShowArrival()
    {
        CameraFollow.cam?.CenterToPlayer();
        ScreenFXManager.main?.Teleported();
        foreach (ObjectUnloader unloader in Find.All<ObjectUnloader>()) unloader.CheckDistance();
    }
}
