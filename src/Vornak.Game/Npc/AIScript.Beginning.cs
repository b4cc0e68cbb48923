/*
 * Settles a character's traits once, when Started runs Begin through its hook. Random offsets come
 * first, then courage, weapon, hard mode and side. Hard mode follows the draw for courage, so it
 * ends any retreat for low health even in those who failed that draw.
 */
namespace Vornak.Npc;

// What each one is, before it does anything.
public sealed partial class AIScript
{
    const float MostOffset = 300;

    /// <summary>So many of all characters never retreat.</summary>
    const float ShareOfTheBrave = 0.7f;

    const float AllyHealing = 3;
    const int AllyAmmunition = 9999;

    void Begin()
    {
        // Shifts the phase of the sine in WantedPlace, so that neighbours do not sway in step.
        randomOffset = Chance.Range(-MostOffset, MostOffset);
        distanceOffset = Chance.Range(-randomDistanceOffset, randomDistanceOffset);
        startX = X;
        jumpTimeLeft = Chance.Range(0, timeBetweenJumpMax);
        // With dontRetreatReload set, only a dismembered weapon still makes IsRetreating true.
        if (Chance.Happens(ShareOfTheBrave)) (retreatHealth, dontRetreatReload) = (0, true);
        if (startUnarmed) Disarm();
        else if (randomizeWeaponOnStart) TakeRandomWeapon();
        if (GameManager.main.hardMode) GrowFiercer();
        if (followPlayer) JoinPlayer();
    }

    void Disarm()
    {
        for (int slot = 0; slot < body.weapons.Count; slot++) body.EmptySlot(slot);
        body.ChangeToUnarmed();
    }

    void TakeRandomWeapon()
    {
        Disarm();
        foreach (WeaponPreset preset in GameManager.main.allWeapons)
            if (preset.powerLevel >= minPower && preset.powerLevel <= maxPower) randomWeapons.Add(preset);
        // Both power limits are inclusive. If no preset fits, it stays unarmed, since Disarm has
        // already run.
        if (randomWeapons.Count == 0) return;
        WeaponPreset taken = Chance.Of(randomWeapons);
        (body.weapons[0], body.weaponAmmos[0]) = (taken, taken.magSize);
        body.ChangeWeapon(0);
    }

    void GrowFiercer()
    {
        wantedDistance *= 0.7f;
        // Aim counts this below 0 before FireAtWill reads it, so the first frame of a fight uses
        // up the wait.
        firstShotTime = 0;
        retreatHealth = 0;
        shootChance += 0.1f;
        aimDeviation *= 0.7f;
    }

    void JoinPlayer()
    {
        body.team = BodyScript.PlayersTeam;
        body.wasAlly = true;
        for (int i = 0; i < body.ammoAmount.Count; i++) body.ammoAmount[i] = AllyAmmunition;
        body.healthRegen = AllyHealing;
        GameManager.Strengthen(body);
    }
}
