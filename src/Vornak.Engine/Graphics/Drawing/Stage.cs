using System.Diagnostics;
using System.Numerics;
using Raylib_cs;
using Vornak.Engine.Interface;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics.Drawing;

/// <summary>
/// Draws the world as the main camera sees it: the light of all lamps and the shadows on walls, much smaller since both
/// are soft, then all renderers from back to front, then what happens to the finished picture.
/// </summary>
sealed class Stage
{
    /// <summary>Pixels of the window for one of the light.</summary>
    const int LightScale = 4;

    static Stage? stage;

    readonly ShaderProgram sprites = new("sprite", "sprite", "picture", "light");
    readonly ShaderProgram bodies = new("sprite", "body", "picture", "light");
    readonly ShaderProgram farLayers = new("sprite", "far", "picture");
    readonly ShaderProgram silhouettes = new("sprite", "silhouette", "picture");
    readonly ShaderProgram roses = new("sprite", "rose", "picture", "light");
    readonly ShaderProgram lighting = new("screen", "light", "lamps", "shadows");
    readonly Lamps lamps = new();
    readonly Finish finish = new();
    readonly Target lampLight = new(PixelFormat.UncompressedR16G16B16A16), shadows = new(), light = new(), world = new();
    readonly Batch things = new(), wallShadows = new();

    Bounds view;
    Vector3 toViewX, toViewY;
    bool isRehearsed;

    Stage() => SpritePages.Want(Stroke.White);

    /// <summary>In world units.</summary>
    public float PixelSize { get; private set; }

    /// <summary>Of the last frame: calls that draw renderers, and the time to put them together.</summary>
    public static int DrawCalls { get; private set; }
    public static TimeSpan Collecting { get; private set; }

    /// <summary>Nothing happens without a window, or in a minimised one.</summary>
    public static void DrawWorld()
    {
        if (!GameWindow.IsSeen) return;
        stage ??= new();
        Rlgl.DrawRenderBatchActive();
        SpritePages.LoadWhenQuiet();
        if (!Camera.IsCovered && Camera.Main is { } camera) stage.Draw(camera);
        else Clear(Color.Black);
    }

    /// <summary>
    /// Draws nothing with every shader that may first be needed in the middle of play, in steps. Drivers finish a shader when
    /// it is first used with a kind of texture, and may take longer for it than a frame lasts.
    /// </summary>
    public static IEnumerable<float> Rehearse()
    {
        stage ??= new();
        if (stage.isRehearsed) yield break;
        stage.isRehearsed = true;
        stage.Prepare();
        stage.finish.Rehearse(stage.world);
        yield return 1;
        foreach (uint texture in (uint[])[GlyphPictures.FirstPage, .. SpritePages.Examples])
        {
            foreach (ShaderProgram shader in (ShaderProgram[])[stage.sprites, stage.bodies, stage.silhouettes])
            {
                stage.Rehearse(shader, texture);
                yield return 1;
            }
            Painter.Rehearse(texture);
            yield return 1;
        }
    }

    void Rehearse(ShaderProgram shader, uint texture)
    {
        Prepare();
        things.Clear();
        things.Use(texture, shader);
        things.AddNothing();
        things.Upload();
        DrawThings(Color.Black);
        Rlgl.DisableFramebuffer();
    }

    /// <summary>The window closes, and all textures and shaders with it.</summary>
    public static void ForgetDevice()
    {
        stage = null;
        FullPicture.ForgetDevice();
        SpritePages.ForgetDevice();
    }

    void Draw(Camera camera)
    {
        Prepare();
        view = camera.View;
        PixelSize = camera.ViewHeight * 2 / world.Height;
        LookThrough(camera);

        Collect(camera.Layers);
        Color everywhere = camera.HasLight || Darkness.IsOn ? DrawLight() : DrawDaylight();
        DrawThings(Darkness.Of(camera.Background));
        if (camera.HasEffects) finish.Draw(world, camera.Get<PostEffects>() is { IsActive: true } effects ? effects : null, everywhere);
        else world.CopyToWindow();
        Rlgl.DisableShader();
        Rlgl.SetBlendMode(BlendMode.Alpha);
    }

    void Prepare()
    {
        Vector2 size = GameWindow.Size;
        int width = Math.Max(LightScale, (int)size.X), height = Math.Max(LightScale, (int)size.Y);
        world.Resize(width, height);
        lampLight.Resize(width / LightScale, height / LightScale);
        shadows.Resize(width / LightScale, height / LightScale);
        light.Resize(width / LightScale, height / LightScale * 2);
        Rlgl.DisableBackfaceCulling();
        Rlgl.DisableDepthTest();
    }

