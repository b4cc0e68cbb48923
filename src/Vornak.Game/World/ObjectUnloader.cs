namespace Vornak.World;

/// <summary>Lets a thing far from the camera rest: it costs next to nothing there.</summary>
public sealed class ObjectUnloader : Component
{
    /// <summary>Squared distances from which things are switched off, and from which they stand still.</summary>
    public static float dist, distTwo;

    /// <summary>Between the two. What has just come near stands still until all below it has.</summary>
    public const float StillBand = 300;

    const byte FramesBetweenChecks = 30;

    static int askedInFrame;

    public RigidBody? rb;
    public SpriteRenderer? sprite;
    public CrateScript? crate;

    /// <summary>Frames to the next check. They are spread, so that not all things look at once.</summary>
    public byte checkTimer;

    int lookedInFrame;

    /// <summary>What held the body before it was frozen.</summary>
    BodyConstraints ownConstraints;
    bool isFrozen;

    protected override void Started()
    {
        rb = Get<RigidBody>();
        sprite = Get<SpriteRenderer>();
        crate = Get<CrateScript>();
        // The camera is still on its way to the player, so the next look comes soon.
        checkTimer = (byte)Chance.Range(1, 20);
        CheckDistance();
    }

    protected override void Frame()
    {
        if (--checkTimer != 0 && lookedInFrame >= askedInFrame) return;
        checkTimer = FramesBetweenChecks;
        CheckDistance();
    }

    /// <summary>All look before the next physics step, so that none wakes before what it lies on.</summary>
    public static void CheckAll() => askedInFrame = Time.FrameNumber;

    /// <summary>Now, as when the camera has jumped.</summary>
    public void CheckDistance()
    {
        UnloaderCall call = new() { Unloader = this };
        CrateHooks.DistanceCheck.Run(ref call, static (ref c) => c.Unloader.Check());
    }

    void Check()
    {
        if (Camera.Main is not { } camera) return;
        lookedInFrame = Time.FrameNumber;
        float distance = Vector2.DistanceSquared(camera.Transform.Position, Transform.Position);
        bool isNear = distance < dist;
        if (rb != null)
        {
            rb.Simulated = isNear;
            Freeze(rb, distance > distTwo);
        }
        sprite?.Active = isNear;
        crate?.Active = isNear;
    }

    void Freeze(RigidBody body, bool freezes)
    {
        if (freezes == isFrozen) return;
        isFrozen = freezes;
        if (freezes) ownConstraints = body.Constraints;
        body.Constraints = freezes ? BodyConstraints.FreezeAll : ownConstraints;
        if (!freezes) body.WakeUp();
    }
}
