/*
 * Draws small scenes in a real window and judges them by the colours read back from it. The window
 * is opened once and shared by the tests, which are skipped where there is none. A test builds its
 * scene, calls Show to draw a frame and take the picture, then asks At or BrightnessAt for places
 * in the world. These read the last picture taken, so a change is seen only after another Show.
 * Darkness is static and has to be switched off again by the test that uses it.
 */
using System.Numerics;
using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Tests.Graphics;

/// <summary>One for all tests: opening takes longer than most of them.</summary>
public sealed class TestWindow : IDisposable
{
    public TestWindow()
    {
        // Without a display no window is opened, and the constructor of the tests skips them by
        // that.
        if (Display.Exists) GameWindow.Open("test", 640, 360);
    }

    public void Dispose()
    {
        GameWindow.Close();
    }
}

/// <summary>What can be seen in a real window. Needs a display; a virtual one will do.</summary>
public sealed class PictureTests : IClassFixture<TestWindow>
{
    readonly Camera camera;
    readonly PostEffects effects;
    Pixels picture = null!;

    public PictureTests()
    {
        Skip.IfNot(GameWindow.IsOpen, "There is no display.");
        camera = new SceneObject("camera").Add<Camera>();
        effects = camera.Owner.Add<PostEffects>();
        // Noise would make pixels differ from frame to frame and spoil the comparisons.
        effects.FilmGrain = false;
    }

    void Show()
    {
        GameWindow.RunFrame(0.02f);
        Loop.RunFrame(0.02f);
        picture = Pixels.OfWindow()!;
    }

    /// <summary>
    /// Uses the camera's present pose on the last picture, so a moved camera needs a Show before
    /// this is called.
    /// </summary>
    Color At(float x, float y)
    {
        Vector2 pixel = camera.WorldToScreen(new(x, y));
        return picture[(int)pixel.X, (int)pixel.Y];
    }

    /// <summary>
    /// Adds up three channels, so white is 3, not 1.
    /// </summary>
    float BrightnessAt(float x, float y)
    {
        Color c = At(x, y);
        return c.R + c.G + c.B;
    }

    static SpriteRenderer Picture(string name, float x, float y, int order = 0)
    {
        SpriteRenderer renderer = new SceneObject(name) { Transform = { Position = new(x, y) } }.Add<SpriteRenderer>();
        (renderer.Sprite, renderer.Order) = (Resources.Load<Sprite>(name), order);
        return renderer;
    }

    /// <summary>
    /// The default size is larger than the view, so the wall fills the picture up to its corners.
    /// </summary>
    static SpriteRenderer Wall(float width = 30, float height = 20)
    {
        SpriteRenderer wall = Picture("world/backwall", 0, 0);
        (wall.Tiled, wall.Size, wall.SortingLayer) = (true, new(width, height), SortingLayer.Background);
        return wall;
    }

    [SkippableFact]
    public void A_lamp_lights_the_wall_below_it_until_it_is_switched_off_and_leaves_eyes_alone()
    {
        Wall();
        new SceneObject("day").Add<GlobalLight>().Intensity = 0.2f;
        PointLight lamp = new SceneObject("lamp") { Transform = { Position = new(0, 3) } }.Add<PointLight>();
        (lamp.Radius, lamp.Angle, lamp.InnerAngle, lamp.Direction) = (8, 100, 100, 180);
        // The unlit material keeps the face bright far outside the lamp's light, and it must look
        // the same with the lamp off.
        Picture("world/button-face", -8, 0, 1).Material = Resources.Load<Material>("SpriteUnlitMat");

        Show();
        // The lamp hangs at height 3 and shines down: 1.2 lies in its cone, 5 is behind it, and 7
        // to the side is outside the cone.
        float lit = BrightnessAt(0, 1.2f), beside = BrightnessAt(7, 1.2f), above = BrightnessAt(0, 5), eye = BrightnessAt(-8, 0);
        Assert.True(lit > beside * 2 && lit > above * 2, $"below {lit}, beside {beside}, above {above}");
        Assert.True(eye > beside * 2, $"unlit {eye}, wall {beside}");

        lamp.Active = false;
        Show();
        Assert.Equal(beside, BrightnessAt(0, 1.2f), 0.15f);
        Assert.Equal(eye, BrightnessAt(-8, 0), 0.05f);
    }

