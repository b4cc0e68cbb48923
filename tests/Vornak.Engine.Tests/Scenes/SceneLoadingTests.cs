/*
 * Tests how SceneList.Load replaces one scene with another, at once or in the background. The
 * constructor writes a scene, a second one that extends it, and a template whose reference leads
 * nowhere. Mark components and the Loaded event write to one static list, which gives the order of
 * removal, creation, loading, starting and frames.
 */
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Tests.Scenes;

public sealed class SceneLoadingTests : IDisposable
{
    static readonly List<string> calls = [];
    readonly ContentFixture content = new();

    public SceneLoadingTests()
    {
        calls.Clear();
        SceneList.Loaded += Tell;
        // Played names the folder in "needs", so loading it reads this template and brings the one
        // expected warning. No Spark is created, so it is missing from the calls.
        content.Write("templates/Spawnables/Spark.json", """{ "components": [{ "type": "Mark", "other": "Missing" }] }""");
        content.Write("scenes/Played.json", """
            { "needs": ["Spawnables"],
              "children": [
                { "name": "Player", "tag": "Player", "components": [{ "type": "Mark", "other": "/Camera/Eye" }] },
                { "name": "Camera", "z": -4, "children": [{ "name": "Eye", "components": [{ "type": "Mark" }] }] }
              ] }
            """);
        content.Write("scenes/Mission.json", """
            { "extends": "Played",
              "children": [{ "name": "Camera", "position": [3, 0] }, { "name": "Goal", "components": [{ "type": "Mark", "other": "/Player" }] }] }
            """);
    }

    static void Tell(Scene scene) => calls.Add("loaded " + scene.Name);

    public void Dispose()
    {
        // The event is static, so a handler left behind would make later tests hear "loaded" more
        // than once.
        SceneList.Loaded -= Tell;
        content.Dispose();
    }

    public class Mark : Component
    {
        public Mark? other;
        protected internal override void Created() => calls.Add($"{Owner.Name} sees {other?.Owner.Name}");
        protected internal override void Started() => calls.Add($"{Owner.Name} starts");
        protected internal override void Frame() => calls.Add($"{Owner.Name} frame");
        protected internal override void Removed() => calls.Add($"{Owner.Name} gone");
    }

    [Fact]
    public void A_scene_takes_over_between_two_frames()
    {
        SceneObject old = new("Old"), kept = new("Kept");
        old.Add<Mark>();
        kept.Add<Mark>();
        kept.Keep();
        // Keeping an object twice must do no more than keeping it once; "Kept frame" appears a
        // single time.
        kept.Keep();
        Loop.RunFrame(0.02f);
        Scene before = SceneList.Current;
        calls.Clear();

        // The name is found regardless of case. Load only puts the change on order, and the old
        // scene stays until the next frame.
        SceneLoad load = SceneList.Load("mission");
        Assert.False(load.IsDone);
        Assert.True(old != null);
        Loop.RunFrame(0.02f);

        // The old scene goes first. References are in place before Created runs, so Player sees
        // Eye although Eye is created after it. Kept has started earlier and has only its frame.
        Assert.Equal([
            "Old gone", "Player sees Eye", "Eye sees ", "Goal sees Player", "loaded Mission",
            "Player starts", "Eye starts", "Goal starts", "Kept frame", "Player frame", "Eye frame", "Goal frame",
        ], calls);
        Assert.Equal(["templates/Spawnables/Spark.json:1: Mark.other: there is no object 'Missing'"], content.Reports);
        Assert.True(load.IsDone && old == null && kept != null && before.Handle != SceneList.Current.Handle);
        Assert.Equal(["Player", "Camera", "Goal"], SceneList.Current.Roots.Select(o => o.Name));
        Assert.Equal((3, -4), (Find.Named("Camera")!.Transform.Position.X, Find.Named("Eye")!.Transform.Z));
        Assert.Same(Find.Named("Player"), Find.WithTag("Player"));
        // A kept object outlives a change of scene, so it is removed by hand.
        kept!.RemoveNow();
    }

    [Fact]
    public void In_the_background_the_old_scene_goes_on_meanwhile()
    {
        // With no share of the frame to spend, loading advances in small portions, and forty
        // objects must take more than one frame.
        SceneLoad.ShareOfFrame = 0;
        string many = string.Join(",", Enumerable.Range(0, 40).Select(static i => $$"""{ "name": "o{{i}}", "components": [{ "type": "Mark" }] }"""));
        content.Write("scenes/Big.json", $$"""{ "children": [{{many}}] }""");
        SceneObject old = new("Old");
        SceneLoad load = SceneList.Load("Big", inBackground: true);
        List<float> progress = [];
        // The limit turns a load that never finishes into a failed test instead of an endless
        // loop.
        while (!load.IsDone && progress.Count < 1000)
        {
            Assert.True(old != null);
            Loop.RunFrame(0.02f);
            progress.Add(load.Progress);
        }
        Assert.True(old == null && progress.Count > 1);
        // Sorting must change nothing, which means that progress never goes back.
        Assert.Equal(progress.Order(), progress);
        Assert.Equal(1, progress[^1]);

        // The last word counts, and an unknown name changes nothing.
        SceneLoad first = SceneList.Load("Played", inBackground: true);
        Assert.Throws<InvalidOperationException>(() => SceneList.Load("Nowhere"));
        Assert.False(first.IsDone);
        SceneList.Load("Mission");
        // The newer load replaces the waiting one, which counts as done without its scene having
        // been shown.
        Assert.True(first.IsDone);
        Loop.RunFrame(0.02f);
        Assert.Equal("Mission", SceneList.Current.Name);
    }
}
