/*
 * Build sets up the scene once and puts this component on the camera's object; from then on Frame
 * picks an entry of the effects table by the time since the scene was loaded. At each change the
 * old PostEffects is removed, the volume's weight goes back to 0 and the entry's action alters a
 * newly added PostEffects, so an entry does not build on the one before it. The helpers place
 * pictures, tiles, heads, a cable and a hill, and share no state with the running part. Frame
 * relies on the volume that Build makes and on the label that Created makes.
 */
using Vornak.Engine.Interface;

namespace Vornak;

/// <summary>
/// Every kind of picture, line, light and ground at once. The effects on the finished picture take turns; their names stand
/// at the top.
/// </summary>
sealed class GraphicsScene : Component
{
    /// <summary>
    /// With the eleven entries below, one round takes 22 seconds.
    /// </summary>
    const float SecondsForEach = 2;

    /// <summary>
    /// Each action receives a PostEffects that was just added, so it names only what differs from
    /// the defaults. The last entry ignores it and raises the weight of the scene's PostVolume
    /// instead, a change that outlives the PostEffects and that Frame therefore has to undo itself.
    /// </summary>
    static readonly (string Name, Action<PostEffects> Set)[] effects =
    [
        ("at rest", static _ => { }),
        ("exposure", static e => e.Exposure += 1),
        ("contrast", static e => e.Contrast = 60),
        ("hue", static e => e.HueShift = 120),
        ("no colours", static e => e.Saturation = -100),
        ("more colours", static e => e.Saturation = 100),
        ("vignette", static e => e.Vignette = 0.9f),
        ("near focus", static e => (e.DepthOfField, e.FocusDistance) = (true, 2.3f)),
        ("no white balance", static e => e.WhiteBalance = false),
        ("no bloom, grain and tone mapping", static e => e.Bloom = e.FilmGrain = e.ToneMapping = false),
        ("volume", static _ => Find.First<PostVolume>(includeInactive: true)!.Weight = 1),
    ];

    WorldText label = null!;
    /// <summary>
    /// Index of the entry on display. As -1 is no index, the first frame counts as a change and
    /// applies entry 0.
    /// </summary>
    int shown = -1;

    public static void Build(Scene _)
    {
        Camera camera = new SceneObject("camera") { Transform = { LocalZ = -4 } }.Add<Camera>();
        // It must sit on the camera's object: Frame adds PostEffects to its own Owner.
        camera.Owner.Add<GraphicsScene>();
        new SceneObject("light").Add<GlobalLight>().Color = Parse("#38475C");

        SpriteRenderer far = Add("places/far-windows", 0, 0, SortingLayer.Background, -100, "SpriteUnlitMat");
        (far.Repeat, far.Color) = (new(24, 16), Parse("#56857C"));
        SpriteRenderer wall = Add("world/backwall", -5, 1, SortingLayer.Background);
        (wall.Tiled, wall.Size, wall.AlignedToWorld) = (true, new(10, 9), true);

        Tile(0, -5, 24, 3);
        Tile(8, 0, 6, 1);
        for (int i = -1; i <= 1; i++) Template.Named("Building/Lamp").Create(new Vector2(i * 7, 4));
        AddHill(new(3, -3.5f));
        AddCable();
        AddLimbs();
        Add("world/crate", 1.5f, -3, SortingLayer.Default, 10, "Silhouette").Color = Parse("#D93F51");
        Template.Named("Spawnables/FireParticle").Create(new Vector2(9, 0.5f));
        Template.Named("Spawnables/Shock").Create(new Vector2(6.5f, 1.2f));

        // The volume is given its look here but weight 0, so that it stays out of the other
        // entries until its own turn sets the weight to 1.
        PostVolume volume = new SceneObject("volume").Add<PostVolume>();
        (volume.Size, volume.Weight, volume.Distortion, volume.Fringes, volume.Saturation) = (new(20), 0, 1, 1, -30);
    }

    protected override void Created()
    {
        label = new SceneObject("label") { Transform = { Position = new(0, 5.7f) } }.Add<WorldText>();
        (label.SortingLayer, label.Size) = (SortingLayer.Foreground, new(12, 1));
    }

