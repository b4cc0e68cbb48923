namespace Vornak.Weapons;

// Reloading lasts as long as its clip. The clip's own moments may end it earlier: with a cartridge left in the gun when
// the magazine is in, else when the gun is racked.
public sealed partial class WeaponScript
{
    /// <summary>Seconds until it is over.</summary>
    float reloadTime;

    int Reserve
    {
        get => body.ammoAmount[stats.ammoType];
        set => body.ammoAmount[stats.ammoType] = value;
    }

    public void ReloadWeapon()
    {
        WeaponCall call = new() { Weapon = this };
        WeaponHooks.Reload.Run(ref call, static (ref c) => c.Weapon.Reload());
    }

    void Reload()
    {
        if (!Owner.IsActive || isReloading || ammo == stats.magSize || body.unarmed || Reserve <= 0) return;
        AnimationClip? clip = ChooseClip();
        if (clip != null) lastAnimLength = clip.Length;
        PlayOnArms(stats.IdleAnim);
        PlayOnArms(clip, fromStart: true);
        body.ArmsAnimator.Speed = body.reloadSpeedMult;
        isReloading = true;
        reloadTime = (clip?.Length ?? 0) / body.reloadSpeedMult;
    }

    void ContinueReload()
    {
        reloadTime -= Time.Delta;
        if (isReloading && reloadTime <= 0) EndReload();
    }

    /// <summary>A weapon that is loaded round by round has a clip for each number of rounds that go in.</summary>
    AnimationClip? ChooseClip()
    {
        if (!stats.hasSpecialReload || stats.specialAnims.Length == 0) return stats.ReloadAnim;
        int missing = Math.Min(stats.magSize - ammo, Reserve);
        return stats.specialAnims[Math.Clamp(stats.magSize - missing, 0, stats.specialAnims.Length - 1)];
    }

    void EndReload()
    {
        RefillAmmo();
        StoreMagazine();
        isReloading = false;
        body.ArmsAnimator.Speed = 1;
    }

    void StoreMagazine()
    {
        body.weaponAmmos[body.currentWeapon] = ammo;
        body.OnAmmoChanged.Raise();
    }

    /// <summary>Fills the magazine from the spare cartridges, as far as they last. What is too much goes back to them.</summary>
    public void RefillAmmo()
    {
        int all = ammo + Reserve;
        ammo = Math.Min(all, stats.magSize);
        Reserve = all - ammo;
    }

    public void EarlyReloadFinish(bool isRack)
    {
        if (!isReloading || ammo <= 0 && !isRack) return;
        EndReload();
        if (!isRack) CallLater(0.1f, static weapon => ((WeaponScript)weapon).IdleAnimDelay());
    }

    public void IdleAnimDelay()
    {
        if (cooldown > 0 || isReloading) return;
        ShowIdle();
        animFollowMult = 0;
    }

    public void AddOneBullet()
    {
        if (!isReloading || ammo == stats.magSize || Reserve <= 0) return;
        Reserve--;
        ammo++;
        StoreMagazine();
    }

    /// <summary>Rounds that are in already stay in.</summary>
    public void CancelReload()
    {
        if (!isReloading) return;
        body.ArmsAnimator.Speed = 1;
        body.ammoHand.Sprite = null;
        isReloading = false;
        ShowIdle();
    }
}
