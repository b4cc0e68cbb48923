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
        // What it leaves stands where it stood, and must not be pushed away by it until the frame ends.
        rb.Simulated = false;
        Vector2 place = Transform.Position;
        if (breakType == BreakType.Explode)
            ExplosionHandler.CreateExplosion(Owner, place, range: 5, force: 30, damage: 50, fireAmount: 25, Resources.Load<AudioClip>("Sounds/ExplosionBad"));
        if (breakType == BreakType.Crate) DropLoot(place, Transform.Angle);
        FallApart();
        Owner.Remove();
    }

    /// <summary>What is seen and heard of its end, and what it leaves.</summary>
    public void FallApart()
    {
        Vector2 place = Transform.Position;
        if (breakType != BreakType.Explode)
        {
            Sound.Play(crateDestroy, place);
            CrackWall(place);
        }
        if (breakType == BreakType.None) LeavePieces();
        else objOnDestroy?.Create(place, breakType == BreakType.Explode ? 0 : Transform.Angle).Remove(DebrisTime);
        if (GetInChildren<SnowyObject>() != null) Template.Named("Spawnables/SnowPuff").Create(place).Remove(SnowPuffTime);
    }

    /// <summary>They are things like others, and go on with its motion.</summary>
    public void LeavePieces()
    {
        RigidBody[] pieces = objOnDestroy?.Create(Transform.Position, Transform.Angle).GetAllInChildren<RigidBody>() ?? [];
        foreach (RigidBody piece in pieces) (piece.Velocity, piece.AngularVelocity) = (rb.Velocity, rb.AngularVelocity);
        CrateHooks.FellApart.Call(this, pieces);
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
