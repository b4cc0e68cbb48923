namespace Vornak.Weapons;

/// <summary>
/// The weapon in a body's hands. The body changes what it is (<see cref="stats"/>); magazines of the weapons that are not
/// in hand are kept by the body, and so are the spare cartridges.
/// </summary>
public sealed partial class WeaponScript : Component
{
    /// <summary>At once, on the barrel.</summary>
    const int MostFlashes = 8;

    public WeaponPreset stats = null!;
    /// <summary>Shots pass through these: the shooter's own.</summary>
    public List<Collider> ignoredCols = [];
    public BodyScript body = null!;
    /// <summary>Cartridges in the magazine.</summary>
    public int ammo;
    /// <summary>The next shot needs it below 0.</summary>
    public float cooldown;
    public bool isReloading;
    public ParticleSystem casing = null!;
    public float lastAnimLength;
    /// <summary>How closely the arms follow their animation, 0 to 1.</summary>
    public float animFollowMult;
    /// <summary>Whatever it fires slows the victim.</summary>
    public bool isRoza;
    /// <summary>The arm is gone, and the weapon never fires again.</summary>
    public bool dismembered;

    internal SpriteRenderer Picture { get; private set; } = null!;

    protected override void Created()
    {
        Picture = Get<SpriteRenderer>()!;
        Transform.ExpectChildren(MostFlashes);
    }

    protected override void Started()
    {
        ammo = stats.magSize;
        ShowIdle();
        animFollowMult = 1;
    }

    protected override void Enabled()
    {
        if (body != null) PlayOnArms(stats.IdleAnim);
    }

    protected override void Frame()
    {
        cooldown -= Time.Delta;
        animFollowMult = Maths.Clamp01(animFollowMult + 1.5f * Time.Delta);
        ContinueReload();
        if (body.unarmed) SwingEmptyHands();
    }

    /// <summary>Arms without a weapon go along with the body.</summary>
    void SwingEmptyHands()
    {
        Animator arms = body.ArmsAnimator, legs = body.BodyAnimator;
        arms.SetFloat("speed", legs.GetFloat("speed"));
        arms.SetFloat("air", legs.GetFloat("air"));
        arms.SetBool("grounded", body.grounded);
        arms.SetBool("climbing", body.isClimbing);
        arms.SetBool("inVehicle", body.inVehicle);
        arms.SetBool("crouching", body.crouchAmount > 0.5f);
        arms.SetBool("ragdoll", body.controlState != RagdollState.FullControl);
    }

    public bool CanShoot() => cooldown < 0 && body.IsConsc();

    /// <summary>The arm that holds it was cut off.</summary>
    public void Dismember()
    {
        dismembered = true;
        Owner.Active = false;
    }

    void PlayOnArms(AnimationClip? clip, bool fromStart = false)
    {
        if (clip != null) body.ArmsAnimator.Play(clip.Name, fromStart);
    }

    void ShowIdle()
    {
        PlayOnArms(stats.IdleAnim);
        Picture.Sprite = stats.sprite;
    }

    // ---- Casings ----

    static readonly string[] casingSounds = [.. Enumerable.Range(1, 20).Select(static i => $"Sounds/Casing/{i}")];

    /// <summary>Other cartridges have other casings. Those that lie about stay what they are.</summary>
    internal void ChangeCasings(Sprite? picture)
    {
        if (picture == null || casing.Sprites[0] == picture) return;
        casing.RemovesObject = true;
        casing = Template.Named("Spawnables/CasingGen").Create(Transform).Get<ParticleSystem>()!;
        casing.Sprites = [picture];
    }

    /// <summary>One flies out of the bolt, and is heard when it has fallen.</summary>
    public void DoCasing()
    {
        casing.Play();
        CallLater(Chance.Range(0.4f, 0.7f), static weapon => ((WeaponScript)weapon).CasingSound());
    }

    public void CasingSound() =>
        Sound.Play(Resources.Load<AudioClip>(Chance.Of(casingSounds)), Transform.Position - Vector2.UnitY, volume: 0.25f);
}
