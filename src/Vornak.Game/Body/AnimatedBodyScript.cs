using System.Runtime.InteropServices;

namespace Vornak.Body;

/// <summary>What the clips of a body call at their moments: footfalls, sounds, and every move of a reload.</summary>
public sealed class AnimatedBodyScript : Component
{
    /// <summary>Of what clips name, several times in a shot: put together once.</summary>
    static readonly Dictionary<(string Folder, string Name), string> paths = [];

    public BodyScript body = null!;

    // The first footfall may come before the first frame.
    protected override void Created() => body = GetInParents<BodyScript>()!;

    public void DoStepSound()
    {
        AnimatedBodyCall call = new() { Animated = this };
        WeaponHooks.AnimatedStepSound.Run(ref call, static (ref c) => c.Animated.body?.DoStepSound());
    }

    public void DoSound(string name)
    {
        AnimatedSoundCall call = new() { Animated = this, Name = name };
        WeaponHooks.AnimatedSound.Run(ref call, static (ref c) =>
            Sound.Play(Resources.Load<AudioClip>(PathOf("Sounds/", c.Name)), c.Animated.Transform.Position, c.Animated.body.isPlayer));
    }

    /// <summary>An empty gun keeps its picture until it is reloaded.</summary>
    public void ChangeWeaponSprite(string name)
    {
        if (body.weapon.ammo != 0 || body.weapon.isReloading) body.weapon.Picture.Sprite = Resources.Load<Sprite>(PathOf("Spawnables/Weapons/", name));
    }

    static string PathOf(string folder, string name) =>
        CollectionsMarshal.GetValueRefOrAddDefault(paths, (folder, name), out _) ??= folder + name;

    public void HandMag() => body.ammoHand.Sprite = body.weapon.stats.magSprite;

    public void RemoveHandMag() => body.ammoHand.Sprite = null;

    public void DoCasing() => Eject(Ejected.Casing);

    public void DropMag() => Eject(Ejected.Magazine);

    void Eject(Ejected what)
    {
        EjectCall call = new() { Animated = this, What = what };
        WeaponHooks.Eject.Run(ref call, static (ref c) =>
        {
            WeaponScript weapon = c.Animated.body.weapon;
            if (c.What == Ejected.Casing) weapon.DoCasing();
            else if (weapon.stats.magSprite is { } magazine) DroppedMagazine.Fall(weapon, magazine);
        });
    }

    public void MagInserted() => body.weapon.EarlyReloadFinish(isRack: false);

    public void WeaponRacked() => body.weapon.EarlyReloadFinish(isRack: true);

    public void AddOneBullet() => body.weapon.AddOneBullet();

    public void Ragdoll() => body.KnockDown(0.5f);
}
