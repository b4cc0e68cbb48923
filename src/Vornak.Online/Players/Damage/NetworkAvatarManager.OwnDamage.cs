using Vornak.Engine.Graphics;
using Vornak.Player;
using Vornak.World;

namespace Vornak.Online;

// What others have done to this player.
public sealed partial class NetworkAvatarManager
{
    /// <summary>Cracks the screen of the victim.</summary>
    const float StrongHit = 20;

    /// <summary>Of a shot's damage: the stamina that it takes.</summary>
    internal const float StaminaShare = 1.38f;

    /// <summary>What else a wound means beside lost health, as on the device of the shooter: limping, and a bent back.</summary>
    const float LimpShare = 0.065f, Bending = 0.15f, RozaLimp = 0.5f;

    /// <summary>Aim is thrown off no further than so many degrees.</summary>
    const float MostAimPunch = 250;

    /// <summary>The host's word is believed as it is; of other players, only that they hurt.</summary>
    static void TakeBlows(BodyScript? body)
    {
        MultiplayerSession.TakeAll<PlayerDamagePacket>((_, packet) =>
        {
            if (body != null) TakeBlow(body, packet);
        });
        MultiplayerSession.TakeAll<PvpDamagePacket>((sender, packet) =>
        {
            if (body == null || !MayHurt(sender, MultiplayerSession.LocalPeerId)) return;
            BodyScript? source = RemoteBodyForPeer(sender);
            DamageRecord.Of(body).HurtBy(MultiplayerSession.PlayerName(sender), sender, source?.weapon.stats.name ?? "");
            ApplyPlayerDamage(body, packet.Amount, packet.Critical, packet.Wound);
        });
    }

    /// <summary>From the host.</summary>
    internal static void TakeBlow(BodyScript body, in PlayerDamagePacket packet)
    {
        DamageRecord.Of(body).HurtBy(packet.SourceName, packet.SourcePeerId, packet.SourceWeapon);
        if (packet is { Wound: null, Amount: PlayerDamagePacket.TriggerDeathDamage }) KillByTrigger(body);
        else ApplyPlayerDamage(body, packet.Amount, packet.Critical, packet.Wound);
    }

    /// <summary>Nothing protects from it.</summary>
    static void KillByTrigger(BodyScript body)
    {
        LocalPlayerReplication.EndRespawnProtection();
        if (body.isAlive) body.Death();
    }

    static void ApplyPlayerDamage(BodyScript body, float amount, bool isCritical, in PlayerWound? told)
    {
        float damage = LobbyHealthRule.ClampDamage(body, amount);
        if (damage > 0 && CameraFollow.cam is { } camera)
        {
            camera.AddOffset(0.3f * Chance.Range(-damage, damage), 0.3f * Chance.Range(-damage, damage));
            camera.AddRot(0.2f * Chance.Range(-damage, damage));
        }
        if (LocalPlayerReplication.HasLocalRespawnProtection) return;
        if (damage > 0 && body.isAlive)
        {
            if (Game.MissionManager.main is { } mission) mission.damageReceived += Math.Min(damage, Math.Max(0, body.health));
            body.Hurt(new(damage) { IsCritical = isCritical });
            body.DoGrunt();
        }
        if (told is { } wound) ApplyNetworkWound(body, wound);
    }

    /// <summary>In this player, or on the host in one of its NPCs, whose stamina is told apart.</summary>
    internal static void ApplyNetworkWound(BodyScript body, in PlayerWound wound)
    {
        bool isOwn = body == LocalBody;
        if (wound.IsRozaShot) body.temporarySlowdown = Math.Max(body.temporarySlowdown, RozaLimp);
        if (wound.LimbIndex == NoLimb && wound.HitKnockback != Vector2.Zero) TakePush(body, wound.HitKnockback);
        if (wound.LimbIndex < 0 || wound.LimbIndex >= body.limbs.Count || WeaponPresetProvider.FindWeaponPreset(wound.WeaponSprite) is not { } weapon) return;
        LimbScript limb = body.limbs[wound.LimbIndex];
        float damage = LobbyHealthRule.ClampDamage(body, wound.BaseDamage);
        if (isOwn) body.stamina -= damage * (StaminaShare + (limb.isCritical ? weapon.critDamage : 0));
        if (limb.passer?.relevantDismember is { } cut && cut != null) cut.currentDamage += damage;
        if (limb.limbType == LimbScript.Leg) body.temporarySlowdown += LimpShare * damage;
        if (limb.limbType == LimbScript.Arm && isOwn) ThrowOffAim(body, wound.BodyColliderHit);
        else if (limb.limbType == LimbScript.Arm) WeaponScript.ThrowOffAim(body, 1);
        if (wound.BodyColliderHit && body.crouchAmount < 0.4f) body.crouchAmount += Bending;

        Vector2 place = limb.Transform.PointToWorld(wound.LocalPoint);
        (wound.BodyColliderHit ? body.rb : limb.rb).AddImpulseAt(wound.HitKnockback, place);
        // As for whoever is thrown down by the shot itself.
        if (wound.BodyColliderHit && body.controlState != RagdollState.FullControl) limb.rb.AddImpulseAt(WeaponScript.FallPush * weapon.knockback * Maths.Normal(wound.Direction), place);
        Draw(weapon, limb, place, wound);
        if (isOwn && wound.CreateScreenCrack) CameraFollow.cam?.CreateScreenCrack();
    }

    static void ThrowOffAim(BodyScript body, bool stands)
    {
        if (PlayerScript.player is not { } player || stands && MathF.Abs(body.currentRecoil) >= MostAimPunch) return;
        body.currentRecoil += player.aimPunchAmount * (stands && body.crouchAmount > 0.5f ? 0.5f : 1);
        player.aimPunchAmount = -player.aimPunchAmount;
    }

    /// <summary>The hole that the shooter sees too.</summary>
    static void Draw(WeaponPreset weapon, LimbScript limb, Vector2 place, in PlayerWound wound)
    {
        SceneObject source = Core.EngineCalls.NewObject.Call("MP Wound Source");
        source.Active = false;
        WeaponScript gun = source.Add<WeaponScript>();
        (gun.stats, gun.body) = (weapon, limb.body);
        gun.DoWound(limb, place, wound.Direction, wound.HasSplash ? weapon.bloodSplash : null);
        source.Remove();
        if (FindLatestWound(limb, place) is { } hole && NetworkAvatarUtilities.FindSprite(wound.WoundSprite) is { } picture) hole.Sprite = picture;
    }

    /// <summary>The wound that lies nearest to a place.</summary>
    static SpriteRenderer? FindLatestWound(LimbScript limb, Vector2 place) =>
        Marks.WoundsIn(limb.Transform).MinBy(picture => Vector2.DistanceSquared(picture.Transform.Position, place));
}
