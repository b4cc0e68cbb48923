using System.Reflection;
using System.Runtime.CompilerServices;

namespace Vornak.Engine.Platform;

/// <summary>
/// Compiles the game's operations beside the loading of the first scene. Otherwise each is compiled when it is first called,
/// and the first explosion of a run makes the picture stand still.
/// </summary>
public static class Precompiler
{
    const BindingFlags All = BindingFlags.DeclaredOnly | BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;

    public static void Start(params Assembly[] assemblies) =>
        new Thread(() => Compile([.. assemblies, typeof(nkast.Aether.Physics2D.Dynamics.World).Assembly])) { IsBackground = true, Priority = ThreadPriority.BelowNormal, Name = "Precompiler" }.Start();

    static void Compile(Assembly[] assemblies)
    {
        HashSet<Type> generics = [];
        foreach (Type type in assemblies.SelectMany(static assembly => assembly.GetTypes()))
        {
            if (type.ContainsGenericParameters) continue;
            foreach (FieldInfo field in type.GetFields(All)) Note(field.FieldType);
            foreach (MethodBase method in Compile(type))
                foreach (LocalVariableInfo local in method.GetMethodBody()!.LocalVariables) Note(local.LocalType);
        }
        foreach (Type type in generics) Compile(type);

        // Lists and the like have code of their own for each kind of value that they hold. That for references is shared.
        void Note(Type type)
        {
            if (type is { IsConstructedGenericType: true, ContainsGenericParameters: false } && type.GenericTypeArguments.Any(static t => t.IsValueType))
                generics.Add(type);
        }
    }

    /// <summary>Returns what it has compiled.</summary>
    static List<MethodBase> Compile(Type type)
    {
        RuntimeTypeHandle[] arguments = [.. type.GenericTypeArguments.Select(static t => t.TypeHandle)];
        List<MethodBase> compiled = [];
        foreach (MethodBase method in (MethodBase[])[.. type.GetMethods(All), .. type.GetConstructors(All)])
        {
            if (method.IsAbstract || method.ContainsGenericParameters || method.GetMethodBody() == null) continue;
            RuntimeHelpers.PrepareMethod(method.MethodHandle, arguments);
            compiled.Add(method);
        }
        return compiled;
    }
}
