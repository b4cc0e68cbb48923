using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;

namespace Vornak.Online;

// Whoever shoots a lamp breaks it at once, and tells. The host tells everybody else, and those who come later.
public sealed partial class WorldEnvironmentReplication
{
    const string LampTag = "Lamp";

    /// <summary>Bullets hit a lamp further away from where it hangs. One that is told of with that very place broke long ago.</summary>
    const float Middle = 0.1f;

    sealed class WorldLamp(ulong id, PointLight light)
    {
        public ulong Id => id;
        public PointLight Light => light;

        /// <summary>Where it hangs. The lamp itself may swing.</summary>
        public Vector2 Place { get; } = light.Transform.Root.Position;

        /// <summary>The level may change it in play.</summary>
        public bool HasSwitch;

        /// <summary>One that is only switched off is whole.</summary>
        public bool IsBroken => light == null || light.Get<Collider>() == null;
    }

    readonly WorldRegistry<PointLight, WorldLamp> lamps = new(static (id, light) => new(id, light), static light => light.Get<Collider>()!);

    static void AttachLamps() => WeaponHooks.LampShot.Wrap(shot => hit =>
    {
        shot(hit);
        if (MultiplayerSession.IsInLobby && hit.Object.Get<PointLight>() is { } light && Environment.lamps.Find(light) is { } known)
            MultiplayerSession.Send(Broken(known, hit.Point), WorldReplication.IsClient ? MultiplayerSession.HostPeerId : (ushort)0);
    });

    static WorldInteractionPacket Broken(WorldLamp known, Vector2 point) => new(InteractionType.LampBreak, known.Id) { Position = point };

    void FillLamps()
    {
        lamps.Fill(world, Find.All<PointLight>(includeInactive: true).Where(static light => light.Owner.Tag == LampTag && light.Get<Collider>() != null));
        foreach (ToggleableLampRuntime control in Find.All<ToggleableLampRuntime>(includeInactive: true))
            if (lamps.Find(control.Light) is { } known) known.HasSwitch = true;
    }

    // ---- On the host ----

    internal void ApplyClientLampBreak(ulong id, Vector2 point)
    {
        if (lamps.Find(id) is not { IsBroken: false } known) return;
        ApplyRemoteLampBreak(id, point);
        MultiplayerSession.Send(Broken(known, point), 0);
    }

    internal void SendLampHistory(ushort peer)
    {
        foreach (WorldLamp known in lamps.All)
            if (known.IsBroken) MultiplayerSession.Send(Broken(known, known.Place), peer);
    }

    EnvironmentLampPowerState[] CaptureLamps() =>
        [.. lamps.All.Where(static known => known is { HasSwitch: true, IsBroken: false }).Select(static known => new EnvironmentLampPowerState(known.Id, known.Light.Active, known.Light.Intensity, known.Light.Color))];

    // ---- On all ----

    internal void ApplyRemoteLampBreak(ulong id, Vector2 point)
    {
        if (lamps.Find(id) is not { IsBroken: false } known) return;
        if (Vector2.Distance(point, known.Place) < Middle) known.Light.Owner.Remove();
        else WeaponScript.ShatterLamp(known.Light.Owner, point);
    }

    void ApplyLampState(in EnvironmentLampPowerState state)
    {
        if (lamps.Find(state.Id) is not { IsBroken: false } known || !float.IsFinite(state.Intensity)) return;
        (known.Light.Active, known.Light.Intensity) = (state.Powered, state.Intensity);
        // Colours travel rounded, and a lamp that nobody has changed looks as it always did.
        if ((Color32)known.Light.Color != state.Color) known.Light.Color = state.Color;
    }
}
