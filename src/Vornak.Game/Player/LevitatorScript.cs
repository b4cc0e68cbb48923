namespace Vornak.Player;

/// <summary>
/// Telekinesis: grabs the first loose thing on the way to the pointer and pulls it there like a spring. The body that pulls
/// is pulled back as strongly. Sits on the first body of the level and works for whichever the player has.
/// </summary>
public sealed class LevitatorScript : Component
{
    /// <summary>Force for each unit between thing and pointer, and the distance from which it grows no more.</summary>
    const float Strength = 100, LongestPull = 5;

    /// <summary>Near the pointer: from 1 on a thing comes to rest there without swinging.</summary>
    const float Damping = 1.5f;

    /// <summary>A longer pull tears the body off its feet.</summary>
    public const float FirmStand = 2;

    /// <summary>Part of its turning that the thing keeps in each physics step.</summary>
    const float Steadiness = 0.96f;

    /// <summary>Physics steps that something may stand in between.</summary>
    const int MostObstructed = 3;

    static readonly List<RayHit> onWay = [];

    public RigidBody? currentlyLevitating;
    /// <summary>Where the thing is pulled to.</summary>
    public Vector2 point;
    /// <summary>The root of the body that pulls.</summary>
    public RigidBody rb = null!;
    /// <summary>Layers that stand in the way of a pull.</summary>
    public int levitMask = Layers.Mask(Layers.Ground);
    /// <summary>Layers of what can be held, for whoever asks before it grabs. The grab itself looks at all: walls end it.</summary>
    public int grabMask = Layers.Mask(Layers.Default, Layers.Ground, Layers.Entity, Layers.EntityStand, Layers.DropWeapon);
    public BodyScript refBody = null!;
    /// <summary>Recent physics steps in which something stood in between, less the free ones.</summary>
    public int obstructTime;
    /// <summary>Where the thing is held, in its own space.</summary>
    public Vector2 localGrabPoint;
    /// <summary>Hums as strongly as it pulls.</summary>
    public AudioSource levitSource = null!;

    static bool IsSlowed => PlayerScript.player is { inSlowmo: true };

    protected override void Started()
    {
        levitSource = Sound.AddLoop(Owner, Resources.Load<AudioClip>("Sounds/Energy"), twoDimensional: true);
        levitSource.Play();
    }

    /// <summary>The player has another body now. It may be the one that was held, which must not lift itself.</summary>
    public void PullWith(BodyScript body) => (rb, refBody, currentlyLevitating) = (body.rb, body, null);

    // ---- Grabbing ----

    public void TryGrab()
    {
        LevitatorCall call = new() { Levitator = this };
        PlayerHooks.Grab.Run(ref call, static (ref c) => c.Levitator.Grab());
    }

    public void UnGrab() => currentlyLevitating = null;

    void Grab()
    {
        if (IsSlowed || refBody.inVehicle || PlayerScript.player is { observed: true }) return;
        LookAlong(refBody.Transform.Position, point, Layers.All);
        int first = onWay.FindIndex(IsInReach);
        if (first < 0) return;
        RayHit hit = onWay[first];
        point = hit.Point;
        if (hit.Body is not { Type: BodyType.Dynamic } loose) return;
        currentlyLevitating = loose;
        localGrabPoint = loose.Transform.PointToLocal(hit.Point);
    }

    /// <summary>It reaches through areas, cosmetics and the own body.</summary>
    bool IsInReach(RayHit hit) =>
        !hit.Collider.IsTrigger && hit.Object.Layer != Layers.Cosmetic && hit.Object != refBody.Owner && hit.Object.Get<LimbScript>()?.body != refBody;

    void LookAlong(Vector2 from, Vector2 to, int mask)
    {
        Vector2 way = to - from;
        PhysicsWorld.RaycastAll(from, way, way.Length(), mask, onWay);
        PlayerHooks.Filter.Call(onWay, this);
    }

    // ---- Pulling ----

    protected override void Step()
    {
        LevitatorCall call = new() { Levitator = this };
        PlayerHooks.LevitatorStep.Run(ref call, static (ref c) => c.Levitator.Hold());
    }

    void Hold()
    {
        if (currentlyLevitating is { } held && held != null && refBody.isAlive && !IsSlowed) Pull(held);
        else levitSource.Volume = 0;
        if (IsSlowed) UnGrab();
    }

    void Pull(RigidBody held)
    {
        if (IsObstructed(held))
        {
            if (++obstructTime > MostObstructed) UnGrab();
        }
        else
        {
            obstructTime--;
            PullTowardsPoint(held);
            held.GetInParents<BodyScript>()?.FeelGrip();
        }
        obstructTime = Math.Clamp(obstructTime, 0, MostObstructed + 1);
        if (GameManager.main.hardMode && !refBody.IsConsc()) UnGrab();
    }

    bool IsObstructed(RigidBody held)
    {
        LookAlong(rb.Position, held.Transform.PointToWorld(localGrabPoint), levitMask);
        foreach (RayHit hit in onWay)
            if (hit.Body != held && hit.Body != rb) return true;
        return false;
    }

    /// <summary>In each physics step, on whatever is held, by whom ever. Gives the way on which it is pulled.</summary>
    /// <param name="localGrip">Where it is held, in its own space.</param>
    public static Vector2 Pull(RigidBody held, Vector2 to, Vector2 localGrip)
    {
        Vector2 way = Maths.ClampLength(to - held.Position, LongestPull);
        held.AddForceAt(way * Strength, held.Transform.PointToWorld(localGrip));
        held.AngularVelocity *= Steadiness;
        return way;
    }

    void PullTowardsPoint(RigidBody held)
    {
        Vector2 way = Pull(held, point, localGrabPoint);
        float distance = way.Length();
        // Far from the pointer nothing holds it back, so that it can be thrown.
        held.AddForce(-2 * Damping * MathF.Sqrt(Strength * held.Mass * Math.Max(0, 1 - distance / LongestPull)) * held.Velocity);
        if (distance > FirmStand && refBody.controlState == RagdollState.FullControl) refBody.EnterHalfControl();
        Vector2 recoil = -way * Strength;
        // Whoever has lost his feet is braked by it, but not dragged along: the pointer would go with him, and the pull never end.
        if (refBody.controlState != RagdollState.FullControl && recoil.X * refBody.mainTorso.Velocity.X > 0) recoil.X = 0;
        rb.AddForce(recoil);
        levitSource.Volume = 0.6f * Maths.Clamp01(0.1f * distance);
        levitSource.Pitch = 0.6f + 0.086f * distance;
    }
}
