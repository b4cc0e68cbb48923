/*
 * Remembers on a body who or what hurt it last and judges from that what it died of. Blows, holds
 * and hazard contacts are stamped with the unscaled time, and CaptureDeathCause compares their age
 * with a window for each kind. NetworkAvatarManager captures the cause in MayDie, before the body
 * dies, and reads it when it announces the death, so the capture has to come first.
 */
using Vornak.World;

namespace Vornak.Online;

/// <summary>Who or what hurt a body last, for the line about its death and for whoever gets the credit.</summary>
sealed class DamageRecord : Component
{
    /// <summary>Seconds for which somebody counts who hurt the body, or who held it; and for which its surroundings do.</summary>
    const double HurtTime = 0.25, GrabTime = 5, EnvironmentTime = 0.5;

    /// <summary>
    /// With double.MinValue the age is far beyond the window, so a body that was never held or
    /// touched counts as neither.
    /// </summary>
    double sourceTime, grabTime = double.MinValue, environmentTime = double.MinValue;
    PlayerDeathCause environment;
    bool isAnnounced;

    public BodyScript? Source { get; private set; }
    public string SourceName { get; private set; } = "";
    public ushort SourcePeerId { get; private set; }
    public string Weapon { get; private set; } = "";
    public PlayerDeathCause DeathCause { get; private set; }

    public static DamageRecord Of(BodyScript body) => body.Get<DamageRecord>() ?? body.Owner.Add<DamageRecord>();

    public void HurtBy(BodyScript source, string weapon) =>
        (Source, SourceName, SourcePeerId, Weapon, sourceTime) = (source, "", NetworkAvatarManager.PeerIdOfBody(source), weapon, Time.UnscaledNow);

    /// <summary>By somebody whom this device may not know.</summary>
    public void HurtBy(string name, ushort peerId, string weapon) =>
        (Source, SourceName, SourcePeerId, Weapon, sourceTime) = (NetworkAvatarManager.RemoteBodyForPeer(peerId), name.Trim(), peerId, weapon, Time.UnscaledNow);

    public void HeldBy(BodyScript source, string weapon)
    {
        // The holder becomes the source like any attacker; the extra stamp lets him stay so for 5
        // seconds instead of 0.25, unless something else replaces him.
        HurtBy(source, weapon);
        grabTime = Time.UnscaledNow;
    }

    /// <summary>Whoever hurt the body before has nothing to do with it.</summary>
    public void HurtBy(PlayerDeathCause cause)
    {
        // This wipes the shooter too, so whoever reports both must give the cause first, as
        // NoteSource does for explosions.
        ForgetSource();
        (environment, environmentTime) = (cause, Time.UnscaledNow);
    }

    void ForgetSource() => (Source, SourceName, SourcePeerId, Weapon) = (null, "", 0, "");

    /// <summary>At the moment of death.</summary>
    public void CaptureDeathCause()
    {
        BodyScript body = Get<BodyScript>()!;
        double now = Time.UnscaledNow;
        bool wasHeld = now - grabTime <= GrabTime;
        // A shot 0.3 seconds before death is too old and loses the credit, but after a hold 3
        // seconds ago the source stays.
        if (!wasHeld && now - sourceTime > HurtTime) ForgetSource();
        // The first match wins: a saw touched 0.4 seconds ago beats a burning body, and burning
        // beats lack of oxygen.
        DeathCause = now - environmentTime <= EnvironmentTime ? environment
            : body.burnIntensity > 0.01f ? PlayerDeathCause.Fire
            : body.oxygen <= 0.01f && body.headInWater ? PlayerDeathCause.Drowning
            : body.oxygen <= 0.01f && body.forcedOxyLoss > 0 ? PlayerDeathCause.Suffocation
            : body.fallDamageCooldown > 0 ? PlayerDeathCause.Fall
            : PlayerDeathCause.Unknown;
        // Just a fall is blamed on the hold; a saw stays a saw.
        if (wasHeld && DeathCause == PlayerDeathCause.Fall) DeathCause = PlayerDeathCause.Telekinesis;
    }

    /// <summary>Once for each death.</summary>
    public bool BeginDeathAnnouncement()
    {
        bool isNew = !isAnnounced;
        isAnnounced = true;
        return isNew;
    }

    // ---- Surroundings ----

    public static void AttachHazards()
    {
        // The lasting contact is noted as well, because the stamp from the first touch runs out
        // after 0.5 seconds.
        HazardHooks.SawBegan.Attach(HookPlace.Players, start: static (ref call, _, ref _) => NoteSaw(call));
        HazardHooks.SawLasts.Attach(HookPlace.Players, start: static (ref call, _, ref _) => NoteSaw(call));
        HazardHooks.WaterStays.Attach(HookPlace.Players, start: static (ref call, _, ref _) =>
        {
            if (call.Water.damagePerSecond > 0) Note(call.Other, PlayerDeathCause.Acid);
            return true;
        });
        FireHooks.Stays.Attach(HookPlace.Players, start: static (ref call, _, ref _) =>
        {
            Note(call.Other, PlayerDeathCause.Incinerator);
            return true;
        });
    }

    static bool NoteSaw(in SawContactCall call)
    {
        Note(call.Contact.Other, IsHotPlate(call.Saw.Transform) ? PlayerDeathCause.HotPlate : PlayerDeathCause.Saw);
        return true;
    }

    static void Note(Engine.Physics.Collider touched, PlayerDeathCause cause)
    {
        if (MultiplayerSession.IsInLobby && (touched.Get<LimbScript>()?.body ?? touched.Get<BodyScript>()) is { } body) Of(body).HurtBy(cause);
    }

    static bool IsHotPlate(Transform? saw)
    {
        // Both words must be in one name: "HotPlate2" counts, a "Plate" under a "Hot" does not.
        for (; saw != null; saw = saw.Parent)
            if (saw.Owner.Name.Contains("hot", StringComparison.OrdinalIgnoreCase) && saw.Owner.Name.Contains("plate", StringComparison.OrdinalIgnoreCase)) return true;
        return false;
    }
}
