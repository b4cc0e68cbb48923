using Vornak.Engine.Physics;
using Vornak.Player;
using Vornak.World;

namespace Vornak.Online;

/// <summary>Keeps a client's own game away from what the host decides, and tells him what this player does.</summary>
static class WorldHooks
{
    public static void Attach()
    {
        WorldReplication.AttachCrates();
        WorldReplication.AttachExplosions();
        LoadDistanceSystem.Attach();
        LevelPropLifetime.Attach();
        AttachDamage();
        AttachPushes();
        SawReplication.Attach();
        FireHooks.Entered.Attach(HookPlace.World, start: static (ref call, _, ref _) => IsForHere(call.Other));
        AttachBodies();
    }

    static WorldBody? Find(RigidBody? body) => WorldReplication.Instance?.bodies.FindBody(body);

    /// <summary>What flies against something takes its harm at the host's. Only hits of this player are news to him.</summary>
    static void AttachDamage()
    {
        CrateHooks.Damage.Attach(HookPlace.World, start: static (ref call, _, ref _) =>
        {
            if (!WorldReplication.IsShared || Find(call.Crate.rb) is not { } known) return true;
            if (known.Protect()) return false;
            if (WorldReplication.IsClient && NetworkAvatarManager.IsOwnDeed) WorldReplication.Instance!.QueueDamage(known, call.Damage);
            return !WorldReplication.IsClient;
        });
        // A pane breaks at once before whoever breaks it.
        CrateHooks.GlassDamage.Attach(HookPlace.World, start: static (ref call, _, ref _) =>
        {
            if (WorldReplication.IsClient && Find(call.Glass.Get<RigidBody>()) is { } known) WorldReplication.Instance!.QueueDamage(known, call.Damage);
            return true;
        });
        // Pieces may begin inside the ground that has broken the whole.
        CrateHooks.Drawn.Attach(HookPlace.World, start: static (ref call, _, ref _) => !WorldReplication.IsShared || Find(call.Crate.rb) is not { IsDebris: true });
        VehicleHooks.Damage.Attach(HookPlace.World, start: static (ref call, _, ref _) => MayDamage(InteractionType.VehicleDamage, call.Part.rb, call.Damage));
        CreatureHooks.DroneDamage.Attach(HookPlace.World, start: static (ref call, _, ref _) => MayDamage(InteractionType.DroneDamage, call.Drone.rb, call.Damage));
    }

    static bool MayDamage(InteractionType request, RigidBody body, float damage)
    {
        if (!WorldReplication.IsClient) return true;
        if (damage > 0 && NetworkAvatarManager.IsOwnDeed && Find(body) is { } known)
            MultiplayerSession.Send(new WorldInteractionPacket(request, known.WireId) { Damage = Math.Min(damage, WorldReplication.MostDamage) }, MultiplayerSession.HostPeerId);
        return false;
    }

    /// <summary>A client's saws and furnaces hurt its own player alone.</summary>
    public static bool IsForHere(Collider touched) =>
        !WorldReplication.IsClient || (touched.Get<BodyScript>() ?? touched.Get<LimbScript>()?.body) is { } body && body == NetworkAvatarManager.LocalBody;

    static void AttachBodies()
    {
        // Who is thrown against a wall hurts himself on his own device only.
        LimbHooks.ContactBegan.Attach(HookPlace.World, start: static (ref call, _, ref _) => !NetworkAvatarManager.IsRemoteAvatarBody(call.Limb.body));
        // Nobody stands up without legs, however healthy a lobby makes him.
        BodyHooks.Step.Attach(HookPlace.World, start: static (ref call, _, ref _) =>
        {
            if (call.Body is { isPlayer: true, isAlive: true, noLegs: true } && MultiplayerSession.IsActive) call.Body.shockTime = Math.Max(call.Body.shockTime, 0.5f);
            return true;
        });
    }

    /// <summary>What this player kicks, shoots, lifts or pulls is his for as long as it moves.</summary>
    static void AttachPushes()
    {
        BodyHooks.Push.Wrap(kick => (pushed, impulse) =>
        {
            kick(pushed, impulse);
            if (NetworkAvatarManager.IsOwnDeed) Take(pushed);
        });
        WeaponHooks.Push.Wrap(shoot => (pushed, impulse, point) =>
        {
            shoot(pushed, impulse, point);
            if (NetworkAvatarManager.IsOwnDeed) Take(pushed);
        });
        PlayerHooks.LevitatorStep.Attach(HookPlace.World,
            start: static (ref call, _, ref _) =>
            {
                if (MultiplayerSession.IsInLobby && !call.Levitator.refBody.isAlive) call.Levitator.UnGrab();
                return true;
            },
            end: static (ref call, _, ref _) => Take(call.Levitator.currentlyLevitating));
        CreatureHooks.TongueStep.Attach(HookPlace.World, end: static (ref call, _, ref _) =>
        {
            if (call.Tongue.tongueProgress < 1 && call.Tongue.body == NetworkAvatarManager.LocalBody && call.Tongue.pullTrans is { } pulled && pulled != null) Take(pulled.Owner.Get<RigidBody>());
        });
    }

    static void Take(RigidBody? pushed)
    {
        if (WorldReplication.IsClient && Find(pushed) is { } known) WorldReplication.Instance!.bodies.Take(known);
    }
}
