namespace Vornak.Menu;

public struct MenuCall
{
    public MainMenuManager Menu;
}

public struct WarningCall
{
    public ViolenceScreen Screen;
}

public struct BinderCall
{
    public ControlBinder Binder;
}

public struct MissionChoice
{
    public Mission Mission;
}

/// <summary>Where other layers step into the menus.</summary>
public static class MenuHooks
{
    public static readonly Operation<MenuCall> Started = new(), CharacterUpdated = new();
    public static readonly Operation<WarningCall> WarningFrame = new();
    public static readonly Operation<MissionChoice> MissionChosen = new();
    public static readonly Operation<BinderCall> BinderStarted = new(), BindingsUpdated = new(), BindsReset = new();

    /// <summary>Asks for the name under which the player goes to the place where players meet. Without it no button leads there.</summary>
    public static Action? OpenNameDialog { get; set; }
    public static Func<bool> IsNameDialogOpen { get; set; } = static () => false;

    /// <summary>The game goes straight on to its menu; the warning is there for whoever takes this away.</summary>
    static MenuHooks() => WarningFrame.Attach(0, static (ref _, _, ref _) =>
    {
        SceneList.Load(MainMenuManager.Scene);
        return false;
    });
}
