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

/// <summary>Where other layers step into the menus.</summary>
public static class MenuHooks
{
    public static readonly Operation<MenuCall> Started = new(), CharacterUpdated = new();
    public static readonly Operation<WarningCall> WarningFrame = new();
    public static readonly Operation<BinderCall> BinderStarted = new(), BindingsUpdated = new(), BindsReset = new();

    /// <summary>The game goes straight on to its menu; the warning is there for whoever takes this away.</summary>
    static MenuHooks() => WarningFrame.Attach(0, static (ref _, _, ref _) =>
    {
        SceneList.Load(MainMenuManager.Scene);
        return false;
    });
}
