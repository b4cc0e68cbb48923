namespace Vornak.Weapons;

// Reloading lasts as long as its clip. The clip's own moments may end it earlier: with a cartridge left in the gun when
// the magazine is in, else when the gun is racked.
public sealed partial class WeaponScript
{
    Routine? reload;

    int Reserve
    {
        get => body.ammoAmount[stats.ammoType];
        set => body.ammoAmount[stats.ammoType] = value;
    }

    public void ReloadWeapon()
    {
        WeaponCall call = new() { Weapon = this };
        WeaponHooks.Reload.Run(ref call, static (ref c) => c.Weapon.BeginReload());
    }

    void BeginReload()
    {
        if (!Owner.IsActive || isReloading || ammo == stats.magSize || body.unarmed || Reserve <= 0) return;
        reload = StartRoutine(Reload());
    }

    public IEnumerator<Wait> Reload()
    {
        AnimationClip? clip = ChooseClip();
        if (clip != null) lastAnimLength = clip.Length;
        PlayOnArms(stats.IdleAnim);
        PlayOnArms(clip, fromStart: true);
        body.ArmsAnimator.Speed = body.reloadSpeedMult;
        isReloading = true;
        yield return Wait.Seconds((clip?.Length ?? 0) / body.reloadSpeedMult);
        EndReload();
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
        reload?.Stop();
        if (!isRack) CallLater(0.1f, IdleAnimDelay);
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
        reload?.Stop();
        body.ArmsAnimator.Speed = 1;
        body.ammoHand.Sprite = null;
        isReloading = false;
        ShowIdle();
    }
}
