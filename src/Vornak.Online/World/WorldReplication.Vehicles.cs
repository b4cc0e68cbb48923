using Vornak.Engine.Graphics;
using Vornak.World;

namespace Vornak.Online;

// Vehicles are driven, damaged and blown up by the host alone. Clients hear the engine and see the rest.
public sealed partial class WorldReplication
{
    /// <summary>A wreck blows up below this.</summary>
    internal const float ExplodingHealth = -100;
    static readonly Color charred = new(0.25f, 0.25f, 0.25f);

    /// <summary>Of all that the host moves by itself: vehicles, doors, platforms; with the clock of all steps. New in each scene and session.</summary>
    internal VehiclePaths paths = new();

    /// <summary>0 for none.</summary>
    public ulong VehicleWireId(VehicleBase? vehicle) => vehicle == null ? 0 : WireId(IdOf(vehicle.mainPart.rb));

    public VehicleBase? FindVehicle(ulong wireId) => wireId == 0 ? null : Array.Find(Find.All<VehicleBase>(), vehicle => VehicleWireId(vehicle) == wireId);

    internal static void AttachVehicles()
    {
        VehicleHooks.Step.Attach(HookPlace.World, start: static (ref call, _, ref _) =>
        {
            if (IsClient) Ride(call.Vehicle);
            return !IsClient;
        });
        VehicleHooks.AfterFrame.Attach(HookPlace.World, start: static (ref call, _, ref _) =>
        {
            if (IsClient && call.Vehicle is { health: < ExplodingHealth, exploded: false } wreck)
            {
                Sound.Play(wreck.explodeSound, wreck.mainPart.Transform.Position);
                ShowExploded(wreck);
            }
            return true;
        });
    }

    static void Ride(VehicleBase vehicle)
    {
        vehicle.LetFallenOff();
        vehicle.gasPressed = vehicle is { occupant.CurrentState: not EntityState.Idle, health: > 0, engineDisabled: false };
        vehicle.HearBrakes(vehicle.Brakes);
    }

    /// <summary>The blast itself comes from the host.</summary>
    internal static void ShowExploded(VehicleBase wreck)
    {
        wreck.exploded = true;
        foreach (VehiclePart part in wreck.parts)
            if (part.Get<SpriteRenderer>() is { } picture) picture.Color = charred;
    }
}
