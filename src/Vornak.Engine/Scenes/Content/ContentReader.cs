using System.Collections;
using System.Numerics;
using System.Reflection;
using System.Text.Json;
using Vornak.Engine.Audio;
using Vornak.Engine.Graphics;

namespace Vornak.Engine.Scenes;

/// <summary>
/// Turns content into values; the type that a field wants decides what a text means. Numbers, truth values, texts; places
/// as [x, y]; colours as "#rrggbb" or [r, g, b, a]; named choices by name; assets by resource path; objects and components
/// by their path in the file: "Limbs/Head" below the object itself, "..", "/Limbs" from the top of the file; curves as
/// [[time, value], …], with both slopes behind them where it is not straight, and gradients as [[place, colour], …]. Lists,
/// records and dictionaries hold any of these. "type" names the component itself; a field of that name is written "Type".
/// Each fault is one warning with file and line, and the rest is read all the same.
/// </summary>
public static class ContentReader
{
    static readonly Dictionary<Type, Func<ContentNode, object?>> readers = new()
    {
        [typeof(float)] = static n => n.IsNumber ? (float)n.Number : null,
        [typeof(double)] = static n => n.IsNumber ? n.Number : null,
        [typeof(int)] = static n => n.IsNumber && n.Number == (int)n.Number ? (int)n.Number : null,
        [typeof(bool)] = static n => n.Kind switch { JsonValueKind.True => true, JsonValueKind.False => false, _ => null },
        [typeof(string)] = static n => n.IsText ? n.Text : null,
        [typeof(Vector2)] = static n => Numbers(n) is [var x, var y] ? new Vector2(x, y) : null,
        [typeof(Color)] = static n => n.IsText && Color.TryParse(n.Text, out Color color) ? color : Numbers(n) switch
        {
            [var r, var g, var b] => new Color(r, g, b),
            [var r, var g, var b, var a] => new Color(r, g, b, a),
            _ => null,
        },
        [typeof(Curve)] = static n => n.IsNumber ? new Curve(new Curve.Key(0, (float)n.Number)) : CurveOf(n),
        [typeof(ColorGradient)] = static n => GradientOf(n),
        [typeof(ContentNode)] = static n => n,
        [typeof(AudioGroup)] = static n => n.IsText ? AudioMixer.Named(n.Text) : null,
    };

    /// <summary>Lets fields of type T be written in a form of their own. The function returns null for what it cannot read.</summary>
    internal static void Add<T>(Func<ContentNode, object?> read) => readers[typeof(T)] = read;

    /// <summary>An asset that is a file of its own, with the members that the file names. Null after a warning when it cannot be read.</summary>
    public static T? Read<T>(string file) where T : class, new() => ContentNode.Read(file) is { } record ? Read<T>(record) : null;

    internal static T Read<T>(ContentNode record) where T : class, new()
    {
        T value = new();
        if (!record.IsRecord) record.Warn($"a {typeof(T).Name} is written as {{ … }}");
        Fill(value, record, null);
        return value;
    }

    /// <summary>The numbers of a list; null if there is anything else in it.</summary>
    internal static float[]? Numbers(ContentNode node) =>
        node.IsList && node.Items.All(static i => i.IsNumber) ? [.. node.Items.Select(static i => (float)i.Number)] : null;

    static Curve? CurveOf(ContentNode node)
    {
        if (!node.IsList) return null;
        float[]?[] keys = [.. node.Items.Select(Numbers)];
        if (keys.All(static k => k?.Length == 2)) return Curve.Straight([.. keys.Select(static k => (k![0], k[1]))]);
        return keys.All(static k => k?.Length == 4) ? new([.. keys.Select(static k => new Curve.Key(k![0], k[1], k[2], k[3]))]) : null;
    }

    static ColorGradient? GradientOf(ContentNode node)
    {
        List<(float, Color)> keys = [];
        foreach (ContentNode key in node.Items)
        {
            if (key.Items is not [{ IsNumber: true } place, var colour] || readers[typeof(Color)](colour) is not Color color) return null;
            keys.Add(((float)place.Number, color));
        }
        return node.IsList ? new([.. keys]) : null;
    }

