using System.Numerics;
using nkast.Aether.Physics2D.Dynamics;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using SolverSettings = nkast.Aether.Physics2D.Settings;

namespace Vornak.Engine.Physics;

/// <summary>
/// The simulated world and the questions asked of it. A step of the game: changes made by code are carried out, bodies get
/// their forces, the solver takes two half steps, transforms follow their bodies, and only then, with the world at rest,
/// components hear of contacts and broken joints. They may do everything there.
/// </summary>
public static partial class PhysicsWorld
{
    /// <summary>Two half steps hold joints and thin floors better than one whole step.</summary>
    const int StepsOfSolver = 2;

    static readonly List<Mount> changedMounts = [];
    static readonly List<Joint> changedJoints = [], brokenJoints = [];
    static readonly List<RigidBody> bodies = [];

    static int mounts;

    internal static World Native { get; private set; } = MakeWorld();

    /// <summary>What joints hold on to that tie a body to the world.</summary>
    internal static Body FixedPoint { get; private set; } = Native.CreateBody();

    static World MakeWorld()
    {
        // Pieces come convex and in order.
        SolverSettings.UseConvexHullPolygons = false;
        World world = new(new PairFinder());
        world.ContactManager.ContactFilter = ContactPairs.MayMeet;
        world.ContactManager.BeginContact = ContactPairs.Begin;
        world.ContactManager.EndContact = ContactPairs.End;
        world.ContactManager.PreSolve = ContactPairs.BeforeSolving;
        return world;
    }

    /// <summary>Units per second, each second. A change wakes everything.</summary>
    public static Vector2 Gravity
    {
        get;
        set
        {
            if (field == value) return;
            if (!Maths.IsFinite(value)) { Log.Warning("Gravity was given something that is no number, and stays."); return; }
            field = value;
            foreach (RigidBody body in bodies) body.WakeUp();
        }
    } = new(0, -25);

    internal static void Add(Body body)
    {
        mounts++;
        Native.Add(body);
    }

    /// <summary>
    /// The solver's results depend a little on the order in its lists. With the last body it goes too, so that a scene plays
    /// out the same whatever was played before.
    /// </summary>
    internal static void Remove(Body body)
    {
        Native.Remove(body);
        if (--mounts > 0) return;
        Native = MakeWorld();
        FixedPoint = Native.CreateBody();
        Rest.Begin();
    }

    // ---- What code changed ----

    internal static void Note(Mount changed) => changedMounts.Add(changed);
    internal static void Note(Joint changed) => changedJoints.Add(changed);
    internal static void HasBroken(Joint joint) => brokenJoints.Add(joint);

    internal static void Simulate(RigidBody body)
    {
        body.Index = bodies.Count;
        bodies.Add(body);
    }

    internal static void Leave(RigidBody body)
    {
        RigidBody last = bodies[^1];
        bodies[last.Index = body.Index] = last;
        bodies.RemoveAt(bodies.Count - 1);
    }

    /// <summary>Everything moved, made or switched so far is where and as it should be.</summary>
    static void CarryOutChanges()
    {
        for (int i = 0; i < changedMounts.Count; i++) changedMounts[i].Refresh();
        changedMounts.Clear();
    }

    // ---- The step ----

    internal static void Step()
    {
        PrepareStep();
        SolverIterations iterations = new() { VelocityIterations = 6, PositionIterations = 3, TOIVelocityIterations = 6, TOIPositionIterations = 20 };
        for (int i = 0; i < StepsOfSolver; i++)
        {
            int broken = brokenJoints.Count;
            for (int k = 0; k < bodies.Count; k++) bodies[k].RememberSpeed();
            Native.Step(Time.StepLength / StepsOfSolver, ref iterations);
            if (brokenJoints.Count == broken) continue;
            // Until it broke the joint has held like a wall. What tore it goes on, against the free thing alone.
            for (int k = 0; k < bodies.Count; k++) bodies[k].TakeSpeedBack();
        }
        Native.ClearForces();
        for (int i = 0; i < bodies.Count; i++) bodies[i].AfterStep();
        Rest.AfterStep(bodies);
        ContactPairs.Tell();
        TellOfBrokenJoints();
    }

    static void PrepareStep()
    {
        Native.Gravity = Gravity.ToNative();
        ContactPairs.EndPassing();
        if (changedMounts.Count > 0)
        {
            CarryOutChanges();
            // Any placing through this call makes the solver look for new contacts at once, not after its first half step.
            FixedPoint.SetTransform(default, 0);
        }
        for (int i = 0; i < changedJoints.Count; i++) changedJoints[i].Refresh();
        changedJoints.Clear();
        bool hasBullets = false;
        for (int i = 0; i < bodies.Count; i++)
        {
            bodies[i].BeforeStep();
            hasBullets |= bodies[i].IsBullet;
        }
        // Nothing else is swept: sweeping moves single limbs and tears at their joints.
        SolverSettings.ContinuousPhysics = hasBullets;
        ContactPairs.Float();
    }

    static void TellOfBrokenJoints()
    {
        for (int i = 0; i < brokenJoints.Count; i++)
        {
            Joint joint = brokenJoints[i];
            if (joint.IsRemoved) continue;
            joint.LoseBody();
            IReadOnlyList<Component> components = joint.Owner.Components;
            for (int c = 0; c < components.Count; c++)
            {
                try { components[c].JointBroke(joint); }
                catch (Exception error) { Log.Exception(error); }
            }
            Removals.RemoveNow(joint);
        }
        brokenJoints.Clear();
    }

    // ---- Between steps ----

    /// <summary>Before the first step of a frame.</summary>
    internal static void ShowLastStep()
    {
        for (int i = 0; i < bodies.Count; i++) bodies[i].ShowLastStep();
    }

    /// <summary>After the last step of a frame, or instead of one.</summary>
    internal static void ShowBetweenSteps(float fraction)
    {
        CarryOutChanges();
        for (int i = 0; i < bodies.Count; i++) bodies[i].ShowBetweenSteps(fraction);
    }

    // ---- Ignored pairs ----

    /// <summary>The two pass through each other until this is taken back or one of them is removed. Queries don't care.</summary>
    public static void IgnorePair(Collider a, Collider b, bool ignore = true) => ContactPairs.Ignore(a, b, ignore);

    /// <summary>For so many seconds it passes through the others. Whoever ignores them anyway does so afterwards too.</summary>
    public static void LetPass(Collider one, IEnumerable<Collider> others, float seconds) => ContactPairs.LetPass(one, others, Time.Now + seconds);

    public static bool IsPairIgnored(Collider a, Collider b) => ContactPairs.AreIgnored(a, b);
}
