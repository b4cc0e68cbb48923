using System.Numerics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics;

/// <summary>Lets the pattern of the tiled sprite beside it run on: waves, fog, belts.</summary>
public sealed class PatternDrift : Component
{
    /// <summary>World units per second.</summary>
    public Vector2 Speed { get; set; }

    SpriteRenderer picture = null!;

    protected internal override void Created() => picture = Get<SpriteRenderer>()!;
    protected internal override void Frame() => picture.Shift += Speed * Time.Delta;
}
