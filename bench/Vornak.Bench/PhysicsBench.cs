/*
 * Compares the engine's physics step with that of the bare library, then times a physics scene
 * over a simulated minute. In each round the ragdolls are built anew and their native world is
 * copied before either side is timed, so both start from the same state. The copy is stepped
 * directly, the original through the engine's loop. The least mean of all rounds counts on each
 * side, which keeps out rounds that other work on the machine slowed down.
 */
using System.Diagnostics;
using System.Numerics;
using nkast.Aether.Physics2D.Dynamics;
using nkast.Aether.Physics2D.Dynamics.Joints;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using NativeBody = nkast.Aether.Physics2D.Dynamics.Body;
using NativeJoint = nkast.Aether.Physics2D.Dynamics.Joints.Joint;
using NativeWorld = nkast.Aether.Physics2D.Dynamics.World;

namespace Vornak.Bench;

/// <summary>
/// Fifty falling ragdolls through the engine, beside the same bodies, shapes and joints in the bare solver; and how many
/// times faster than life the physics scene runs without a window.
/// </summary>
public static class PhysicsBench
{
    const int Ragdolls = 50, Steps = 150, Rounds = 7;

    /// <summary>Hears of every contact, as the limbs of the game's bodies do.</summary>
    sealed class Limb : Component
    {
        /// <summary>
        /// Counting gives the contact callbacks something to do, and their cost is part of the
        /// engine's time.
        /// </summary>
        public int Touches;
        protected internal override void ContactBegan(in Vornak.Engine.Physics.Contact contact) => Touches++;
        protected internal override void ContactLasts(in Vornak.Engine.Physics.Contact contact) => Touches++;
    }

    public static void Run()
    {
        double engine = double.MaxValue, bare = double.MaxValue;
        for (int round = 0; round < Rounds; round++)
        {
            BuildRagdolls();
            // Must come before the engine is timed, because RunFrame moves the bodies that are
            // copied here.
            NativeWorld copy = CopyOfWorld();
            bare = Math.Min(bare, Measure(() => StepBare(copy)));
            engine = Math.Min(engine, Measure(static () => Loop.RunFrame(Time.StepLength)));
        }
        Table.Line($"{Ragdolls} falling ragdolls, a step", $"{engine:F2} ms", $"bare physics library {bare:F2} ms: {engine / bare:F2} times, at most 1.3");

        TestScenes.TryOpen("physics");
        // Simulated seconds: 3,600 frames of 1/60 s. If they take 2 s, the scene runs at 30 times
        // life.
        const int seconds = 60;
        Stopwatch watch = Stopwatch.StartNew();
        for (int i = 0; i < seconds * 60; i++) Loop.RunFrame(1 / 60f);
        Table.Line("Physics scene without a window", $"{seconds / watch.Elapsed.TotalSeconds:F0} times life", "at least 20 times");
    }

    static double Measure(Action step)
    {
        Stopwatch watch = Stopwatch.StartNew();
        for (int i = 0; i < Steps; i++) step();
        return watch.Elapsed.TotalMilliseconds / Steps;
    }

    static void BuildRagdolls()
    {
        SceneList.Open("Bench", static _ =>
        {
            SceneObject floor = new("floor") { Layer = Layers.Ground, Transform = { Position = new(0, -1) } };
            floor.Add<BoxCollider>().Size = new(200, 2);
            // The ragdolls stand 1.5 apart, from -40 to 33.5, at five heights from 3 to 7, so they
            // don't all land at once.
            for (int i = 0; i < Ragdolls; i++)
                foreach (RigidBody limb in new Ragdoll(new Vector2(i * 1.5f - 40, 3 + i % 5)).Limbs) limb.Owner.Add<Limb>();
        });
        // The first frame makes bodies and joints.
        Loop.RunFrame(Time.StepLength);
    }

    static NativeWorld CopyOfWorld()
    {
        NativeWorld copy = new(PhysicsWorld.Gravity.ToNative());
        // Leads from each original body to its copy, so that the joints can be tied to the copies.
        // All bodies must be in it before the first joint is made.
        Dictionary<NativeBody, NativeBody> copies = [];
        foreach (NativeBody body in PhysicsWorld.Native.BodyList)
        {
            // Mass and inertia are set again after cloning, so that the copy has the original's
            // values and not ones worked out from its shapes.
            NativeBody made = copies[body] = body.DeepClone(copy);
            (made.Mass, made.Inertia) = (body.Mass, body.Inertia);
        }
        foreach (NativeJoint joint in PhysicsWorld.Native.JointList)
        {
            // Joints of other kinds are left out of the copy.
            if (joint is not RevoluteJoint hinge) continue;
            RevoluteJoint made = new(copies[hinge.BodyA], copies[hinge.BodyB], hinge.LocalAnchorA, hinge.LocalAnchorB)
            {
                ReferenceAngle = hinge.ReferenceAngle,
                LimitEnabled = hinge.LimitEnabled,
            };
            made.SetLimits(hinge.LowerLimit, hinge.UpperLimit);
            copy.Add(made);
        }
        return copy;
    }

    static void StepBare(NativeWorld world)
    {
        // Two half steps add up to one StepLength, the same simulated time that the engine's side
        // is asked for in a frame.
        SolverIterations iterations = new() { VelocityIterations = 6, PositionIterations = 3, TOIVelocityIterations = 6, TOIPositionIterations = 20 };
        world.Step(Time.StepLength / 2, ref iterations);
        world.Step(Time.StepLength / 2, ref iterations);
        world.ClearForces();
    }
}
