/*
 * Registers the keys that online play adds and gives each a row on the controls page. Attach first
 * adds every action with its default key, then hooks the start of the binder, where AddRows copies
 * existing rows downwards. The properties look keys up by the same action names that the columns
 * table holds, so a name changed in one place has to change in the other.
 */
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Menu;

namespace Vornak.Online;

/// <summary>What online play adds to the keys of the game. They are chosen, stored and reset with all others.</summary>
public static class Controls
{
    /// <summary>From one row of the controls page to the next.</summary>
    const float RowStep = 43;

    public static Key OpenChat => KeyBindings.Of("Open chat");
    public static Key CloseChat => KeyBindings.Of("Close chat");
    public static Key SeePlayers => KeyBindings.Of("See players");
    public static Key Markers => KeyBindings.Of("Markers");
    public static Key Whine => KeyBindings.Of("Whine");
    public static Key Graffiti => KeyBindings.Of("Graffiti");
    public static Key Headlamp => KeyBindings.Of("Headlamp");

    /// <summary>Each column of the page goes on below its last row.</summary>
    static readonly (string Below, string Caption, (string Action, Key Key)[] Added)[] columns =
    [
        ("Slowmo", "MainName (13)", [("Open chat", Key.Return), ("Close chat", Key.Escape), ("See players", Key.Tab), ("Markers", Key.M), ("Whine", Key.B)]),
        ("Unarmed", "MainName (24)", [("Graffiti", Key.T), ("Headlamp", Key.L)]),
    ];

    public static void Attach()
    {
        foreach ((_, _, (string Action, Key Key)[] added) in columns)
            foreach ((string action, Key key) in added) KeyBindings.Add(action, key);
        MenuHooks.BinderStarted.Attach(0, start: static (ref call, _, ref _) =>
        {
            AddRows(call.Binder.controlMenu.Transform);
            return true;
        });
    }

    static void AddRows(Transform page)
    {
        // Entry i lands i + 1 steps below the named row: "Close chat" has i = 1, so it stands 2 *
        // 43 = 86 units below "Slowmo".
        foreach ((string below, string caption, (string Action, Key Key)[] added) in columns)
            for (int i = 0; i < added.Length; i++)
            {
                CopyDown(page, below, i + 1).Owner.Name = added[i].Action;
                CopyDown(page, caption, i + 1).Get<Label>()!.Text = added[i].Action;
            }
    }

    /// <summary>
    /// Throws if the page has nothing of that name. Y grows upwards, so subtracting moves the copy
    /// down.
    /// </summary>
    static Box CopyDown(Transform page, string name, int rows)
    {
        Box original = page.Find(name)!.Owner.Get<Box>()!, copy = original.Owner.Copy(page).Get<Box>()!;
        copy.AnchoredPosition = original.AnchoredPosition - new Vector2(0, rows * RowStep);
        return copy;
    }
}
