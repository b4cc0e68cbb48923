/*
 * Calls a component's method by its name and does nothing if no method fits. Send looks in a cache
 * keyed by component type and name; on a miss, Look searches the class chain and has Call or
 * CallWith wrap the method in a delegate, so reflection is paid for only once per key.
 */
using System.Reflection;

namespace Vornak.Engine.Scenes;

/// <summary>Operations that are called by name, without or with one argument. Looked up once for each component type.</summary>
static class Messages
{
    static readonly Dictionary<(Type, string), Action<Component>?> operations = [];

    public static void Send(Component component, string operation)
    {
        (Type, string) key = (component.GetType(), operation);
        // A failed search is stored as null too, so a missing operation is not searched for again.
        if (!operations.TryGetValue(key, out Action<Component>? call)) operations[key] = call = Look(Call<Component>, key.Item1, operation);
        call?.Invoke(component);
    }

    public static void Send<T>(Component component, string operation, T argument)
    {
        (Type, string) key = (component.GetType(), operation);
        Dictionary<(Type, string), Action<Component, T>?> known = WithArgument<T>.Operations;
        // The search goes by T as the caller's code states it, not by the argument's runtime type.
        if (!known.TryGetValue(key, out Action<Component, T>? call)) known[key] = call = Look(CallWith<Component, T>, key.Item1, operation, typeof(T));
        call?.Invoke(component, argument);
    }

    /// <summary>
    /// Each T gets its own dictionary, so delegates keep their exact type and a value type argument
    /// is not boxed.
    /// </summary>
    static class WithArgument<T>
    {
        public static readonly Dictionary<(Type, string), Action<Component, T>?> Operations = [];
    }

    /// <summary>The most derived operation of that name that takes exactly these arguments, non-public ones too.</summary>
    static TCall? Look<TCall>(Func<MethodInfo, TCall> caller, Type type, string operation, params Type[] arguments) where TCall : Delegate
    {
        const BindingFlags all = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        // Climbs class by class because private methods of a base class are not found from the
        // derived one. It stops before Component, whose own methods cannot be called this way.
        for (Type? t = type; t != null && t != typeof(Component); t = t.BaseType)
        {
            if (t.GetMethod(operation, all, arguments) is not { ContainsGenericParameters: false } found || found.ReturnType != typeof(void)) continue;
            // A number of another kind would be found too.
            if (!found.GetParameters().Zip(arguments).All(static p => p.First.ParameterType.IsAssignableFrom(p.Second))) continue;
            // The caller passed in only names the generic method; it is bound anew to t, the class
            // that declares the operation, so that the cast and delegate fit.
            MethodInfo call = caller.Method.GetGenericMethodDefinition().MakeGenericMethod([t, .. arguments]);
            return (TCall)call.Invoke(null, [found])!;
        }
        return null;
    }

    static Action<Component> Call<TTarget>(MethodInfo operation) where TTarget : Component
    {
        Action<TTarget> call = operation.CreateDelegate<Action<TTarget>>();
        return component => call((TTarget)component);
    }

    static Action<Component, T> CallWith<TTarget, T>(MethodInfo operation) where TTarget : Component
    {
        Action<TTarget, T> call = operation.CreateDelegate<Action<TTarget, T>>();
        return (component, argument) => call((TTarget)component, argument);
    }
}
