/*
 * Keeps weapons in numbered slots and shows one of them in the hands. The lists weapons and
 * weaponAmmos share their index, while a single WeaponScript is given new stats, ammo and looks by
 * Hold at each change. Changing and dropping go through a hook to a private method that does the
 * work. Dropping builds a pickup from the current values first and only then clears slots or
 * hands.
 */
namespace Vornak.Body;

// Weapons in the hands and in the slots.
public sealed partial class BodyScript
{
    public void Shoot() => weapon.Shoot();

    /// <summary>Takes the weapon of a slot in hand. An empty slot changes nothing.</summary>
    public void ChangeWeapon(int slot)
    {
        ChangeWeaponCall call = new() { Body = this, Slot = slot };
        BodyHooks.ChangeWeapon.Run(ref call, static (ref c) => c.Body.TakeInHand(c.Slot));
    }

    void TakeInHand(int slot)
    {
        // The range is tested before the list is read, so -1 or a slot equal to weapons.Count is
        // ignored like an empty one.
        if (weapon.dismembered || slot < 0 || slot >= weapons.Count || weapons[slot] is not { } preset) return;
        // Done while the old weapon is still in place, before Hold replaces its stats and ammo.
        weapon.CancelReload();
        currentWeapon = slot;
        // Reads whether the hands were empty until now, so it must stay above the line that clears
        // unarmed.
        if (!unarmed) weapon.animFollowMult = 0;
        Hold(preset, weaponAmmos[slot]);
        unarmed = false;
        // Raised last, so that listeners find the slot, stats and ammo already changed.
        OnWeaponChanged.Raise();
    }

    /// <summary>Empties the hands. The slots keep what they hold.</summary>
    public void ChangeToUnarmed()
    {
        // currentWeapon is left as it was and still names the last slot used.
        weapon.CancelReload();
        weapon.animFollowMult = 0;
        Hold(GameManager.main.unarmedWep, 0);
        unarmed = true;
        OnWeaponChanged.Raise();
    }

    /// <summary>Puts a loaded weapon into its slot and takes it in hand.</summary>
    internal void Arm(WeaponPreset preset)
    {
        (weapons[preset.slot], weaponAmmos[preset.slot]) = (preset, preset.magSize);
        // The slot is filled first because TakeInHand reads preset and ammo from it. If the weapon
        // is dismembered, the slot stays filled but the hands do not change.
        ChangeWeapon(preset.slot);
    }

    /// <summary>
    /// Changes only what is held and seen. Callers set currentWeapon and unarmed and raise the
    /// event themselves.
    /// </summary>
    void Hold(WeaponPreset preset, int loaded)
    {
        weapon.stats = preset;
        weapon.ammo = loaded;
        if (preset.IdleAnim != null) ArmsAnimator.Play(preset.IdleAnim.Name);
        weapon.Picture.Sprite = preset.sprite;
        weapon.ChangeCasings(preset.casingSprite);
        ShowLaser(preset);
    }

    void ShowLaser(WeaponPreset preset)
    {
        if (!preset.hasLaser)
        {
            if (wepLaser != null) wepLaser.Remove();
            (wepLaser, wepLaserLine) = (null, null);
            return;
        }
        // One laser is reused from weapon to weapon and only moved to the new barrel.
        if (wepLaser == null)
        {
            wepLaser = Template.Named("Spawnables/WeaponLaser").Create(weapon.Transform);
            wepLaserLine = wepLaser.Get<LineRenderer>();
        }
        wepLaser.Transform.LocalPosition = preset.barrelPosition;
    }

    // ---- Letting go ----

    /// <summary>The weapon falls out of the hand of a dying body, once.</summary>
    public void DropWeapon()
    {
        DropWeaponCall call = new() { Body = this };
        BodyHooks.DropWeapon.Run(ref call, static (ref c) => c.Body.LoseWeapon());
    }

    void LoseWeapon()
    {
        // Empty hands leave dropWeapon set, so a body that is armed later can still lose its
        // weapon.
        if (!dropWeapon || unarmed) return;
        dropWeapon = false;
        TopUp(MakePickup(weapon.stats, weapon.ammo));
    }

    /// <summary>The body lets go of what it holds.</summary>
    public void DropWeaponSingle()
    {
        DropWeaponCall call = new() { Body = this };
        BodyHooks.DropWeaponSingle.Run(ref call, static (ref c) => c.Body.LetGo());
    }

    void LetGo()
    {
        if (unarmed || weapon.dismembered) return;
        // Must precede ChangeToUnarmed, which overwrites the stats and ammo read here.
        DroppedWeapon dropped = MakePickup(weapon.stats, weapon.ammo);
        // The player gets back just what was loaded; otherwise dropping and picking up a weapon
        // could yield cartridges.
        if (!isPlayer) TopUp(dropped);
        EmptySlot(currentWeapon);
        ChangeToUnarmed();
    }

    public void DropAllWeapons()
    {
        DropWeaponCall call = new() { Body = this };
        BodyHooks.DropAllWeapons.Run(ref call, static (ref c) => c.Body.LetGoOfAll());
    }

    /// <summary>
    /// Filled slots fall even when the hands are empty, each with its own stored count and no
    /// top-up.
    /// </summary>
    void LetGoOfAll()
    {
        for (int slot = 0; slot < weapons.Count; slot++)
        {
            if (weapons[slot] is not { } preset) continue;
            MakePickup(preset, weaponAmmos[slot]);
            EmptySlot(slot);
        }
        ChangeToUnarmed();
    }

    /// <summary>
    /// The entry is cleared, not removed, so the other slots keep their numbers.
    /// </summary>
    internal void EmptySlot(int slot) => (weapons[slot], weaponAmmos[slot]) = (null, 0);

    /// <summary>
    /// Only creates the falling object; taking the weapon from the body is up to the caller.
    /// </summary>
    internal DroppedWeapon MakePickup(WeaponPreset preset, int loaded)
    {
        SceneObject made = Template.Named("Spawnables/PickupWeapon").Create(gunTransform.Position, gunTransform.Angle);
        made.Transform.LocalScale = new(Facing, 1);
        DroppedWeapon dropped = made.Get<DroppedWeapon>()!;
        dropped.ChangeWeapon(preset, loaded);
        RigidBody falling = made.Get<RigidBody>()!;
        // Starts with the body's own speed, so a weapon dropped while running flies on with it.
        falling.Velocity = rb.Velocity;
        falling.AngularVelocity = Chance.Range(-100f, 100);
        return dropped;
    }

    /// <summary>What falls holds at least as much as the player is short of.</summary>
    static void TopUp(DroppedWeapon dropped)
    {
        if (PlayerScript.player is not { } player || player == null || dropped.stats is not { } preset) return;
        float wanted = player.minAmmoAmount(preset.ammoType) * preset.magSize;
        // Only ever raises the amount: a minimum of 2 and a magazine of 10 want 20, so 4 becomes
        // 20 and 25 stays.
        if (wanted > dropped.ammoAmount) dropped.ammoAmount = Maths.Round(wanted);
    }
}
