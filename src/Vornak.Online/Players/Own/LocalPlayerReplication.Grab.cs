/*
 * Keeps the latest grab that another player has sent and lets the own body feel it in each physics
 * step until it runs out. Receiving only checks and stores; the pull itself happens in Step. A
 * grab therefore lasts only as long as packets keep renewing it.
 */
using Vornak.Player;

namespace Vornak.Online;

// Somebody holds this player by telekinesis.
public partial class LocalPlayerReplication
{
    /// <summary>Seconds that a grab lasts without news of it.</summary>
    const double GrabTime = 0.15;

    PlayerGrabPacket incomingGrab;
    /// <summary>
    /// In unscaled time, so slowed time does not lengthen a grab; zero means none.
    /// </summary>
    double incomingGrabUntil;

    internal void ReceivePlayerGrab(BodyScript? body, ushort sender, in PlayerGrabPacket packet)
    {
        // Cleared before the checks, so a release or a refused grab also ends the one before. A
        // packet accepted at 10.00 holds until 10.15.
        incomingGrabUntil = 0;
        if (body == null || !packet.IsGrabbing || !MayBeGrabbed(body) || PropHuntSystem.Enabled && !MayBePulled(body, sender, packet)) return;
        (incomingGrab, incomingGrabUntil) = (packet, Time.UnscaledNow + GrabTime);
        if (NetworkAvatarManager.RemoteBodyForPeer(sender) is { } holder) DamageRecord.Of(body).HeldBy(holder, holder.weapon.stats.name);
    }

    static bool MayBePulled(BodyScript body, ushort hunter, in PlayerGrabPacket packet) => packet.PartKind == GrabbedPart.Hitbox
        && PropHuntSystem.CanUseGravity(NetworkAvatarManager.RemoteBodyForPeer(hunter)) && PropHuntSystem.CanBeGrabbed(body);

    static bool MayBeGrabbed(BodyScript body) =>
        MultiplayerSession.CanGrabPlayers && (!MultiplayerSession.GrabOnlyUnconscious || CanBeGrabbed(body));

    protected override void Step()
    {
        UpdateLocalVehicleLock();
        if (NetworkAvatarManager.LocalBody is { } body) FeelGrab(body);
    }

    void FeelGrab(BodyScript body)
    {
        // The rules are asked again here, because the body may have changed since the packet came,
        // for instance by waking up.
        if (Time.UnscaledNow > incomingGrabUntil || !MayBeGrabbed(body)) return;
        if (incomingGrab.PartKind == GrabbedPart.Hitbox) body.Get<PropHuntDisguise>()?.FeelPull(incomingGrab.Point, incomingGrab.LocalPoint);
        // A part that is missing or not simulated feels no pull.
        if (NetworkAvatarManager.ResolveLocalPart(body, incomingGrab.PartKind, incomingGrab.PartIndex) is not { Simulated: true } part) return;
        Vector2 pull = LevitatorScript.Pull(part, incomingGrab.Point, incomingGrab.LocalPoint);
        body.FeelGrip();
        // Only a pull stronger than a firm stand takes away full control; a weaker one is still
        // felt as a grip.
        if (pull.Length() > LevitatorScript.FirmStand) body.EnterHalfControl();
    }
}
