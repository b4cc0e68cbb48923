namespace Vornak.World;

/// <summary>
/// A thing that breaks: by shots and explosions, by hard landings, by being wedged into the ground. It hurts bodies that it
/// slams into and scrapes along what it slides on.
/// </summary>
public sealed partial class CrateScript : Component, IFromLevel
{
    public enum BreakType
    {
        /// <summary>Leaves debris and perhaps a weapon.</summary>
        Crate,
        Explode,

        /// <summary>Leaves smaller things that go on with its motion.</summary>
        None,
    }

    /// <summary>Health of what nothing breaks.</summary>
    const float Unbreakable = 9999999;

    public float health = 30;

    /// <summary>Most that a dropped weapon has loaded, as a share of its magazine.</summary>
    public float avgAmmoAmount = 0.25f;

    /// <summary>How strong a dropped weapon may be.</summary>
    public int dropWeaponMin, dropWeaponMax;
    public AudioClip? crateHit, crateDestroy;

    /// <summary>What is left of it.</summary>
    public Template? objOnDestroy;
    public float weaponChance = 0.35f;
    public bool destroyed;
    public RigidBody rb = null!;

    /// <summary>Velocity before the last physics step, which an impact has changed by the time it is told.</summary>
    public Vector2 prevFrameSpeed;
    public BreakType breakType;

    /// <summary>Damage to itself for each unit of speed of an impact.</summary>
    public float impactDamageMult = 1;

    /// <summary>Seconds to the next look for those whom it flies past, and to the next test whether it is wedged.</summary>
    public float checkTime = 2, colCheckTime;

    /// <summary>Squared speed that it needs for an impact to count.</summary>
    public float minDamageSpeed = 6;
    public float bodyDamageMult = 1;
    public AudioSource scrapeSource = null!;
    public AudioClip? scrapeSound;

    /// <summary>Sum of the speeds at which it slid along others during the last physics step.</summary>
    public float lastRelVel;

    /// <summary>Seconds until it may hurt a body again.</summary>
    public float hitCooldown;

    bool IsUnbreakable => health > Unbreakable / 2;

    public void TakeFrom(LevelPart part)
    {
        if (part.id >= 1) health = Unbreakable;
        if (part.activId >= 1) Get<RigidBody>()!.Type = BodyType.Kinematic;
    }

    // It may be shot in the frame in which it is made.
    protected override void Created() => rb = Get<RigidBody>()!;

    protected override void Started()
    {
        rb.Interpolated |= ResourceManager.main.interpolation;
        scrapeSource = Sound.AddLoop(Owner, scrapeSound);
    }

    protected override void Step()
    {
        CrateCall call = new() { Crate = this };
        CrateHooks.Step.Run(ref call, static (ref c) => c.Crate.RememberMotion());
    }

    void RememberMotion()
    {
        prevFrameSpeed = rb.Velocity;
        scrapeSource.Volume = lastRelVel * 0.3f;
        if (lastRelVel > 0 && !scrapeSource.IsPlaying && GameManager.main.IsOnscreen(Transform.Position.X, Transform.Position.Y)) scrapeSource.Play();
        lastRelVel = 0;
    }
}
