namespace Vornak.World;

/// <summary>
/// Things in a level switch each other on by number. A sender names one; every component on an object with the tag that
/// has an operation <c>Activate(int)</c> hears it, and those whose own number it is react.
/// </summary>
public static class Activation
{
    const string Tag = "Activateable";

    // Whoever hears may send on at once: each call takes the end of the list.
    static readonly List<SceneObject> receivers = [];

    public static void Send(int id)
    {
        int first = receivers.Count;
        Find.AllWithTag(Tag, receivers);
        int end = receivers.Count;
        for (int i = first; i < end; i++) receivers[i].Send("Activate", id);
        receivers.RemoveRange(first, end - first);
    }

    /// <summary>Everything that reacts to a number: such components keep their own in a field "id".</summary>
    public static List<Component> ReceiversOf(int id)
    {
        List<SceneObject> tagged = [];
        Find.AllWithTag(Tag, tagged);
        return [.. tagged.SelectMany(static o => o.Components).Where(c =>
            c.GetType().GetMethod("Activate", [typeof(int)]) != null && id.Equals(c.GetType().GetField("id")?.GetValue(c)))];
    }
}
