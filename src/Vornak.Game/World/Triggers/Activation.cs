namespace Vornak.World;

/// <summary>
/// Things in a level switch each other on by number. A sender names one; every component on an object with the tag that
/// has an operation <c>Activate(int)</c> hears it, and those whose own number it is react.
/// </summary>
public static class Activation
{
    public const string Tag = "Activateable";

    // Whoever hears may send on at once: each call takes the end of the list.
    static readonly List<SceneObject> receivers = [];

    public static void Send(int id) => TriggerHooks.Activate.Call(id);

    internal static void TellAll(int id)
    {
        int first = receivers.Count;
        Find.AllWithTag(Tag, receivers);
        int end = receivers.Count;
        for (int i = first; i < end; i++) receivers[i].Send("Activate", id);
        receivers.RemoveRange(first, end - first);
    }

    /// <summary>Everything that reacts to a number, things that rest far from the player too.</summary>
    public static List<Component> ReceiversOf(int id) => [.. Receivers.Where(c => NumberOf(c) == id)];

    /// <summary>All components of things that hear numbers, in the order in which they do.</summary>
    public static IEnumerable<Component> Receivers
    {
        get
        {
            List<SceneObject> tagged = [];
            Find.AllWithTag(Tag, tagged, includeInactive: true);
            return tagged.SelectMany(static o => o.Components);
        }
    }

    /// <summary>The number that a component reacts to, if any: it keeps it in a field "id".</summary>
    public static int? NumberOf(Component receiver) =>
        receiver.GetType().GetMethod("Activate", [typeof(int)]) == null ? null : receiver.GetType().GetField("id")?.GetValue(receiver) as int?;
}
