/*
 * Plays the prepared physics scene without a window and checks how it ends, and that a second run
 * ends alike. Run advances one physics step per frame, so the outcome does not depend on real
 * time.
 */
using System.Numerics;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;

namespace Vornak.Tests.Physics;

public class PhysicsSceneTests
{
    static void Run(float seconds)
    {
        for (int i = 0; i < seconds / Time.StepLength; i++) Loop.RunFrame(Time.StepLength);
    }

    [Fact]
    public void Ragdolls_come_to_rest_whole_on_tiles_slope_and_in_water_while_the_heavy_weight_tears_its_rope()
    {
        Assert.True(TestScenes.TryOpen("physics"));
        Run(1);
        RigidBody[] crates = [.. Find.All<RigidBody>().Where(static b => b.Owner.Name == "crate")];
        // The last two crates are the weights: after a second one still hangs on its joint and the
        // other has lost it.
        Assert.Equal([true, false], crates[^2..].Select(static b => b.Get<HingeJoint>() != null));
        Run(11);
        Assert.All(Find.All<HingeJoint>(), static joint =>
        {
            // The connected anchor is local to the other body, or a point in the world if there is
            // none. Both ends must meet within 0.02.
            Vector2 other = joint.ConnectedBody is { } body ? body.Transform.PointToWorld(joint.ConnectedAnchor) : joint.ConnectedAnchor;
            Assert.InRange(Vector2.Distance(joint.Transform.PointToWorld(joint.Anchor), other), 0, 0.02f);
        });
        Assert.All(Find.All<RigidBody>().Where(static b => b.Owner.Layer == Layers.Entity), static limb =>
        {
            Assert.False(limb.IsAwake);
            Assert.Null(PhysicsWorld.OverlapPoint(limb.CentreOfMass, Layers.Mask(Layers.Ground)));
        });
        // The belt has carried three crates into the pool, where they float half out.
        Assert.All(crates[..3], static crate => Assert.InRange(crate.Position.Y, -2.8f, -2.2f));
    }

    [Fact]
    public void The_scene_plays_out_the_same_each_time()
    {
        Vector2[][] ends = new Vector2[2][];
        for (int time = 0; time < 2; time++)
        {
            TestScenes.TryOpen("physics");
            Run(4);
            ends[time] = [.. Find.All<RigidBody>().Select(static b => b.Position)];
        }
        // Compared without tolerance, so the slightest drift fails.
        Assert.Equal(ends[0], ends[1]);
    }
}
