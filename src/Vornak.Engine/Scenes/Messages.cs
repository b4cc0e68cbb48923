using System.Linq.Expressions;
using System.Reflection;

namespace Vornak.Engine.Scenes;

/// <summary>Operations that are called by name, without or with one argument. Looked up once for each component type.</summary>
static class Messages
{
    static readonly Dictionary<(Type, string), Action<Component>?> operations = [];

    public static void Send(Component component, string operation)
    {
        (Type, string) key = (component.GetType(), operation);
        if (!operations.TryGetValue(key, out Action<Component>? call)) operations[key] = call = Look<Action<Component>>(key.Item1, operation);
        call?.Invoke(component);
    }

    public static void Send<T>(Component component, string operation, T argument)
    {
        (Type, string) key = (component.GetType(), operation);
        Dictionary<(Type, string), Action<Component, T>?> known = WithArgument<T>.Operations;
        if (!known.TryGetValue(key, out Action<Component, T>? call)) known[key] = call = Look<Action<Component, T>>(key.Item1, operation, typeof(T));
        call?.Invoke(component, argument);
    }

    static class WithArgument<T>
    {
        public static readonly Dictionary<(Type, string), Action<Component, T>?> Operations = [];
    }

    /// <summary>The most derived operation of that name that takes exactly these arguments, non-public ones too.</summary>
    static TCall? Look<TCall>(Type type, string operation, params Type[] arguments) where TCall : Delegate
    {
        for (Type? t = type; t != null && t != typeof(Component); t = t.BaseType)
        {
            foreach (MethodInfo method in t.GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
            {
                if (method.Name != operation || method.IsGenericMethod) continue;
                ParameterInfo[] taken = method.GetParameters();
                if (taken.Length != arguments.Length || !taken.Zip(arguments).All(static p => p.First.ParameterType.IsAssignableFrom(p.Second))) continue;
                ParameterExpression target = Expression.Parameter(typeof(Component));
                ParameterExpression[] given = [.. arguments.Select(static a => Expression.Parameter(a))];
                Expression call = Expression.Call(Expression.Convert(target, type), method,
                    given.Zip(taken, static (g, p) => Expression.Convert(g, p.ParameterType)));
                return Expression.Lambda<TCall>(call, [target, .. given]).Compile();
            }
        }
        return null;
    }
}
