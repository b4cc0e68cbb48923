/*
 * Fills a scene with fixed objects so that the sprites, ground, line and lights can be looked at
 * together. Build sets up the camera and a dark global light, then places everything else through
 * the helpers below it. Picture is the base of them: it makes one object with a sprite and returns
 * the renderer, which Floor and Lamp then adjust. Ground works apart from it, with two ground
 * shapes where the second depends on the first. Nothing is kept in fields, and the scene argument
 * is not used.
 */
namespace Vornak;

/// <summary>Every kind of picture, light and effect on the picture at once.</summary>
static class GraphicsScene
{
    public static void Build(Scene _)
    {
        Camera camera = new SceneObject("camera") { Transform = { LocalZ = -4 } }.Add<Camera>();
        camera.Background = new(0.05f, 0.16f, 0.19f);
        camera.Owner.Add<PostEffects>();

        GlobalLight day = new SceneObject("light").Add<GlobalLight>();
        Color.TryParse("#38475C", out Color dark);
        day.Color = dark;

        SpriteRenderer far = Picture("places/far-windows", 0, 0, SortingLayer.Background, -100);
        far.Repeat = new(24, 16);
        far.Material = Resources.Load<Material>("SpriteUnlitMat");

        SpriteRenderer wall = Picture("world/backwall", -5, 1, SortingLayer.Background, 0);
        wall.Tiled = true;
        wall.Size = new(10, 9);
        wall.AlignedToWorld = true;

        Floor(0, -5, 24, 3);
        Floor(8, 0, 6, 1);
        // The crates stand 1.05 apart, at x -8, -6.95, -5.9, -4.85 and -3.8.
        for (int i = 0; i < 5; i++) Picture("world/crate", -8 + i * 1.05f, -3, SortingLayer.Default, 10);
        // The lamps hang at x -7, 0 and 7.
        for (int i = -1; i <= 1; i++) Lamp(i * 7, 4);
        Ground(new(3, -3.5f));

        LineRenderer cable = new SceneObject("cable").Add<LineRenderer>();
        // The count comes first, since the loop writes into the points by index, 0 to 19.
        cable.PointCount = 20;
        // The wave runs from x 0 to 11.4 and swings between heights 1 and 3.
        for (int i = 0; i < 20; i++) cable.Points[i] = new(i * 0.6f, 2 + MathF.Sin(i * 0.7f));
        (cable.StartWidth, cable.EndWidth, cable.StartColor, cable.EndColor) = (0.3f, 0.02f, new(0.85f, 0.2f, 0.3f), new(1, 0.9f, 0.6f));
    }

    static void Ground(Vector2 place)
    {
        // Both shapes share place and sprites, and differ in name and layer alone. The outline is
        // left to the caller.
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
        // It gets no points of its own, only the hill to lie inside of, so the hill must be made
        // first.
        Shape("inside", SortingLayer.Normal).InsideOf = hill;
    }

    /// <summary>
    /// The name serves twice: as the name of the object and as the path of its sprite.
    /// </summary>
    static SpriteRenderer Picture(string name, float x, float y, SortingLayer layer, int order)
    {
        SpriteRenderer renderer = new SceneObject(name) { Transform = { Position = new(x, y) } }.Add<SpriteRenderer>();
        renderer.Sprite = Resources.Load<Sprite>(name);
        renderer.SortingLayer = layer;
        renderer.Order = order;
        return renderer;
    }

    static void Floor(float x, float y, float width, float height)
    {
        // Only the rim is given a size. The inside and the shadow refer to it through SizeOf, with
        // their own margin or none, so a floor is resized here alone.
        SpriteRenderer rim = Picture("world/tile", x, y, SortingLayer.Default, 0);
        rim.Tiled = true;
        rim.Size = new(width, height);
        rim.Margin = 0.06f;
        SpriteRenderer inside = Picture("world/tile", x, y, SortingLayer.Normal, 500);
        Color.TryParse("#C4C6CE", out Color tint);
        (inside.Tiled, inside.SizeOf, inside.AlignedToWorld, inside.Color) = (true, rim, true, tint);
        SpriteRenderer shadow = Picture("world/tile-shadow", x, y, SortingLayer.Background, 0);
        (shadow.Tiled, shadow.SizeOf, shadow.Margin, shadow.Material) = (true, rim, 0.75f, Resources.Load<Material>("WallShadow"));
    }

    static void Lamp(float x, float y)
    {
        SceneObject lamp = Picture("world/lamp", x, y, SortingLayer.Default, -5).Owner;
        // The light is a child of the lamp and turned half around, while cone and bulb are
        // separate objects at the same coordinates. Moving the lamp later would take only the
        // light along.
        PointLight light = new SceneObject("light", lamp.Transform) { Transform = { LocalAngle = 180 } }.Add<PointLight>();
        Color.TryParse("#FFC780", out Color warm);
        (light.Color, light.Intensity, light.Radius, light.Angle, light.InnerAngle) = (warm, 1.2f, 10, 125, 125);
        SpriteRenderer cone = Picture("world/lamp-cone", x, y, SortingLayer.Default, 400);
        (cone.Color, cone.Material) = (warm.WithAlpha(0.16f), Resources.Load<Material>("Glow"));
        // Order -4 is one above the lamp's -5 on the same layer. The cone has 400, far above both
        // and above the crates at 10.
        SpriteRenderer bulb = Picture("world/lamp-bulb", x, y, SortingLayer.Default, -4);
        bulb.Material = Resources.Load<Material>("SpriteUnlitMat");
    }
}
