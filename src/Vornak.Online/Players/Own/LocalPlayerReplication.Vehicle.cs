using Vornak.Engine.Physics;
using Vornak.World;

namespace Vornak.Online;

// The host drives all vehicles. A client's own body is no part of that: it is put onto its seat in every step, for the tail that hangs on
// it, and in every frame.
public partial class LocalPlayerReplication
{
    BodyScript? seatedBody;
    VehicleBase? seatedIn;

    void UpdateLocalVehicleLock()
    {
        BodyScript? body = MultiplayerSession.IsGuest ? NetworkAvatarManager.LocalBody : null;
        VehicleBase? vehicle = body?.curVehicle;
        if (vehicle != seatedIn || body != seatedBody) RestoreLocalVehiclePhysics();
        if (body == null || vehicle == null) return;
        (seatedBody, seatedIn) = (body, vehicle);
        body.rb.Simulated = false;
        RigidBody chassis = vehicle.mainPart.rb;
        Vector2 velocity = WorldReplication.Instance?.paths.VelocityOf(chassis) ?? chassis.Velocity;
        body.Transform.SetPose(vehicle.SeatOf(body), vehicle.mainPart.Transform.Angle);
        body.rb.Velocity = body.lastMoveDir = velocity;
    }

    /// <summary>Whoever gets out flies on as fast as he was driven.</summary>
    void RestoreLocalVehiclePhysics()
    {
        if (seatedBody is { IsRemoved: false } body)
        {
            body.rb.Simulated = true;
            (body.rb.Velocity, body.rb.AngularVelocity) = (body.lastMoveDir, 0);
        }
        (seatedBody, seatedIn) = (null, null);
    }
}
