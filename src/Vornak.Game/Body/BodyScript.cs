namespace Vornak.Body;

/// <summary>What a controller lets the body do.</summary>
public enum EntityState { Idle, MoveRight, MoveLeft }

/// <summary>How much of the body is a ragdoll.</summary>
public enum RagdollState
{
    /// <summary>All limbs follow the animated pose; one box stands for the body.</summary>
    FullControl,
    /// <summary>Knocked down: legs, torso and head hang free, the arms go on.</summary>
    HalfControl,
    /// <summary>Every limb hangs free.</summary>
    NoControl,
}

/// <summary>
/// A character: one ragdoll of jointed limbs, the same for the player, friends and enemies. A controller only sets what it
/// wants (the fields under "Intent") and calls actions such as <see cref="Jump"/>; the body does the rest by physics.
/// While in control it moves as one box and the limbs are drawn in the animated pose; knocked down or dead, the limbs are
/// bodies of their own, and a hinge ties the root to the lower torso, so that place and speed can always be read there.
/// </summary>
[StartOrder(50)]
public sealed partial class BodyScript : Component
{
    /// <summary>The <see cref="team"/> of the player and all friends.</summary>
    public const string PlayersTeam = "goodguys";

    // Places in limbs.
    public const int Head = 0, Chest = 1, NearUpperArm = 2, FarUpperArm = 4, FarHand = 7, Pelvis = 8;
    public const int NearThigh = 9, NearShin = 10, NearFoot = 11, FarThigh = 12, FarShin = 13, FarFoot = 14;

    /// <summary>Less breath than this keeps a body down.</summary>
    const float BreathToStand = 6;

    public const float FullOxygen = 30;

    // ---- The species ----

    /// <summary>Speed factor of one physics step of braking.</summary>
    public float slowdownMult;
    public float runForce;
    public float maxSpeed;
    /// <summary>Impulse of a jump.</summary>
    public float jumpForce;
    public float flipSpeed;
    public string enemyDescription = "";
    /// <summary>The player may take over this body.</summary>
    public bool swappable;
    public WeaponPreset? desiredStartWep;
    /// <summary>The character in the menu's list that taking over this body unlocks.</summary>
    public int swapUnlockIndex;
    public bool fullHealthOnSwap;
    public float regenOnSwap = 3;
    public string speciesName = "";
    public string characterName = "";
    public string afterSwapTip = "";

    // ---- Intent and life ----

    public EntityState CurrentState;
    /// <summary>The template's value is the most it can be.</summary>
    public float health = 100;
    /// <summary>Never above health. The body is conscious while it is above 0.</summary>
    public float stamina;
    /// <summary>Per second.</summary>
    public float healthRegen;
    public float maxHealth;
    public bool isWalking;
    public RigidBody rb = null!;
    /// <summary>Below this health the body stays down.</summary>
    public float dyingStateTreshold;
    /// <summary>The body has fur, which darkens when wet and flies when it is hit hard.</summary>
    public bool furDarkenInWater = true;
    public float oxygenUseMult = 1;
    public float voicePitch = 1;
    public RagdollState controlState;
    public bool isClimbing;
    public bool isAlive;
    /// <summary>Mass of the root while in full control.</summary>
    public float baseWeight;
    public string team = "";
    /// <summary>Seconds until the voice may sound again.</summary>
    public float screamTime;
    public List<AudioClip> painNoises = [], deathNoises = [];
    public float crawlDelay;
    public float oxygen;
    public List<SceneObject> destroyOnDeath = [];
    public Color bloodColor;
    public float aimSpeedMult = 1;
    public float reloadSpeedMult = 1;
    public bool crateDamage = true;
    public float kickForce = 1;
    public float kickForceKnockback = 1;
    public Color furColor;
    public float swimSpeed = 1;
    /// <summary>Seconds between two breaths at rest.</summary>
    public float baseBreathingCooldown;
    public float tailBobSpeed;
    public float tailBobForce = 1;
    public float gaspPitch;
    public float susnessMult = 1;
    public bool isRobot;

