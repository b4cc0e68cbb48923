namespace Vornak.Body;

// Kicks on the ground and out of the air.
public sealed partial class BodyScript
{
    const float KickPause = 0.6f;
    const float DropKickDelay = 0.35f;
    const float DropKickStrength = 1.7f;
    const float LimpingKickStrength = 0.35f;
    const float KickLength = 0.6f;

    /// <summary>Seconds of a runner's way that add to it.</summary>
    const float KickLead = 0.12f;

    /// <summary>From the middle of the body to the sole of the stretched leg.</summary>
    const float FootReach = 1;

    /// <summary>Of the picture, when the player's own kick meets something.</summary>
    const float KickShake = 0.3f;

    /// <summary>Health and stamina that a kick takes, for each unit of the kicker's mass.</summary>
    internal const float KickDamage = 1.85f;
    const float KickStaminaDamage = 2.35f;

    static readonly Vector2 dropKickArea = new(1.25f, 0.95f), legArea = new(0.8f, 0.8f);
    static readonly List<Collider> kickable = [];

    /// <summary>The near leg is stretched out, or on its way back.</summary>
    internal bool IsKicking => kickCooldown > 0.2f;

    /// <summary>The most that the player's kick can have shaken the picture just now.</summary>
    internal float ShakeOfKick => kickCooldown <= 0 ? 0 : dropKicking ? KickShake * DropKickStrength : KickShake;

    /// <summary>Strikes at once on the ground. In the air the blow lands a moment later, and harder.</summary>
    public void Kick()
    {
        BodyCall call = new() { Body = this };
        BodyHooks.Kick.Run(ref call, static (ref c) => c.Body.StartKick());
    }

    void StartKick()
    {
        if (isClimbing || !CanMove() || kickCooldown >= 0 || flipTime >= 0.1f) return;
        kickCooldown = KickPause;
        if (unarmed) ArmsAnimator.Play("UnarmedKick");
        // Just over an edge a body still kicks as on the ground.
        if (!grounded && airCoef > 0.35f) StartDropKick();
        else
        {
            // A little below the point looked at.
            Vector2 aim = targetLookPos - Vector2.UnitY - Transform.Position;
            float height = Maths.Normal(aim).Y;
            BodyAnimator.Play(height > 0.33f ? "PlayerKickUp" : height > -0.475f ? "PlayerKickNormal" : "PlayerKickDown");
            PlayKick();
            KickAhead(aim, temporarySlowdown > 0.1f ? LimpingKickStrength : 1);
        }
    }

    /// <summary>The body lies back and stays so until it comes down.</summary>
    void StartDropKick()
    {
        dropKicking = true;
        airCoef = 1;
        BodyAnimator.Play("PlayerKickAir");
        CallLater(DropKickDelay, static body => ((BodyScript)body).KickDelayed());
    }

    void KickAhead(Vector2 aim, float strength)
    {
        Vector2 size = GetFullColliderSize(), ahead = Angles.Turn(Transform.Right, surfaceAngle) * Facing;
        Vector2 start = Transform.Position + Transform.Up * (coll.Offset.Y * characterScale - 0.4f * size.Y) + ahead * 0.8f * size.X;
        // A runner reaches further, and whoever backs away no less.
        float lead = Math.Max(0, Vector2.Dot(ahead, rb.Velocity) * KickLead);
        Vector2 way = ahead * lead + Maths.Normal(Maths.Lerp(ahead, aim, 0.5f)) * KickLength * characterScale;
        // No foot goes into the ground.
        Vector2 fromGround = Angles.Turn(Transform.Up, surfaceAngle);
        way -= fromGround * Math.Min(0, Vector2.Dot(way, fromGround) + 0.05f * size.Y);
        PhysicsWorld.RaycastAll(start, way, way.Length(), Layers.All, rayHits);
        foreach (RayHit hit in rayHits)
        {
            if (!CanKick(hit.Collider)) continue;
            Strike(hit.Collider, hit.Point, strength, shownDamage: 1.35f);
            return;
        }
        // Who squats or gets up may have nothing so low, and what the sole touches must feel it.
        Vector2 leg = start + (0.24f * ahead + 0.4f * fromGround) * characterScale;
        PhysicsWorld.OverlapBox(leg, legArea * characterScale, surfaceAngle, Layers.All, kickable);
        if (Reached(needsWeight: true) is { } touched) Strike(touched, touched.Transform.Position, strength, shownDamage: 1.35f);
    }

