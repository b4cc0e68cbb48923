using System.Numerics;
using Raylib_cs;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics.Drawing;

/// <summary>
/// Brings the picture of the world into the window: bent lines and blur where they are wanted, then glow, colours, vignette
/// and grain in one pass.
/// </summary>
sealed class Finish
{
    const float GlowFrom = 0.72f, GlowPower = 0.16f, Grain = 0.02f;

    /// <summary>Darkness of the corners at the resting vignette, indoors and by day.</summary>
    const float IndoorCorners = 0.43f, DayCorners = 0.16f;

    /// <summary>The vignette is complete so far from the middle, in widths of the picture, and begins at half of it.</summary>
    const float CornerDistance = 0.62f;

    /// <summary>Play is all blurred with the focus so far before it.</summary>
    const float BlurRange = 3;

    /// <summary>Pixels of the window for one of glow and blur.</summary>
    const int BlurScale = 4;

    /// <summary>Contrast leaves this brightness alone.</summary>
    const float Middle = 0.4f;

    /// <summary>Far outside the picture.</summary>
    static readonly Vector2 nowhere = new(-9);

    static readonly Vector3 brightness = new(0.299f, 0.587f, 0.114f);

    readonly ShaderProgram smaller = new("screen", "glow", "from"), bend = new("screen", "bend", "world"), last = new("screen", "finish", "world", "glow", "blurred");

    // The first is the window by its scale, the others halves of that.
    readonly Target[] glow = [new(), new(), new()], blurred = [new()];
    readonly Target bent = new();

    public void Draw(Target world, PostEffects? effects, Color everywhere)
    {
        Grade grade = effects == null ? default : Grade.Of(effects);
        bool blooms = effects is { Bloom: true };
        float blur = effects is { DepthOfField: true } ? Math.Clamp((4 - effects.FocusDistance) / BlurRange, 0, 1) : 0;
        Rlgl.DisableColorBlend();
        if (grade.Distortion > 0 || grade.Fringes > 0) world = Bend(world, grade);
        if (blooms)
        {
            MakeSmaller(world, glow, GlowFrom);
            AddUp(glow);
        }
        if (blur > 0) MakeSmaller(world, blurred, 0);

        Rlgl.DisableFramebuffer();
        Rlgl.Viewport(0, 0, (int)GameWindow.Size.X, (int)GameWindow.Size.Y);
        last.Use();
        SetColors(grade, hasWhiteBalance: effects is null or { WhiteBalance: true });
        last.Set("colorful", effects is { ColorfulPlace: { } place } && effects.Get<Camera>() is { } camera ? camera.WorldToView(place) : nowhere);
        last.Set("shoulder", effects is { ToneMapping: true } ? 2.5f : 0);
        last.Set("glowPower", blooms ? GlowPower : 0);
        last.Set("blur", blur);
        last.Set("vignette", Corners(grade, everywhere));
        last.Set("grain", effects is { FilmGrain: true } ? Grain : 0);
        last.Set("moment", Time.FrameNumber * 0.618f % 1);
        last.Set("cornerScale", new Vector2(1, GameWindow.Size.Y / GameWindow.Size.X) / CornerDistance);
        FullPicture.Draw(world.Texture, glow[0].Texture, blurred[0].Texture);
        Rlgl.EnableColorBlend();
    }

    /// <summary>Shaders that are not needed from the first picture on.</summary>
    public void Rehearse(Target world)
    {
        Rlgl.DisableColorBlend();
        Bend(world, default);
        Rlgl.DisableFramebuffer();
        Rlgl.EnableColorBlend();
    }

    Target Bend(Target world, in Grade grade)
    {
        bent.Resize(world.Width, world.Height);
        bent.Use();
        bend.Use();
        bend.Set("distortion", grade.Distortion);
        bend.Set("fringes", grade.Fringes);
        bend.Set("moment", (float)(Time.Now % 1000));
        FullPicture.Draw(world.Texture);
        return bent;
    }

    /// <summary>What is brighter than the threshold, in steps of half the size.</summary>
    void MakeSmaller(Target from, Target[] to, float threshold)
    {
        int width = from.Width / BlurScale, height = from.Height / BlurScale;
        smaller.Use();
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
    }

    /// <summary>The wide glow of the small ones comes on top of the narrow one of the first.</summary>
    void AddUp(Target[] to)
    {
        Rlgl.EnableColorBlend();
        Stage.Blend(Rlgl.ONE);
        // Changing the way of blending ends the use of a shader.
        smaller.Use();
        for (int i = to.Length - 1; i > 0; i--)
        {
            to[i - 1].Use();
            smaller.Set("step", new Vector2(0.5f / to[i].Width, 0.5f / to[i].Height));
            FullPicture.Draw(to[i].Texture);
        }
        Rlgl.DisableColorBlend();
    }

    static float Corners(in Grade grade, Color everywhere)
    {
        float day = Math.Clamp(everywhere.G * 2 - 0.9f, 0, 1);
        return Math.Clamp(grade.Vignette / PostEffects.RestingVignette * (IndoorCorners + (DayCorners - IndoorCorners) * day), 0, 1);
    }

    /// <summary>Exposure, contrast, hue and more saturation are one matrix; less of it depends on the place.</summary>
    void SetColors(in Grade grade, bool hasWhiteBalance)
    {
        float contrast = 1 + Math.Clamp(grade.Contrast, -100, 100) / 100, saturation = Math.Clamp(grade.Saturation, -100, 100) / 100;
        float power = MathF.Pow(2, grade.Exposure) * contrast;
        (float sin, float cos) = MathF.SinCos(grade.HueShift * Angles.ToRadians);
        float along = (1 - cos) / 3, across = sin / MathF.Sqrt(3);
        Vector3 Row(float r, float g, float b, float balance) => Vector3.Lerp(brightness, new(r, g, b), 1 + Math.Max(saturation, 0)) * (power * balance);
        // Without its balance the camera sees too cold.
        last.Set("red", Row(cos + along, along - across, along + across, hasWhiteBalance ? 1 : 0.94f));
        last.Set("green", Row(along + across, cos + along, along - across, 1));
        last.Set("blue", Row(along - across, along + across, cos + along, hasWhiteBalance ? 1 : 1.05f));
        // Pale places would be grey in the dark.
        last.Set("lift", new Vector3(Darkness.IsOn ? Math.Min(0, 1 - contrast) : 1 - contrast) * Middle);
        last.Set("fading", Math.Max(-saturation, 0));
    }
}
