namespace Vornak.Weapons;

/// <summary>
/// A weapon that lies in the world. Whoever walks over it takes its cartridges; picked up, it changes places with the
/// weapon of the same slot.
/// </summary>
public sealed partial class DroppedWeapon : Component
{
    const float IconHeight = 0.55f, IconScale = 0.45f, BlinkTime = 0.3f;

    /// <summary>Seconds between two sounds of falling, and the speed from which it is heard.</summary>
    const float SoundPause = 0.25f, AudibleSpeed = 2;

    static readonly string[] fallSounds = [.. Enumerable.Range(1, 8).Select(static i => $"Sounds/gundrop{i}")];

    public WeaponPreset? stats;
    /// <summary>In its magazine.</summary>
    public int ammoAmount;
    /// <summary>Seconds until its cartridges can be taken.</summary>
    public float pickupCool;
    /// <summary>Blinks above a weapon that holds cartridges.</summary>
    public SpriteRenderer ammoSprite = null!;
    public float soundcool;

    protected override void Created()
    {
        DroppedWeaponCall call = new() { Dropped = this };
        WeaponHooks.DroppedCreated.Run(ref call, static (ref c) => c.Dropped.MakeIcon());
    }

    void MakeIcon()
    {
        ammoSprite = EngineCalls.NewObject.Call("myAmmo", typeof(SpriteRenderer)).Get<SpriteRenderer>()!;
        ammoSprite.Transform.SetParent(Transform, keepWorld: false);
        ammoSprite.Transform.LocalScale = new(IconScale);
        (ammoSprite.SortingLayer, ammoSprite.Order) = (SortingLayer.Foreground, 99999);
        ammoSprite.Material = Resources.Load<Material>("SpriteUnlitMat");
        ShowAmmoType();
    }

    void ShowAmmoType()
    {
        if (stats != null && PlayerScript.player is { } player) ammoSprite.Sprite = player.ammoImages[stats.ammoType];
    }

    protected override void Started() => Get<RigidBody>()!.Interpolated = ResourceManager.main.interpolation;

    protected override void Frame()
    {
        DroppedWeaponCall call = new() { Dropped = this };
        WeaponHooks.DroppedFrame.Run(ref call, static (ref c) => c.Dropped.Blink());
    }

    void Blink()
    {
        pickupCool -= Time.Delta;
        soundcool -= Time.Delta;
        ammoSprite.Active = ammoAmount > 0 && Maths.PingPong((float)(Time.Now % (2 * BlinkTime)), BlinkTime) > BlinkTime / 2;
        if (ammoSprite.Active) ammoSprite.Transform.SetPose(Transform.Position + new Vector2(0, IconHeight), 0);
    }

    protected override void ContactBegan(in Contact contact)
    {
        if (soundcool >= 0 || contact.Velocity.Length() <= AudibleSpeed) return;
        soundcool = SoundPause;
        Sound.Play(Resources.Load<AudioClip>(Chance.Of(fallSounds)), Transform.Position);
    }

    /// <summary>Becomes that weapon; with none it goes.</summary>
    public void ChangeWeapon(WeaponPreset? stat, int ammo)
    {
        DroppedWeaponCall call = new() { Dropped = this, Stats = stat, Ammo = ammo };
        WeaponHooks.DroppedChange.Run(ref call, static (ref c) => c.Dropped.Become(c.Stats, c.Ammo));
    }

    void Become(WeaponPreset? preset, int ammo)
    {
        // Gone at once, for whoever else reaches for it in this frame.
        (stats, ammoAmount) = (preset, ammo);
        if (preset == null) { Owner.Remove(); return; }
        Get<SpriteRenderer>()!.Sprite = preset.sprite;
        if (preset.sprite != null) Get<BoxCollider>()!.Cover(preset.sprite);
        ShowAmmoType();
    }

    // ---- Cartridges ----

    /// <summary>The body takes the cartridges. A weapon that it carries already is no more use and vanishes.</summary>
    public void AmmoGet(BodyScript body)
    {
        DroppedWeaponCall call = new() { Dropped = this, Body = body };
        WeaponHooks.DroppedAmmo.Run(ref call, static (ref c) => c.Dropped.GiveAmmo(c.Body!));
    }

    void GiveAmmo(BodyScript body)
    {
        if (pickupCool >= 0 || stats == null) return;
        bool isCarried = body.weapons.Contains(stats);
        if (!isCarried && ammoAmount <= 0) return;
        if (ammoAmount > 0)
        {
            body.ammoAmount[stats.ammoType] += ammoAmount;
            Sound.Play(Resources.Load<AudioClip>("Sounds/SmgReload1"), Transform.Position, pitchShift: false);
        }
        Unload(isCarried);
        body.OnAmmoChanged.Raise();
    }

    /// <summary>Somebody has taken the cartridges.</summary>
    internal void Unload(bool isOfNoUse)
    {
        ammoAmount = 0;
        ShowMagazine();
        if (isOfNoUse)
        {
            Remove();
            Owner.Add<WepDestroyer>();
        }
        else Hop();
    }

    internal void ShowMagazine()
    {
        if (ammoAmount > 0) return;
        if (stats?.magExtractedSprite is { } empty) Get<SpriteRenderer>()!.Sprite = empty;
        ammoSprite.Active = false;
    }

    void Hop()
    {
        RigidBody lying = Get<RigidBody>()!;
        lying.AddImpulse(new(Chance.Range(-1.5f, 1.5f), Chance.Range(-1.5f, 1.5f)));
        lying.AddAngularImpulse(Chance.Range(-1.5f, 1.5f));
    }

    // ---- Changing places ----

    /// <summary>Becomes the weapon that the body had in the same slot, thrown out of its hand or off its back.</summary>
    public void PickupWeapon(BodyScript body)
    {
        DroppedWeaponCall call = new() { Dropped = this, Body = body };
        WeaponHooks.DroppedPickup.Run(ref call, static (ref c) => c.Dropped.ChangePlaces(c.Body!));
    }

    void ChangePlaces(BodyScript body)
    {
        if (stats == null || !body.IsConsc()) return;
        if (body.currentWeapon == stats.slot) body.weapon.CancelReload();
        LeaveFor(body, body.weapons[stats.slot], body.weaponAmmos[stats.slot]);
    }

    /// <summary>The body has it now, and lets go of another one instead.</summary>
    internal void LeaveFor(BodyScript body, WeaponPreset? old, int loaded)
    {
        bool isInHand = body.currentWeapon == stats!.slot;
        pickupCool = 0.5f;
        ChangeWeapon(old, loaded);
        Transform.LocalScale = new(body.Facing, 1);
        if (isInHand) LeaveHand(body);
        else LeaveBack(body);
    }

    void LeaveHand(BodyScript body)
    {
        Transform gun = body.gunTransform;
        Transform.SetPose(gun.Position, gun.Angle);
        RigidBody thrown = Get<RigidBody>()!;
        thrown.Velocity = 6 * body.Facing * gun.Right;
        thrown.AngularVelocity = Chance.Range(-50f, 50);
    }

    void LeaveBack(BodyScript body)
    {
        Transform torso = body.mainTorso.Transform;
        Transform.SetPose(torso.Position - 0.3f * body.Facing * torso.Right, torso.Angle - 90 * body.Facing);
    }
}
