/*
 * Opens each scene named in TestScenes.Names and fails on an error logged from then on; collecting
 * starts first, so loading counts too.
 */
using Vornak.Engine.Platform;

namespace Vornak.Tests.Game;

public sealed class FirstSceneTests
{
    public static TheoryData<string> Scenes => [.. TestScenes.Names];

    [Theory, MemberData(nameof(Scenes))]
    public void A_launch_may_begin_with_any_scene(string scene)
    {
        using Complaints errors = new(LogKind.Error);
        Assert.True(TestScenes.TryOpen(scene));
        Played.Run(3);
        Assert.Empty(errors);
    }
}
