/*
 * Puts one body of each species on two floors under a fixed camera. Build sets up managers, light
 * and camera before it adds the component, since bodies ask for the managers. Created fills the
 * list of bodies, and Frame goes through it to turn their looks and pass on the keys.
 */
namespace Vornak;

/// <summary>All species side by side, armed, looking at the pointer. R knocks them down, K kills them.</summary>
sealed class SpeciesScene : Component
{
    const int InARow = 6;

    readonly List<BodyScript> bodies = [];

    public static void Build(Scene _)
    {
        TestScenes.AddManagers();
        new SceneObject("Light").Add<GlobalLight>().Intensity = 0.9f;
        Camera camera = new SceneObject("Camera") { Transform = { LocalZ = -4 } }.Add<Camera>();
        camera.ViewHeight = 4.6f;
        camera.Background = new(0.23f, 0.26f, 0.31f);
        new SceneObject("Species").Add<SpeciesScene>();
    }

    protected override void Created()
    {
        IReadOnlyList<Template> species = FightScene.Species;
        for (int i = 0; i < species.Count; i++)
        {
            // Columns are centred on 0: the first stands at (0 - 2.5) * 2.6 = -6.5, the sixth at
            // 6.5. Indices from 6 on share the lower row, so there is room for twelve.
            Vector2 place = new((i % InARow - (InARow - 1) / 2f) * 2.6f, i < InARow ? 1.4f : -2.8f);
            if (i % InARow == 0) AddFloor(place.Y - 0.95f);
            bodies.Add(TestScenes.AddBody(place, species[i].Name));
            // Nobody hides here.
            bodies[i].Get<CarverCamo>()?.Active = false;
        }
    }

    static void AddFloor(float top)
    {
        // Half the thickness of 0.5 below top, so that the surface lies at top.
        SceneObject floor = new("Floor") { Layer = Layers.Ground, Transform = { Position = new(0, top - 0.25f) } };
        floor.Add<BoxCollider>().Size = new(17, 0.5f);
        SpriteRenderer picture = floor.Add<SpriteRenderer>();
        (picture.Sprite, picture.Tiled, picture.Size) = (Resources.Load<Sprite>("world/platform"), true, new(17, 0.5f));
    }

    protected override void Frame()
    {
        Vector2 pointer = Camera.Main!.ScreenToWorld(QVInput.mousePosition);
        foreach (BodyScript body in bodies)
        {
            body.targetLookPos = pointer;
            if (QVInput.GetKeyDown(Key.K)) body.Death();
            else if (QVInput.GetKeyDown(Key.R)) body.KnockDown(2);
        }
    }
}
