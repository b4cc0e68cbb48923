using System.Text.RegularExpressions;
using Vornak.Engine.Interface;

namespace Vornak.Menu;

/// <summary>
/// Shows which key each action has and lets the player choose another one. It comes after the menu, for which the chosen key
/// is none.
/// </summary>
[Order(1)]
public sealed partial class ControlBinder : Component
{
    const string ChooseKey = "Choose a key to change it";

    /// <summary>Every key there is, in the order of the numbers.</summary>
    public int[] values = [];

    /// <summary>The action that waits for a key.</summary>
    public string bindingTo = "";
    public bool binding;

    /// <summary>Said while no action waits for a key.</summary>
    string advice = ChooseKey;

    /// <summary>The click that began it may still be seen in that frame.</summary>
    int begunInFrame;

    /// <summary>What shows the key of each action.</summary>
    public readonly Dictionary<string, Label> texts = [];
    public Label bindText = null!;

    /// <summary>The page with all of them, each on an object called like its action.</summary>
    public SceneObject controlMenu = null!;

    protected override void Started()
    {
        BinderCall call = new() { Binder = this };
        MenuHooks.BinderStarted.Run(ref call, static (ref c) => c.Binder.Open());
    }

    void Open()
    {
        values = [.. Enum.GetValues<Key>().Select(static key => (int)key)];
        foreach (string action in KeyBindings.Actions) texts[action] = controlMenu.Transform.Find(action)!.Owner.Get<Label>()!;
        KeyBindings.WriteMissing();
        UpdateBindings();
    }

    public void ResetBinds()
    {
        BinderCall call = new() { Binder = this };
        MenuHooks.BindsReset.Run(ref call, static (ref c) =>
        {
            KeyBindings.Reset();
            c.Binder.UpdateBindings();
            c.Binder.advice = ChooseKey;
        });
    }

    public void UpdateBindings()
    {
        BinderCall call = new() { Binder = this };
        MenuHooks.BindingsUpdated.Run(ref call, static (ref c) =>
        {
            foreach ((string action, Label text) in c.Binder.texts) text.Text = NameOf(Settings.GetInt(action)) ?? text.Text;
        });
    }

    static string? NameOf(int key) => key switch
    {
        -3 => NameOf(Key.Mouse2),
        -2 => NameOf(Key.Mouse1),
        -1 => NameOf(Key.Mouse0),
        > 0 => NameOf((Key)key),
        _ => null,
    };

    /// <summary>As it is written on the key.</summary>
    static string NameOf(Key key) => key switch
    {
        Key.Mouse0 => "Left mouse",
        Key.Mouse1 => "Right mouse",
        Key.Mouse2 => "Middle mouse",
        >= Key.Alpha0 and <= Key.Alpha9 => (key - Key.Alpha0).ToString(),
        _ => WordStart.Replace(key.ToString(), " ").Replace("Control", "Ctrl")
    };

    [GeneratedRegex("(?<=[a-z])(?=[A-Z0-9])")]
    private static partial Regex WordStart { get; }

    /// <summary>The next key goes to the action that the object is called like.</summary>
    public void BindObject(SceneObject action) => BindTo(action.Name);

    public void BindTo(string action)
    {
        bindingTo = action;
        binding = true;
        begunInFrame = Time.FrameNumber;
    }

    protected override void Frame()
    {
        bindText.Text = binding ? $"Binding to <color=\"red\">{bindingTo}</color>\nPress Escape to cancel" : advice;
        if (!binding || !QVInput.AnyKeyDown || Time.FrameNumber == begunInFrame) return;
        if (QVInput.GetKeyDown(Key.Escape)) binding = false;
        else if (Array.Find(values, static key => IsDown((Key)key)) is not 0 and var key) Bind(key);
    }

    /// <summary>In a long frame a key may be down and up again.</summary>
    static bool IsDown(Key key) => QVInput.GetKey(key) || QVInput.GetKeyDown(key);

    void Bind(int key)
    {
        Settings.SetInt(bindingTo, key);
        binding = false;
        UpdateBindings();
        string name = texts[bindingTo].Text;
        advice = texts.Values.Count(text => text.Text == name) > 1 ? $"{name} has another action too" : ChooseKey;
    }
}