    [SkippableFact]
    public void Solid_things_throw_shadows_in_a_lamp_that_stops_at_them()
    {
        Wall();
        // Almost no daylight, as it would fill the shadow and blur the difference.
        new SceneObject("day").Add<GlobalLight>().Intensity = 0.01f;
        PointLight lamp = new SceneObject("lamp") { Transform = { Position = new(-6, 0) } }.Add<PointLight>();
        (lamp.Radius, lamp.Angle, lamp.InnerAngle, lamp.Direction, lamp.StopsAt) = (12, 60, 40, -90, 1 << Layers.Ground);
        SceneObject box = new("box") { Layer = Layers.Ground, Transform = { Position = new(-2, 0) } };
        BoxCollider solid = box.Add<BoxCollider>();
        Show();
        // The lamp shines to the right from -6. The place at 1.8 is about 15 degrees off its axis,
        // still inside the inner cone but past the box.
        float front = BrightnessAt(-2.4f, 0), behind = BrightnessAt(0.5f, 0), beside = BrightnessAt(0.5f, 1.8f);
        Assert.True(behind < beside / 4 && front > beside, $"front {front}, behind {behind}, beside {beside}");
        // The box stays where it is, so only its effect on light can explain the brighter place
        // behind it.
        solid.LetsLightThrough = true;
        Show();
        Assert.True(BrightnessAt(0.5f, 0) > behind * 4);
    }

    [SkippableFact]
    public void In_the_dark_only_flames_shine_and_afterwards_all_is_as_it_was()
    {
        Wall(width: 12);
        camera.Background = new(0.3f, 0.5f, 0.7f);
        new SceneObject("day").Add<GlobalLight>();
        SpriteRenderer eye = Picture("world/button-face", -2, 0, 1), far = Picture("world/crate", 8, 0);
        eye.Material = far.Material = Resources.Load<Material>("PaleMat");
        far.SortingLayer = SortingLayer.Background;
        PointLight flame = new SceneObject("flame") { Transform = { Position = new(-5, 0) } }.Add<PointLight>();
        PointLight lamp = new SceneObject("lamp") { Transform = { Position = new(3, 0) } }.Add<PointLight>();
        (flame.Radius, lamp.Radius, lamp.Source) = (2, 2, LightSource.Lamp);
        // The wall by the flame, the pale face, the wall by the lamp, the pale crate, and the bare
        // background beyond the wall, which ends at 6.
        Vector2[] places = [new(-5, 0.4f), new(-2, 0), new(3, 0.4f), new(8, 0), new(9.5f, 4)];
        // Reads the latest picture at call time, so it has to follow a Show.
        float[] Look() => [.. places.Select(place => BrightnessAt(place.X, place.Y))];

        Show();
        float[] day = Look();
        Darkness.IsOn = true;
        Show();
        Assert.Equal([true, false, false, false, false], Look().Select(static brightness => brightness > 0.05f));
        Darkness.SparesLamps = true;
        Show();
        Assert.Equal([true, false, true, false, false], Look().Select(static brightness => brightness > 0.05f));
        // Both switches are static; left on, they would darken the tests that follow.
        Darkness.IsOn = Darkness.SparesLamps = false;
        Show();
        // Exact equality is meant: nothing in the scene moves, so any difference is something the
        // darkness left behind.
        Assert.Equal(day, Look());
    }

