using System.Numerics;
using Raylib_cs;
using Vornak.Engine.Graphics;
using Vornak.Engine.Graphics.Drawing;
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

/// <summary>A straight cut through a picture: what lies at least so far in a direction stays.</summary>
readonly record struct Cut(Vector2 Inwards, float From);

/// <summary>Draws flat pictures over the whole window, in pixels from the lower left corner.</summary>
static unsafe class Painter
{
    record struct Corner(Vector2 Place, Vector2 Source);

    /// <summary>Each cut may add one: four for the picture, one for its own cut and four for the sides of the clip.</summary>
    const int MostCorners = 10;

    /// <summary>Of a corner's look: it belongs to the first page of letters, which is at hand beside any picture.</summary>
    const uint OnLetters = 0xFF;

    static readonly Batch batch = new();
    static ShaderProgram? shader;
    static uint picture;

    public static void Begin()
    {
        shader ??= new("sprite", "flat", "picture", "letters");
        batch.Clear();
        picture = GlyphPictures.FirstPage;
    }

    /// <summary>Nothing, but with this texture.</summary>
    public static void Rehearse(uint texture)
    {
        Begin();
        batch.Use(texture, shader!);
        batch.AddNothing();
        End();
    }

    public static void End()
    {
        batch.Upload();
        Rlgl.DisableBackfaceCulling();
        Rlgl.DisableDepthTest();
        Stage.Blend(Rlgl.ONE_MINUS_SRC_ALPHA);
        Rlgl.ActiveTextureSlot(1);
        Rlgl.EnableTexture(GlyphPictures.FirstPage);
        batch.Draw(new(2 / GameWindow.Size.X, 0, -1), new(0, 2 / GameWindow.Size.Y, -1));
        Rlgl.DisableShader();
        Rlgl.SetBlendMode(BlendMode.Alpha);
    }

    /// <summary>A plain rectangle.</summary>
    public static void Draw(in Brush brush, Bounds area, Color color) =>
        Draw(brush, GlyphPictures.FirstPage, area, GlyphPictures.White, GlyphPictures.White, color);

    /// <summary>Part of a sprite, as shares from its lower left corner.</summary>
    public static void Draw(in Brush brush, Sprite sprite, Bounds area, Bounds part, Color color, Cut? cut = null)
    {
        ref readonly PagePlace place = ref SpritePages.Find(sprite);
        Vector2 lowerLeft = new(place.Min.X, place.Max.Y), across = new(place.Max.X - place.Min.X, place.Min.Y - place.Max.Y);
        Draw(brush, place.Texture, area, lowerLeft + across * part.Min, lowerLeft + across * part.Max, color, cut);
    }

    /// <summary>The part of a texture between two of its places.</summary>
    public static void Draw(in Brush brush, uint texture, Bounds area, Vector2 lowerLeft, Vector2 upperRight, Color color, Cut? cut = null)
    {
        Span<Corner> corners = stackalloc Corner[MostCorners];
        corners[0] = new(area.Min, lowerLeft);
        corners[1] = new(new(area.Max.X, area.Min.Y), new(upperRight.X, lowerLeft.Y));
        corners[2] = new(area.Max, upperRight);
        corners[3] = new(new(area.Min.X, area.Max.Y), new(lowerLeft.X, upperRight.Y));
        Draw(brush, texture, corners, cut is { } along ? CutOff(corners, 4, along) : 4, color);
    }

    /// <summary>Any four corners in turning order.</summary>
    public static void Draw(in Brush brush, Vector2 a, Vector2 b, Vector2 c, Vector2 d, Color color)
    {
        Span<Corner> corners = stackalloc Corner[MostCorners];
        Vector2 white = GlyphPictures.White;
        (corners[0], corners[1], corners[2], corners[3]) = (new(a, white), new(b, white), new(c, white), new(d, white));
        Draw(brush, GlyphPictures.FirstPage, corners, 4, color);
    }

    static void Draw(in Brush brush, uint texture, Span<Corner> corners, int count, Color color)
    {
        if (color.A <= 0 || count < 3) return;
        for (int i = 0; i < count; i++) corners[i].Place = Vector2.Transform(corners[i].Place, brush.ToScreen);
        count = Clip(corners, count, brush.Clip);
        if (count < 3) return;

        uint look = texture == GlyphPictures.FirstPage ? OnLetters : 0;
        if (look == 0) picture = texture;
        batch.Use(picture, shader!);
        uint multiplied = Pen.Multiplied(color);
        // A shape of more corners is a fan of quads, the last of which may have two corners in one place.
        for (int i = 1; i + 1 < count; i += 2)
        {
            Vertex* quad = batch.AddQuad();
            quad[0] = new(corners[0].Place, corners[0].Source, multiplied, look);
            quad[1] = new(corners[i].Place, corners[i].Source, multiplied, look);
            quad[2] = new(corners[i + 1].Place, corners[i + 1].Source, multiplied, look);
            Corner last = corners[Math.Min(i + 2, count - 1)];
            quad[3] = new(last.Place, last.Source, multiplied, look);
        }
    }

    /// <summary>Cuts off what lies outside, side by side. Returns how many corners are left.</summary>
    static int Clip(Span<Corner> corners, int count, in Bounds clip)
    {
        (Vector2 min, Vector2 max) = (corners[0].Place, corners[0].Place);
        for (int i = 1; i < count; i++) (min, max) = (Vector2.Min(min, corners[i].Place), Vector2.Max(max, corners[i].Place));
        if (min.X >= clip.Max.X || min.Y >= clip.Max.Y || max.X <= clip.Min.X || max.Y <= clip.Min.Y) return 0;
        if (min.X < clip.Min.X) count = CutOff(corners, count, new(new(1, 0), clip.Min.X));
        if (min.Y < clip.Min.Y) count = CutOff(corners, count, new(new(0, 1), clip.Min.Y));
        if (max.X > clip.Max.X) count = CutOff(corners, count, new(new(-1, 0), -clip.Max.X));
        if (max.Y > clip.Max.Y) count = CutOff(corners, count, new(new(0, -1), -clip.Max.Y));
        return count;
    }

    static int CutOff(Span<Corner> corners, int count, Cut cut)
    {
        Span<Corner> kept = stackalloc Corner[MostCorners];
        int left = 0;
        for (int i = 0; i < count; i++)
        {
            Corner a = corners[i], b = corners[(i + 1) % count];
            float insideA = Vector2.Dot(a.Place, cut.Inwards) - cut.From, insideB = Vector2.Dot(b.Place, cut.Inwards) - cut.From;
            if (insideA >= 0) kept[left++] = a;
            if (insideA >= 0 == insideB >= 0) continue;
            float t = insideA / (insideA - insideB);
            kept[left++] = new(Vector2.Lerp(a.Place, b.Place, t), Vector2.Lerp(a.Source, b.Source, t));
        }
        kept[..left].CopyTo(corners);
        return left;
    }
}
