/*
 * Kills 32 bodies in a known order and checks that Corpses.MakeRoom removes just one out of view
 * and the oldest.
 */
using Vornak.Body;
using Vornak.Engine.Scenes;
using Vornak.Npc;
using Vornak.Tests.Body;

namespace Vornak.Tests.Npc;

public sealed class CorpsesTests
{
    [Fact]
    public void Room_is_made_out_of_view_first_and_then_among_the_oldest()
    {
        BodyWorld world = new();
        world.Ground();
        world.Body().isPlayer = true;
        BodyScript living = world.Body(90);
        // Number 20 lies far off at 60, the others between 0 and 9.
        BodyScript[] dead = [.. Enumerable.Range(0, 32).Select(i => world.Body(i == 20 ? 60 : i % 10))];
        foreach (BodyScript body in dead) body.Death();
        Corpses.MakeRoom();
        world.Run(0.1f);
        Assert.Equal([dead[0], dead[20]], dead.Where(static body => body.IsRemoved));
        Assert.False(living.IsRemoved);
        // With 30 dead left, another call takes nobody.
        Corpses.MakeRoom();
        world.Run(0.1f);
        Assert.Equal(30, dead.Count(static body => !body.IsRemoved));
    }
}
