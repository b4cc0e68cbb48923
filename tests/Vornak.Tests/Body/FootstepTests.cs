using Vornak.Body;
using Vornak.Core;

namespace Vornak.Tests.Body;

public class FootstepTests
{
    [Fact]
    public void Each_foot_of_a_runner_is_heard()
    {
        BodyWorld world = new();
        world.Ground();
        BodyScript body = world.StandingBody();
        int steps = 0;
        BodyHooks.StepSound.Attach(0, end: (ref BodyCall _, bool _) => steps++);
        body.CurrentState = EntityState.MoveRight;
        world.Run(2);
        BodyHooks.StepSound.Detach(0);
        // A stride of two steps covers 2.8 units at 7 units a second.
        Assert.InRange(steps, 8, 11);
    }
}
