/*
 * Moves health, stamina, oxygen and burns on by the time of a frame. DoFrame calls Breathe only on
 * screen, but Heal, CoolDown and UseOxygen in that order everywhere. It then caps stamina at
 * health and calls Collapse if stamina is below zero, so Heal can add stamina without an upper
 * limit.
 */
namespace Vornak.Body;

// Health, stamina, breath and burns.
public sealed partial class BodyScript
{
    const float LeastStamina = -8;
    const float MostBurn = 1.15f;

    bool IsDying() => health < BodyHooks.DyingThreshold.Call(this);

    /// <summary>Rest heals, the longer the better. Below its threshold the player recovers slowly and others bleed out.</summary>
    void Heal()
    {
        float passed = Time.Delta;
        // Nothing for the first 2.3 seconds after damage, then growing for 20 more. With a
        // healthRegen of 1, 12.3 seconds give 2.5 a second.
        float rest = Math.Clamp(0.25f * healthRegen * Math.Clamp(timeSinceLastDamaged - 2.3f, 0, 20), 0, 10);
        if (IsDying())
        {
            // Set again each frame, so the shock cannot run out while the body is dying.
            shockTime = 1;
            if (!isPlayer) health -= passed;
            else if (isAlive) health = Math.Min(health + (0.35f * rest + 0.7f) * 1.75f * passed, maxHealth);
            Damaged(false);
            stamina += passed;
            return;
        }
        health = Math.Clamp(health + (rest + healthRegen) * passed, -1, maxHealth);
        stamina += (rest + 4) * passed;
        burnIntensity -= healthRegen * passed * (burnIntensity > 0.35f ? 0.005f : 0.0018f);
    }

    void CoolDown()
    {
        if (waterDripAmount > 0.1f) burnIntensity -= 0.1f * waterDripAmount * Time.Delta;
        // Heal and the wet fur have both subtracted by now, so the material gets a value within
        // range.
        burnIntensity = Math.Clamp(burnIntensity, 0, MostBurn);
        limbMat.BurnIntensity = burnIntensity;
    }

    void UseOxygen()
    {
        bool isChoking = headInWater || forcedOxyLoss > 0;
        float perSecond = isChoking ? -1.5f * oxygenUseMult : oxygen > 15 ? 2.5f : 1;
        // From the floor of -0.5, one second's gain of 1 brings oxygen above zero in half a
        // second.
        oxygen = Math.Clamp(oxygen + perSecond * Time.Delta, -0.5f, FullOxygen);
        if (oxygen >= 0) return;
        stamina -= 30 * Time.Delta;
        // Health suffers only once stamina is used up.
        if (stamina < 0) health -= 15 * Time.Delta;
        Damaged(false);
    }

    void Collapse()
    {
        KnockDown(1);
        // The floor limits how long recovery takes: at Heal's 4 a second without rest, 2 seconds
        // from -8.
        stamina = Math.Max(stamina, LeastStamina);
        if (dropWeapon && isAlive && (!isPlayer || GameManager.main.hardMode)) DropWeaponSingle();
    }

    // ---- Breathing ----

    void Breathe()
    {
        if (deathActionTimer >= 60 || isInWater || !isAlive && !deathBreathe) return;
        breathTime += Time.Delta * 0.75f * BreathRate();
        if (breathTime < baseBreathingCooldown) return;
        // A random start keeps breaths from coming in an even beat.
        breathTime = Chance.Range(-0.5f, 0.5f);
        breathSystem.Transform.LocalScale = new(Facing, 1);
        breathSystem.Play();
        DoBreathNoise();
    }

    /// <summary>
    /// The factors multiply: oxygen of 9 alone gives 2.5 * 1.75, about 4.4.
    /// </summary>
    float BreathRate()
    {
        float rate = IsConsc() ? 1 : 0.5f;
        if (crouchAmount > 0.5f) rate *= 0.75f;
        if (stamina / maxHealth < 0.5f) rate *= 1.75f;
        if (temporarySlowdown > 0.1f) rate *= 1.5f;
        if (oxygen < 20) rate *= 2.5f;
        if (oxygen < 10) rate *= 1.75f;
        return rate;
    }
}
