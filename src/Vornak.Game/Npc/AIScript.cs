namespace Vornak.Npc;

/// <summary>
/// The brain of a character that no player drives. Sits on the parent of the body's object and steers the body by what a
/// player would set too. Whoever is of another team raises its suspicion (<see cref="susness"/>); fully suspicious it is
/// alerted for good and fights, until it has lost sight of its target for half a minute.
/// </summary>
[StartOrder(52)]
public sealed partial class AIScript : Component, IFromLevel
{
    /// <summary>Seconds after which nobody fights for a target that was lost.</summary>
    const float Memory = 30;

    /// <summary>Seconds after the last sight of a target in which the music is fierce, and how fierce.</summary>
    const float FreshSight = 20, FightingMusic = 6;

    /// <summary>From the middle of a body: how near it goes to an edge, with the seconds that it needs to stop, and how deep it steps down.</summary>
    const float EdgeDistance = 0.4f, StoppingTime = 0.12f, DeepestStep = 3.8f;

    public BodyScript? targetBody;
    public BodyScript body = null!;
    public WeaponScript weapon = null!;

    // ---- Fighting ----

    /// <summary>The distance it keeps sways by the deviation, and no two keep the same.</summary>
    public float wantedDistance, wantedDistanceDeviation, wantedDistanceSpeed, randomDistanceOffset;
    public float timeBetweenJumpMin, timeBetweenJumpMax, jumpTimeLeft;
    /// <summary>Degrees that the aim wavers.</summary>
    public float aimDeviation;
    /// <summary>What sets it apart from others of its kind.</summary>
    public float randomOffset, distanceOffset;

    // ---- Noticing ----

    public bool seesPlayer;
    /// <summary>Wanders about where it stood at first.</summary>
    public bool moveIdle = true;
    /// <summary>Suspicion, 0 to 1.</summary>
    public float susness;
    public float susnessMult;

    // ---- The weapon it begins with ----

    public bool randomizeWeaponOnStart;
    public List<WeaponPreset> randomWeapons = [];
    public int minPower, maxPower;

    /// <summary>Where it stood at first, and where it walks to.</summary>
    public float startX, targetX;
    /// <summary>Seconds until it walks somewhere else.</summary>
    public float timeBetweenChangeX;
    /// <summary>With less health it keeps away.</summary>
    public float retreatHealth;
    public float timeSinceLastSeen = 50;
    public float currentShootTime;
    /// <summary>How likely it shoots each time it could.</summary>
    public float shootChance;
    /// <summary>Has once become fully suspicious.</summary>
    public bool alerted;
    public float timeUntilCheck;
    /// <summary>It neither aims nor fires while this is not below 0. Runs faster than seconds.</summary>
    public float firstShotTime;
    public float timeSinceFirstSaw;
    public bool closeToPlayer;
    /// <summary>Nothing stands between the two heads.</summary>
    public bool lineOfSight;
    /// <summary>Had a clear line to its target once, and has been weighing what it sees since.</summary>
    public bool computeStealth;
    public float timeWasStill;
    public Transform? customLookTrans;
    public Vector2 customLookPos;
    /// <summary>Seconds left to look there.</summary>
    public float customLookTime;
    /// <summary>The place it stands in is none to stay.</summary>
    public Collider? curAiBox;
    public float crouchChance;
    public bool startUnarmed;
    public bool dontRetreatReload;
    /// <summary>Seconds on screen before it may shoot.</summary>
    public float waitBeforeShoot;
    /// <summary>Where the target was then.</summary>
    public Vector2 lastSeen;
    /// <summary>An ally, who goes where the player goes.</summary>
    public bool followPlayer;
    /// <summary>Looks for no new target while this is not below 0.</summary>
    public float confuseTime;
    /// <summary>How much of the layered music a fight with this one brings in.</summary>
    public float threatMusicAmount;

    void IFromLevel.TakeFrom(LevelPart part) => moveIdle = part.activId >= 1;

    protected override void Started()
    {
        BrainCall call = new() { Brain = this };
        NpcHooks.Started.Run(ref call, static (ref c) => c.Brain.Begin());
    }

    protected override void Step()
    {
        BrainCall call = new() { Brain = this };
        NpcHooks.Step.Run(ref call, static (ref c) => c.Brain.Sense());
    }

    protected override void Frame()
    {
        BrainCall call = new() { Brain = this };
        NpcHooks.Frame.Run(ref call, static (ref c) => c.Brain.Act());
    }

    void Act()
    {
        confuseTime -= Time.Delta;
        if (!body.isAlive) return;
        // Who searches or fights goes on where nobody looks.
        if (alerted) body.onScreen = true;
        if (followPlayer) FollowPlayer();
        else
        {
            if (body.onScreen) Suspect();
            timeSinceLastSeen += Time.Delta;
            if (isFighting && susness >= 1 && confuseTime < 0) Fight(targetBody!);
            else if (body.onScreen) Idle();
            // Who strolls out of the picture would walk on as far as there is floor.
            else body.CurrentState = EntityState.Idle;
        }
        if (timeSinceLastSeen < FreshSight) CallForMusic();
    }

    /// <summary>A fight is heard from its beginning: the music's next look may be a second away.</summary>
    static void CallForMusic()
    {
        if (MusicManager.main is not { } music) return;
        bool isCalm = music.intensity <= 0;
        music.intensity = Math.Max(music.intensity, FightingMusic);
        if (isCalm) MusicManager.CheckIntensity();
    }

    public bool isFighting => targetBody != null && targetBody.isAlive && timeSinceLastSeen < Memory;

    /// <summary>Looks at a point for a while, or at an object that moves.</summary>
    public void CustomLook(Vector2 pos, float lookTime, Transform? tr = null)
    {
        customLookTime = lookTime;
        customLookTrans = tr;
        customLookPos = pos;
    }

    /// <summary>Its target is not who it was.</summary>
    public void Confuse() => confuseTime = 3;

    // ---- Where things are ----

    float X => body.Transform.Position.X;

    /// <summary>Of the player for an ally, else of the place where the target was last seen.</summary>
    public bool IsOnRightSideOfPlayer() => X > (followPlayer ? PlayerScript.player!.bodyScript.Transform.Position.X : lastSeen.X);

    /// <summary>Whether the point lies to the right of the body.</summary>
    public bool IsPosOnRightSide(float x) => X < x;

    /// <summary>Whether the body faces that side.</summary>
    public bool SeesX(float x) => body.isRight == IsPosOnRightSide(x);

    public bool IsOnRightSideOfTarget() => X > targetX;

    void Face(float x)
    {
        if (!SeesX(x)) body.SwitchDir(false);
    }

    void Go(bool toTheRight) =>
        body.CurrentState = !(moveIdle && alerted) && EndsAhead(toTheRight) ? EntityState.Idle : toTheRight ? EntityState.MoveRight : EntityState.MoveLeft;

    /// <summary>Whoever keeps a post or only strolls about does not leave over an edge from which no jump leads back.</summary>
    bool EndsAhead(bool toTheRight)
    {
        float ahead = EdgeDistance + StoppingTime * MathF.Abs(body.rb.Velocity.X);
        Vector2 beyond = body.Transform.Position + new Vector2(toTheRight ? ahead : -ahead, 0);
        return !PhysicsWorld.Raycast(beyond, -Vector2.UnitY, DeepestStep, walls, out _);
    }
}
