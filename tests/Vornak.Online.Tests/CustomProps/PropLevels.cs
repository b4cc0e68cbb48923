using System.Numerics;
using Vornak.Levels;
using Vornak.Online;

namespace Vornak.Tests.CustomProps;

/// <summary>Levels with props, as the editor writes them.</summary>
static class PropLevels
{
    static int last;

    /// <summary>Its values as their labels in the panel call them; the others keep their defaults.</summary>
    public static LevelPart Prop(string type, params (string Label, object Value)[] values)
    {
        CustomPropInstance prop = new(CustomPropRegistry.Find("MP/" + type)!);
        foreach ((string label, object value) in values) prop.Definition!.Fields.Single(f => f.Label == label).Write(prop.Data, FormattableString.Invariant($"{value}"));
        return new(new(5 + ++last % 100, 3), 0, LevelParts.Foreign) { team = prop.Write(), size = new(2) };
    }

    public static LevelPart At(this LevelPart part, float x, float y, float width = 2, float height = 2)
    {
        (part.pos, part.size) = (new(x, y), new(width, height));
        return part;
    }
}
