using System.Numerics;
using Raylib_cs;
using Vornak.Engine.Graphics;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Color = Vornak.Engine.Graphics.Color;

namespace Vornak.Engine.Interface;

/// <summary>
/// Where and how an element is drawn: from its own coordinates to pixels, in its colour with all opacities above it, and
/// only inside a part of the screen.
/// </summary>
readonly record struct Brush(Matrix3x2 ToScreen, Color Color, Bounds Clip)
{
    /// <summary>The colour holds for everything, whatever colours the element has within itself.</summary>
    public bool IsOneColor { get; init; }

    public Brush Moved(Vector2 pixels)
    {
        Matrix3x2 moved = ToScreen;
        moved.Translation += pixels;
        return this with { ToScreen = moved };
    }
}

/// <summary>Draws flat pictures over the whole window, in pixels from the lower left corner.</summary>
static class Painter
{
    record struct Corner(Vector2 Place, Vector2 Source);

    /// <summary>A single white pixel.</summary>
    public static Texture2D White => new() { Id = Rlgl.GetTextureIdDefault() };

    public static void Begin()
    {
        Rlgl.DrawRenderBatchActive();
        Rlgl.DisableBackfaceCulling();
        Rlgl.SetBlendMode(BlendMode.AlphaPremultiply);
    }

    public static void End()
    {
        Rlgl.DrawRenderBatchActive();
        Rlgl.SetTexture(0);
        Rlgl.SetBlendMode(BlendMode.Alpha);
        Rlgl.EnableBackfaceCulling();
    }

    /// <summary>A plain rectangle.</summary>
    public static void Draw(in Brush brush, Bounds area, Color color) =>
        Draw(brush, White, area, new(new(0.5f), new(0.5f)), color);

    /// <summary>Part of a sprite, as shares from its lower left corner.</summary>
    public static void Draw(in Brush brush, Sprite sprite, Bounds area, Bounds part, Color color) =>
        Draw(brush, TextureOf(sprite), area, new(new(part.Min.X, 1 - part.Max.Y), new(part.Max.X, 1 - part.Min.Y)), color);

    static readonly Dictionary<Sprite, Texture2D> textures = [];

    static Texture2D TextureOf(Sprite sprite)
    {
        if (textures.TryGetValue(sprite, out Texture2D texture)) return texture;
        Raylib_cs.Image picture = Raylib.LoadImage(Path.Combine(Resources.Folder, "sprites", sprite.Name + ".png"));
        Raylib.ImageAlphaPremultiply(ref picture);
        texture = Raylib.LoadTextureFromImage(picture);
        Raylib.UnloadImage(picture);
        Raylib.GenTextureMipmaps(ref texture);
        Raylib.SetTextureFilter(texture, TextureFilter.Trilinear);
        return textures[sprite] = texture;
    }

    /// <summary>Source is the part of the texture from 0,0 at its upper left to 1,1.</summary>
    public static void Draw(in Brush brush, Texture2D texture, Bounds area, Bounds source, Color color)
    {
        if (color.A <= 0) return;
        Span<Corner> corners = stackalloc Corner[8];
        corners[0] = new(Vector2.Transform(area.Min, brush.ToScreen), new(source.Min.X, source.Max.Y));
        corners[1] = new(Vector2.Transform(new(area.Max.X, area.Min.Y), brush.ToScreen), source.Max);
        corners[2] = new(Vector2.Transform(area.Max, brush.ToScreen), new(source.Max.X, source.Min.Y));
        corners[3] = new(Vector2.Transform(new(area.Min.X, area.Max.Y), brush.ToScreen), source.Min);
        int count = Clip(corners, 4, brush.Clip);
        if (count < 3) return;

        float height = GameWindow.Size.Y, alpha = Math.Min(1, color.A);
        Rlgl.SetTexture(texture.Id);
        Rlgl.Begin(DrawMode.Quads);
        Rlgl.Color4f(Math.Min(1, color.R) * alpha, Math.Min(1, color.G) * alpha, Math.Min(1, color.B) * alpha, alpha);
        // A shape of more corners is a fan of quads, the last of which may have two corners in one place.
        for (int i = 1; i + 1 < count; i += 2)
        {
            Add(corners[0]);
            Add(corners[i]);
            Add(corners[i + 1]);
            Add(corners[Math.Min(i + 2, count - 1)]);
        }
        Rlgl.End();

        void Add(Corner corner)
        {
            Rlgl.TexCoord2f(corner.Source.X, corner.Source.Y);
            Rlgl.Vertex2f(corner.Place.X, height - corner.Place.Y);
        }
    }

    /// <summary>Cuts off what lies outside, side by side. Returns how many corners are left.</summary>
    static int Clip(Span<Corner> corners, int count, in Bounds clip)
    {
        (Vector2 min, Vector2 max) = (corners[0].Place, corners[0].Place);
        for (int i = 1; i < count; i++) (min, max) = (Vector2.Min(min, corners[i].Place), Vector2.Max(max, corners[i].Place));
        if (min.X >= clip.Max.X || min.Y >= clip.Max.Y || max.X <= clip.Min.X || max.Y <= clip.Min.Y) return 0;
        if (min.X < clip.Min.X) count = CutOff(corners, count, new(1, 0), clip.Min.X);
        if (min.Y < clip.Min.Y) count = CutOff(corners, count, new(0, 1), clip.Min.Y);
        if (max.X > clip.Max.X) count = CutOff(corners, count, new(-1, 0), -clip.Max.X);
        if (max.Y > clip.Max.Y) count = CutOff(corners, count, new(0, -1), -clip.Max.Y);
        return count;
    }

    /// <summary>Keeps what lies at least so far in a direction.</summary>
    static int CutOff(Span<Corner> corners, int count, Vector2 inwards, float limit)
    {
        Span<Corner> kept = stackalloc Corner[8];
        int left = 0;
        for (int i = 0; i < count; i++)
        {
            Corner a = corners[i], b = corners[(i + 1) % count];
            float insideA = Vector2.Dot(a.Place, inwards) - limit, insideB = Vector2.Dot(b.Place, inwards) - limit;
            if (insideA >= 0) kept[left++] = a;
            if (insideA >= 0 == insideB >= 0) continue;
            float t = insideA / (insideA - insideB);
            kept[left++] = new(Vector2.Lerp(a.Place, b.Place, t), Vector2.Lerp(a.Source, b.Source, t));
        }
        kept[..left].CopyTo(corners);
        return left;
    }
}
