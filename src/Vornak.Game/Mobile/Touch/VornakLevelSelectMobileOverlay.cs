/*
 * Builds one canvas holding the on-screen menu keys and the plaza button, then decides in every
 * frame whether they show. Bootstrap makes the kept object, Created builds both parts hidden, and
 * Frame shows them only on the mission or character screen of the main menu, with no name dialog,
 * window or loading under way. The keys also need touch controls in use, while the plaza button
 * needs a handler in MenuHooks.OpenNameDialog.
 */
using Vornak.Engine.Interface;
using static Vornak.Mobile.TouchParts;

namespace Vornak.Mobile;

/// <summary>The keys with which the main menu steps through missions and characters, for fingers, and for everybody the way to the place where players meet.</summary>
public sealed class VornakLevelSelectMobileOverlay : Component
{
    /// <summary>Above the controls of play.</summary>
    const int Order = 32020;

    Box controlsPanel = null!;
    SceneObject plaza = null!;
    MainMenuManager? menu;

    /// <summary>Before the first scene.</summary>
    public static void Bootstrap()
    {
        // Inactive overlays count too, so a repeated call adds no second canvas.
        if (Find.First<VornakLevelSelectMobileOverlay>(includeInactive: true) != null) return;
        EngineCalls.NewObject.Call("QV Vornak LevelSelect Mobile Overlay", typeof(VornakLevelSelectMobileOverlay)).Keep();
    }

    protected override void Created()
    {
        Box safeArea = MakeCanvas("QV LevelSelect Mobile Canvas", Transform, Order);
        controlsPanel = FullRect("Level Select Controls", safeArea.Transform);
        Vector2 arrow = new(126, 112), word = new(128, 100);
        CreateKey("◀", Key.A, BottomLeft, new(150, 105), arrow, 42);
        CreateKey("▼", Key.S, BottomLeft, new(290, 105), arrow, 40);
        CreateKey("▶", Key.D, BottomLeft, new(430, 105), arrow, 42);
        CreateKey("▲", Key.W, BottomLeft, new(290, 240), arrow, 42);
        CreateKey("SELECT", Key.Space, BottomRight, new(-78, 212), word, 22);
        CreateKey("BACK", Key.Escape, BottomRight, new(-78, 92), word, 22);
        Color color = new(0.025f, 0.035f, 0.055f, 0.48f), lineColor = new(1, 1, 1, 0.36f);
        PlainLabel plazaWord = MakeButton("QV Plaza", safeArea.Transform, "QV 광장", 26, color, lineColor, static () => MenuHooks.OpenNameDialog?.Invoke());
        // MakeButton hands back the label; the button to place and to switch is its parent.
        plaza = plazaWord.Transform.Parent!.Owner;
        plaza.Get<Box>()!.Pin(TopRight, new(-30, -196), new(178, 70));
        controlsPanel.Owner.Active = plaza.Active = false;
    }

    void CreateKey(string word, Key key, Vector2 corner, Vector2 position, Vector2 size, float fontSize)
    {
        QVVornakKeyButton button = MakeControl<QVVornakKeyButton>(word, controlsPanel.Transform);
        button.key = key;
        button.Get<Box>()!.Pin(corner, position, size);
        MakeLabel(button.Transform, word, fontSize);
    }

    protected override void Frame()
    {
        bool isMenu = SceneList.Current.Name == MainMenuManager.Scene, isAsking = MenuHooks.IsNameDialogOpen();
        // Searches only while no menu is held, which spares a search in each frame.
        if (isMenu && menu == null) menu = Find.First<MainMenuManager>();
        // A menu that is not found yet fails the last pattern, so nothing shows until there is
        // one; a missing SceneLoader counts as not loading.
        bool isShown = isMenu && !isAsking && !Window.IsAnyOpen && SceneLoader.main is not { isLoading: true } && menu is { currentScreen: MainMenuManager.Missions or MainMenuManager.Characters };
        controlsPanel.Owner.Active = isShown && TouchScreen.IsUsed;
        plaza.Active = isShown && MenuHooks.OpenNameDialog != null;
        // Keys are for the name until then.
        if (isMenu && menu != null && TouchScreen.IsUsed) menu.Active = !isAsking;
    }
}
