/*
 * Measures two costs of the scene system: a frame with many objects, and the making of an object
 * tree from a JSON template. The first part fills a scene, warms it up and then takes time and
 * allocated bytes per frame. The second writes a template to a temporary folder, points the
 * resources there for the duration, and puts the old folder back at the end.
 */
using System.Diagnostics;
using System.Numerics;
using System.Text;
using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;

namespace Vornak.Bench;

/// <summary>A scene of 5,000 objects, and a body of 60 objects made from its template in the middle of play.</summary>
public static class SceneBench
{
    const int Objects = 5000, Frames = 500, Copies = 20;

    public sealed class Turning : Component
    {
        protected internal override void Frame() => Transform.LocalAngle += 1;
    }

    /// <summary>
    /// The template text in Body names this type and its fields, so a change of name here needs the
    /// same change there.
    /// </summary>
    public sealed class Limb : Component
    {
        public float health = 50, strength = 1;
        public Limb? parent;
        public List<Limb> neighbours = [];
        public Vector2 offset;
    }

    public static void Run()
    {
        Scene();
        Template();
    }

    static void Scene()
    {
        SceneList.Open("Bench", static _ =>
        {
            // Each round makes a parent and four children, five objects, so 1,000 rounds give the
            // 5,000. The parent turns, and its children's places in the world turn with it.
            for (int i = 0; i < Objects / 5; i++)
            {
                SceneObject parent = new("Thing");
                parent.Add<Turning>();
                for (int n = 0; n < 4; n++) new SceneObject("Part", parent.Transform).Add<SpriteRenderer>();
            }
        });
        for (int i = 0; i < Frames; i++) Loop.RunFrame(1 / 60f);
        // Counts what this thread allocates; other threads are not in the figure.
        long before = GC.GetAllocatedBytesForCurrentThread();
        Stopwatch watch = Stopwatch.StartNew();
        for (int i = 0; i < Frames; i++) Loop.RunFrame(1 / 60f);
        double milliseconds = watch.Elapsed.TotalMilliseconds / Frames;
        long allocated = (GC.GetAllocatedBytesForCurrentThread() - before) / Frames;
        Console.WriteLine($"{Objects} objects, {Objects / 5} of them turning: {milliseconds:F2} ms and {allocated} bytes a frame");
    }

    static void Template()
    {
        string folder = Directory.CreateTempSubdirectory().FullName;
        Directory.CreateDirectory(Path.Combine(folder, "templates"));
        File.WriteAllText(Path.Combine(folder, "templates", "Body.json"), Body());
        (string before, Resources.Folder) = (Resources.Folder, folder);
        // Follows each change of the folder, here and at the end, so that nothing loaded from the
        // former one stays in use.
        Resources.Forget();
        Stopwatch watch = Stopwatch.StartNew();
        // The full name is needed because the method Template of this class hides the type in an
        // expression. Loading is within the first time, together with the first copy.
        Template body = Vornak.Engine.Scenes.Template.Named("Body");
        body.Create(Vector2.Zero);
        double first = watch.Elapsed.TotalMilliseconds;
        SceneObject[] made = new SceneObject[Copies];
        double later = 0, bytes = 0;
        // Each round overwrites later and bytes, so the figures shown are those of the last round,
        // when the code has long been warm.
        for (int round = 0; round < 100; round++)
        {
            long allocated = GC.GetAllocatedBytesForCurrentThread();
            watch.Restart();
            for (int i = 0; i < Copies; i++) made[i] = body.Create(new Vector2(i, 0));
            later = watch.Elapsed.TotalMilliseconds / Copies;
            bytes = (GC.GetAllocatedBytesForCurrentThread() - allocated) / (double)Copies;
            // Time and bytes are already taken, so clearing away the copies costs the result
            // nothing. The frame then runs before the next round.
            foreach (SceneObject copy in made) copy.Remove();
            Loop.RunFrame(0.02f);
        }
        Console.WriteLine($"A body of 60 objects: {first:F1} ms the first time, then {later:F3} ms and {bytes / 1024:F0} KB");
        Resources.Folder = before;
        Resources.Forget();
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>
    /// Builds 59 children which, with the root, make 60 objects. Limb references are paths from the
    /// child, such as "../0" for its first sibling. A comma follows the last child too, so the
    /// reader has to accept trailing commas.
    /// </summary>
    static string Body()
    {
        StringBuilder text = new("""{ "children": [""");
        for (int i = 0; i < 59; i++)
            text.Append($$"""
                { "name": "{{i}}", "position": [{{i}}, 1], "components": [
                  { "type": "Limb", "health": {{i}}, "parent": "../0", "neighbours": ["../1", "../2"], "offset": [1, 2] },
                  { "type": "SpriteRenderer", "order": {{i}} }, { "type": "RigidBody", "mass": 2 }, { "type": "BoxCollider", "size": [1, 2] }] },
                """);
        return text.Append("] }").ToString();
    }
}
