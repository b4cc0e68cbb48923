using System.Numerics;
using Vornak.Engine.Graphics;
using Vornak.Engine.Graphics.Drawing;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Interface;

/// <summary>A styled text that stands in the world, drawn among the sprites and as bright as in daylight.</summary>
public sealed class WorldText : Renderer, IShownAgain
{
    readonly ShownText shown = new() { Style = new(null!, 0.4f) { HasTags = true, Horizontal = HorizontalAlignment.Center, Vertical = VerticalAlignment.Middle } };

    public string Text
    {
        get => shown.Text;
        set
        {
            if (value == shown.Text) return;
            shown.Text = value;
            shown.Change();
        }
    }

    public Font Font { get => shown.Font; set { shown.Style.Font = value; shown.Change(); } }

    /// <summary>Height of the em in world units.</summary>
    public float FontSize { get => shown.Style.Size; set { shown.Style.Size = value; shown.Change(); } }
    public bool Bold { get => shown.Style.IsBold; set { shown.Style.IsBold = value; shown.Change(); } }
    public bool Wrap { get => shown.Style.Wraps; set { shown.Style.Wraps = value; shown.Change(); } }
    public HorizontalAlignment Horizontal { get => shown.Style.Horizontal; set { shown.Style.Horizontal = value; shown.Change(); } }

    /// <summary>Around the object's place, in world units. Text may reach beyond it.</summary>
    public Vector2 Size { get; set; } = new(4, 1);

    /// <summary>Opacity of the soft shadow below the letters.</summary>
    public float Shadow { get; set; } = 0.6f;

    internal override Look UsualLook => Look.Unlit;

    public override Bounds Bounds => Bounds.Around(Vector2.Zero, Vector2.Max(Size, shown.LayIn(Size).Size)).Transform(Transform.Matrix);

    internal override void Draw(in Pen pen)
    {
        if (Text.Length == 0) return;
        shown.LayIn(Size);
        // The view comes nearer and goes away all the time: pictures are made in steps of a fifth and scaled.
        float pixels = Math.Abs(Transform.WorldScale.Y) / pen.PixelSize;
        if (pixels < 0.01f) return;
        float scale = MathF.Pow(2, MathF.Round(MathF.Log2(pixels) * 4) / 4);
        Matrix3x2 toWorld = Matrix3x2.CreateScale(1 / scale) * Matrix3x2.CreateTranslation(-Size.X / 2, Size.Y / 2) * Transform.Matrix;
        IReadOnlyList<ShownGlyph> glyphs = shown.Glyphs(scale);
        if (Shadow > 0) DrawGlyphs(pen, shown.Shadows, toWorld, ShownText.ShadowColor(Color, Shadow));
        DrawGlyphs(pen, glyphs, toWorld, Color);
    }

    static void DrawGlyphs(in Pen pen, IReadOnlyList<ShownGlyph> glyphs, in Matrix3x2 toWorld, Color text)
    {
        for (int i = 0; i < glyphs.Count; i++)
        {
            ShownGlyph glyph = glyphs[i];
            GlyphPicture drawn = glyph.Drawn;
            pen.Draw(drawn.Texture, glyph.Area, drawn.LowerLeft, drawn.UpperRight, toWorld, Pen.Multiplied(glyph.In(text)));
        }
    }
}