    /// <summary>World places to -1..1 across and up the picture.</summary>
    void LookThrough(Camera camera)
    {
        (float sin, float cos) = MathF.SinCos(camera.Transform.Angle * Angles.ToRadians);
        Vector2 at = camera.Transform.Position, right = new Vector2(cos, sin) / (camera.ViewHeight * camera.Aspect), up = new Vector2(-sin, cos) / camera.ViewHeight;
        toViewX = new(right, -Vector2.Dot(right, at));
        toViewY = new(up, -Vector2.Dot(up, at));
    }

    void Collect(int layers)
    {
        long start = Stopwatch.GetTimestamp();
        things.Clear();
        wallShadows.Clear();
        List<Renderer> seen = Views.Seen;
        int shown = 0;
        for (int i = 0; i < seen.Count; i++)
            if (seen[i].isRunning && !seen[i].IsHidden && seen[i].Color.A > 0 && (layers >> seen[i].Owner.Layer & 1) != 0) seen[shown++] = seen[i];
        seen.RemoveRange(shown, seen.Count - shown);
        DrawingOrder.Sort(seen);
        Covers.Find(seen);
        for (int i = 0; i < seen.Count; i++) seen[i].Draw(new(this, seen[i], i));
        Collecting = Stopwatch.GetElapsedTime(start);
        things.Upload();
        wallShadows.Upload();
        DrawCalls = things.DrawCalls + wallShadows.DrawCalls;
    }

    // ---- For pens ----

    public ref readonly Bounds View => ref view;
    public Covers Covers { get; } = new();
    public Batch BatchFor(Look look) => look == Look.WallShadow ? wallShadows : things;

    /// <summary>One shader serves lit and unlit things, so that eyes and bulbs between the others cost no call of their own.</summary>
    public ShaderProgram ShaderFor(Look look, SortingLayer layer) => look switch
    {
        Look.Body => bodies,
        Look.Silhouette => silhouettes,
        Look.Rose => roses,
        Look.Unlit when layer == SortingLayer.Background => farLayers,
        _ => sprites,
    };

    // ---- Passes ----

    Color DrawLight()
    {
        shadows.Use();
        Clear(Color.Clear);
        Blend(Rlgl.ONE_MINUS_SRC_ALPHA);
        wallShadows.Draw(toViewX, toViewY);

        lampLight.Use();
        Clear(Color.Clear);
        Blend(Rlgl.ONE);
        lamps.Draw(view, toViewX, toViewY);

        Color everywhere = GlobalLight.Sum();
        light.Use();
        Rlgl.DisableColorBlend();
        lighting.Use();
        lighting.Set("everywhere", new Vector3(everywhere.R, everywhere.G, everywhere.B));
        FullPicture.Draw(lampLight.Texture, shadows.Texture);
        Rlgl.EnableColorBlend();
        return everywhere;
    }

    /// <summary>Everything as bright as it is drawn.</summary>
    Color DrawDaylight()
    {
        // The light is kept as a share of the most there can be, which is 1.25.
        light.Use();
        Clear(new(0.8f, 0.8f, 0.8f, 0));
        return Color.White;
    }

    void DrawThings(Color background)
    {
        world.Use();
        Clear(background.WithAlpha(1));
        Blend(Rlgl.ONE_MINUS_SRC_ALPHA);
        Rlgl.ActiveTextureSlot(1);
        Rlgl.EnableTexture(light.Texture);
        things.Draw(toViewX, toViewY);
    }

    /// <summary>What is drawn is added to this share of what was there.</summary>
    public static void Blend(int kept)
    {
        Rlgl.SetBlendFactorsSeparate(Rlgl.ONE, kept, Rlgl.ONE, kept, Rlgl.FUNC_ADD, Rlgl.FUNC_ADD);
        Rlgl.SetBlendMode(BlendMode.CustomSeparate);
    }

    static void Clear(Color color)
    {
        static byte Byte(float part) => (byte)(Math.Clamp(part, 0, 1) * 255 + 0.5f);
        Rlgl.ClearColor(Byte(color.R), Byte(color.G), Byte(color.B), Byte(color.A));
        Rlgl.ClearScreenBuffers();
    }
}
