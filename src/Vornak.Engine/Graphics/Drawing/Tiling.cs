using System.Numerics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics.Drawing;

/// <summary>Covers areas with repeated pictures. Only repetitions in view are made, so that a huge area costs no more.</summary>
static class Tiling
{
    /// <summary>More than a screen needs at any zoom of the game.</summary>
    const int MostPieces = 400;

    /// <summary>A piece along one axis: from, to, and which share of the picture is there.</summary>
    readonly record struct Piece(float From, float To, float SourceFrom, float SourceTo);

    /// <summary>An axis of an area and of its picture, all in units from the picture's left or upper edge on.</summary>
    /// <param name="Phase">Where a repetition of the middle begins; not a number for the start of the middle.</param>
    readonly record struct Axis(float From, float To, float SeenFrom, float SeenTo, float Size, float BorderBefore, float BorderAfter, float Phase)
    {
        public bool HasBorders { get; init; }

        /// <summary>The middle comes once; then its last row goes on.</summary>
        public bool EndsInLastRow { get; init; }
    }

    /// <summary>The whole of a tiled sprite, in the space of its object.</summary>
    public static void Cover(in Pen pen, SpriteRenderer renderer, Sprite sprite, in Bounds area)
    {
        ref readonly Matrix3x2 toWorld = ref renderer.Transform.Matrix;
        if (!Matrix3x2.Invert(toWorld, out Matrix3x2 toLocal)) return;
        Bounds seen = pen.View.Transform(toLocal);
        Edges border = sprite.Border;
        bool inWorld = renderer.AlignedToWorld && toWorld is { M12: 0, M21: 0, M11: 1, M22: 1 };
        Vector2 phase = inWorld ? new(-toWorld.M31, toWorld.M32) : new(float.NaN);

        Span<Piece> across = stackalloc Piece[MostPieces], down = stackalloc Piece[MostPieces];
        across = across[..Cut(across, new(area.Min.X, area.Max.X, seen.Min.X, seen.Max.X, sprite.Size.X, border.Left, border.Right, phase.X)
        { HasBorders = !renderer.AlignedToWorld }, renderer.Shift.X)];
        down = down[..Cut(down, new(-area.Max.Y, -area.Min.Y, -seen.Max.Y, -seen.Min.Y, sprite.Size.Y, border.Top, border.Bottom, phase.Y)
        { HasBorders = !renderer.AlignedToWorld, EndsInLastRow = renderer.MiddleOnce }, -renderer.Shift.Y)];

        PagePlace place = SpritePages.Find(sprite);
        Vector2 size = place.Max - place.Min;
        foreach (ref readonly Piece y in down)
            foreach (ref readonly Piece x in across)
            {
                Bounds piece = new(new(x.From, -y.To), new(x.To, -y.From));
                if (!pen.CanBeSeen(piece.Transform(toWorld))) continue;
                pen.Draw(place.Texture, piece, place.Min + size * new Vector2(x.SourceFrom, y.SourceTo),
                    place.Min + size * new Vector2(x.SourceTo, y.SourceFrom), toWorld, pen.Color);
            }
    }

    static int Cut(Span<Piece> pieces, in Axis axis, float shift)
    {
        int count = 0;
        float before = 0, after = 0, size = axis.Size;
        if (axis.HasBorders)
        {
            // What is narrower than both borders shows the outer part of each.
            before = Math.Min(axis.BorderBefore, (axis.To - axis.From) / 2);
            after = Math.Min(axis.BorderAfter, (axis.To - axis.From) / 2);
            if (before > 0) pieces[count++] = new(axis.From, axis.From + before, 0, before / size);
            if (after > 0) pieces[count++] = new(axis.To - after, axis.To, 1 - after / size, 1);
        }
        float start = axis.From + before, end = axis.To - after, length = size - axis.BorderBefore - axis.BorderAfter;
        if (end <= start || length <= 0) return count;

        if (axis.EndsInLastRow)
        {
            float last = 1 - axis.BorderAfter / size;
            pieces[count++] = new(start, Math.Min(end, start + length), axis.BorderBefore / size, Math.Min(last, (axis.BorderBefore + end - start) / size));
            if (end > start + length) pieces[count++] = new(start + length, end, last, last);
            return count;
        }
        float phase = (float.IsNaN(axis.Phase) ? start : axis.Phase) + shift;
        float from = Math.Max(start, axis.SeenFrom), to = Math.Min(end, axis.SeenTo);
        for (float at = phase + MathF.Floor((from - phase) / length) * length; at < to && count < pieces.Length; at += length)
        {
            float left = Math.Max(at, start), right = Math.Min(at + length, end);
            if (right > left) pieces[count++] = new(left, right, (axis.BorderBefore + left - at) / size, (axis.BorderBefore + right - at) / size);
        }
        return count;
    }

