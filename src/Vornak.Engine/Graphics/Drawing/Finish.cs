using System.Numerics;
using Raylib_cs;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics.Drawing;

/// <summary>Brings the picture of the world into the window: blur, glow, colours, vignette and grain in one pass.</summary>
sealed class Finish
{
    const float GlowFrom = 0.72f, GlowPower = 0.55f, Grain = 0.02f;

    /// <summary>Darkness of the corners at the resting vignette, indoors and by day.</summary>
    const float IndoorCorners = 0.43f, DayCorners = 0.16f;

    /// <summary>The vignette is complete so far from the middle, in widths of the picture, and begins at half of it.</summary>
    const float CornerDistance = 0.62f;

    static readonly Vector3 brightness = new(0.299f, 0.587f, 0.114f);

    readonly ShaderProgram smaller = new("screen", "glow", "from"), last = new("screen", "finish", "world", "glow", "blurred");

    // A quarter of the window, then halves of that.
    readonly Target[] glow = [new(), new(), new()], blurred = [new(), new()];

    public void Draw(Target world, PostEffects? effects, Color everywhere)
    {
        bool blooms = effects is { IsActive: true, Bloom: true };
        float blur = effects is { IsActive: true, DepthOfField: true } ? Math.Clamp((4 - effects.FocusDistance) / 2, 0, 1) : 0;
        Rlgl.DisableColorBlend();
        smaller.Use();
        if (blooms) Spread(world, glow, GlowFrom);
        if (blur > 0) Spread(world, blurred, 0);

        Rlgl.DisableFramebuffer();
        Rlgl.Viewport(0, 0, (int)GameWindow.Size.X, (int)GameWindow.Size.Y);
        last.Use();
        SetColors(effects is { IsActive: true } ? effects : null);
        last.Set("glowPower", blooms ? GlowPower : 0);
        last.Set("blur", blur);
        last.Set("vignette", Corners(effects, everywhere));
        last.Set("grain", effects is { IsActive: true, FilmGrain: true } ? Grain : 0);
        last.Set("moment", Chance.Value);
        last.Set("cornerScale", new Vector2(1, GameWindow.Size.Y / GameWindow.Size.X) / CornerDistance);
        FullPicture.Draw(world.Texture, glow[0].Texture, blurred[0].Texture);
        Rlgl.EnableColorBlend();
    }

    void Spread(Target from, Target[] to, float threshold)
    {
        int width = from.Width / 4, height = from.Height / 4;
        smaller.Set("threshold", threshold);
        foreach (Target target in to)
        {
            target.Resize(Math.Max(1, width), Math.Max(1, height));
            target.Use();
            smaller.Set("step", new Vector2(1f / from.Width, 1f / from.Height));
            FullPicture.Draw(from.Texture);
            smaller.Set("threshold", 0);
            (from, width, height) = (target, width / 2, height / 2);
        }
        // And back: the wider ones are added to the finer ones.
        Stage.Blend(Rlgl.ONE);
        Rlgl.EnableColorBlend();
        for (int i = to.Length - 1; i > 0; i--)
        {
            to[i - 1].Use();
            smaller.Set("step", new Vector2(0.5f / to[i].Width, 0.5f / to[i].Height));
            FullPicture.Draw(to[i].Texture);
        }
        Rlgl.DisableColorBlend();
    }

    static float Corners(PostEffects? effects, Color everywhere)
    {
        if (effects is not { IsActive: true }) return 0;
        float day = Math.Clamp(everywhere.G * 2 - 0.9f, 0, 1);
        return Math.Clamp(effects.Vignette / PostEffects.RestingVignette * (IndoorCorners + (DayCorners - IndoorCorners) * day), 0, 1);
    }

    /// <summary>Exposure, contrast, hue and saturation are one matrix.</summary>
    void SetColors(PostEffects? effects)
    {
        Vector3 red = Vector3.UnitX, green = Vector3.UnitY, blue = Vector3.UnitZ, lift = default;
        if (effects != null)
        {
            float contrast = 1 + Math.Clamp(effects.Contrast, -100, 100) / 100, saturation = 1 + Math.Clamp(effects.Saturation, -100, 100) / 100;
            float power = MathF.Pow(2, effects.Exposure - PostEffects.RestingExposure) * contrast;
            (float sin, float cos) = MathF.SinCos(effects.HueShift * Angles.ToRadians);
            float along = (1 - cos) / 3, across = sin / MathF.Sqrt(3);
            Vector3 Row(float r, float g, float b) => Vector3.Lerp(brightness, new(r, g, b), saturation) * power;
            red = Row(cos + along, along - across, along + across);
            green = Row(along + across, cos + along, along - across);
            blue = Row(along - across, along + across, cos + along);
            if (!effects.WhiteBalance) (red, blue) = (red * 0.94f, blue * 1.05f);
            lift = new((1 - contrast) * Middle);
        }
        last.Set("red", red);
        last.Set("green", green);
        last.Set("blue", blue);
        last.Set("lift", lift);
        last.Set("shoulder", effects is { ToneMapping: true } ? 2.5f : 0);
    }

    /// <summary>Contrast leaves this brightness alone.</summary>
    const float Middle = 0.4f;
}
