using System.Reflection;

namespace Vornak.Engine.Scenes;

/// <summary>A property that belongs to play, such as a speed: content cannot set it, and copies begin without it.</summary>
[AttributeUsage(AttributeTargets.Property | AttributeTargets.Field)]
public sealed class PlayOnlyAttribute : Attribute;

/// <summary>
/// What content may set on a component or record, and what a copy takes over: public fields and public properties that
/// can be read and written, inherited ones included.
/// </summary>
sealed class ContentMember
{
    static readonly Dictionary<Type, ContentMember[]> known = [];

    ContentMember(MemberInfo member, Type type) => (Member, Type) = (member, type);

    public MemberInfo Member { get; }
    public Type Type { get; }
    public string Name => Member.Name;

    public void Set(object target, object? value)
    {
        if (Member is FieldInfo variable) variable.SetValue(target, value);
        else ((PropertyInfo)Member).SetValue(target, value);
    }

    /// <summary>By name. Content begins all names with a small letter, whatever the member's own spelling.</summary>
    public static ContentMember? Find(Type type, string name)
    {
        ContentMember? found = null;
        foreach (ContentMember member in Of(type))
        {
            if (member.Name == name) return member;
            if (member.Name.Equals(name, StringComparison.OrdinalIgnoreCase)) found ??= member;
        }
        return found;
    }

    public static ContentMember[] Of(Type type)
    {
        if (known.TryGetValue(type, out ContentMember[]? members)) return members;
        List<ContentMember> found = [];
        for (Type? t = type; t != null && t != typeof(LiveObject) && t != typeof(object); t = t.BaseType)
        {
            const BindingFlags own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.DeclaredOnly;
            foreach (FieldInfo f in t.GetFields(own))
                if (!f.IsInitOnly && IsOpen(f)) found.Add(new(f, f.FieldType));
            foreach (PropertyInfo p in t.GetProperties(own))
                if (p.GetMethod is { IsPublic: true } && p.SetMethod is { IsPublic: true } && p.GetIndexParameters().Length == 0 && IsOpen(p))
                    found.Add(new(p, p.PropertyType));
        }
        return known[type] = [.. found];

        bool IsOpen(MemberInfo m) =>
            !m.IsDefined(typeof(PlayOnlyAttribute)) && !found.Exists(f => f.Name == m.Name);
    }
}