    // ---- Parts of the template ----

    public Animator BodyAnimator = null!;
    public Animator ArmsAnimator = null!;
    public Transform Arms = null!;
    /// <summary>State of the body animator at a ledge.</summary>
    public string ClimbAnim = "";

    // ---- State ----

    /// <summary>What the body stands on, if that can move.</summary>
    public RigidBody? standingRb;
    public BoxCollider coll = null!;
    /// <summary>At first too: whoever stands there from the beginning does not land.</summary>
    public bool grounded = true;
    public bool isRight = true;
    /// <summary>Where the controller wants the arms, in degrees.</summary>
    public float armRotation;
    public float fallDamageCooldown;
    /// <summary>In the order of the hierarchy, which gives each its role.</summary>
    public List<LimbScript> limbs = [];
    /// <summary>The body stays down until this is below 0.</summary>
    public float shockTime;
    public WeaponScript weapon = null!;
    public bool isPlayer;
    /// <summary>-1 to 1: swim down or up.</summary>
    public float upVector;
    public List<BoxCollider> waterCols = [];
    public bool isInWater;
    public bool headInWater;
    /// <summary>Degrees that shots have thrown the arms off.</summary>
    public float currentRecoil;
    public float kickCooldown;
    public float jumpCool;
    public List<WeaponPreset?> weapons = [];
    /// <summary>Cartridges in the magazine of each slot.</summary>
    public List<int> weaponAmmos = [];
    public int currentWeapon;
    /// <summary>Spare cartridges by ammunition type.</summary>
    public List<int> ammoAmount = [0, 0, 0, 0, 0];
    public readonly Listeners OnWeaponChanged = new(), OnDeath = new(), OnAmmoChanged = new(), OnTryJump = new();
    public bool deHeaded;
    public AudioClip? headshotSound;
    /// <summary>Still has a weapon to lose at death or collapse.</summary>
    public bool dropWeapon = true;
    public SceneObject? climbObj;
    public SceneObject? wepLaser;
    public LineRenderer? wepLaserLine;
    /// <summary>Seconds of limping after a hard landing.</summary>
    public float temporarySlowdown;
    /// <summary>Velocity of the root before the last physics step.</summary>
    public Vector2 lastMoveDir;
    public bool canStandUp;
    /// <summary>Physics steps that the middle of the body has been inside solid ground.</summary>
    public short framesInGround;
    public float swimTime;
    /// <summary>Where the controller looks and aims.</summary>
    public Vector2 targetLookPos;
    public HingeJoint? headJoint;
    public float timeSinceLastDamaged;
    public bool isCrouching;
    /// <summary>0 upright to 1.</summary>
    public float crouchAmount;
    public float origColliderHeight;
    public bool didWakeup;
    public Vector2 armsOffset = new(-0.04f, -0.05f);
    public bool wasAlly;
    public bool unarmed;
    public AudioSource scrapeSource = null!;
    public List<SpriteRenderer> furSprites = [];
    public List<Color> origFurColors = [];
    public Transform[] tails = [];
    /// <summary>0 dry to 1.</summary>
    public float waterDripAmount;
    public ParticleSystem dripEmmis = null!;
    /// <summary>Has lost a leg and never stands again.</summary>
    public bool noLegs;
    public float forcedCrouchTime;
    public float rainCheckCooldown, snowCheckCooldown;
    /// <summary>0 to 1.</summary>
    public float snowAmount;
    public List<RigidBody> tailBases = [];
    public float tailBobTime, tailForceGen;
    public float rollTime;
    public float flipTime;
    /// <summary>Speed at which the last wall was hit, positive to the right.</summary>
    public float lastBigHitVel;
    /// <summary>While at least 0 the body can jump off that wall.</summary>
    public float wallJumpTime;
    /// <summary>0 to 1, rises in the air.</summary>
    public float airCoef;
    public float breathTime;
    public ParticleSystem breathSystem = null!;
    public bool onScreen;
    public float onscreenCheckTime;
    public Vector2 swimDir;
    public bool inVehicle;
    public ParticleSystem bubbles = null!;
    public bool deathRaiseHand, deathBreathe, deathTwitch, deathVomit;
    /// <summary>Seconds since death.</summary>
    public float deathActionTimer;
    public float deathTwitchTimer;
    public Transform headTransform = null!;
    public bool dropKicking;
    /// <summary>The magazine in the reloading hand.</summary>
    public SpriteRenderer ammoHand = null!;
    public byte corpseCheck;
    /// <summary>0 to 1: how strongly limbs follow the animated pose.</summary>
    public float standAnimForce;
    public SType currentSurface;
    /// <summary>A landing faster than this hurts.</summary>
    public float minFallSpeedDamage;
    public float fallDamagePerUnit;
    public RigidBody mainTorso = null!;
    public float characterScale = 1;
    public Transform gunTransform = null!, gunAnimTransform = null!;
    public Material limbMat = null!;
    public float fireImmunityTime = 5;
    public bool fireImmune;
    public bool customLook;
    public Vector2 customLookPos;
    /// <summary>How charred the body is, 0 to 1.15.</summary>
    public float burnIntensity;
    /// <summary>Degrees that the legs are turned by slopes and flight.</summary>
    public float legAirRot;
    public Transform limbsTransform = null!;
    /// <summary>Degrees that the whole figure leans.</summary>
    public float limbRotation;
    public float currentAcceleration, lastAccelSpeed;
    /// <summary>Degrees from level ground, positive where it falls to the left.</summary>
    public float surfaceAngle;
    public float coyoteTime;
    /// <summary>Which eye flies when the head bursts.</summary>
    public int goreId;
    /// <summary>Frames of forced breath loss left.</summary>
    public byte forcedOxyLoss;

