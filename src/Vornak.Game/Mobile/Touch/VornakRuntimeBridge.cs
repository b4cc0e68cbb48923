using System.Globalization;
using System.Reflection;

namespace Vornak.Mobile;

/// <summary>
/// The player's state and operations by the names of members, for whoever is not built together with the game. What is
/// missing gives a default, never an error. Each name is looked up once.
/// </summary>
public static class VornakRuntimeBridge
{
    const BindingFlags Members = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;

    static readonly Dictionary<(Type, string), FieldInfo?> fields = [];
    static readonly Dictionary<(Type, string), MethodInfo[]> methods = [];
    static readonly Dictionary<string, Type?> types = [];

    public static PlayerScript? Player() => PlayerScript.player is { } player && player != null ? player : null;
    public static BodyScript? PlayerBody() => Player()?.bodyScript is { } body && body != null ? body : null;

    // ---- Fields ----

    public static FieldInfo? Field(object? target, string name)
    {
        if (target == null) return null;
        (Type, string) key = (target.GetType(), name);
        if (!fields.TryGetValue(key, out FieldInfo? field)) fields[key] = field = key.Item1.GetField(name, Members);
        return field;
    }

    public static object? Get(object? target, string name) => Field(target, name)?.GetValue(target);

    public static bool Set(object? target, string name, object? value)
    {
        if (Field(target, name) is not { } field) return false;
        try { field.SetValue(target, value); }
        catch (Exception) { return false; }
        return true;
    }

    public static string String(object? target, string name, string absent) => Read(target, name, absent, static v => Convert.ToString(v, CultureInfo.InvariantCulture)!);
    public static int Int(object? target, string name, int absent) => Read(target, name, absent, static v => Convert.ToInt32(v, CultureInfo.InvariantCulture));
    public static float Float(object? target, string name, float absent) => Read(target, name, absent, static v => Convert.ToSingle(v, CultureInfo.InvariantCulture));
    public static bool Bool(object? target, string name, bool absent) => Read(target, name, absent, static v => Convert.ToBoolean(v, CultureInfo.InvariantCulture));

    static T Read<T>(object? target, string name, T absent, Func<object, T> convert)
    {
        if (Get(target, name) is not { } value) return absent;
        try { return convert(value); }
        catch (Exception error) when (error is FormatException or InvalidCastException or OverflowException) { return absent; }
    }

    // ---- Operations ----

    /// <summary>Runs the first operation of that name that takes so many arguments and does not fail.</summary>
    public static object? Invoke(object? target, string name, params object?[] arguments)
    {
        if (target == null) return null;
        (Type, string) key = (target.GetType(), name);
        if (!methods.TryGetValue(key, out MethodInfo[]? found))
            methods[key] = found = [.. key.Item1.GetMethods(Members).Where(method => method.Name == name)];
        foreach (MethodInfo method in found)
        {
            if (method.GetParameters().Length != arguments.Length) continue;
            try { return method.Invoke(target, arguments); }
            catch (Exception) { }
        }
        return null;
    }

    // ---- Things of the scene ----

    public static Transform? TransformOf(object? target) => (target as Component)?.Transform;

    /// <summary>A kind of component of the game, by its full name.</summary>
    public static Type? Resolve(string typeName)
    {
        if (!types.TryGetValue(typeName, out Type? type))
            types[typeName] = type = typeof(PlayerScript).Assembly.GetType(typeName) is { } known && known.IsAssignableTo(typeof(Component)) ? known : null;
        return type;
    }

    /// <summary>The simple name of a type is enough.</summary>
    public static List<Component> FindAll(string typeName)
    {
        Type? type = Resolve(typeName);
        return [.. Find.All<Component>().Where(component => type != null ? type.IsInstanceOfType(component) : component.GetType().Name == typeName)];
    }

    public static Component? FindFirst(string typeName) => FindAll(typeName).FirstOrDefault();
}
