namespace Vornak.Online;

/// <summary>
/// Anglers eat the fallen. Whose body it is, his device judges the bite and carries it out, and the eater heals when he hears of that: one
/// limb, one healing, whoever else bites at the same time.
/// </summary>
public sealed class DuneEatReplication : LobbyPart
{
    /// <summary>Seconds for which an answer is waited for.</summary>
    const double Patience = 5;

    /// <summary>From the middle of the eater to the limb, as the victim's device sees both.</summary>
    const float Reach = 3;

    readonly record struct Bite(AnglerScript Eater, ushort Judge, double Until);

    static readonly Dictionary<uint, Bite> pending = [];
    static uint lastRequest;

    internal static void AttachHooks()
    {
        // The logic of puppets is switched off, also that of their joints.
        CreatureHooks.EdibleParts.Wrap(find => victim => !Puppet.Is(victim) ? find(victim)
            : [.. victim.GetAllInChildren<DismemberManager>().Where(static part => !Array.Exists(part.dismemberLimbs, static limb => limb.dismembered))]);
        CreatureHooks.Bite.Wrap(bite => (part, damage, eater, victim) =>
        {
            if (!MultiplayerSession.IsInLobby) return bite(part, damage, eater, victim);
            if (!MayEat(eater, victim)) return false;
            if (!Puppet.Is(victim)) return Eat(part, eater, victim);
            Ask(part, eater, victim);
            return false;
        });
    }

    static bool MayEat(BodyScript eater, BodyScript victim)
    {
        if (victim.isRobot || victim.IsConsc()) return false;
        if (!victim.isAlive || !victim.isPlayer) return true;
        if (PropHuntSystem.IsProtectedHunter(victim) || victim.IsMine && LocalPlayerReplication.HasLocalRespawnProtection) return false;
        return !eater.isPlayer || NetworkAvatarManager.MayHurt(NetworkAvatarManager.PeerIdOfBody(eater), NetworkAvatarManager.PeerIdOfBody(victim));
    }

    /// <summary>Eats a part of a body that is this device's.</summary>
    static bool Eat(DismemberManager part, BodyScript eater, BodyScript victim)
    {
        if (!AnglerScript.IsEdible(part)) return false;
        if (victim.isAlive)
        {
            DamageRecord record = DamageRecord.Of(victim);
            record.HurtBy(PlayerDeathCause.EatenByDune);
            record.HurtBy(eater, "");
        }
        part.currentDamage = AnglerScript.BiteDamage;
        return true;
    }

    // ---- The eater's device ----

    static void Ask(DismemberManager part, BodyScript eater, BodyScript victim)
    {
        ushort player = NetworkAvatarManager.PeerIdOfBody(victim);
        ulong npc = player == 0 ? NpcReplication.GetNpcId(victim) : 0;
        int limb = victim.limbs.IndexOf(part.Get<LimbScript>()!);
        if (limb < 0 || player == 0 && npc == 0 || eater.Get<AnglerScript>() is not { } angler) return;
        ushort judge = player != 0 ? player : MultiplayerSession.HostPeerId;
        // He takes no other bite before this one is decided.
        angler.eating = true;
        pending[++lastRequest] = new(angler, judge, Time.UnscaledNow + Patience);
        MultiplayerSession.Send(new DuneEatPacket(lastRequest, npc, player, (short)limb), judge);
    }

    protected internal override void PacketCame(ushort sender, IGamePacket packet)
    {
        if (packet is not DuneEatPacket bite) return;
        if (bite.Result == BiteResult.Asked) MultiplayerSession.Send(bite with { Result = Judge(sender, bite) ? BiteResult.Done : BiteResult.Refused }, sender);
        else if (pending.TryGetValue(bite.Request, out Bite own) && own.Judge == sender) End(bite.Request, own, bite.Result == BiteResult.Done);
    }

    protected internal override void Frame()
    {
        foreach ((uint request, Bite bite) in pending)
            if (Time.UnscaledNow >= bite.Until) End(request, bite, isDone: false);
    }

    static void End(uint request, Bite bite, bool isDone)
    {
        pending.Remove(request);
        if (bite.Eater.IsRemoved) return;
        bite.Eater.eating = false;
        if (isDone && bite.Eater.body.isAlive) bite.Eater.Feed();
    }

    protected internal override void SceneEnds() => pending.Clear();

    protected internal override void LobbyEnded()
    {
        foreach ((uint request, Bite bite) in pending) End(request, bite, isDone: false);
    }

    // ---- The victim's device ----

    static bool Judge(ushort sender, in DuneEatPacket bite)
    {
        BodyScript? victim = bite.Victim == 0 ? MultiplayerSession.IsHosting ? NpcReplication.GetNpcBody(bite.NpcId) : null
            : bite.Victim == MultiplayerSession.LocalPeerId ? NetworkAvatarManager.LocalBody : null;
        return victim != null && bite.Limb < victim.limbs.Count && victim.limbs[bite.Limb] is { } limb && limb.Get<DismemberManager>() is { } part
            && FindEater(sender, limb.Transform.Position) is { } eater && MayEat(eater, victim) && Eat(part, eater, victim);
    }

    /// <summary>The player who asks, or for the host one of his creatures.</summary>
    static BodyScript? FindEater(ushort sender, Vector2 near)
    {
        if (IsEater(NetworkAvatarManager.RemoteBodyForPeer(sender), near)) return NetworkAvatarManager.RemoteBodyForPeer(sender);
        if (sender != MultiplayerSession.HostPeerId) return null;
        foreach (AnglerScript angler in Find.All<AnglerScript>(includeInactive: true))
            if (angler.Get<BodyScript>() is { isPlayer: false } body && IsEater(body, near)) return body;
        return null;
    }

    static bool IsEater(BodyScript? body, Vector2 near) =>
        body != null && body.IsConsc() && body.Get<AnglerScript>() != null && Vector2.Distance(body.Transform.Position, near) <= Reach;
}