    [SkippableFact]
    public void Many_lamps_burn_nothing_white_and_the_shadow_of_a_block_falls_on_the_wall_only()
    {
        SpriteRenderer wall = Wall();
        // Red is twice green here. Below, the ratio must stay above 1.5, which fails if the lamps'
        // light is clipped to white channel by channel.
        wall.Color = new(0.5f, 0.25f, 0.25f);
        for (int i = 0; i < 8; i++) new SceneObject("lamp").Add<PointLight>().Radius = 20;
        SpriteRenderer shadow = Picture("world/tile-shadow", 6, 0);
        (shadow.Tiled, shadow.Size, shadow.Material) = (true, new(4, 4), Resources.Load<Material>("WallShadow"));
        Picture("world/crate", 6, 0, 1);
        Picture("world/crate", -6, 0, 1);

        Show();
        Color middle = At(0.3f, 0.4f);
        Assert.True(middle.R < 0.5f && middle.R > middle.G * 1.5f, $"too much light or its colour is lost: {middle}");
        // Both places lie 0.8 above the middle of a crate, but only the right one has a shadow
        // tile.
        Assert.True(BrightnessAt(6, 0.8f) < BrightnessAt(-6, 0.8f) * 0.75f, "the wall has no shadow");
        // Both places are 0.2 left of a crate's centre, so equal brightness shows that the shadow
        // leaves the crate in front alone.
        Assert.Equal(BrightnessAt(-6.2f, 0.1f), BrightnessAt(5.8f, 0.1f), 0.1f);
    }

    [SkippableFact]
    public void A_fire_by_day_warms_the_wall_and_darkens_none_of_its_colours()
    {
        Wall();
        PointLight fire = new SceneObject("fire").Add<PointLight>();
        (fire.Radius, fire.Intensity, fire.Color, fire.Active) = (8, 4, new(1, 0.4f, 0.1f), false);
        Show();
        Color day = At(0.3f, 0.4f);
        fire.Active = true;
        Show();
        Color lit = At(0.3f, 0.4f);
        // The fire has little blue, so blue need not rise, but it may hardly sink either.
        Assert.True(lit.R > day.R * 1.1f && lit.G > day.G && lit.B > day.B - 0.01f, $"by day {day}, with the fire {lit}");
    }

    [SkippableFact]
    public void Order_decides_over_all_kinds_and_what_is_behind_a_wall_comes_back_with_the_wall_gone()
    {
        SpriteRenderer crate = Picture("world/crate", 0, 0);
        LineRenderer line = new SceneObject("line").Add<LineRenderer>();
        line.PointCount = 2;
        (line.Points[0], line.Points[1]) = (new(-3, 0), new(3, 0));
        (line.StartWidth, line.EndWidth, line.StartColor, line.EndColor) = (0.4f, 0.4f, new(0, 1, 0), new(0, 1, 0));

        bool IsGreen() => At(0, 0) is { G: > 0.8f, R: < 0.4f };
        line.Order = 1;
        Show();
        Assert.True(IsGreen());
        // The line still has the higher order, but the crate's new layer outranks it.
        crate.SortingLayer = SortingLayer.Normal;
        Show();
        Assert.False(IsGreen());

        // A line is never left out, a tiled sprite behind a wall is.
        SpriteRenderer wall = Wall();
        // Red and behind the wall, so that it can be recognised by its missing green once it
        // shows.
        SpriteRenderer behind = Picture("world/tile", 8, 0, -1);
        (behind.Tiled, behind.Size, behind.SortingLayer, behind.Color) = (true, new(2, 2), SortingLayer.Background, new(1, 0, 0));
        Show();
        Assert.False(At(8, 0) is { G: < 0.1f });
        // An invisible wall must no longer count as a cover, or the tile would stay left out and
        // the background would show.
        wall.Color = wall.Color.WithAlpha(0);
        Show();
        Assert.True(At(8, 0) is { R: > 0.2f, G: < 0.1f });
    }

    [SkippableFact]
    public void A_picture_made_at_run_time_stands_upright_until_it_is_hidden()
    {
        Pixels flag = new(64, 64);
        // Row 0 is at the bottom. The flag spans 4 units: red below, green at the upper left,
        // clear at the upper right, so a picture flipped either way fails.
        for (int y = 0; y < 64; y++)
            for (int x = 0; x < 64; x++) flag[x, y] = y < 32 ? new(1, 0, 0) : x < 32 ? new(0, 0.5f, 0) : Color.Clear;
        SpriteRenderer shown = new SceneObject("flag").Add<SpriteRenderer>();
        shown.Sprite = new("flag", flag, new(0.5f), pixelsPerUnit: 16) { IsPassing = true };
        Show();
        Assert.True(At(1, -1) is { R: > 0.9f, G: < 0.1f } && At(-1, 1) is { R: < 0.1f, G: > 0.4f and < 0.6f } && At(1, 1) is { R: < 0.1f, G: < 0.1f });
        shown.IsHidden = true;
        Show();
        Assert.True(At(1, -1) is { R: < 0.1f });
    }

