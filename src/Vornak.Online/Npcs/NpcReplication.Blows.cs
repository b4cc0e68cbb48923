using Vornak.Engine.Physics;
using Vornak.Npc;
using Vornak.Player;
using Vornak.World;

namespace Vornak.Online;

// What this player does to the host's NPCs. Their puppets don't feel it, and the host is asked for it.
public sealed partial class NpcReplication
{
    const float LeastDamage = 0.001f;

    /// <summary>Told when the frame's shots and kicks are over: a wound comes after its damage.</summary>
    readonly List<NpcDamagePacket> blows = [];

    /// <summary>Of the last of them, without what a critical limb adds.</summary>
    float lastDamage;

    /// <summary>The last push of the shot or kick that is under way.</summary>
    (RigidBody? Part, Vector2 Impulse) push;

    /// <summary>This player comes down on somebody.</summary>
    static bool isLanding;

    /// <summary>Nothing for what belongs to no puppet of an NPC.</summary>
    static NpcProxy? ProxyWith(Component part) =>
        Instance is { role: Role.Client } ? ProxyOf(part.Get<LimbScript>()?.body ?? part.GetInParents<BodyScript>() ?? part.GetInParents<AIScript>()?.body) : null;

    static void AttachBlows()
    {
        BodyHooks.Damaged.Attach(HookPlace.Npcs, start: static (ref call, _, ref _) => Instance?.TakeOver(call.Body, call.Blow) != true);
        BodyHooks.Death.Attach(HookPlace.Npcs, start: static (ref call, _, ref _) => !IsClientProxy(call.Body));
        BodyHooks.EnterHalfControl.Attach(HookPlace.Npcs, start: static (ref call, _, ref _) =>
        {
            if (ProxyOf(call.Body) is not { } proxy) return true;
            proxy.IsToFall = true;
            return false;
        });
        BodyHooks.ContactBegan.Attach(HookPlace.Npcs,
            start: static (ref call, _, ref _) =>
            {
                isLanding = call.Body == NetworkAvatarManager.LocalBody;
                return !IsClientProxy(call.Body);
            },
            finalizer: static (ref _, error, ref _) =>
            {
                isLanding = false;
                return error;
            });
        LimbHooks.ContactBegan.Attach(HookPlace.Npcs, start: static (ref call, _, ref _) => !IsClientProxy(call.Limb.body));
        foreach (Core.Operation<DropWeaponCall> drop in (Core.Operation<DropWeaponCall>[])[BodyHooks.DropWeapon, BodyHooks.DropWeaponSingle, BodyHooks.DropAllWeapons])
            drop.Attach(HookPlace.Npcs, start: static (ref call, _, ref _) => !IsClientProxy(call.Body));
        WeaponHooks.Wound.Attach(HookPlace.Npcs, end: static (ref call, _, ref _) => Instance?.AddWound(call));
        BodyHooks.Push.Wrap(kick => (pushed, impulse) =>
        {
            kick(pushed, impulse);
            Instance?.NotePush(pushed, impulse, pushed.Position);
        });
        WeaponHooks.Push.Wrap(shoot => (pushed, impulse, point) =>
        {
            shoot(pushed, impulse, point);
            Instance?.NotePush(pushed, impulse, point);
        });
        PlayerHooks.LevitatorStep.Attach(HookPlace.Npcs, end: static (ref call, _, ref _) => TellOfGrab(call.Levitator));
        // Flames of this device hurt only its own player.
        FireHooks.Filter.Wrap(burn => (fire, burning) =>
        {
            burn(fire, burning);
            if (Instance is { role: Role.Client }) burning.RemoveAll(static part => ProxyWith(part) != null);
        });
    }

    /// <summary>False for whoever is no puppet.</summary>
    bool TakeOver(BodyScript body, in Blow blow)
    {
        if (ProxyOf(body) is not { } proxy) return false;
        NpcBlow told = proxy.Describe(blow);
        if (!NetworkAvatarManager.IsOwnDeed && !isLanding || !proxy.IsBound || blow.Health < LeastDamage) return true;
        if (push.Part is { } pushed && ProxyWith(pushed) == proxy) told = told with { Limb = (short)body.limbs.FindIndex(limb => limb.rb == pushed), Push = push.Impulse };
        push = default;
        lastDamage = blow.Damage;
        blows.Add(new(proxy.Id, blow.Health, blow.IsCritical, NetworkAvatarManager.IsRozaShot, told));
        return true;
    }

    /// <summary>Adds the wound to the hit that was noted last.</summary>
    void AddWound(in WoundCall call)
    {
        if (!NetworkAvatarManager.IsOwnDeed || ProxyOf(call.Limb.body) is not { } proxy) return;
        int hit = blows.FindLastIndex(blow => blow.NpcId == proxy.Id);
        NpcDamagePacket damage = hit < 0 ? default : blows[hit];
        PlayerWound wound = NetworkAvatarManager.DescribeWound(call) with { BaseDamage = lastDamage, HitKnockback = Vector2.Zero };
        if (damage.Blow is { Wound: null } blow) blows[hit] = damage with { Blow = blow with { Wound = wound } };
        // A limb that was cut off feels nothing any more.
        else blows.Add(new(proxy.Id, 0, false, false, new(0, 0, false, -1, Vector2.Zero, wound with { BaseDamage = 0 })));
    }

    void NotePush(RigidBody pushed, Vector2 impulse, Vector2 point)
    {
        if (role != Role.Client || !NetworkAvatarManager.IsOwnDeed || ProxyWith(pushed) is not { } proxy) return;
        push = (pushed, impulse);
        if (!proxy.LastHostAlive)
            MultiplayerSession.Send(new NpcImpulsePacket(proxy.Id, proxy.Layout.RigId(pushed), impulse, pushed.Transform.PointToLocal(point)), MultiplayerSession.HostPeerId);
    }

    /// <summary>A dead NPC's puppet, which may be lifted and thrown.</summary>
    internal static NpcProxy? CorpseWith(RigidBody? part) => part != null && ProxyWith(part) is { LastHostAlive: false } proxy ? proxy : null;

    /// <summary>In each step, as long as it is held.</summary>
    static void TellOfGrab(LevitatorScript levitator)
    {
        if (levitator.currentlyLevitating is { } part && CorpseWith(part) is { } proxy)
            MultiplayerSession.Send(new NpcGrabPacket(proxy.Id, proxy.Layout.RigId(part), levitator.point, levitator.localGrabPoint), MultiplayerSession.HostPeerId);
    }

    void SendBlows()
    {
        foreach (NpcDamagePacket blow in blows) MultiplayerSession.Send(blow, MultiplayerSession.HostPeerId);
        blows.Clear();
        push = default;
    }
}
