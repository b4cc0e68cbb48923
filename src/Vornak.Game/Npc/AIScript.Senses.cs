namespace Vornak.Npc;

// What it sees, and how suspicious that makes it. Four times a second it looks about; suspicion grows each frame.
public sealed partial class AIScript
{
    const float CheckPause = 0.25f, Sight = 40, CloseDistance = 3.5f, NoNoZoneReach = 2, FireReach = 1.5f;

    /// <summary>Slower than this it stands still.</summary>
    const float StandingSpeed = 0.6f;

    /// <summary>So suspicious of somebody behind, it turns round.</summary>
    const float SuspicionToTurn = 0.7f;

    /// <summary>Nobody walks a way so short: the goal is to stop.</summary>
    const float NoWay = 0.1f;

    /// <summary>More than anybody bleeds or burns in a step.</summary>
    const float NoticeablePain = 1;

    static readonly int walls = Layers.Mask(Layers.Ground), bodies = Layers.Mask(Layers.Default, Layers.Entity), noNoZones = Layers.Mask(Layers.NoNoZone);
    static readonly List<Collider> inSight = [];
    static readonly List<FireScript> fires = [];

    /// <summary>Share of full health as of the last step.</summary>
    float feltHealth;

    /// <summary>It goes away from there, because it may not stay or would burn.</summary>
    Transform? shunned;

    void Sense()
    {
        if (!body.isAlive) return;
        timeUntilCheck -= Time.Delta;
        if (timeUntilCheck < 0) LookAround();
        FeelPain();
        bool isStill = MathF.Abs(body.actualVelocity()) < StandingSpeed && body.controlState == RagdollState.FullControl && !body.inVehicle;
        timeWasStill = isStill ? timeWasStill + Time.Delta : 0;
    }

    /// <summary>Whoever is hurt knows that somebody is there. Nobody is by getting another full health.</summary>
    void FeelPain()
    {
        float health = body.health / body.maxHealth;
        bool isHurt = (feltHealth - health) * body.maxHealth > NoticeablePain;
        feltHealth = health;
        if (!isHurt) return;
        alerted = true;
        if (body.onScreen) CallForMusic();
    }

    void LookAround()
    {
        timeUntilCheck = CheckPause;
        curAiBox = PhysicsWorld.OverlapCircle(body.Transform.Position, NoNoZoneReach, noNoZones);
        shunned = curAiBox != null ? curAiBox.Transform : FireBeside();
        if (followPlayer) return;
        ChooseStance();
        if (targetBody == null || !targetBody.isAlive || timeSinceLastSeen > Memory && susness > 0) targetBody = null;
        if (targetBody == null && confuseTime < 0) LookForEnemy();
        if (targetBody != null) LookAt(targetBody);
        LookForVehicle();
    }

    /// <summary>What burns weakly is on bodies, and comes along.</summary>
    Transform? FireBeside()
    {
        fires.Clear();
        Find.All(fires);
        foreach (FireScript fire in fires)
            if (fire.damageMult >= 1 && Vector2.Distance(fire.Transform.Position, body.Transform.Position) < FireReach) return fire.Transform;
        return null;
    }

    void ChooseStance()
    {
        if (isFighting)
        {
            body.isCrouching = Chance.Happens(body.isCrouching ? 0.7f : crouchChance);
            if (!lineOfSight && Chance.Happens(0.1f)) weapon.ReloadWeapon();
            if (!body.inVehicle) body.TryEnterVehicle();
        }
        else if (alerted)
        {
            if (body.CurrentState != EntityState.Idle) body.isCrouching = false;
            else if (!body.isCrouching) body.isCrouching = Chance.Happens(0.05f);
        }
    }

    void LookForEnemy()
    {
        PhysicsWorld.OverlapCircle(body.Transform.Position, Sight, bodies, inSight);
        foreach (Collider collider in inSight)
        {
            BodyScript? found = collider.Get<BodyScript>() ?? collider.Get<LimbScript>()?.Bearer;
            if (found is { isAlive: true } && NpcHooks.TeamsDiffer.Call(found, body) && (IsClose(found) || SeesHeadOf(found))) targetBody = found;
        }
        if (targetBody == null) susness = Math.Max(0, susness - 0.2f);
        else timeSinceFirstSaw = 0;
    }

    void LookAt(BodyScript target)
    {
        closeToPlayer = IsClose(target);
        lineOfSight = SeesHeadOf(target);
        computeStealth |= lineOfSight;
    }

    bool IsClose(BodyScript other) => Vector2.Distance(body.Transform.Position, other.Transform.Position) < CloseDistance;

    internal bool SeesHeadOf(BodyScript other) => IsClear(body.headTransform.Position, other.headTransform.Position);

    static bool IsClear(Vector2 from, Vector2 to) => !PhysicsWorld.Raycast(from, to - from, Vector2.Distance(from, to), walls, out _);

    // ---- Suspicion ----

    void Suspect()
    {
        waitBeforeShoot -= Time.Delta;
        customLookTime -= Time.Delta;
        if (computeStealth && targetBody != null) Weigh(targetBody);
    }

    void Weigh(BodyScript target)
    {
        bool isAhead = SeesX(target.Transform.Position.X);
        float passed = Time.Delta, own = susnessMult * passed, attention = target.susnessMult * own;
        if (closeToPlayer)
        {
            if (lineOfSight) NoticeClose(isAhead, attention, own);
        }
        else if (!lineOfSight) seesPlayer = false;
        else if (isFighting) seesPlayer = true;
        else NoticeFar(isAhead, attention);

        if (susness >= 1)
        {
            alerted = true;
            if (seesPlayer) timeSinceLastSeen = 0;
            if (!lineOfSight) susness -= passed;
        }
        else if (!lineOfSight || !alerted && !isAhead && !closeToPlayer) susness -= passed;
        susness = isFighting ? 1 : Maths.Clamp01(susness);
    }

    /// <summary>Whoever comes so near is felt from behind too. No camouflage helps there against somebody who is on guard.</summary>
    void NoticeClose(bool isAhead, float attention, float own)
    {
        seesPlayer = true;
        if (alerted)
        {
            susness += isAhead ? 3 * attention : own;
            if (!isAhead && susness > 0.5f) targetX = X;
            return;
        }
        susness += (isAhead ? 2 : 0.7f) * attention;
        if (isAhead || susness <= SuspicionToTurn) return;
        susness = 0;
        TurnRound();
    }

    void NoticeFar(bool isAhead, float attention)
    {
        seesPlayer = alerted || isAhead;
        if (isAhead) susness += (alerted ? 1.7f : 0.8f) * attention;
        else if (alerted)
        {
            susness += 0.65f * attention;
            if (susness > SuspicionToTurn) TurnRound();
        }
    }

    void TurnRound()
    {
        targetX = X - NoWay * body.Facing;
        body.DropLedge();
        body.SwitchDir(false);
    }
}
