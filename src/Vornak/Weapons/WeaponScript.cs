namespace Vornak.Weapons;

/// <summary>The weapon in a body's hands.</summary>
public sealed partial class WeaponScript : Component
{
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

    protected override void Frame()
    {
        cooldown -= Time.Delta;
        animFollowMult = Maths.Clamp01(animFollowMult + 1.5f * Time.Delta);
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
}
