namespace Vornak.Mobile;

/// <summary>Tells from one frame to the next what happened to the player, so that play itself need not know of haptics.</summary>
public sealed class VornakHapticsGameplayMonitor : Component
{
    const float WeakHealth = 0.3f, SlowestPulse = 100, FastestPulse = 160;
    const float LittleOxygen = 4, SecondsBetweenGasps = 1.15f;
    const float LeastShake = 0.28f, LeastJolt = 0.15f;

    readonly record struct Moment(
        WeaponPreset weapon, int weaponSlot, int ammo, bool reloading,
        bool alive, bool grounded, float health, float verticalSpeed, bool focus, bool levitating);

    /// <summary>None until a body was seen once, so that coming into play is not felt as a change.</summary>
    Moment? previous;

    /// <summary>The fastest fall since the body left the ground, below 0.</summary>
    float lowestSpeed;
    float oldShake;
    double nextHeartbeat, nextOxygen;

    protected override void Frame()
    {
        if (PlayerScript.player is not { bodyScript: { } body } player || body == null)
        {
            previous = null;
            return;
        }
        Moment now = new(
            body.weapon.stats, body.currentWeapon, body.weapon.ammo, body.weapon.isReloading,
            body.isAlive, body.grounded, body.health, body.rb.Velocity.Y, player.inSlowmo, player.levit.currentlyLevitating != null);
        if (previous is { } before)
        {
            FeelWeapon(before, now, player);
            FeelBody(before, now, body);
            if (now.focus != before.focus) VornakHaptics.Focus(now.focus);
            if (now.levitating && !before.levitating) VornakHaptics.LevitateStart();
            if (!now.levitating && before.levitating) VornakHaptics.LevitateRelease();
            FeelShake(body);
        }
        previous = now;
    }

    static void FeelWeapon(in Moment before, in Moment now, PlayerScript player)
    {
        // Another weapon has another magazine: that is neither a shot nor a cartridge.
        if (now.weapon != before.weapon || now.weaponSlot != before.weaponSlot)
        {
            VornakHaptics.WeaponSwitch();
            return;
        }
        if (now.ammo < before.ammo) VornakHaptics.Gunshot(now.weapon);
        else if (now.ammo > before.ammo && now.reloading) VornakHaptics.ReloadInsert();
        if (now.reloading && !before.reloading) VornakHaptics.ReloadStart();
        if (!now.reloading && before.reloading) VornakHaptics.ReloadComplete();
        bool isEmpty = now.ammo <= 0 && now.weapon.magSize > 0;
        if (isEmpty && !now.reloading && player.Pressed("Fire")) VornakHaptics.DryFire();
    }

    void FeelBody(in Moment before, in Moment now, BodyScript body)
    {
        if (!now.grounded) lowestSpeed = before.grounded ? now.verticalSpeed : Math.Min(lowestSpeed, now.verticalSpeed);
        else if (!before.grounded)
        {
            VornakHaptics.Landing(-lowestSpeed);
            // The next body may begin in the air.
            lowestSpeed = 0;
        }

        if (before.alive && !now.alive) VornakHaptics.Death();
        if (!now.alive) return;
        float maxHealth = Math.Max(1, body.maxHealth);
        if (now.health < before.health) VornakHaptics.Damage((before.health - now.health) / maxHealth);
        if (now.health / maxHealth < WeakHealth && Time.UnscaledNow >= nextHeartbeat)
        {
            float beat = 60 / Maths.Lerp(FastestPulse, SlowestPulse, Maths.Clamp01(now.health / maxHealth / WeakHealth));
            VornakHaptics.HeartbeatEcg(beat);
            nextHeartbeat = Time.UnscaledNow + beat;
        }
        if (body.oxygen < LittleOxygen && Time.UnscaledNow >= nextOxygen)
        {
            VornakHaptics.OxygenPulse();
            nextOxygen = Time.UnscaledNow + SecondsBetweenGasps;
        }
    }

    /// <summary>Explosions shake the camera, the nearer the more. So does a kick, which has a cue of its own.</summary>
    void FeelShake(BodyScript body)
    {
        float shake = CameraFollow.cam?.screenShakeAmount ?? 0;
        if (shake > Math.Max(LeastShake, body.ShakeOfKick) && shake > oldShake + LeastJolt) VornakHaptics.Explosion(Math.Clamp(shake / 1.5f, 0.45f, 1));
        oldShake = shake;
    }
}
