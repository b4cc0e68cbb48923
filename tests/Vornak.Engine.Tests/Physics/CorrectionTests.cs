using System.Numerics;
using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Tests.Physics;

/// <summary>Things that somebody else moves too.</summary>
public class CorrectionTests : PhysicsTest
{
    [Fact]
    public void A_corrected_thing_is_there_at_once_and_seen_gliding()
    {
        Ground(new(0, -1), new(20, 2));
        RigidBody crate = Crate(new(0, 0.5f));
        Step(100);
        crate.GlideTo(new(2, 0.5f), 0);
        crate.Sleep();
        float shown = 0;
        for (int i = 0; i < 20; i++)
        {
            Step();
            Assert.Equal(2, crate.Position.X, 0.01f);
            Assert.InRange(crate.Transform.Position.X, shown + 0.01f, shown + 0.3f);
            shown = crate.Transform.Position.X;
        }
        Step(80);
        Near(crate.Position, crate.Transform.Position);
    }

    [Fact]
    public void A_thing_can_be_shown_elsewhere_in_one_picture()
    {
        RigidBody crate = Crate(default);
        crate.Constraints = BodyConstraints.FreezeAll;
        void Show() => crate.ShowThere(new(2, 3), 45);
        Camera.WillDraw += Show;
        Step();
        Camera.WillDraw -= Show;
        Assert.Equal((new Vector2(2, 3), Vector2.Zero), (crate.Transform.Position, crate.Position));
        Loop.RunFrame(Time.StepLength / 10);
        Assert.Equal((Vector2.Zero, 0), (crate.Transform.Position, crate.Transform.Angle));
    }

    [Fact]
    public void Marked_things_let_pass_what_passes_their_mark()
    {
        Collider ground = Ground(new(0, -1), new(20, 2));
        RigidBody lower = Crate(new(0, 0.5f)), upper = Crate(new(0, 1.5f));
        Step(50);
        List<RigidBody> touching = [];
        lower.GetTouching(touching);
        Assert.Equal([upper], touching);
        (lower.Get<Collider>()!.Marks, upper.Get<Collider>()!.Passes) = (2, 3);
        Step(100);
        Assert.Equal(0.5f, upper.Position.Y, 0.01f);
        ground.Marks = 1;
        Step(50);
        Assert.True(upper.Position.Y < -1);
        Assert.Equal(0.5f, lower.Position.Y, 0.01f);
    }
}
