/*
 * Works out by reflection what a component type overrides and where it stands in the order, once
 * for each type. Of answers from the cache and runs the constructor on a miss. The constructor
 * also collects the lists from Find under which components of the type are found.
 */
using System.Reflection;

namespace Vornak.Engine.Scenes;

/// <summary>What the engine knows of a component by its type: which callbacks it overrides, and its place in the order.</summary>
sealed class ComponentKind
{
    static readonly Dictionary<Type, ComponentKind> known = [];

    public readonly int Order, StartOrder;
    public readonly bool HasStarted, HasStep, HasFrame, HasAfterFrame, HasWillBeDrawn;
    public readonly bool HasContacts, HasContactLasts;

    /// <summary>The type and its bases up to Component: a search for any of them finds it.</summary>
    public readonly ComponentList[] FoundAs;

    ComponentKind(Type type)
    {
        // An attribute on a base class counts too, unless the type carries its own.
        Order = type.GetCustomAttribute<OrderAttribute>()?.Order ?? 0;
        StartOrder = type.GetCustomAttribute<StartOrderAttribute>()?.Order ?? 100;
        HasStarted = Overrides(type, nameof(Component.Started));
        HasStep = Overrides(type, nameof(Component.Step));
        HasFrame = Overrides(type, nameof(Component.Frame));
        HasAfterFrame = Overrides(type, nameof(Component.AfterFrame));
        HasWillBeDrawn = Overrides(type, nameof(Component.WillBeDrawn));
        HasContactLasts = Overrides(type, nameof(Component.ContactLasts));
        // ContactLasts alone sets both flags.
        HasContacts = HasContactLasts || Overrides(type, nameof(Component.ContactBegan))
            || Overrides(type, nameof(Component.TriggerEntered)) || Overrides(type, nameof(Component.TriggerStays))
            || Overrides(type, nameof(Component.TriggerLeft));
        List<ComponentList> lists = [];
        // For B : A : Component this takes the lists of B, A and Component, in that order.
        for (Type t = type; t != typeof(LiveObject); t = t.BaseType!) lists.Add(Find.ListOf(t));
        FoundAs = [.. lists];
    }

    public static ComponentKind Of(Type type)
    {
        if (!known.TryGetValue(type, out ComponentKind? kind)) known[type] = kind = new(type);
        return kind;
    }

    /// <summary>
    /// GetMethod gives the most derived version, so an override in a class between the type and
    /// Component counts too. An overload under a callback's name would make it throw.
    /// </summary>
    static bool Overrides(Type type, string callback) =>
        type.GetMethod(callback, BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.Public)!.DeclaringType != typeof(Component);
}
