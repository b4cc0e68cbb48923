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
        PhysicsWorld.Gravity = new(0, -25);
        Time.Scale = 1;
        Step(1);
    }

    protected static void Step(int times = 1)
    {
        for (int i = 0; i < times; i++) Loop.RunFrame(Time.StepLength);
    }

    protected static BoxCollider Ground(Vector2 centre, Vector2 size, float angle = 0, int layer = Layers.Ground)
    {
        SceneObject ground = new("ground") { Layer = layer };
        ground.Transform.SetPose(centre, angle);
        BoxCollider box = ground.Add<BoxCollider>();
        box.Size = size;
        box.Friction = 0.6f;
        return box;
    }

    protected static RigidBody Crate(Vector2 centre, float size = 1, int layer = Layers.Ground)
    {
        SceneObject crate = new("crate") { Layer = layer };
        crate.Transform.Position = centre;
        crate.Add<BoxCollider>().Size = new(size);
        return crate.Add<RigidBody>();
    }
}
