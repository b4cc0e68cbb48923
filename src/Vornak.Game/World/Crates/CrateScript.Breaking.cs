namespace Vornak.World;

// What happens when it takes damage and breaks.
public sealed partial class CrateScript
{
    const float DebrisTime = 60, SnowPuffTime = 4;

    /// <summary>Also received as a message from whatever does damage.</summary>
    public void Damage(float dmg)
    {
        CrateDamageCall call = new() { Crate = this, Damage = dmg };
        CrateHooks.Damage.Run(ref call, static (ref c) => c.Crate.TakeDamage(c.Damage));
    }

    void TakeDamage(float damage)
    {
        health -= damage;
        if (health > 0 || destroyed) return;
        destroyed = true;
        Vector2 place = Transform.Position;
        float angle = Transform.Angle;
        // What it leaves stands where it stood, and must not be pushed away by it until the frame ends.
        rb.Simulated = false;
        switch (breakType)
        {
            case BreakType.None:
                Sound.Play(crateDestroy, place);
                LeavePieces(place, angle);
                CrackWall(place);
                break;
            case BreakType.Explode:
                ExplosionHandler.CreateExplosion(
                    Owner, place, range: 5, force: 30, damage: 50, fireAmount: 25, Resources.Load<AudioClip>("Sounds/ExplosionBad"));
                objOnDestroy?.Create(place).Remove(DebrisTime);
                break;
            case BreakType.Crate:
                Sound.Play(crateDestroy, place);
                DropLoot(place, angle);
                CrackWall(place);
                objOnDestroy?.Create(place, angle).Remove(DebrisTime);
                break;
        }
        if (GetInChildren<SnowyObject>() != null) Template.Named("Spawnables/SnowPuff").Create(place).Remove(SnowPuffTime);
        Owner.Remove();
    }

    void LeavePieces(Vector2 place, float angle)
    {
        if (objOnDestroy == null) return;
        foreach (RigidBody piece in objOnDestroy.Create(place, angle).GetAllInChildren<RigidBody>())
        {
            piece.Velocity = rb.Velocity;
            piece.AngularVelocity = rb.AngularVelocity;
        }
    }

    /// <summary>In a mission crates are empty until the first enemy has fallen.</summary>
    void DropLoot(Vector2 place, float angle)
    {
        if (MissionManager.main is { killAmount: < 1 }) return;
        if (!Chance.Happens(weaponChance)) return;
        WeaponPreset[] fitting = [.. GameManager.main.allWeapons.Where(w => w.powerLevel >= dropWeaponMin && w.powerLevel <= dropWeaponMax)];
        if (fitting.Length == 0) return;
        WeaponPreset weapon = Chance.Of(fitting);
        int cartridges = Maths.Round(Chance.Range(0, avgAmmoAmount * weapon.magSize));
        Template.Named("Spawnables/PickupWeapon").Create(place, angle).Get<DroppedWeapon>()!.ChangeWeapon(weapon, cartridges);
    }

    static void CrackWall(Vector2 place)
    {
        place += new Vector2(Chance.Range(-0.5f, 0.5f), Chance.Range(-0.5f, 0.5f));
        if (!GameManager.HasWallAt(place)) return;
        SpriteRenderer crack = Template.Named("Spawnables/MiniCrack").Create(place, Chance.Range(0, 360f)).Get<SpriteRenderer>()!;
        crack.FlipX = Chance.Happens(0.5f);
        crack.FlipY = Chance.Happens(0.5f);
    }
}
