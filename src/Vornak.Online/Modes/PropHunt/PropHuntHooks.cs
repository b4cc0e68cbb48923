/*
 * Makes the game's own hooks treat a player shown as a thing as that thing, and spares hunters
 * each other's touch. Attach registers the handlers, and they ask PropHuntSystem anew at every
 * call, so they can stay in place while the mode is off. A start handler that gives false holds
 * back what the game would do, and a wrapper calls the game's function and changes its result.
 * Shots need two hooks together: Shoot notes the weapon in a shared field, and Hits reads it while
 * that shot is under way.
 */
using Vornak.Engine.Physics;
using Vornak.Player;

namespace Vornak.Online;

/// <summary>Where the game treats hunters and props in another way than bodies. Without the mode all of it is as ever.</summary>
static class PropHuntHooks
{
    /// <summary>Whose shot is under way.</summary>
    static WeaponScript? shooting;

    public static void Attach()
    {
        PlayerHooks.Frame.Attach(HookPlace.PropHunt, start: static (ref call, _, ref _) => MayPlay(call.Player));
        AttachShots();
        AttachHarm();
        AttachTelekinesis();
        PropHuntSystem.AttachMessages();
        WeaponHooks.MayPickUp.Wrap(static may => () => may() && !PropHuntSystem.Enabled);
        GameHooks.FinishMission.Attach(HookPlace.PropHunt, start: static (ref _, _, ref _) => !PropHuntSystem.Enabled);
        CreatureHooks.Tongue.Attach(HookPlace.PropHunt, start: static (ref call, _, ref _) => !PropHuntSystem.IsProp(call.Tongue.Get<BodyScript>()));
    }

    /// <summary>
    /// Holds back the frame of the own player alone. If he is dead or his input is not blocked, his
    /// disguise reads the keys first and the frame goes on.
    /// </summary>
    static bool MayPlay(PlayerScript player)
    {
        if (!PropHuntSystem.Enabled || player != PlayerScript.player) return true;
        // Who is out watches as in any lobby.
        if (!PropHuntSystem.BlocksInput || !player.bodyScript.isAlive)
        {
            player.bodyScript.Get<PropHuntDisguise>()?.ReadInput(player);
            return true;
        }
        // He would go on with what he did last.
        (player.bodyScript.CurrentState, player.bodyScript.upVector) = (EntityState.Idle, 0);
        // What he holds by levitation is let go too, as the skipped frame cannot do it.
        player.levit.UnGrab();
        return false;
    }

    // ---- Shots ----

    static void AttachShots()
    {
        // The weapon noted before goes into handed and comes back at the end, so a shot fired
        // within another does not lose the outer one.
        WeaponHooks.Shoot.Attach(HookPlace.PropHunt,
            start: static (ref call, _, ref handed) =>
            {
                (handed, shooting) = (shooting, call.Weapon);
                return PropHuntSystem.CanShoot(call.Weapon);
            },
            finalizer: static (ref _, error, ref handed) =>
            {
                // Done even if the shot failed, or later searches for hits would be put down to
                // this weapon. The error itself is passed on.
                shooting = (WeaponScript?)handed;
                return error;
            });
        // The game fills the list first. Then the hidden limbs of props go out, and only after
        // that is the first hit judged, or an unseen body could stop the shot before the thing
        // does.
        WeaponHooks.Hits.Wrap(find => (origin, direction, range, mask, into) =>
        {
            find(origin, direction, range, mask, into);
            if (!PropHuntSystem.Enabled) return;
            into.RemoveAll(static hit => IsPartOfProp(hit.Collider));
            // Only shots of the own body are told, so the same shot is not reported by the devices
            // of others as well.
            if (shooting is { } weapon && weapon.body == NetworkAvatarManager.LocalBody) TellOfFirst(into, weapon);
        });
    }

    /// <summary>Who hides is hit only where he is seen.</summary>
    static bool IsPartOfProp(Collider part) => BodyOf(part) is { } body && PropHuntSystem.IsProp(body);

    static BodyScript? BodyOf(Collider part) => part.Get<LimbScript>()?.body ?? part.GetInParents<BodyScript>();

