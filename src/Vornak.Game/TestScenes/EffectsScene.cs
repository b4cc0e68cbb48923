/*
 * Collects the particle templates once when created and builds a shelf under each row of the grid.
 * After that a timer clears the last round and starts all of them anew, each in the cell that its
 * index in the list gives it.
 */
namespace Vornak;

/// <summary>All effects made of particles, side by side, again and again. They fall on shelves.</summary>
sealed class EffectsScene : Component
{
    const int Columns = 9;
    const float Every = 2.5f;
    static readonly Vector2 cell = new(2.5f, 2.4f);

    readonly List<SceneObject> running = [];
    readonly List<string> names = [];
    float untilNext;

    public static void Build(Scene _)
    {
        Camera camera = new SceneObject("camera") { Transform = { LocalZ = -4 } }.Add<Camera>();
        camera.Background = new(0.16f, 0.18f, 0.22f);
        camera.Owner.Add<PostEffects>();
        GlobalLight light = new SceneObject("light").Add<GlobalLight>();
        light.Intensity = 0.7f;
        new SceneObject("resources").Add<ResourceManager>();
        new SceneObject("effects").Add<EffectsScene>();
    }

    protected override void Created()
    {
        // Only templates with a particle system on their root count; one that has it just in a
        // child is left out.
        foreach (string path in Resources.PathsOf<Template>("Spawnables"))
            if (Template.Named(path).Get<ParticleSystem>() != null) names.Add(path);
        // Needs the finished list of names. A last row that is not full gets a shelf too: 20 names
        // make three.
        for (int row = 0; row * Columns < names.Count; row++)
        {
            SceneObject shelf = new("shelf") { Layer = Layers.Ground, Transform = { Position = new(0, Place(row * Columns).Y - 0.9f) } };
            shelf.Add<BoxCollider>().Size = new(24, 0.1f);
            SpriteRenderer picture = shelf.Add<SpriteRenderer>();
            (picture.Sprite, picture.Tiled, picture.Size) = (Resources.Load<Sprite>("world/platform"), true, new(24, 0.1f));
        }
    }

    protected override void Frame()
    {
        // The timer starts at zero, so the first round begins in the first frame.
        untilNext -= Time.Delta;
        if (untilNext > 0) return;
        untilNext = Every;
        foreach (SceneObject effect in running) effect.Remove();
        running.Clear();
        for (int i = 0; i < names.Count; i++)
        {
            SceneObject effect = Template.Named(names[i]).Create(Place(i));
            // Systems that play at the start need no call. The others are started one by one
            // without their children, because this loop comes to the children itself.
            foreach (ParticleSystem system in effect.GetAllInChildren<ParticleSystem>())
                if (!system.PlayAtStart) system.Play(withChildren: false);
            running.Add(effect);
        }
    }

    /// <summary>
    /// Columns are centred on x = 0 and rows go down from y = 5. The integer division gives the
    /// row: index 0 lands at (-10, 5), index 9 at (-10, 2.6).
    /// </summary>
    static Vector2 Place(int i) => new((i % Columns - (Columns - 1) / 2f) * cell.X, 5 - i / Columns * cell.Y);
}
