using Vornak.Engine.Physics;

namespace Vornak.Online;

/// <summary>
/// What holds for the whole level: gravity, weather, how many enemies are left, and the state of buttons, locks, lamps and drones. The
/// host tells it all whenever something has changed; what players do about it they ask of him.
/// </summary>
public sealed partial class WorldEnvironmentReplication(WorldReplication world)
{
    /// <summary>Seconds.</summary>
    const double ShortestInterval = 0.1;

    WorldEnvironmentPacket? lastReliableEnvironment;
    double nextReliableEnvironment;

    /// <summary>On a client: the host has told of this scene. What was there before makes no noise.</summary>
    public bool IsKnown { get; private set; }

    internal static void Attach()
    {
        AttachButtons();
        AttachZones();
        AttachLamps();
        // The host counts for all.
        GameHooks.EnemyKilled.Attach(HookPlace.World, start: static (ref _, _, ref _) => !WorldReplication.IsClient);
    }

    internal void Fill()
    {
        FillButtons();
        FillZones();
        FillTimers();
        FillLamps();
    }

    internal void Restore()
    {
        RestoreButtons();
        RestoreZones();
        (lastReliableEnvironment, nextReliableEnvironment, IsKnown) = (null, 0, false);
    }

    // ---- On the host ----

    internal void SendChanges()
    {
        if (Time.UnscaledNow < nextReliableEnvironment) return;
        nextReliableEnvironment = Time.UnscaledNow + ShortestInterval;
        WorldEnvironmentPacket now = CaptureEnvironment();
        if (lastReliableEnvironment is { } last && last.ContentEquals(now)) return;
        MultiplayerSession.Send(now, 0);
        lastReliableEnvironment = now;
    }

    internal void SendFullEnvironment(ushort peer) => MultiplayerSession.Send(CaptureEnvironment(), peer);

    WorldEnvironmentPacket CaptureEnvironment()
    {
        GameManager? game = GameManager.main;
        MissionManager? mission = MissionManager.main;
        return new(MultiplayerSession.SnapshotEpoch, PhysicsWorld.Gravity, CaptureButtons(), CaptureDestroyedDrones(),
            game?.rainIntensity ?? 0, game?.snowIntensity ?? 0, game?.fogIntensity ?? 0, mission?.killAmount ?? -1, mission?.totalEnemyCount ?? -1, CaptureLamps(), NoPvpZoneRuntime.CaptureDisabled());
    }

    // ---- On a client ----

    internal void ApplyEnvironment(in WorldEnvironmentPacket told)
    {
        if (!MultiplayerSession.IsSnapshotEpochCurrent(told.SceneEpoch)) return;
        PhysicsWorld.Gravity = told.Gravity;
        foreach (EnvironmentButtonState button in told.Buttons) ApplyButtonState(button);
        foreach (ulong drone in told.DestroyedDroneIds)
        {
            if (DroneOf(drone) is not { } broken) continue;
            if (IsKnown) broken.Break();
            else broken.BecomeWreck();
        }
        if (GameManager.main is { } game) ApplyWeather(game, told);
        if (MissionManager.main is { } mission && told is { EnemyKills: >= 0, EnemyTotal: >= 0 }) mission.SetKills(told.EnemyKills, told.EnemyTotal);
        foreach (EnvironmentLampPowerState lamp in told.LampPower) ApplyLampState(lamp);
        NoPvpZoneRuntime.ApplyDisabled(told.DisabledNoPvpZones);
        IsKnown = true;
    }

    static void ApplyWeather(GameManager game, in WorldEnvironmentPacket told)
    {
        if (game.rainIntensity != told.RainIntensity)
        {
            game.rainIntensity = told.RainIntensity;
            game.UpdateRain();
        }
        if (game.snowIntensity != told.SnowIntensity)
        {
            game.snowIntensity = told.SnowIntensity;
            game.UpdateSnow();
        }
        if (game.fogIntensity != told.FogIntensity)
        {
            game.fogIntensity = told.FogIntensity;
            game.UpdateFog();
        }
    }

    // ---- Drones ----

    /// <summary>A wreck is a thing like others.</summary>
    ulong[] CaptureDestroyedDrones() => [.. world.bodies.All.Where(static known => known.Drone is { IsRemoved: true }).Select(static known => known.WireId)];

    DroneScript? DroneOf(ulong id) => world.bodies.FindBody(id)?.Drone is { IsRemoved: false } drone ? drone : null;

    internal void ApplyDroneDamage(ulong id, float amount) => DroneOf(id)?.Damage(Math.Clamp(amount, 0, WorldReplication.MostDamage));
}
