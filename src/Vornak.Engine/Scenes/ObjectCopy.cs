using System.Linq.Expressions;
using System.Reflection;

namespace Vornak.Engine.Scenes;

/// <summary>
/// Copies an object with all below it, a living one or the model in a template. First all objects and components are
/// made, then values are taken over: lists and records anew, references to what lies inside the subtree to its copy.
/// What takes values over is compiled once for each component type, since templates are copied in the middle of play.
/// </summary>
static class ObjectCopy
{
    /// <summary>The copy gets its first callbacks from <see cref="SceneObject.FinishConstruction"/>.</summary>
    public static SceneObject Prepare(SceneObject original, string name, Scene scene, Transform? parent)
    {
        SceneObject copy = Make(original, name, scene, parent);
        Fill(original);
        Forget(original);
        return copy;
    }

    /// <summary>The root of the copy may lie below the original, but is none of its parts.</summary>
    static SceneObject Make(SceneObject original, string name, Scene scene, Transform? parent, SceneObject? root = null)
    {
        SceneObject copy = new(name, scene, parent, underConstruction: root == null) { Layer = original.Layer, Tag = original.Tag };
        root ??= copy;
        (original.copy, original.Transform.copy) = (copy, copy.Transform);
        copy.Transform.TakeLocalValues(original.Transform);
        copy.Active = original.Active;
        for (int i = 0; i < original.Components.Count; i++)
        {
            Component component = original.Components[i];
            if (component.IsRemoved) continue;
            component.copy = ComponentCopy.Of(component.GetType()).Make();
            copy.Attach((Component)component.copy);
        }
        for (int i = 0; i < original.Transform.ChildCount; i++)
        {
            SceneObject child = original.Transform.Child(i).Owner;
            if (child != root) Make(child, child.Name, scene, copy.Transform, root);
        }
        return copy;
    }

    public static void Fill(SceneObject original)
    {
        for (int i = 0; i < original.Components.Count; i++)
        {
            Component component = original.Components[i];
            if (component.copy is Component copy) ComponentCopy.Of(component.GetType()).Fill(component, copy);
        }
        for (int i = 0; i < original.Transform.ChildCount; i++) Fill(original.Transform.Child(i).Owner);
    }

    public static void Forget(SceneObject original)
    {
        original.copy = original.Transform.copy = null;
        for (int i = 0; i < original.Components.Count; i++) original.Components[i].copy = null;
        for (int i = 0; i < original.Transform.ChildCount; i++) Forget(original.Transform.Child(i).Owner);
    }
}

/// <summary>Makes and fills copies of one type of component.</summary>
sealed class ComponentCopy
{
    static readonly Dictionary<Type, ComponentCopy> known = [];

    public readonly Func<Component> Make;
    public readonly Action<Component, Component> Fill;

    ComponentCopy(Type type)
    {
        Make = Expression.Lambda<Func<Component>>(Expression.New(type)).Compile();
        ParameterExpression from = Expression.Parameter(typeof(Component)), to = Expression.Parameter(typeof(Component));
        ParameterExpression original = Expression.Variable(type), copy = Expression.Variable(type);
        Fill = Expression.Lambda<Action<Component, Component>>(Expression.Block([original, copy],
        [
            Expression.Assign(original, Expression.Convert(from, type)),
            Expression.Assign(copy, Expression.Convert(to, type)),
            .. ValueCopy.Members(type, original, copy),
            Expression.Empty(),
        ]), from, to).Compile();
    }

    public static ComponentCopy Of(Type type)
    {
        if (!known.TryGetValue(type, out ComponentCopy? copy)) known[type] = copy = new(type);
        return copy;
    }
}

static class ValueCopy
{
    /// <summary>One assignment for each member that content could set.</summary>
    public static IEnumerable<Expression> Members(Type type, Expression original, Expression copy)
    {
        foreach (ContentMember member in ContentMember.Of(type))
        {
            if (!IsCopied(member.Type)) continue;
            Expression value = Expression.MakeMemberAccess(original, member.Member), goal = Expression.MakeMemberAccess(copy, member.Member);
            Expression taken = IsPlain(member.Type) ? value
                : Expression.Call(typeof(ValueCopy<>).MakeGenericType(member.Type).GetMethod(nameof(ValueCopy<>.Of))!, value);
            Expression assign = Expression.Assign(goal, taken);
            // A property may do more than to store, and may answer what it works out as long as nothing was set.
            yield return member.Member is FieldInfo ? assign
                : Expression.IfThen(Expression.Not(Expression.Call(typeof(ValueCopy), nameof(Same), [member.Type], value, goal)), assign);
        }
    }

    static bool Same<T>(T a, T b) => EqualityComparer<T>.Default.Equals(a, b);

    /// <summary>Not taken over: callbacks, running routines and collections other than lists, which belong to play.</summary>
    static bool IsCopied(Type type) =>
        ContentReader.ElementOf(type) is { } element ? IsCopied(element)
        : type.IsPrimitive || type == typeof(string) || type != typeof(Routine) && type.Namespace?.StartsWith("System.Collections") != true
            && !type.IsAssignableTo(typeof(Delegate));

    /// <summary>Values without references, and assets, which all copies share.</summary>
    public static bool IsPlain(Type type)
    {
        if (type.IsPrimitive || type.IsEnum || type == typeof(string) || Resources.IsKind(type)) return true;
        if (type.IsAssignableTo(typeof(LiveObject)) || ContentReader.ElementOf(type) != null) return false;
        return type.IsValueType ? ContentMember.Of(type).All(static m => IsPlain(m.Type)) : !ContentReader.IsRecord(type);
    }
}

/// <summary>Copies a value of type T that holds references.</summary>
static class ValueCopy<T>
{
    static readonly Func<T, T> copy = Choose();

    public static T Of(T value) => value is null ? value : copy(value);

    static Func<T, T> Choose()
    {
        Type type = typeof(T);
        if (type.IsAssignableTo(typeof(LiveObject))) return static value => ((LiveObject)(object)value!).copy is T inside ? inside : value;
        if (ContentReader.ElementOf(type) is { } element)
            return typeof(ValueCopy<T>).GetMethod(type.IsArray ? nameof(Array) : nameof(List), BindingFlags.Static | BindingFlags.NonPublic)!
                .MakeGenericMethod(element).CreateDelegate<Func<T, T>>();
        ParameterExpression original = Expression.Parameter(type), made = Expression.Variable(type);
        return Expression.Lambda<Func<T, T>>(Expression.Block([made],
        [
            Expression.Assign(made, type.IsValueType ? original : Expression.New(type)),
            .. ValueCopy.Members(type, original, made),
            made,
        ]), original).Compile();
    }

    static TItem[] Array<TItem>(TItem[] items)
    {
        TItem[] copies = (TItem[])items.Clone();
        if (!ValueCopy.IsPlain(typeof(TItem)))
            for (int i = 0; i < copies.Length; i++) copies[i] = ValueCopy<TItem>.Of(copies[i]);
        return copies;
    }

    static List<TItem> List<TItem>(List<TItem> items)
    {
        List<TItem> copies = [.. items];
        if (!ValueCopy.IsPlain(typeof(TItem)))
            for (int i = 0; i < copies.Count; i++) copies[i] = ValueCopy<TItem>.Of(copies[i]);
        return copies;
    }
}