    // ---- Queries ----

    public bool IsConsc() => isAlive && stamina > 0 && controlState != RagdollState.NoControl;

    public bool CanMove() => isAlive && controlState == RagdollState.FullControl && !inVehicle;

    /// <summary>Horizontal speed, measured against the ground the body stands on.</summary>
    public float actualVelocity() => rb.Velocity.X - (standingRb != null ? standingRb.Velocity.X : 0);

    /// <summary>Size of the standing box in the world, its rounded edge counted once.</summary>
    public Vector2 GetFullColliderSize() => coll.Size * characterScale + new Vector2(coll.EdgeRadius);

    public LimbScript GetClosestLimb(Vector2 pos)
    {
        ClosestLimbCall call = new() { Body = this, Position = pos };
        BodyHooks.ClosestLimb.Run(ref call, static (ref c) => c.Limb = c.Body.FindClosestLimb(c.Position));
        return call.Limb;
    }

    LimbScript FindClosestLimb(Vector2 position)
    {
        // It may be hit in the frame in which it comes into the level.
        WakeUp();
        LimbScript closest = limbs[0];
        float least = float.MaxValue;
        foreach (LimbScript limb in limbs)
        {
            float distance = Vector2.DistanceSquared(limb.Transform.Position, position);
            if (distance >= least) continue;
            least = distance;
            closest = limb;
        }
        return closest;
    }

    public bool LimbTouchingGround()
    {
        foreach (LimbScript limb in limbs)
            if (limb.touchingGround) return true;
        return false;
    }

    /// <summary>What steers it while no player does. Sits on the parent object.</summary>
    internal AIScript? Brain => GetInParents<AIScript>();

    /// <summary>That of the player at this device. A level may hold the bodies of several.</summary>
    internal bool IsMine => PlayerScript.player is { } player && player.bodyScript == this;

    /// <summary>+1 facing right, -1 facing left.</summary>
    public int Facing => isRight ? 1 : -1;
}
