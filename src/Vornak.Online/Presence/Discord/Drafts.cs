namespace DiscordIPC;

/// <summary>Activities that an add-on keeps ready, to show one of them or all in turn. Any thread.</summary>
public static class Drafts
{
    static readonly Lock sync = new();
    static readonly List<(object Id, Activity Activity)> saved = [];

    /// <summary>The next one to come in turn; negative while none does.</summary>
    static int next = -1;

    public static void Save(object id, Activity activity)
    {
        lock (sync) saved.Add((id, activity));
    }

    /// <summary>Shows the first one of that id. False if there is none.</summary>
    public static bool Show(object id)
    {
        Activity? found;
        lock (sync) found = saved.Find(draft => draft.Id.Equals(id)).Activity;
        if (found != null) RichPresence.Activity = found;
        return found != null;
    }

    public static void StartRolling()
    {
        lock (sync) next = saved.Count > 0 ? 0 : -1;
    }

    public static void StopRolling()
    {
        lock (sync) next = -1;
    }

    /// <summary>With each update.</summary>
    internal static void Roll()
    {
        Activity shown;
        lock (sync)
        {
            if (next < 0) return;
            shown = saved[next].Activity;
            next = (next + 1) % saved.Count;
        }
        RichPresence.Activity = shown;
    }
}
