/*
 * Checks that running sets off a step sound for each footfall, counted through a hook, and that
 * the tile underfoot decides which clip is played.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Core;
using Vornak.Engine.Audio;
using Vornak.Engine.Scenes;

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
        BodyHooks.StepSound.Attach(0, end: (ref _, _, ref _) => steps++);
        body.CurrentState = EntityState.MoveRight;
        world.Run(2);
        // The hook is static and would go on counting in other tests, so it is removed before an
        // assertion can fail.
        BodyHooks.StepSound.Detach(0);
        // A stride of two steps covers 2.8 units at 7 units a second.
        Assert.InRange(steps, 8, 11);
    }

    [Theory]
    [InlineData("WhiteTile", "stepConcrete")]
    [InlineData("MetalTile", "stepMetal")]
    [InlineData("WoodTile", "stepWood")]
    [InlineData("IceTile", "stepIce")]
    public void Each_ground_sounds_its_own_way(string tile, string sound)
    {
        BodyWorld world = new();
        // The tile takes the place of world.Ground, so its material is the one underfoot.
        Template.Named("Building/" + tile).Create(new Vector2(0, -1));
        world.StandingBody().DoStepSound();
        Assert.Contains(Find.All<AudioSource>(), source => source.Clip!.Name.StartsWith(sound));
    }
}
