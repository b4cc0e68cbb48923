using Vornak.Engine.Physics;
using Vornak.World;

namespace Vornak.Online;

// What a player stands on: others see him there, although the door or kart is a little elsewhere on their screens.
public sealed partial class WorldDoorReplication
{
    /// <summary>Seconds in the air for which a player still belongs to what he stood on.</summary>
    const double LeaveTime = 0.5;

    /// <summary>A floor is no steeper: upward part of the direction in which it holds.</summary>
    const float SteepestFloor = 0.5f;

    readonly List<Contact> playerContacts = [];
    BodyScript? referencePlayer;
    SceneObject? playerReference;
    double referenceContactAt;

    /// <summary>The door or vehicle below a player, and his place as seen from it. False when there is none.</summary>
    /// <param name="isGrounded">He stands on something, whatever it is.</param>
    public bool TryGetPlayerSupport(BodyScript body, out ulong id, out Vector2 offset, out bool isGrounded)
    {
        (id, offset, isGrounded) = (0, default, false);
        if (body != referencePlayer || body.inVehicle) (referencePlayer, playerReference) = (body, null);
        if (body.inVehicle) return false;
        SceneObject? support = PlayerSupport(body, body.coll, ref isGrounded);
        if (support == null && !body.coll.IsActive)
            foreach (LimbScript limb in body.limbs)
                if (!limb.dismembered && limb.Get<Collider>() is { } part && (support = PlayerSupport(body, part, ref isGrounded)) != null) break;
        if (support == null && body.Get<PropHuntDisguise>() is { IsLoose: true } disguise)
            foreach (Collider part in disguise.Solid)
                if ((support = PlayerSupport(body, part, ref isGrounded)) != null) break;
        if (isGrounded) (playerReference, referenceContactAt) = (support, Time.UnscaledNow);
        if (playerReference is not { IsRemoved: false } reference || Time.UnscaledNow - referenceContactAt > LeaveTime) return false;
        id = reference.Get<DoorScript>() is { } door ? doors.Find(door)?.Id ?? 0
            : WorldReplication.Instance!.VehicleWireId(reference.Get<VehiclePart>()?.vehicle);
        offset = body.Transform.Position - reference.Transform.Position;
        return id != 0;
    }

    SceneObject? PlayerSupport(BodyScript body, Collider part, ref bool isGrounded)
    {
        if (!part.IsActive) return null;
        playerContacts.Clear();
        part.GetContacts(playerContacts);
        float middle = part.Bounds.Centre.Y;
        foreach (Contact contact in playerContacts)
        {
            if (contact.Other.Transform.Root == body.Transform.Root || MathF.Abs(contact.Normal.Y) < SteepestFloor || contact.Point.Y > middle) continue;
            isGrounded = true;
            if (contact.Other.Body is not { } below) continue;
            if (below.GetInParents<DoorScript>() is { } door && doors.Find(door) != null) return door.Owner;
            if (below.Get<VehiclePart>() is { vehicle.mainPart: { } main } wheel && (wheel == main || below.Get<Joint>() is { IsActive: true })) return main.Owner;
        }
        return null;
    }

    /// <summary>That on which another player says he stands.</summary>
    public Transform? SupportTransform(ulong id) =>
        id == 0 ? null : (doors.Find(id)?.Door is { IsRemoved: false } door ? door.Transform : WorldReplication.Instance!.FindVehicle(id)?.mainPart.Transform);
}
