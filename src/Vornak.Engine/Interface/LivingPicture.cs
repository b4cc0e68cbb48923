using System.Numerics;
using Vornak.Engine.Graphics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Interface;

/// <summary>
/// A thing of the world on a canvas, as it looks at this moment: in its pose, with all that it wears and all that was done to it. Neither
/// light nor dark changes it, and what only shines is left out.
/// </summary>
public sealed class LivingPicture : Graphic
{
    static readonly Comparison<Renderer> backToFront = static (a, b) =>
        a.SortingLayer != b.SortingLayer ? a.SortingLayer.CompareTo(b.SortingLayer) : a.Order != b.Order ? a.Order.CompareTo(b.Order) : a.Sequence.CompareTo(b.Sequence);

    readonly List<Renderer> parts = [];

    /// <summary>With all below it.</summary>
    public SceneObject? Thing { get; set; }

    /// <summary>A part, and the point in its own space that stands in the middle of the box however it moves.</summary>
    public (Transform Part, Vector2 Point)? Middle { get; set; }

    /// <summary>Canvas units in a world unit.</summary>
    public float Scale { get; set; } = 100;

    internal override void Draw(in Brush brush)
    {
        if (Thing is not { IsRemoved: false } || Middle is not var (part, point) || part.IsRemoved) return;
        parts.Clear();
        Thing.GetAllInChildren(parts);
        parts.Sort(backToFront);
        Matrix3x2 toScreen = Matrix3x2.CreateTranslation(-part.PointToWorld(point)) * Matrix3x2.CreateScale(Scale) * Matrix3x2.CreateTranslation(Box.Area.Centre) * brush.ToScreen;
        foreach (Renderer seen in parts)
        {
            if (!seen.IsActive || seen.IsHidden || seen.Material is { Look: Look.Added }) continue;
            if (seen is SpriteRenderer sprite) sprite.Draw(brush with { ToScreen = sprite.Transform.Matrix * toScreen });
            else if (seen is LineRenderer line) line.Draw(brush with { ToScreen = toScreen });
        }
    }
}
