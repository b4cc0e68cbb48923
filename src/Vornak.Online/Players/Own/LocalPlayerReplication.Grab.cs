using Vornak.Body;
using Vornak.Engine.Physics;

namespace Vornak.Online;

// Somebody holds this player by telekinesis.
public partial class LocalPlayerReplication
{
    /// <summary>Seconds that a grab lasts without news of it.</summary>
    const double GrabTime = 0.15;

    /// <summary>Force for each unit to the pointer, and the distance from which it grows no more; as in one's own hands.</summary>
    const float GrabStrength = 100, LongestPull = 5, FirmStand = 2, Steadiness = 0.96f;

    PlayerGrabPacket incomingGrab;
    double incomingGrabUntil;

    internal void ReceivePlayerGrab(BodyScript? body, ushort sender, in PlayerGrabPacket packet)
    {
        incomingGrabUntil = 0;
        if (body == null || !packet.IsGrabbing || !MayBeGrabbed(body) || PropHuntSystem.Enabled && !MayBePulled(body, sender, packet)) return;
        (incomingGrab, incomingGrabUntil) = (packet, Time.UnscaledNow + GrabTime);
        if (NetworkAvatarManager.RemoteBodyForPeer(sender) is { } holder) DamageRecord.Of(body).HeldBy(holder, holder.weapon.stats.name);
    }

    static bool MayBePulled(BodyScript body, ushort hunter, in PlayerGrabPacket packet) => packet.PartKind == GrabbedPart.Hitbox
        && PropHuntSystem.CanUseGravity(NetworkAvatarManager.RemoteBodyForPeer(hunter)) && PropHuntSystem.CanBeGrabbed(body);

    static bool MayBeGrabbed(BodyScript body) =>
        MultiplayerSession.Rules.CanGrabPlayers && (!MultiplayerSession.Rules.GrabOnlyUnconscious || CanBeGrabbed(body));

    protected override void Step()
    {
        UpdateLocalVehicleLock();
        if (NetworkAvatarManager.LocalBody is { } body) FeelGrab(body);
    }

    void FeelGrab(BodyScript body)
    {
        if (Time.UnscaledNow > incomingGrabUntil || !MayBeGrabbed(body)) return;
        if (incomingGrab.PartKind == GrabbedPart.Hitbox) body.Get<PropHuntDisguise>()?.FeelPull(incomingGrab.Point, incomingGrab.LocalPoint);
        if (NetworkAvatarManager.ResolveLocalPart(body, incomingGrab.PartKind, incomingGrab.PartIndex) is not { Simulated: true } part) return;
        Vector2 pull = Maths.ClampLength(incomingGrab.Point - part.Position, LongestPull);
        part.AddForceAt(pull * GrabStrength, part.Transform.PointToWorld(incomingGrab.LocalPoint));
        part.AngularVelocity *= Steadiness;
        body.FeelGrip();
        if (pull.Length() > FirmStand) body.EnterHalfControl();
    }
}
