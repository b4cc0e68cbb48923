using Vornak.Engine.Physics;
using Vornak.World;

namespace Vornak.Online;

/// <summary>
/// Each device's saws cut its own player, the host's everything that he simulates too. Puppets touch no saw: what cuts somebody elsewhere
/// only looks and sounds so here.
/// </summary>
static class SawReplication
{
    /// <summary>Bodies that lie on a saw are so near.</summary>
    const float Reach = 0.03f;

    static readonly int bodies = Layers.Mask(Layers.Default, Layers.Entity);
    static readonly List<Collider> touched = [];

    public static void Attach()
    {
        HazardHooks.SawFrame.Attach(HookPlace.World, end: static (ref call, _, ref _) =>
        {
            if (MultiplayerSession.IsInLobby) TouchPuppets(call.Saw);
        });
        HazardHooks.SawBegan.Attach(HookPlace.World, start: static (ref call, _, ref _) => WorldHooks.IsForHere(call.Contact.Other));
        HazardHooks.SawLasts.Attach(HookPlace.World, start: static (ref call, _, ref _) =>
        {
            if (WorldHooks.IsForHere(call.Contact.Other)) return true;
            call.Saw.ShowCut(call.Contact.Point);
            return false;
        });
    }

    static void TouchPuppets(SawScript saw)
    {
        if (saw.Get<Collider>() is not { IsActive: true } blade) return;
        Bounds area = blade.Bounds.Grow(Reach);
        if (blade is CircleCollider) PhysicsWorld.OverlapCircle(area.Centre, area.Size.X / 2, bodies, touched);
        else PhysicsWorld.OverlapBox(area.Centre, area.Size, 0, bodies, touched);
        foreach (Collider part in touched)
        {
            if ((part.Get<BodyScript>() ?? part.Get<LimbScript>()?.body) is not { } body || !Puppet.Is(body)) continue;
            saw.ShowCutting(area.Centre + Maths.ClampLength(part.Bounds.Centre - area.Centre, area.Size.X / 2));
            return;
        }
    }
}
