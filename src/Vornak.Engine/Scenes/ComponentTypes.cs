/*
 * Finds a component type by its simple name, and scans the loaded assemblies only when the name is
 * unknown and their number has changed since the last scan.
 */
using System.Reflection;

namespace Vornak.Engine.Scenes;

/// <summary>Components of the engine and of everything that builds on it, by simple type name.</summary>
static class ComponentTypes
{
    static readonly Dictionary<string, Type> byName = [];
    static int assembliesSeen;

    public static Type? Named(string name)
    {
        if (!byName.ContainsKey(name)) LookIntoNewAssemblies();
        return byName.GetValueOrDefault(name);
    }

    static void LookIntoNewAssemblies()
    {
        Assembly[] assemblies = AppDomain.CurrentDomain.GetAssemblies();
        if (assemblies.Length == assembliesSeen) return;
        assembliesSeen = assemblies.Length;
        string engine = typeof(Component).Assembly.GetName().Name!;
        foreach (Assembly assembly in assemblies)
        {
            // Assemblies without a direct reference to the engine are passed over before their
            // types are listed.
            if (assembly != typeof(Component).Assembly && !assembly.GetReferencedAssemblies().Any(a => a.Name == engine)) continue;
            // The first type under a name keeps it, through later scans too.
            foreach (Type type in assembly.GetTypes())
                if (type.IsSubclassOf(typeof(Component)) && !type.IsAbstract) byName.TryAdd(type.Name, type);
        }
    }
}
