using System.Reflection;
using System.Runtime.CompilerServices;

namespace Vornak.Engine.Platform;

/// <summary>
/// Compiles the game's operations beside the loading of the first scene. Otherwise each is compiled when it is first called,
/// and the first explosion of a run makes the picture stand still.
/// </summary>
public static class Precompiler
{
    public static void Start(params Assembly[] assemblies) =>
        new Thread(() => Compile(assemblies)) { IsBackground = true, Priority = ThreadPriority.BelowNormal, Name = "Precompiler" }.Start();

    static void Compile(Assembly[] assemblies)
    {
        const BindingFlags all = BindingFlags.DeclaredOnly | BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;
        foreach (Assembly assembly in assemblies)
        {
            foreach (Type type in assembly.GetTypes())
            {
                if (type.ContainsGenericParameters) continue;
                foreach (MethodInfo method in type.GetMethods(all))
                    if (!method.IsAbstract && !method.ContainsGenericParameters && method.GetMethodBody() != null)
                        RuntimeHelpers.PrepareMethod(method.MethodHandle);
            }
        }
    }
}
