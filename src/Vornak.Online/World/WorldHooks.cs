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
        AttachDamage();
        AttachPushes();
    }

    static WorldBody? Find(RigidBody? body) => WorldReplication.Instance?.bodies.FindBody(body);

    /// <summary>What flies against something takes its harm at the host's. Only hits of this player are news to him.</summary>
    static void AttachDamage() => CrateHooks.Damage.Attach(0, start: static (ref call, _, ref _) =>
    {
        if (!MultiplayerSession.IsInLobby || Find(call.Crate.rb) is not { } known) return true;
        if (known.Protect()) return false;
        if (!WorldReplication.IsClient) return true;
        if (NetworkAvatarManager.IsOwnDeed) WorldReplication.Instance!.QueueDamage(known, call.Damage);
        return false;
    });

    /// <summary>What this player kicks, shoots, lifts or pulls is his for as long as it moves.</summary>
    static void AttachPushes()
    {
        Action<RigidBody, Vector2> kick = BodyHooks.Push;
        BodyHooks.Push = (pushed, impulse) =>
        {
            kick(pushed, impulse);
            if (NetworkAvatarManager.IsOwnDeed) Take(pushed);
        };
        Action<RigidBody, Vector2, Vector2> shoot = WeaponHooks.Push;
        WeaponHooks.Push = (pushed, impulse, point) =>
        {
            shoot(pushed, impulse, point);
            if (NetworkAvatarManager.IsOwnDeed) Take(pushed);
        };
        PlayerHooks.LevitatorStep.Attach(1, end: static (ref call, _, ref _) => Take(call.Levitator.currentlyLevitating));
        CreatureHooks.TongueStep.Attach(0, end: static (ref call, _, ref _) =>
        {
            if (call.Tongue.tongueProgress < 1 && call.Tongue.body == NetworkAvatarManager.LocalBody && call.Tongue.pullTrans is { } pulled && pulled != null) Take(pulled.Owner.Get<RigidBody>());
        });
    }

    static void Take(RigidBody? pushed)
    {
        if (WorldReplication.IsClient && Find(pushed) is { } known) WorldReplication.Instance!.bodies.Take(known);
    }
}