    [SkippableFact]
    public void A_near_focus_blurs_edges_and_keeps_the_brightness()
    {
        SpriteRenderer left = Wall(), right = Wall();
        left.Color = new(0.3f, 0.3f, 0.3f);
        (right.Size, right.Order) = (new(12, 20), 1);
        Show();
        // The bright wall begins at -6, so -6.1 is just on the dark side. Blur must carry light
        // across there, while places far from the edge keep theirs.
        float dark = BrightnessAt(-9, 0.4f), bright = BrightnessAt(0.3f, 0.4f), sharp = BrightnessAt(-6.1f, 0.4f);
        (effects.DepthOfField, effects.FocusDistance) = (true, 1);
        Show();
        Assert.Equal(dark, BrightnessAt(-9, 0.4f), 0.06f);
        Assert.Equal(bright, BrightnessAt(0.3f, 0.4f), 0.06f);
        Assert.InRange(BrightnessAt(-6.1f, 0.4f), sharp + 0.1f, bright);
    }

    [SkippableFact]
    public void Effects_change_the_finished_picture_and_rest_leaves_it_as_drawn()
    {
        Wall().Color = new(0.8f, 0.4f, 0.4f);
        Show();
        Color rest = At(0.3f, 0.4f);
        float corner = BrightnessAt(-11, 6);

        effects.Active = false;
        Show();
        Assert.Equal(rest.R, At(0.3f, 0.4f).R, 0.02f);

        // One step of exposure doubles the light, hence rest.R * 2, which cannot exceed 1.
        effects.Active = true;
        (effects.Exposure, effects.Vignette) = (PostEffects.RestingExposure + 1, 0.9f);
        Show();
        Assert.Equal(Math.Min(1, rest.R * 2), At(0.3f, 0.4f).R, 0.06f);
        (effects.Exposure, effects.Saturation) = (PostEffects.RestingExposure, -100);
        // Without saturation red equals green. The vignette is still set, so the corner is darker
        // than at rest.
        Show();
        Assert.Equal(At(0.3f, 0.4f).R, At(0.3f, 0.4f).G, 0.02f);
        Assert.True(BrightnessAt(-11, 6) < corner);
        // Colour returns around this place only: the measured point regains its full difference of
        // red and green, and loses it when the place moves to 9.
        effects.ColorfulPlace = new(0, 0.4f);
        Show();
        Assert.Equal(rest.R - rest.G, At(0.3f, 0.4f).R - At(0.3f, 0.4f).G, 0.02f);
        effects.ColorfulPlace = new(9, 0.4f);
        Show();
        Assert.Equal(At(0.3f, 0.4f).R, At(0.3f, 0.4f).G, 0.02f);
        (effects.Saturation, effects.HueShift) = (0, 120);
        // A turn by 120 degrees takes red to green, so the reddish wall must look green.
        Show();
        Assert.True(At(0.3f, 0.4f) is var turned && turned.G > turned.R * 1.3f, $"{turned}");

        (effects.HueShift, effects.ToneMapping) = (0, false);
        // Without tone mapping the same wall has clearly less difference between red and green.
        Show();
        Assert.True(At(0.3f, 0.4f) is var flat && flat.R - flat.G < 0.8f * (rest.R - rest.G), $"{flat}");

        // A volume to the right greys the picture as the camera comes near.
        effects.ToneMapping = true;
        PostVolume volume = new SceneObject("volume") { Transform = { Position = new(10, 0) } }.Add<PostVolume>();
        (volume.Size, volume.BlendDistance, volume.Saturation) = (new(4, 4), 4, -100);
        // The volume spans 8 to 12 and begins to act 4 before its edge. At 0 the camera is
        // outside, at 6 it is halfway in, at 9 fully inside. The measured point stays in view
        // throughout.
        foreach ((float x, float colour) in new[] { (0f, 1f), (6f, 0.5f), (9f, 0f) })
        {
            camera.Transform.Position = new(x, 0);
            Show();
            Color c = At(0.3f, 0.4f);
            Assert.Equal(colour * (rest.R - rest.G), c.R - c.G, 0.04f);
        }
    }
}
