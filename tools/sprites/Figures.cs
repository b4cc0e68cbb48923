using System.Globalization;
using System.Numerics;
using System.Text;
using System.Text.RegularExpressions;
using Vornak.Body;
using Vornak.Engine.Animation;
using Vornak.Engine.Graphics;
using Vornak.Engine.Scenes;

namespace Vornak.Tools.Sprites;

/// <summary>
/// Draws every species standing still and unarmed, put together as its template says: once whole for lists and the level
/// editor, once down to the belt for the menu.
/// </summary>
static partial class Figures
{
    // In drawing units, y down, around the middle of the body.
    static readonly Vector4 whole = new(-146, -152, 240, 247);

    // 240 x 340 on the screen.
    const float Enlargement = 6;
    const float PortraitScale = 2.6f, PortraitTop = -136, PortraitWidth = 92.3f, PortraitHeight = 130.8f;

    public static IEnumerable<Drawing> Draw(IReadOnlyDictionary<string, Drawing> drawings)
    {
        foreach (Template template in Resources.LoadAll<Template>("Enemies"))
        {
            if (template.GetInChildren<BodyScript>() is not { } body)
                continue;
            StandStill(template.Model, body);
            string shapes = Shapes(template.Model, drawings);
            yield return Picture("figures/" + template.Name, whole, 1, shapes);
            float middle = body.headTransform.Owner.Get<SpriteRenderer>()!.Bounds.Centre.X * 100;
            yield return Picture("portraits/" + template.Name, new(middle - PortraitWidth / 2, PortraitTop, PortraitWidth, PortraitHeight), PortraitScale, shapes);
        }
    }

    /// <summary>The limbs take the pose that the animators give the bones of a body at rest.</summary>
    internal static void StandStill(SceneObject figure, BodyScript body)
    {
        // Where a waking body has the middle of its arm clips.
        body.Arms.LocalPosition = new(-0.05f, 0.155f);
        foreach (Animator animator in figure.GetAllInChildren<Animator>(includeInactive: true))
        {
            animator.SetBool("grounded", true);
            animator.Evaluate();
        }
        foreach (LimbScript limb in figure.GetAllInChildren<LimbScript>(includeInactive: true))
            limb.Transform.SetLocalPose(limb.transformToFollow.LocalPosition, limb.transformToFollow.LocalAngle);
    }

    static string Shapes(SceneObject figure, IReadOnlyDictionary<string, Drawing> drawings)
    {
        StringBuilder shapes = new();
        IEnumerable<SpriteRenderer> seen = figure.GetAllInChildren<SpriteRenderer>(includeInactive: true)
            .Where(renderer => renderer is { Sprite: not null, Active: true } && IsOn(renderer.Owner));
        foreach (SpriteRenderer? renderer in seen.OrderBy(renderer => renderer.Order))
            Add(shapes, renderer, drawings[renderer.Sprite!.Name]);
        return shapes.ToString();
    }

    static bool IsOn(SceneObject part) => part.Active && (part.Transform.Parent == null || IsOn(part.Transform.Parent.Owner));

    static void Add(StringBuilder shapes, SpriteRenderer renderer, Drawing drawing)
    {
        // Drawings count down and in hundredths of a unit.
        Matrix3x2 place = Matrix3x2.CreateScale(0.01f * (renderer.FlipX ? -1 : 1), -0.01f) * renderer.Transform.Matrix * Matrix3x2.CreateScale(100, -100);
        float[] box = drawing.ViewBox;
        Color tint = renderer.Color;
        string source = Convert.ToBase64String(Encoding.UTF8.GetBytes(Enlarged(drawing.Source)));
        string filter = "";
        if (tint != Color.White)
        {
            string name = "tint" + shapes.Length;
            filter = $" filter=\"url(#{name})\"";
            shapes.Append(CultureInfo.InvariantCulture, $"<filter id=\"{name}\" color-interpolation-filters=\"sRGB\"><feColorMatrix values=\"{tint.R} 0 0 0 0 0 {tint.G} 0 0 0 0 0 {tint.B} 0 0 0 0 0 {tint.A} 0\"/></filter>");
        }
        shapes.Append(CultureInfo.InvariantCulture, $"<g{filter} transform=\"matrix({place.M11} {place.M12} {place.M21} {place.M22} {place.M31} {place.M32})\">");
        shapes.Append(CultureInfo.InvariantCulture, $"<image x=\"{box[0] - drawing.Pivot[0]}\" y=\"{box[1] - drawing.Pivot[1]}\" width=\"{box[2]}\" height=\"{box[3]}\" href=\"data:image/svg+xml;base64,{source}\"/></g>");
    }

    /// <summary>A drawing inside another one becomes pixels at its own size, whatever it is scaled by later.</summary>
    static string Enlarged(string source) => OwnSize().Replace(source, static size =>
        string.Create(CultureInfo.InvariantCulture, $"{size.Groups[1]}=\"{Enlargement * float.Parse(size.Groups[2].Value, CultureInfo.InvariantCulture)}\""), 2);

    [GeneratedRegex("""(?<=<svg[^>]*\s)(width|height)="([0-9.]+)"(?=[\s>])""")]
    private static partial Regex OwnSize();

    static Drawing Picture(string name, Vector4 view, float scale, string shapes) => new(name,
        string.Create(CultureInfo.InvariantCulture, $"<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"{view.X} {view.Y} {view.Z} {view.W}\" width=\"{view.Z * scale}\" height=\"{view.W * scale}\">{shapes}</svg>"), zoom: 2);
}
