namespace Vornak.Weapons;

/// <summary>What a weapon is. All of them lie in the folder "weapons".</summary>
public sealed class WeaponPreset
{
    /// <summary>How many slots a body has, and how many kinds of cartridges there are.</summary>
    const int Slots = 3, AmmoTypes = 5;

    static WeaponPreset() => Resources.AddKind("weapons", ".json", static (_, file) =>
    {
        WeaponPreset? read = ContentReader.Read<WeaponPreset>(file);
        return read is null or { slot: >= 0 and < Slots, ammoType: >= 0 and < AmmoTypes } ? read
            : throw new FormatException($"There is no slot {read.slot} or no ammunition {read.ammoType}.");
    });

    /// <summary>Values of <see cref="shootType"/>.</summary>
    public const int HitScan = 0, Projectile = 1;

    public string name = "";
    public int shootType;
    /// <summary>Seconds between two shots.</summary>
    public float fireDelay;
    /// <summary>Seconds between two shots of an NPC.</summary>
    public float desiredFireDelay;
    /// <summary>What each ray takes.</summary>
    public float damage;
    public float aimSpeed;
    public float knockback;
    /// <summary>Degrees that a shot throws the arms off.</summary>
    public float recoil;
    /// <summary>How fast the arms come back.</summary>
    public float recoilRevovery;
    public float range;
    /// <summary>Rays in one shot.</summary>
    public int bulletAmount;
    public int magSize;
    /// <summary>How strong it is among weapons, for crates and NPCs.</summary>
    public int powerLevel;
    public bool fullAuto;
    public Sprite? sprite, emptySprite, magExtractedSprite, magSprite;
    public AudioClip? fireSound;
    public AnimationClip? IdleAnim, FireAnim, ReloadAnim;
    public List<Sprite> woundSprites = [];
    /// <summary>The tracer is the projectile itself where the weapon fires one.</summary>
    public Template? bloodSplash, tracerLine, muzzleFlash, hitSpark;
    /// <summary>In the space of the gun.</summary>
    public Vector2 barrelPosition, magPosition;
    public List<AudioClip> HitSounds = [];
    /// <summary>Place in a body's spare ammunition.</summary>
    public int ammoType;
    public int slot;
    /// <summary>Damage lost per unit of distance.</summary>
    public float falloff;
    /// <summary>Damage varies by this much either way.</summary>
    public float damageRange;
    /// <summary>Extra share of damage on critical limbs.</summary>
    public float critDamage;
    public float bulletSpread;
    /// <summary>The shot throws the shooter down.</summary>
    public bool knockDownShot;
    public AudioClip? emptySound;
    public bool hasLaser;
    public float selfKnockbackMult = 1;
    public float aiDistanceMult = 1;
    /// <summary>How much a ray can pass through.</summary>
    public int penetration;
    public bool hasSpecialReload;
    /// <summary>The camera looks further ahead.</summary>
    public bool farAim;
    /// <summary>Reloads by cartridges already loaded.</summary>
    public AnimationClip[] specialAnims = [];
    /// <summary>What flies out of the bolt.</summary>
    public Sprite? casingSprite;
}
