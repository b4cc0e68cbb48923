namespace Vornak.Game;

/// <summary>The keys of the bound actions. Each is stored under the action's name once the player has chosen another one.</summary>
public static class KeyBindings
{
    static readonly List<(string Action, Key Key)> defaults =
    [
        ("MoveLeft", Key.A), ("MoveRight", Key.D), ("MoveUp", Key.W), ("MoveDown", Key.S), ("Jump", Key.Space), ("Fire", Key.Mouse0),
        ("Reload", Key.R), ("Levitate", Key.Mouse1), ("Kick", Key.F), ("ToggleUI", Key.F2), ("Use", Key.E), ("Switch1", Key.Alpha1),
        ("Switch2", Key.Alpha2), ("Switch3", Key.Alpha3), ("Slowmo", Key.Q), ("Ragdoll", Key.X), ("Walk", Key.LeftControl),
        ("ViewAmmo", Key.Tab), ("EnterVehicle", Key.G), ("Restart", Key.Alpha0), ("ToggleTimer", Key.Backslash), ("SkipSong", Key.K),
        ("Unarmed", Key.H), ("PickUp", Key.V),
    ];

    /// <summary>Another layer has something to press as well. Before the first scene.</summary>
    public static void Add(string action, Key key) => defaults.Add((action, key));

    public static IEnumerable<string> Actions => defaults.Select(static d => d.Action);

    /// <summary>The key that the player has chosen for an action.</summary>
    public static Key Of(string action)
    {
        foreach ((string name, Key key) in defaults)
            if (name == action) return (Key)Settings.GetInt(action, (int)key);
        throw new ArgumentException($"There is no action {action}.");
    }

    public static void Reset()
    {
        foreach ((string action, Key key) in defaults) Settings.SetInt(action, (int)key);
    }

    /// <summary>What the player has chosen stays.</summary>
    public static void WriteMissing()
    {
        foreach ((string action, Key key) in defaults)
            if (!Settings.Has(action)) Settings.SetInt(action, (int)key);
    }

    public static void Read(Dictionary<string, Key> into)
    {
        foreach (string action in Actions) into[action] = Of(action);
    }
}
