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
        for (int i = 0; i < 5; i++) Picture("world/crate", -8 + i * 1.05f, -3, SortingLayer.Default, 10);
        for (int i = -1; i <= 1; i++) Lamp(i * 7, 4);
    }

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
        PointLight light = new SceneObject("light", lamp.Transform) { Transform = { LocalAngle = 180 } }.Add<PointLight>();
        Color.TryParse("#FFC780", out Color warm);
        (light.Color, light.Intensity, light.Radius, light.Angle, light.InnerAngle) = (warm, 1.2f, 10, 125, 125);
        SpriteRenderer cone = Picture("world/lamp-cone", x, y, SortingLayer.Default, 400);
        (cone.Color, cone.Material) = (warm.WithAlpha(0.16f), Resources.Load<Material>("Glow"));
        SpriteRenderer bulb = Picture("world/lamp-bulb", x, y, SortingLayer.Default, -4);
        bulb.Material = Resources.Load<Material>("SpriteUnlitMat");
    }
}
