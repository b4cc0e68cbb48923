using System.Numerics;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Tests.Physics;

/// <summary>An empty world for each test, and the things it is filled with.</summary>
public abstract class PhysicsTest
{
    protected PhysicsTest()
    {
        SceneList.Open("test", static _ => { });
        Step();
    }

    protected static void Step(int times = 1)
    {
        for (int i = 0; i < times; i++) Loop.RunFrame(Time.StepLength);
    }

    protected static BoxCollider Ground(Vector2 centre, Vector2 size, float angle = 0)
    {
        SceneObject ground = new("ground") { Layer = Layers.Ground };
        ground.Transform.SetPose(centre, angle);
        BoxCollider box = ground.Add<BoxCollider>();
        (box.Size, box.Friction) = (size, 0.6f);
        return box;
    }

    protected static BoxCollider Zone(Vector2 centre, Vector2 size)
    {
        BoxCollider zone = Ground(centre, size);
        (zone.Owner.Name, zone.Owner.Layer, zone.IsTrigger) = ("zone", Layers.Zone, true);
        return zone;
    }

    protected static RigidBody Crate(Vector2 centre, float size = 1)
    {
        SceneObject crate = new("crate") { Layer = Layers.Ground, Transform = { Position = centre } };
        crate.Add<BoxCollider>().Size = new(size);
        return crate.Add<RigidBody>();
    }

    /// <summary>The standing box of a figure: round at the corners, never tips over.</summary>
    protected static RigidBody Figure(Vector2 centre)
    {
        SceneObject figure = new("figure") { Transform = { Position = centre } };
        BoxCollider box = figure.Add<BoxCollider>();
        (box.Size, box.EdgeRadius, box.Friction) = (new(0.4f, 1.7f), 0.05f, 0.08f);
        RigidBody body = figure.Add<RigidBody>();
        (body.Mass, body.Constraints) = (9, BodyConstraints.FreezeRotation);
        return body;
    }

    protected static void Near(Vector2 expected, Vector2 actual, float tolerance = 0.01f) =>
        Assert.True(Vector2.Distance(expected, actual) <= tolerance, $"expected {expected}, was {actual}");
}
