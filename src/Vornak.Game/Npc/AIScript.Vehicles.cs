namespace Vornak.Npc;

// Whoever is on guard but sees nobody to fight takes a vehicle that stands empty, and drives off in it.
public sealed partial class AIScript
{
    const float VehicleSight = 16;

    VehicleBase? wantedVehicle;

    void LookForVehicle()
    {
        wantedVehicle = null;
        if (!alerted || isFighting || body.inVehicle) return;
        foreach (VehicleBase vehicle in Find.All<VehicleBase>())
            if (vehicle is { occupant: null, health: > 0, engineDisabled: false } && Sees(vehicle)) wantedVehicle = vehicle;
        if (wantedVehicle != null) body.TryEnterVehicle();
    }

    /// <summary>Over its bodywork, which would hide the seat.</summary>
    bool Sees(VehicleBase vehicle)
    {
        Vector2 head = body.headTransform.Position, above = vehicle.seatPos.Position + Vector2.UnitY;
        return Vector2.Distance(head, above) < VehicleSight && IsClear(head, above);
    }

    /// <summary>Vehicles are fast only ahead, to the right.</summary>
    void GetAway()
    {
        body.isWalking = false;
        Go(toTheRight: body.inVehicle || X < wantedVehicle!.seatPos.Position.X);
    }
}