    /// <summary>In the smaller copies of a picture a few rows are one.</summary>
    const float RimRows = 4;

    /// <summary>A picture that comes again without end. Where it does not come again upwards, its first and last rows go on.</summary>
    public static void Repeat(in Pen pen, SpriteRenderer renderer, Sprite sprite, in Bounds picture)
    {
        ref readonly Matrix3x2 toWorld = ref renderer.Transform.Matrix;
        if (!Matrix3x2.Invert(toWorld, out Matrix3x2 toLocal)) return;
        Bounds seen = pen.View.Transform(toLocal);
        Vector2 every = renderer.Repeat / renderer.Transform.WorldScale;
        PagePlace place = SpritePages.Find(sprite);
        Vector2 lower = new(renderer.FlipX ? place.Max.X : place.Min.X, renderer.FlipY ? place.Min.Y : place.Max.Y);
        Vector2 upper = place.Min + place.Max - lower;
        if (every.Y <= 0)
        {
            // Right at its edge a picture is mixed with its other end.
            float rim = (upper.Y - lower.Y) * RimRows / sprite.PixelSize.Y;
            lower.Y += rim;
            upper.Y -= rim;
        }
        (int left, int right) = Times(picture.Min.X, picture.Max.X, seen.Min.X, seen.Max.X, every.X);
        (int bottom, int top) = Times(picture.Min.Y, picture.Max.Y, seen.Min.Y, seen.Max.Y, every.Y);
        for (int x = left; x <= right; x++)
        {
            float shift = x * every.X;
            for (int y = bottom; y <= top; y++)
            {
                Vector2 moved = new(shift, y * every.Y);
                DrawCells(pen, sprite, new(picture.Min + moved, picture.Max + moved), lower, upper, toWorld);
            }
            if (every.Y > 0) continue;
            Vector2 from = new(picture.Min.X + shift, picture.Min.Y), to = new(picture.Max.X + shift, picture.Max.Y);
            if (seen.Min.Y < from.Y) pen.Draw(place.Texture, new(new(from.X, seen.Min.Y), new(to.X, from.Y)), lower, new(upper.X, lower.Y), toWorld, pen.Color);
            if (seen.Max.Y > to.Y) pen.Draw(place.Texture, new(new(from.X, to.Y), new(to.X, seen.Max.Y)), new(lower.X, upper.Y), upper, toWorld, pen.Color);
        }
    }

    /// <summary>A large picture in parts, without those that are empty or hidden.</summary>
    static void DrawCells(in Pen pen, Sprite sprite, in Bounds area, Vector2 lower, Vector2 upper, in Matrix3x2 toWorld)
    {
        Vector2 cell = area.Size / new Vector2(Picture.Columns, Picture.Rows);
        Vector2 source = (upper - lower) / new Vector2(Picture.Columns, Picture.Rows);
        for (int y = 0; y < Picture.Rows; y++)
            for (int x = 0; x < Picture.Columns; x++)
            {
                if (!sprite.HasPixelsIn(x, y, lower, upper)) continue;
                Bounds piece = new(area.Min + cell * new Vector2(x, y), area.Min + cell * new Vector2(x + 1, y + 1));
                if (!pen.CanBeSeen(piece.Transform(toWorld))) continue;
                pen.Draw(sprite.place.Texture, piece, lower + source * new Vector2(x, y), lower + source * new Vector2(x + 1, y + 1), toWorld, pen.Color);
            }
    }

    static (int First, int Last) Times(float from, float to, float seenFrom, float seenTo, float every)
    {
        if (every <= 0) return (0, 0);
        int first = (int)MathF.Ceiling((seenFrom - to) / every), last = (int)MathF.Floor((seenTo - from) / every);
        return (first, Math.Min(last, first + MostPieces));
    }
}
