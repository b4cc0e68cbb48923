/*
 * Turns a LineRenderer's points into quads: JointAt works out place, cut, width and colour at each
 * point, and neighbouring joints that differ in place are connected. Both Draw overloads walk the
 * points once and carry the last joint along. With a pen, DrawPart makes a core and two fading
 * edges; with a brush, each part is one plain quad.
 */
using System.Numerics;
using Vornak.Engine.Interface;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics.Drawing;

/// <summary>Draws lines with a soft edge one pixel wide. What is thinner than a pixel gets paler instead.</summary>
static class Stroke
{
    /// <summary>Lies on a page beside the sprites, so that lines between them cost no call of their own.</summary>
    public static readonly Sprite White = new("white", Pixels.Of(Color.White, 4, 4), new(0.5f));

    /// <summary>
    /// Across is already lengthened for the bend, so Place plus and minus Across * HalfWidth are
    /// the line's two borders.
    /// </summary>
    readonly record struct Joint(Vector2 Place, Vector2 Across, float HalfWidth, Color Color);

    public static void Draw(in Pen pen, LineRenderer line)
    {
        ReadOnlySpan<Vector2> points = line.Points;
        Joint last = default;
        for (int i = 0; i < points.Length; i++)
        {
            Joint joint = JointAt(line, points, i, pen.PixelSize);
            // Of two points at the same place the later one is kept, because its cut follows the
            // way onward.
            if (i > 0 && joint.Place != last.Place) DrawPart(pen, last, joint);
            last = joint;
        }
    }

    /// <summary>On a canvas, with hard edges.</summary>
    public static void Draw(in Brush brush, LineRenderer line)
    {
        ReadOnlySpan<Vector2> points = line.Points;
        Joint last = default;
        for (int i = 0; i < points.Length; i++)
        {
            Joint joint = JointAt(line, points, i, 0.001f);
            Vector2 from = last.Across * last.HalfWidth, to = joint.Across * joint.HalfWidth;
            if (i > 0 && joint.Place != last.Place) Painter.Draw(brush, last.Place - from, joint.Place - to, joint.Place + to, last.Place + from, joint.Color * brush.Color);
            last = joint;
        }
    }

    static Joint JointAt(LineRenderer line, ReadOnlySpan<Vector2> points, int i, float pixel)
    {
        // Width is applied after this transform, so scaling the object spreads the points but does
        // not thicken the line.
        Matrix3x2 toWorld = line.InWorld ? Matrix3x2.Identity : line.Transform.Matrix;
        Vector2 place = Vector2.Transform(points[i], toWorld);
        Vector2 before = i > 0 ? Maths.Normal(place - Vector2.Transform(points[i - 1], toWorld)) : default;
        Vector2 after = i + 1 < points.Length ? Maths.Normal(Vector2.Transform(points[i + 1], toWorld) - place) : default;
        Vector2 along = Maths.Normal(before + after);
        // Both directions cancel out where a line turns straight back.
        if (along == Vector2.Zero) along = after;
        // At a bend the cut is longer than the line is wide, up to twice in a sharp one.
        float stretch = 1 / Math.Max(0.5f, Vector2.Dot(along, after == Vector2.Zero ? before : after));
        // Counted in points, not distance: the second of three points is at 0.5 wherever it lies.
        float share = points.Length > 1 ? (float)i / (points.Length - 1) : 0;
        float width = line.StartWidth + (line.EndWidth - line.StartWidth) * share;
        Color color = line.Color * (line.Gradient?.At(share) ?? Color.Lerp(line.StartColor, line.EndColor, share));
        // At half a pixel wide, the joint is drawn one pixel wide with half the alpha. DrawPart
        // relies on this minimum, or its inner borders would cross.
        return new(place, new Vector2(-along.Y, along.X) * stretch, Math.Max(width, pixel) / 2, color.WithAlpha(color.A * Math.Min(1, width / pixel)));
    }

    static void DrawPart(in Pen pen, in Joint a, in Joint b)
    {
        PagePlace place = SpritePages.Find(White);
        uint texture = place.Texture, colorA = Pen.Multiplied(a.Color), colorB = Pen.Multiplied(b.Color);
        // All corners sample the middle of the white patch, so filtering takes in nothing from its
        // neighbours on the page.
        Vector2 white = (place.Min + place.Max) / 2;
        float soft = pen.PixelSize / 2;
        // A line four pixels wide is solid up to 1.5 pixels from its middle and gone at 2.5.
        Vector2 innerA = a.Across * (a.HalfWidth - soft), innerB = b.Across * (b.HalfWidth - soft);
        Vector2 outerA = a.Across * (a.HalfWidth + soft), outerB = b.Across * (b.HalfWidth + soft);
        pen.Draw(texture, [(a.Place - innerA, white, colorA), (b.Place - innerB, white, colorB), (b.Place + innerB, white, colorB), (a.Place + innerA, white, colorA)]);
        pen.Draw(texture, [(a.Place + innerA, white, colorA), (b.Place + innerB, white, colorB), (b.Place + outerB, white, 0), (a.Place + outerA, white, 0)]);
        pen.Draw(texture, [(a.Place - innerA, white, colorA), (b.Place - innerB, white, colorB), (b.Place - outerB, white, 0), (a.Place - outerA, white, 0)]);
    }
}
