/*
 * Checks how a transform turns local position, angle, scale and depth into world values and back,
 * on small trees of scene objects built without a running game. New makes each object, as a root
 * or below a parent, and Near compares points with a small tolerance. The later tests change
 * parents, and then mix moves by a simulation with moves by code. Within a test each step starts
 * from the pose the last one left, so the order of the lines matters.
 */
using System.Numerics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Tests.Scenes;

public sealed class TransformTests
{
    static Transform New(Transform? parent = null) => (parent == null ? new SceneObject("o") : new SceneObject("o", parent)).Transform;

    static void Near(Vector2 expected, Vector2 actual) =>
        Assert.True((expected - actual).Length() < 1e-4f, $"{actual} instead of {expected}");

    [Fact]
    public void Below_a_mirrored_parent_angles_run_backwards_and_axes_stay_unflipped()
    {
        Transform body = New(), limb = New(body), finger = New(limb);
        body.LocalScale = new(-1, 1);
        body.Position = new(10, 0);
        // The body mirrors x about 10, so local (2, 1) lands at (10 - 2, 1) = (8, 1), and the
        // local 30 degrees read as 360 - 30 = 330 in the world.
        limb.SetLocalPose(new(2, 1), 30);
        finger.LocalPosition = new(1, 0);

        Assert.Equal(330, limb.Angle);
        Near(Angles.Direction(330), limb.Right);
        Near(new(8, 1), limb.Position);
        // The picture points the other way than the axis.
        Near(new Vector2(8, 1) + Angles.Direction(150), finger.Position);
        Near(finger.Position, limb.PointToWorld(new(1, 0)));
        Near(new(1, 0), limb.PointToLocal(finger.Position));
        Assert.Equal(new Vector2(-1, 1), finger.WorldScale);

        // A world angle written below a mirrored parent is stored with its sign turned, so 10
        // becomes -10 locally.
        limb.Angle = 10;
        Assert.Equal(10, limb.Angle, 1e-4);
        Assert.Equal(-10, limb.LocalAngle, 1e-4);

        // Turned over in both directions, it is only upside down.
        body.LocalScale = new(-1, -1);
        limb.LocalAngle = 30;
        Assert.Equal(30, limb.Angle, 1e-4);
    }

    [Fact]
    public void Written_values_read_back_bit_for_bit()
    {
        Transform parent = New(), child = New(parent);
        foreach (float value in (float[])[0.1f, -7.3333f, 1234.567f, 1e-7f, 359.99997f])
        {
            Vector2 place = new(value, value / 3);
            child.LocalPosition = place;
            child.LocalAngle = value;
            // Exact equality, without Near: a stored value must not pass through a conversion that
            // rounds it.
            Assert.Equal((place, value), (child.LocalPosition, child.LocalAngle));
            child.Position = place;
            parent.LocalZ = value;
            Assert.Equal((place, place, value), (child.Position, child.LocalPosition, child.Z));
        }
        // World angles are read within a full turn, so -90 comes back as 270, while a local angle
        // such as -7.3333 stays as written.
        child.Angle = -90;
        Assert.Equal(270, child.Angle);
    }

    [Fact]
    public void A_new_parent_keeps_the_place_in_the_world_or_the_local_values()
    {
        Transform parent = New(), child = New(), other = New(parent);
        parent.SetPose(new(3, 4), 90);
        parent.LocalScale = new(-2, 2);
        child.SetPose(new(1, 1), 20);
        child.Parent = parent;
        Near(new(1, 1), child.Position);
        Assert.Equal(20, child.Angle, 1e-3);
        Near(Vector2.One, child.WorldScale);
        Assert.Equal([other, child], [parent.Child(0), parent.Child(1)]);

        child.SetParent(null);
        Near(new(1, 1), child.Position);
        Assert.Equal(20, child.Angle, 1e-3);
        // As a root the child had the local position (1, 1), and with keepWorld off that value
        // stays and is now read in the parent's space.
        child.SetParent(parent, keepWorld: false);
        Near(new(1, 1), child.LocalPosition);
        child.SiblingIndex = 0;
        Assert.Same(child, parent.Child(0));
        // The child hangs below the parent at this point, so this would close a circle.
        Assert.Throws<InvalidOperationException>(() => parent.SetParent(child));
    }

    sealed class Simulated : ITransformWatcher
    {
        public int Teleports;
        public void MovedByCode(Transform moved) => Teleports++;
    }

    [Fact]
    public void A_simulated_body_owns_its_place_until_code_moves_its_parents()
    {
        Transform body = New(), limb = New(body), hat = New(limb), picture = New(body);
        Simulated simulation = new(), root = new();
        limb.LocalPosition = new(1, 0);
        hat.LocalPosition = new(0, 1);
        picture.LocalPosition = new(0, -1);
        limb.Watch(simulation, simulated: true);
        body.Watch(root, simulated: true);

        // Moved by the simulation, the parent takes along only what has no body.
        body.MoveBySimulation(new(5, 0), 0);
        Near(new(1, 0), limb.Position);
        Near(new(5, -1), picture.Position);
        // The limb stays at (1, 0) while its parent goes to (5, 0), so its local position has to
        // become 1 - 5 = -4.
        Near(new(-4, 0), limb.LocalPosition);
        limb.MoveBySimulation(new(2, 2), 90);
        // The hat has no watcher and follows: its (0, 1), turned by 90 degrees, is (-1, 0), added
        // to (2, 2).
        Near(new(1, 2), hat.Position);
        Assert.Equal((0, 0), (root.Teleports, simulation.Teleports));

        // Moved by code, all go, and the simulation is told.
        body.Position = new(6, 0);
        Near(new(3, 2), limb.Position);
        Near(new(2, 2), hat.Position);
        Assert.Equal((1, 1), (root.Teleports, simulation.Teleports));

        // Turning the body around mirrors the limbs about it.
        body.LocalScale = new(-1, 1);
        // The body stands at x = 6, so the limb goes from 3 to 9 and the hat from 2 to 10.
        Near(new(9, 2), limb.Position);
        Near(new(10, 2), hat.Position);
    }
}
