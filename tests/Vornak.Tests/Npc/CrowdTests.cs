using Vornak.Body;
using Vornak.Engine.Scenes;

namespace Vornak.Tests.Npc;

public sealed class CrowdTests
{
    [Fact]
    public void A_fight_leaves_no_garbage()
    {
        Chance.Seed(1);
        CrowdScene.Open(20);
        for (int i = 0; i < 5000; i++) CrowdScene.Fight();
        int dirty = 0;
        for (int i = 0; i < 1000; i++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            CrowdScene.Fight();
            if (GC.GetAllocatedBytesForCurrentThread() != before) dirty++;
        }
        // Now and then more happens at once than ever before, and a list grows. One object for each fall would be more.
        Assert.InRange(dirty, 0, 15);
    }

    [Fact]
    public void Whoever_walks_over_the_fallen_does_not_sink_into_the_ground()
    {
        Chance.Seed(1);
        CrowdScene.Open(24);
        List<BodyScript> fighters = [.. Find.All<BodyScript>()];
        for (int i = 0; i < 1500; i++)
        {
            CrowdScene.Fight();
            Assert.All(fighters, static body => Assert.True(body.limbsTransform.LocalPosition.Y > -0.8f, $"{body.limbsTransform.LocalPosition}"));
        }
    }
}
