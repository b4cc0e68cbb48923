using System.Numerics;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Tests.Physics;

public class JointTests : PhysicsTest
{
    /// <summary>A forearm that hangs below an upper arm and bends one way only.</summary>
    static (RigidBody Upper, RigidBody Fore, HingeJoint Elbow) Arm(Vector2 shoulder)
    {
        SceneObject figure = new("figure") { Transform = { Position = shoulder } };
        RigidBody upper = Limb("upper", new(0, -0.5f)), fore = Limb("fore", new(0, -1.5f));
        upper.Type = BodyType.Kinematic;
        HingeJoint elbow = fore.Owner.Add<HingeJoint>();
        elbow.Anchor = new(0, 0.5f);
        elbow.ConnectedBody = upper;
        (elbow.UseLimits, elbow.LowerAngle, elbow.UpperAngle) = (true, 0, 90);
        return (upper, fore, elbow);

        RigidBody Limb(string name, Vector2 place)
        {
            SceneObject limb = new(name, figure.Transform) { Layer = Layers.Entity, Transform = { LocalPosition = place } };
            limb.Add<BoxCollider>().Size = new(0.2f, 1);
            return limb.Add<RigidBody>();
        }
    }

    [Fact]
    public void An_elbow_bends_one_way_and_the_other_way_after_the_figure_turned_round()
    {
        (RigidBody upper, RigidBody fore, HingeJoint elbow) = Arm(default);
        Near(new(0, -0.5f), elbow.ConnectedAnchor);
        Assert.Equal((0, 90), Bend());

        (elbow.LowerAngle, elbow.UpperAngle) = (-elbow.UpperAngle, -elbow.LowerAngle);
        upper.Transform.Parent!.LocalScale = new(-1, 1);
        Step();
        Near(new(0, -1), fore.Transform.PointToWorld(elbow.Anchor), 0.02f);
        Assert.Equal((-90, 0), Bend());

        (int, int) Bend()
        {
            float least = 0, most = 0;
            foreach (int side in (int[])[-1, 1])
                for (int i = 0; i < 60; i++)
                {
                    fore.AddTorque(side * 8);
                    Step();
                    least = MathF.Min(least, fore.Rotation - upper.Rotation);
                    most = MathF.Max(most, fore.Rotation - upper.Rotation);
                }
            return ((int)MathF.Round(least / 10) * 10, (int)MathF.Round(most / 10) * 10);
        }
    }

    [Fact]
    public void A_limb_does_not_unwind_the_somersaults_of_its_figure()
    {
        PhysicsWorld.Gravity = default;
        (RigidBody upper, RigidBody fore, _) = Arm(default);
        Step();
        fore.Simulated = false;
        upper.Rotation = 730;
        fore.Transform.SetPose(upper.Transform.PointToWorld(new(0, -1)), 20);
        fore.Simulated = true;
        Step(3);
        Assert.InRange(MathF.Abs(fore.AngularVelocity), 0, 50);
        Near(upper.Transform.PointToWorld(new(0, -0.5f)), fore.Transform.PointToWorld(new(0, 0.5f)), 0.02f);
    }

    sealed class Listener : Component
    {
        public readonly List<Joint> Broken = [];
        protected internal override void JointBroke(Joint joint)
        {
            Broken.Add(joint);
            joint.Remove();
        }
    }

    [Fact]
    public void A_rope_breaks_above_its_force_and_only_that_is_told()
    {
        RigidBody held = Crate(new(0, 5)), torn = Crate(new(5, 5)), released = Crate(new(10, 5));
        List<Listener> listeners = [];
        foreach (RigidBody crate in (RigidBody[])[held, torn, released])
        {
            listeners.Add(crate.Owner.Add<Listener>());
            FixedJoint rope = crate.Owner.Add<FixedJoint>();
            rope.BreakForce = 100;
            crate.Mass = crate == torn ? 10 : 2;
        }
        listeners[1].Active = false;
        Step(10);
        released.Get<FixedJoint>()!.Remove();
        Step(20);
        Assert.Equal([0, 1, 0], listeners.Select(static l => l.Broken.Count));
        Assert.Null(torn.Get<FixedJoint>());
        Near(new(0, 5), held.Position);
        Assert.True(torn.Position.Y < 4 && released.Position.Y < 4);
    }

    [Fact]
    public void Whatever_tears_a_thing_off_loses_no_more_than_the_thing_gets()
    {
        PhysicsWorld.Gravity = default;
        RigidBody thrown = Crate(new(0, 5)), torn = Crate(new(3, 5)), behind = Crate(new(4.05f, 5));
        foreach (RigidBody crate in (RigidBody[])[torn, behind]) crate.Owner.Add<FixedJoint>().BreakForce = 1000;
        (thrown.Mass, thrown.Velocity) = (3, new(20, 0));
        Step(20);
        Assert.Empty(Find.All<FixedJoint>());
        Assert.InRange(3 * thrown.Velocity.X + torn.Velocity.X + behind.Velocity.X, 58, 61);
    }

    [Fact]
    public void A_joint_rests_while_one_side_is_not_simulated_and_ends_with_a_removed_body()
    {
        RigidBody anchor = Crate(new(0, 5)), load = Crate(new(0, 4));
        anchor.Constraints = BodyConstraints.FreezeAll;
        FixedJoint joint = load.Owner.Add<FixedJoint>();
        joint.ConnectedBody = anchor;
        Step(10);
        Near(new(0, 4), load.Position);
        anchor.Simulated = false;
        Step(10);
        Assert.True(load.Position.Y < 3.8f);
        anchor.Simulated = true;
        Step(60);
        Near(new(0, 4), load.Position, 0.02f);
        anchor.Owner.RemoveNow();
        Step(20);
        Assert.True(load.Position.Y < 3);
    }

    [Fact]
    public void A_copied_figure_keeps_its_joints_to_its_own_limbs()
    {
        (RigidBody upper, RigidBody fore, _) = Arm(default);
        Step();
        fore.AddTorque(100);
        Step(20);
        SceneObject copy = upper.Transform.Parent!.Owner.Copy();
        copy.Transform.Position = new(10, 0);
        RigidBody[] limbs = copy.GetAllInChildren<RigidBody>();
        Assert.Same(limbs[0], limbs[1].Get<HingeJoint>()!.ConnectedBody);
        Step(200);
        Near(limbs[0].Transform.PointToWorld(new(0, -0.5f)), limbs[1].Transform.PointToWorld(new(0, 0.5f)), 0.02f);
        Assert.Equal(0, limbs[1].Rotation, 3f);
    }
}
