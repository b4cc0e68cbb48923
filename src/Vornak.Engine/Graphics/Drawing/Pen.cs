using System.Numerics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics.Drawing;

/// <summary>What a renderer draws itself with: places in the world and colour are given, its material and layer are known.</summary>
readonly unsafe ref struct Pen
{
    readonly Batch batch;
    readonly ShaderProgram shader;
    readonly Covers covers;
    readonly uint look;
    readonly int order;

    /// <param name="order">Place of the renderer among all that are drawn, from the back.</param>
    public Pen(Stage stage, Renderer renderer, int order)
    {
        (covers, this.order) = (stage.Covers, order);
        Material? material = renderer.Material;
        Look kind = material?.Look ?? renderer.UsualLook;
        if (kind == Look.Pale) kind = !Darkness.IsOn ? Look.Unlit : renderer.SortingLayer == SortingLayer.Normal ? Look.Body : Look.Lit;
        batch = stage.BatchFor(kind);
        shader = stage.ShaderFor(kind, renderer.SortingLayer);
        uint onWall = renderer.SortingLayer == SortingLayer.Background ? 0xFF0000u : 0;
        look = kind switch
        {
            Look.Lit => 0xFFFF | onWall,
            Look.Body => 0xFF | onWall | Byte(material!.SnowIntensity) << 8 | Byte(material.BurnIntensity / Material.MostBurn) << 24,
            Look.Added => 0,
            _ => 0xFF00,
        };
        Color = Multiplied(renderer.Color);
        View = stage.View;
        PixelSize = stage.PixelSize;
    }

    /// <summary>The renderer's own, as the corners want it.</summary>
    public uint Color { get; }

    /// <summary>What lies outside need not be drawn.</summary>
    public Bounds View { get; }

    /// <summary>In world units.</summary>
    public float PixelSize { get; }

    /// <summary>Worth asking for large things only.</summary>
    public bool CanBeSeen(in Bounds area) => View.Overlaps(area) && !covers.Hide(new(Vector2.Max(area.Min, View.Min), Vector2.Min(area.Max, View.Max)), order);

    /// <summary>With its opacity multiplied in.</summary>
    public static uint Multiplied(in Color c)
    {
        float a = Math.Clamp(c.A, 0, 1);
        return Byte(c.R * a) | Byte(c.G * a) << 8 | Byte(c.B * a) << 16 | Byte(a) << 24;
    }

    static uint Byte(float part) => (uint)(Math.Clamp(part, 0, 1) * 255 + 0.5f);

    /// <summary>The part of a texture between two places, on a rectangle in the space of a matrix.</summary>
    public void Draw(uint texture, in Bounds area, Vector2 lowerLeft, Vector2 upperRight, in Matrix3x2 toWorld, uint color)
    {
        batch.Use(texture, shader);
        Vertex* v = batch.AddQuad();
        Vector2 right = new(toWorld.M11, toWorld.M12), up = new(toWorld.M21, toWorld.M22);
        Vector2 corner = toWorld.Translation + right * area.Min.X + up * area.Min.Y;
        Vector2 across = right * (area.Max.X - area.Min.X), high = up * (area.Max.Y - area.Min.Y);
        v[0] = new(corner, lowerLeft, color, look);
        v[1] = new(corner + across, new(upperRight.X, lowerLeft.Y), color, look);
        v[2] = new(corner + across + high, upperRight, color, look);
        v[3] = new(corner + high, new(lowerLeft.X, upperRight.Y), color, look);
    }

    /// <summary>Any four corners in turning order, with their places on the texture.</summary>
    public void Draw(uint texture, ReadOnlySpan<(Vector2 Place, Vector2 Source, uint Color)> corners)
    {
        batch.Use(texture, shader);
        Vertex* v = batch.AddQuad();
        for (int i = 0; i < 4; i++) v[i] = new(corners[i].Place, corners[i].Source, corners[i].Color, look);
    }
}