    /// <summary>What stops the shot decides what becomes of the hunter: a prop, a thing that could have been one, or anything else.</summary>
    static void TellOfFirst(List<RayHit> hits, WeaponScript weapon)
    {
        // Relies on the order of the list: the first hit that is no trigger, not the shooter
        // himself and not ignored by the weapon decides.
        foreach (RayHit hit in hits)
        {
            if (hit.Collider.IsTrigger || BodyOf(hit.Collider) == weapon.body || weapon.ignoredCols.Contains(hit.Collider)) continue;
            if (hit.Collider.GetInParents<PropHuntHitbox>() is { } prop) PropHuntSystem.TellOfShot(prop.Peer, hit.Distance);
            else if (PropHuntSystem.IsOrdinaryThing(hit.Collider)) PropHuntSystem.TellOfShot(0, hit.Distance);
            // Whatever stopped the shot ends the search. A wall before a prop means that nothing
            // is told at all.
            return;
        }
    }

    // ---- Harm ----

    static void AttachHarm()
    {
        BodyHooks.Damaged.Attach(HookPlace.PropHunt, start: static (ref call, _, ref _) => !PropHuntSystem.IsProtected(call.Body));
        BodyHooks.Death.Attach(HookPlace.PropHunt, start: static (ref call, _, ref _) => !PropHuntSystem.IsProtected(call.Body));
        // Bodies that belong to a player get 0 while the mode is on; other bodies keep the game's
        // threshold.
        BodyHooks.DyingThreshold.Wrap(threshold => body => PropHuntSystem.Enabled && NetworkAvatarManager.PeerIdOfBody(body) != 0 ? 0 : threshold(body));
        // Takes out both the thing and the body hidden in it, so that a blast reaches a prop by
        // neither.
        ExplosionHooks.Filter.Wrap(filter => reached =>
        {
            filter(reached);
            if (PropHuntSystem.Enabled) reached.RemoveAll(static part => part.GetInParents<PropHuntHitbox>() != null || IsPartOfProp(part));
        });
        // A prop has no ground under it, and for others a disguise does not count as ground.
        BodyHooks.GroundAt.Wrap(find => (point, mask, body) =>
        {
            if (PropHuntSystem.IsProp(body)) return null;
            return find(point, mask, body) is { } ground && (!PropHuntSystem.Enabled || ground.GetInParents<PropHuntHitbox>() == null) ? ground : null;
        });
        // A thing neither kicks nor falls down in its player's pose, and his steps are not heard.
        foreach (Core.Operation<BodyCall> act in (Core.Operation<BodyCall>[])[BodyHooks.Kick, BodyHooks.KickDelayed])
            act.Attach(HookPlace.PropHunt, start: static (ref call, _, ref _) => !PropHuntSystem.IsProp(call.Body));
        // Stopped only while the disguise is loose. A prop without a disguise goes through as
        // usual.
        BodyHooks.EnterHalfControl.Attach(HookPlace.PropHunt, start: static (ref call, _, ref _) => !PropHuntSystem.IsProp(call.Body) || call.Body.Get<PropHuntDisguise>() is not { IsLoose: true });
        // Telling does not replace the push: the game's own push follows in either case.
        BodyHooks.Push.Wrap(push => (pushed, impulse) =>
        {
            if (NetworkAvatarManager.IsOwnDeed) PropHuntSystem.TellOfKick(pushed);
            push(pushed, impulse);
        });
        BodyHooks.ContactBegan.Attach(HookPlace.PropHunt, start: static (ref call, _, ref _) => !AreFriends(call.Body, call.Contact.Other));
        LimbHooks.ContactBegan.Attach(HookPlace.PropHunt, start: static (ref call, _, ref _) => !AreFriends(call.Limb.body, call.Contact.Other));
    }

    static bool AreFriends(BodyScript body, Collider other) => PropHuntSystem.Enabled
        && PropHuntSystem.FriendlyHunters(NetworkAvatarManager.PeerIdOfBody(body), NetworkAvatarManager.PeerIdOfBody(BodyOf(other)));

    // ---- Telekinesis ----

    static void AttachTelekinesis()
    {
        // A prop cannot seize the thing he is himself. Colliders without a hitbox compare as null
        // and stay, and so do the things of other props.
        PlayerHooks.Filter.Wrap(filter => (onWay, levitator) =>
        {
            filter(onWay, levitator);
            if (PropHuntSystem.IsProp(levitator.refBody)) onWay.RemoveAll(static hit => hit.Collider.GetInParents<PropHuntHitbox>()?.Peer == MultiplayerSession.LocalPeerId);
        });
        PlayerHooks.LevitatorStep.Attach(HookPlace.PropHunt, end: static (ref call, _, ref _) =>
        {
            if (PropHuntSystem.Enabled) PropHuntSystem.PayForHolding(call.Levitator);
        });
    }
}