    /// <summary>The blow of a flying kick, unless the kicker has landed or fallen by then.</summary>
    public void KickDelayed()
    {
        BodyCall call = new() { Body = this };
        BodyHooks.KickDelayed.Run(ref call, static (ref c) => c.Body.LandDropKick());
    }

    void LandDropKick()
    {
        if (grounded || controlState != RagdollState.FullControl) return;
        if (unarmed) ArmsAnimator.Play("UnarmedKick");
        PlayKick();
        Vector2 centre = Transform.Position;
        centre.X += Transform.Right.X * (Facing * GetFullColliderSize().X + rb.Velocity.X * KickLead);
        PhysicsWorld.OverlapBox(centre, dropKickArea * characterScale, Transform.Angle, Layers.All, kickable);
        float strength = temporarySlowdown > 0.1f ? LimpingKickStrength : DropKickStrength;
        if (Reached(needsWeight: false) is { } hit && Strike(hit, hit.Transform.Position, strength, shownDamage: KickDamage))
            PlayAction("Sounds/boneCrunch", Transform.Position, twoDimensional: false);
    }

    /// <summary>The first of what lies in the foot's way; with weight only what could be pushed.</summary>
    Collider? Reached(bool needsWeight)
    {
        foreach (Collider collider in kickable)
            if (CanKick(collider) && (!needsWeight || collider.Body != null)) return collider;
        return null;
    }

    bool CanKick(Collider collider) =>
        !collider.IsTrigger && collider.Owner.Layer is not (Layers.Cosmetic or Layers.DropWeapon) && collider.Get<BodyScript>() != this
        && BodyHooks.MayKick.Call(this, collider);

    /// <summary>Pushes what was hit and hurts it. True for a body.</summary>
    bool Strike(Collider collider, Vector2 point, float strength, float shownDamage)
    {
        PlayAction("Sounds/Hit", Transform.Position, twoDimensional: false);
        if (isPlayer && CameraFollow.cam is { } camera)
            camera.screenShakeAmount = Math.Max(camera.screenShakeAmount, KickShake * strength);
        LungeAt(collider.Bounds);
        float force = rb.Mass * strength;
        if (collider.Body is { } pushed)
            BodyHooks.Push.Call(pushed, (4 * Facing * Transform.Right + 2 * Transform.Up) * force * kickForceKnockback);

        BodyScript? standing = collider.Get<BodyScript>();
        BodyScript? victim = standing ?? collider.Get<LimbScript>()?.Bearer;
        if (victim == null)
        {
            if (collider.Get<CrateScript>() is { } crate)
                BodyHooks.ActionSound.Call(crate.crateHit, crate.Transform.Position, false, true, null, 1, 1);
            // A vehicle rolls away unharmed.
            if (collider.Get<VehiclePart>() == null) collider.Owner.Send("Damage", KickDamage * force * kickForce);
            return false;
        }
        victim.shockTime = 1;
        if (standing != null) victim.EnterHalfControl();
        victim.Hurt(new(KickDamage * force * kickForce, KickStaminaDamage * force * kickForce));
        victim.DoGrunt();
        victim.ShowDamage(point, shownDamage * force * kickForce);
        return true;
    }

    /// <summary>The figure leaps to where its foot meets what it hits, and the body comes after it.</summary>
    void LungeAt(Bounds hit)
    {
        float nearSide = isRight ? hit.Min.X : hit.Max.X, distance = (nearSide - Transform.Position.X) * Facing - FootReach * characterScale;
        if (distance <= 0) return;
        Vector2 leap = new(distance * Facing, 0);
        limbsTransform.Position += leap;
        foreach (Transform tail in tails) tail.Position += leap;
    }

    void PlayKick() => PlayAction("Sounds/Kick", Transform.Position, isPlayer);

    static void PlayAction(string clip, Vector2 position, bool twoDimensional) =>
        BodyHooks.ActionSound.Call(Resources.Load<AudioClip>(clip), position, twoDimensional, true, null, 1, 1);
}