    /// <param name="from">The object that paths to other objects start from.</param>
    internal static void Fill(object target, ContentNode record, ContentScope? from, string? besides = null)
    {
        foreach ((string name, ContentNode node) in record.Members)
        {
            if (name == besides) continue;
            if (ContentMember.Find(target.GetType(), name) is not { } member)
                node.Warn($"{target.GetType().Name} has no field '{name}'");
            else if (TryRead(node, member.Type, $"{target.GetType().Name}.{member.Name}", from, out object? value))
            {
                try { member.Set(target, value); }
                catch (TargetInvocationException refusal) { node.Warn($"{target.GetType().Name}.{member.Name}: {refusal.InnerException!.Message}"); }
            }
        }
    }

    static bool TryRead(ContentNode node, Type type, string what, ContentScope? from, out object? value)
    {
        value = null;
        if (node.Kind == JsonValueKind.Null && (!type.IsValueType || Nullable.GetUnderlyingType(type) != null)) return true;
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (readers.TryGetValue(type, out Func<ContentNode, object?>? read)) value = read(node);
        else if (type.IsEnum) value = Choice(node, type);
        else if (type.IsAssignableTo(typeof(LiveObject)))
            return TryFind(node, type, what, from, out value);
        else if (Resources.IsKind(type)) return TryLoad(node, type, what, out value);
        else if (ElementOf(type) is { } element)
        {
            if (node.IsList) value = List(node, type, element, what, from);
        }
        else if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(Dictionary<,>))
        {
            if (node.IsRecord) value = Map(node, type, what, from);
        }
        else if (node.IsRecord && IsRecord(type))
        {
            value = Activator.CreateInstance(type)!;
            Fill(value, node, from);
        }
        if (value == null) node.Warn($"{what} cannot be {Describe(node)}");
        return value != null;
    }

    /// <summary>A record in content: a value or class of its own fields that can be made empty.</summary>
    internal static bool IsRecord(Type type) =>
        type.Namespace?.StartsWith("System") != true && (type.IsValueType || type.GetConstructor(Type.EmptyTypes) != null && !type.IsAbstract);

    /// <summary>Arrays and lists are written as lists.</summary>
    internal static Type? ElementOf(Type type) =>
        type.IsArray ? type.GetElementType()
        : type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>) ? type.GetGenericArguments()[0]
        : null;

    static IList List(ContentNode node, Type type, Type element, string what, ContentScope? from)
    {
        Array items = Array.CreateInstance(element, node.Items.Count);
        // What cannot be read leaves an empty place, so that the others keep their numbers.
        for (int i = 0; i < items.Length; i++)
            if (TryRead(node.Items[i], element, $"{what}[{i}]", from, out object? item)) items.SetValue(item, i);
        return type.IsArray ? items : (IList)Activator.CreateInstance(type, items)!;
    }

    /// <summary>By the names of the record's members. One that cannot be read is left out.</summary>
    static IDictionary Map(ContentNode node, Type type, string what, ContentScope? from)
    {
        IDictionary map = (IDictionary)Activator.CreateInstance(type)!;
        foreach ((string name, ContentNode member) in node.Members)
            if (TryRead(member, type.GetGenericArguments()[1], $"{what}[{name}]", from, out object? value)) map[name] = value;
        return map;
    }

    static object? Choice(ContentNode node, Type type)
    {
        if (node.IsNumber) return Enum.ToObject(type, (int)node.Number);
        return node.IsText && Enum.TryParse(type, node.Text, ignoreCase: true, out object? value) ? value : null;
    }

    static bool TryLoad(ContentNode node, Type type, string what, out object? asset)
    {
        asset = node.IsText ? Resources.Load(type, node.Text) : null;
        if (asset == null) node.Warn($"{what}: there is no {type.Name} {Describe(node)}");
        return asset != null;
    }

    static bool TryFind(ContentNode node, Type type, string what, ContentScope? from, out object? found)
    {
        SceneObject? target = node.IsText ? from?.Find(node) : null;
        found = target is null ? null : type == typeof(SceneObject) ? target : type == typeof(Transform) ? target.Transform
            : target.Components.FirstOrDefault(type.IsInstanceOfType);
        if (found == null)
            node.Warn(target is null ? $"{what}: there is no object {Describe(node)}" : $"{what}: '{node.Text}' has no {type.Name}");
        return found != null;
    }

    static string Describe(ContentNode node) => node.Kind switch
    {
        JsonValueKind.String => $"'{node.Text}'",
        JsonValueKind.Number => node.Number.ToString(System.Globalization.CultureInfo.InvariantCulture),
        JsonValueKind.Array => "this list",
        JsonValueKind.Object => "this record",
        _ => node.Kind.ToString().ToLowerInvariant(),
    };
}
