/*
 * Turns the point lights that overlap the view into triangles and draws them in batches. Draw puts
 * the shader in use, walks the lights and has Add append their corners to one shared array; Flush
 * uploads and draws the filled part, then starts again at its front. A light that nothing stops
 * becomes a rectangle, one that throws shadows a fan of triangles for each bulb, with outlines
 * from Shadows.
 */
using System.Numerics;
using Raylib_cs;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics.Drawing;

/// <summary>Adds up the point lights in view.</summary>
sealed unsafe class Lamps
{
    const int Most = 1024, FloatsInCorner = 14;

    /// <summary>Edge of a cone without a softer one of its own, in world units to both sides.</summary>
    const float Softness = 0.5f;

    readonly ShaderProgram shader = new("lamp", "lamp");
    readonly float[] corners = new float[Most * 6 * FloatsInCorner];
    readonly Shadows shadows = new();
    readonly uint array, buffer;
    int used;

    public Lamps()
    {
        array = Rlgl.LoadVertexArray();
        Rlgl.EnableVertexArray(array);
        buffer = Rlgl.LoadVertexBuffer(null, corners.Length * sizeof(float), true);
        int offset = 0;
        foreach ((uint place, int count) in ((uint, int)[])[(0, 2), (1, 2), (2, 4), (3, 4), (4, 2)])
        {
            // Sizes and order must match what Corner writes: 2 + 2 + 4 + 4 + 2 make the 14 of
            // FloatsInCorner.
            Rlgl.SetVertexAttribute(place, count, Rlgl.FLOAT, false, FloatsInCorner * sizeof(float), offset);
            Rlgl.EnableVertexAttribute(place);
            offset += count * sizeof(float);
        }
        Rlgl.DisableVertexArray();
    }

    /// <summary>How many were in view.</summary>
    public int Count { get; private set; }

    public void Draw(in Bounds view, Vector3 toViewX, Vector3 toViewY)
    {
        shader.Use();
        shader.Set("toViewX", toViewX);
        shader.Set("toViewY", toViewY);
        Count = used = 0;
        List<Component> lights = Find.ListOf(typeof(PointLight)).Items;
        for (int i = 0; i < lights.Count; i++)
        {
            PointLight light = (PointLight)lights[i];
            if (!light.Shines || light.Radius <= 0) continue;
            if (!view.Overlaps(Bounds.Around(light.Transform.Position, new(light.Radius * 2)))) continue;
            int most = light.StopsAt == 0 ? 2 : Shadows.MostTriangles;
            // The worst case is reserved, as the rays are counted only later: 960 triangles take
            // 40320 of the 86016 floats.
            if (used + most * 3 * FloatsInCorner > corners.Length) Flush();
            Add(light);
            Count++;
        }
        Flush();
    }

    void Add(PointLight light)
    {
        float half = Math.Min(light.Angle, 360) / 2, inner = Math.Min(light.InnerAngle, light.Angle) / 2;
        bool isCone = half < 180;
        // The edge lies in the middle between full light and none.
        (float sine, float cosine) = MathF.SinCos((half + inner) / 2 * Angles.ToRadians);
        // With Angle 90 and InnerAngle 30, half is 45 and inner 15: the edge lies at 30 degrees
        // and fades over 15 to both sides.
        Vector4 cone = isCone ? new(sine, cosine, Softness, MathF.Sin((half - inner) / 2 * Angles.ToRadians)) : default;
        bool throwsShadows = light.StopsAt != 0;
        // The bulbs' fans overlap, so each carries only its share of the intensity.
        Color c = light.Color * (throwsShadows ? light.Intensity / Shadows.Bulbs : light.Intensity);
        Vector4 color = new(c.R, c.G, c.B, 1 - light.OnBodies);
        // Draw lets only a radius above 0 through, which Clamp needs; the inner one stays below
        // the outer.
        Vector2 reach = new(Math.Clamp(light.InnerRadius, 0, light.Radius * 0.99f), light.Radius);

        Vector2 middle = light.Transform.Position, place = middle, up = Angles.Turn(light.Transform.Up, light.Direction), right = new(up.Y, -up.X);
        if (throwsShadows) AddWhatIsLit();
        else AddAll();

        void AddAll()
        {
            // A cone of up to 180 degrees lights nothing behind it but its soft edge, so the
            // rectangle ends at most 1.5 units back.
            float behind = isCone && half <= 90 ? -Math.Min(light.Radius, 3 * Softness) : -light.Radius;
            Vector2 a = new(-light.Radius, behind), b = new(light.Radius, behind), d = new(-light.Radius, light.Radius), e = new(light.Radius);
            Corner(a); Corner(b); Corner(e);
            Corner(a); Corner(e); Corner(d);
        }

        void AddWhatIsLit()
        {
            shadows.Find(light, up, isCone ? half : 180);
            for (int bulb = 0; bulb < Shadows.Bulbs; bulb++)
            {
                // Corner adds this place to what it gets, so it must move to the bulb before the
                // fan is written.
                place = middle + right * Shadows.BesideMiddle(bulb);
                ReadOnlySpan<Vector2> ends = shadows.Reach(place);
                for (int i = 1; i < ends.Length; i++)
                {
                    Corner(default); Corner(ends[i - 1]); Corner(ends[i]);
                }
            }
        }

        void Corner(Vector2 at)
        {
            Span<float> to = corners.AsSpan(used, FloatsInCorner);
            (place + right * at.X + up * at.Y).CopyTo(to);
            at.CopyTo(to[2..]);
            color.CopyTo(to[4..]);
            cone.CopyTo(to[8..]);
            reach.CopyTo(to[12..]);
            used += FloatsInCorner;
        }
    }

    void Flush()
    {
        if (used == 0) return;
        // Only the filled part is uploaded; the rest holds corners of earlier batches.
        fixed (float* data = corners) Rlgl.UpdateVertexBuffer(buffer, data, used * sizeof(float), 0);
        Rlgl.EnableVertexArray(array);
        Rlgl.DrawVertexArray(0, used / FloatsInCorner);
        Rlgl.DisableVertexArray();
        used = 0;
    }
}
