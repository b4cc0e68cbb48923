using System.Linq.Expressions;
using System.Reflection;

namespace Vornak.Engine.Scenes;

/// <summary>Operations that are called by name with one argument of type T. Looked up once for each component type.</summary>
static class Messages<T>
{
    static readonly Dictionary<(Type, string), Action<Component, T>?> operations = [];

    public static void Send(Component component, string operation, T argument)
    {
        (Type, string) key = (component.GetType(), operation);
        if (!operations.TryGetValue(key, out Action<Component, T>? call)) operations[key] = call = Look(key.Item1, operation);
        call?.Invoke(component, argument);
    }

    static Action<Component, T>? Look(Type type, string operation)
    {
        for (Type? t = type; t != null && t != typeof(Component); t = t.BaseType)
        {
            foreach (MethodInfo method in t.GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
            {
                if (method.Name != operation || method.IsGenericMethod) continue;
                ParameterInfo[] parameters = method.GetParameters();
                if (parameters.Length != 1 || !parameters[0].ParameterType.IsAssignableFrom(typeof(T))) continue;
                ParameterExpression target = Expression.Parameter(typeof(Component)), argument = Expression.Parameter(typeof(T));
                Expression call = Expression.Call(Expression.Convert(target, type), method, Expression.Convert(argument, parameters[0].ParameterType));
                return Expression.Lambda<Action<Component, T>>(call, target, argument).Compile();
            }
        }
        return null;
    }
}
