using System.Reflection;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Interface;

/// <summary>
/// What the use of a control sets off: operations that content names, then listeners that code adds. A copy of the control
/// keeps the former only.
/// </summary>
public sealed class Signal<T>
{
    readonly List<Delegate> listeners = [];

    public List<NamedCall> Calls { get; set; } = [];

    public void Add(Action listener) => Join(listener);
    public void Add(Action<T> listener) => Join(listener);
    public void Remove(Action listener) => listeners.Remove(listener);
    public void Remove(Action<T> listener) => listeners.Remove(listener);

    void Join(Delegate listener)
    {
        if (!listeners.Contains(listener)) listeners.Add(listener);
    }

    /// <param name="control">Where named operations without a target of their own are looked for.</param>
    public void Raise(T value, Component control)
    {
        foreach (NamedCall call in Calls.ToArray()) Try(() => call.Run(value, control.Transform));
        foreach (Delegate listener in listeners.ToArray())
            Try(() =>
            {
                if (listener is Action<T> wantsValue) wantsValue(value);
                else ((Action)listener)();
            });
    }

    /// <summary>A failing listener does not keep the others from hearing.</summary>
    static void Try(Action call)
    {
        try { call(); }
        catch (Exception error) { Log.Exception(error); }
    }
}

/// <summary>
/// An operation of an object's components by its name, with a fixed argument or none. Without one, an operation that takes
/// an argument gets the value of the control. Without a target, the nearest object above the control that has the operation
/// runs it.
/// </summary>
public sealed class NamedCall
{
    public SceneObject? Target { get; set; }
    public string Operation { get; set; } = "";
    public float? Number { get; set; }
    public string? Text { get; set; }
    public SceneObject? Object { get; set; }

    internal void Run(object? value, Transform control)
    {
        object? argument = Number ?? Text ?? Object ?? value;
        if (Target != null)
        {
            if (TryRun(Target, argument)) return;
        }
        else
            for (Transform? above = control; above != null; above = above.Parent)
                if (TryRun(above.Owner, argument)) return;
        Log.Warning($"{Target ?? control.Owner} has no operation {Operation} for a control.");
    }

    bool TryRun(SceneObject target, object? argument)
    {
        foreach (Component component in target.Components.ToArray())
        {
            foreach (MethodInfo method in component.GetType().GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic))
            {
                if (method.Name != Operation || !TryFit(method.GetParameters(), argument, out object?[] arguments)) continue;
                method.Invoke(component, BindingFlags.DoNotWrapExceptions, null, arguments, null);
                return true;
            }
        }
        return false;
    }

    static bool TryFit(ParameterInfo[] parameters, object? argument, out object?[] arguments)
    {
        arguments = [];
        if (parameters.Length == 0) return true;
        if (parameters.Length > 1) return false;
        Type type = parameters[0].ParameterType;
        if (argument is SceneObject target && type.IsAssignableTo(typeof(Component))) argument = target.Components.FirstOrDefault(type.IsInstanceOfType);
        else if (argument is float number && type == typeof(int)) argument = Maths.Round(number);
        arguments = [argument];
        return type.IsInstanceOfType(argument);
    }
}