    protected override void Frame()
    {
        // The cast drops the fraction and the remainder starts the round again: at 5 seconds 2.5
        // becomes 2, "contrast"; at 23 seconds 11.5 becomes 11, and 11 % 11 is 0, "at rest".
        int now = (int)(Time.SinceSceneLoaded / SecondsForEach) % effects.Length;
        // Without this the PostEffects would be removed and made anew in every frame.
        if (now == shown) return;
        shown = now;
        label.Text = effects[now].Name;
        // On the first change there may be nothing to remove, hence the null check.
        Get<PostEffects>()?.Remove();
        // This has to come before the entry's action, since the "volume" entry sets the same
        // weight to 1.
        Find.First<PostVolume>(includeInactive: true)!.Weight = 0;
        effects[now].Set(Owner.Add<PostEffects>());
    }

    /// <summary>
    /// A text that cannot be read as a colour gives white instead of an error.
    /// </summary>
    static Color Parse(string text) => Color.TryParse(text, out Color color) ? color : Color.White;

    /// <summary>
    /// The name serves twice: as the name of the new object and as the path of its sprite.
    /// </summary>
    static SpriteRenderer Add(string name, float x, float y, SortingLayer layer, int order = 0, string? material = null)
    {
        SpriteRenderer renderer = new SceneObject(name) { Transform = { Position = new(x, y) } }.Add<SpriteRenderer>();
        (renderer.Sprite, renderer.SortingLayer, renderer.Order) = (Resources.Load<Sprite>(name), layer, order);
        renderer.Material = Resources.Load<Material>(material);
        return renderer;
    }

    static void Tile(float x, float y, float width, float height)
    {
        SceneObject tile = Template.Named("Building/WhiteTile").Create(new Vector2(x, y));
        // Picture and collider get the same size, so that what is seen is also what is touched.
        tile.Get<SpriteRenderer>()!.Size = tile.Get<BoxCollider>()!.Size = new(width, height);
    }

    /// <summary>Clean, then with more and more snow and char.</summary>
    static void AddLimbs()
    {
        (float Snow, float Burn)[] looks = [(0, 0), (0.3f, 0), (0.6f, 0), (1, 0), (0, 0.3f), (0, 0.7f), (0, 1.15f)];
        // Heads stand 1.4 apart, from x = -9 to -9 + 6 * 1.4 = -0.6.
        for (int i = 0; i < looks.Length; i++)
        {
            SpriteRenderer head = Add("base/head", -9 + i * 1.4f, -2.7f, SortingLayer.Normal);
            // Snow and burn are set on the material and not on the renderer, so each head needs a
            // copy of its own to look different from its neighbours.
            Material own = Resources.Load<Material>("SnowMat")!.Copy();
            (own.SnowIntensity, own.BurnIntensity, head.Material) = (looks[i].Snow, looks[i].Burn, own);
        }
    }

    static void AddCable()
    {
        LineRenderer cable = new SceneObject("cable").Add<LineRenderer>();
        // Set before the loop, which takes it as its bound.
        cable.PointCount = 20;
        // x runs from 0 to 19 * 0.6 = 11.4, while the sine keeps y between 1 and 3.
        for (int i = 0; i < cable.PointCount; i++) cable.Points[i] = new(i * 0.6f, 2 + MathF.Sin(i * 0.7f));
        (cable.StartWidth, cable.EndWidth, cable.StartColor, cable.EndColor) = (0.3f, 0.02f, Parse("#D93F51"), Parse("#FFE9A8"));
    }

    static void AddHill(Vector2 place)
    {
        // Captures place, so both shapes stand at the same spot.
        GroundRenderer Shape(string name, SortingLayer layer)
        {
            GroundRenderer shape = new SceneObject(name) { Transform = { Position = place } }.Add<GroundRenderer>();
            shape.Fill = Resources.Load<Sprite>("world/ground-earth-fill");
            shape.Edge = Resources.Load<Sprite>("world/ground-earth-edge");
            shape.Side = Resources.Load<Sprite>("world/ground-earth-side");
            shape.SortingLayer = layer;
            return shape;
        }
        GroundRenderer hill = Shape("hill", SortingLayer.Default);
        hill.SetPoints([new(0, -1), new(0.5f, 1), new(2, 1.6f), new(3, 3.2f), new(4, 1), new(6, 0.8f), new(7, 2), new(8.5f, 2), new(8.5f, -1)]);
        // It gets no points of its own, only a reference to the hill, which therefore has to be
        // made first.
        Shape("inside", SortingLayer.Normal).InsideOf = hill;
    }
}
