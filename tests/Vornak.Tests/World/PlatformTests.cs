/*
 * Checks that the platform template lets a jumping body through from below and carries bodies and
 * crates on top. xUnit builds the class anew for each test, so each has its own world. Ground is
 * laid first, then the platform, and heights are compared after simulated seconds.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Scenes;
using Vornak.Tests.Body;

namespace Vornak.Tests.World;

public sealed class PlatformTests
{
    readonly BodyWorld world = new();

    [Fact]
    public void A_body_jumps_up_through_a_platform_and_lands_on_it_standing_or_fallen()
    {
        world.Ground();
        Template.Named("Building/Platform").Create(new Vector2(0, 1.85f));
        BodyScript body = world.StandingBody();
        body.Jump();
        world.Run(1.5f);
        // On bare ground a body's position is near 1, so about 3 means that it stands on the
        // platform.
        Assert.InRange(body.Transform.Position.Y, 2.9f, 3.1f);
        Assert.True(body.grounded);
        body.shockTime = 2;
        body.EnterHalfControl();
        world.Run(1.5f);
        foreach (LimbScript limb in body.limbs) Assert.InRange(limb.Transform.Position.Y, 2, 4);
        Assert.InRange(world.Until(() => body.controlState == RagdollState.FullControl, 5), 0, 3);
    }

    [Theory]
    [InlineData(12, 2.59f)]
    [InlineData(0.5f, 0.5f)]
    public void Crates_lie_on_a_platform_or_below_it(float from, float to)
    {
        world.Ground();
        Template.Named("Building/Platform").Create(new Vector2(0, 1.85f));
        SceneObject crate = Template.Named("Building/MetalCrate").Create(new Vector2(0.4f, from));
        world.Run(3);
        // The crate dropped from 12 must end between 2.67 and 2.71, the one begun below between
        // 0.58 and 0.62.
        Assert.Equal(to + 0.1f, crate.Transform.Position.Y, 0.02f);
    }

    [Fact]
    public void A_platform_in_the_floor_opens_no_hole()
    {
        world.Ground();
        Template.Named("Building/Platform").Create(new Vector2(0, 0.1f));
        BodyScript body = world.StandingBody();
        world.Run(1);
        Assert.InRange(body.Transform.Position.Y, 0.8f, 1.4f);
    }
}
