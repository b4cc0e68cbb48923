/*
 * Runs the level browser: it opens and slides the panel, fetches the catalogue or the shelf, and
 * filters, sorts and lists the levels. SetMode chooses the source and starts LoadCatalog or
 * LoadShelf; their answers come back through Plugin.Beside to Take or ShowShelf, which keep the
 * result and call Show if that source is the one on display. Show fills the array from which
 * RowsInView has its cards made. Toggle has to open the panel before anything is loaded, and Slide
 * has to be called in each frame for the movement and for noticing a change of server.
 */
using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;

namespace Vornak.Online;

/// <summary>
/// Slides out beside the lobby window: the levels that players share, and the player's own ones. Files and servers are asked beside the
/// game, and only the cards in view exist.
/// </summary>
sealed partial class CustomLevelBrowserUi
{
    /// <summary>
    /// NextSort goes through these in this order and has their number written into it, so a new one
    /// needs a change there and a case in Compare.
    /// </summary>
    enum SortMode { Date, Size, Difficulty, Length, Type }

    public const float Width = 600, Height = 900;

    const int LongestSearch = 80;

    /// <summary>How fast it slides: the share of the way in a second, for the smallest steps.</summary>
    const float Haste = 12;

    readonly MultiplayerLobbyUi ui;
    readonly Box panel;
    readonly InputField search;
    readonly Label sortText, none;
    readonly Marquee state;
    readonly RowsInView rows;
    readonly Button online, local;
    readonly LocalLevelDialog editing;
    readonly Dialog deletion;
    readonly Label deletedName;

    IReadOnlyList<CatalogEntry> catalog = [];

    /// <summary>The server of the catalogue, or of the one that is on its way.</summary>
    string catalogAddress = "", server = "";

    /// <summary>Why there are no levels, or that they are on their way.</summary>
    string catalogState = "", localState = "";

    /// <summary>What the lobby window's own line said last.</summary>
    string status = "";

    /// <summary>
    /// Cards are made later by their index in this array, as the list is scrolled. It may therefore
    /// change only together with a call of rows.Show, as Show does it.
    /// </summary>
    CatalogEntry[] shown = [];
    /// <summary>
    /// Set by AskToDelete before the dialog opens; Delete relies on it.
    /// </summary>
    CatalogEntry? deleted;
    SortMode sort;
    bool isLocal;

    public bool IsOpen { get; private set; }

    /// <summary>0 behind the lobby window to 1 beside it.</summary>
    public float Way { get; private set; }

    VornakMultiplayerPlugin Plugin => ui.Plugin;
    LevelCovers Covers => ui.Covers;

    public CustomLevelBrowserUi(MultiplayerLobbyUi ui, Transform window)
    {
        this.ui = ui;
        panel = LobbyKit.CreatePanel(window, 0, 0, Width, Height).Box;
        panel.Owner.Name = "Custom Level Browser";
        // It slides out from behind the lobby window, or lies on it where there is no room beside it.
        if (!ui.IsSmall) panel.Transform.SiblingIndex = 0;
        LobbyKit.CreateText(panel.Transform, "CUSTOM LEVEL BROWSER", -38, 410, 460, 38, 21, HorizontalAlignment.Left, bold: true);
        AddIcon(panel.Transform, "close", 250, 410, 40, 36, "Close level browser", Close);
        search = LobbyKit.CreateInput(panel.Transform, "", -105, 360, 330, 40, LongestSearch, 15, hint: "Search levels");
        search.Changed.Add(ShowFromTop);
        Button order = LobbyKit.CreateButton(panel.Transform, "SORT: DATE", 169, 360, 202, 40, 14);
        sortText = order.GetInChildren<Label>()!;
        order.Clicked.Add(NextSort);
        state = Marquee.Create(panel.Transform, 0, 318, 540, 28, 13, verbatim: false);
        rows = LobbyKit.CreateLongList(panel.Transform, 0, -25, 550, 648);
        none = LobbyKit.CreateText(panel.Transform, "", 0, 60, 420, 200, 16, color: LobbyKit.Dim);
        none.Wrap = true;
        online = AddMode("ONLINE", -185, useLocal: false);
        local = AddMode("LOCAL", 0, useLocal: true);
        LobbyKit.CreateButton(panel.Transform, "ADD LEVEL", 185, -397, 170, 38, 14).Clicked.Add(AddLevel);

        // Name and code are not needed here: ShowShelf reads the whole shelf again.
        editing = new(Plugin, ui.Root, (_, _) => ShowShelf());
        deletion = Dialog.Create(ui.Root, "DELETE LEVEL?", 580, 240);
        deletedName = LobbyKit.CreateText(deletion.Panel, "", 0, 12, 520, 60, 18, tags: false);
        (deletedName.Verbatim, deletedName.Wrap, deletedName.Overflow) = (true, true, TextOverflow.Ellipsis);
        MultiplayerLobbyUi.AddAnswers(deletion, -72, "DELETE", Delete, "CANCEL");
        // The panel is still closed, so this only marks the buttons. Nothing is loaded before the
        // first Toggle.
        SetMode(useLocal: false);
        // Has to follow after all parts are in the panel, because it moves the children that it
        // finds there.
        SmallScreen.Shorten(panel);
        panel.Owner.Active = false;
    }

    Button AddIcon(Transform parent, string icon, float x, float y, float width, float height, string tip, Action act, Color? color = null)
    {
        Button button = LobbyKit.CreateIconButton(parent, icon, x, y, width, height, color);
        button.Clicked.Add(act);
        ui.Tooltips.Add(button, tip);
        return button;
    }

    Button AddMode(string name, float x, bool useLocal)
    {
        Button button = LobbyKit.CreateButton(panel.Transform, name, x, -397, 170, 38, 14);
        button.Clicked.Add(() => SetMode(useLocal));
        return button;
    }

    // ---- Opening ----

    public void Toggle()
    {
        if (IsOpen) Close();
        else
        {
            // Comes before SetMode, which loads nothing while this is false.
            IsOpen = panel.Owner.Active = true;
            Covers.AskAgain();
            // Takes the present message as already said, so that on a small screen only a later
            // one replaces the line about the levels.
            status = Plugin.status;
            SetMode(isLocal);
        }
    }

    public void Close()
    {
        (IsOpen, Way) = (false, 0);
        panel.Owner.Active = false;
    }

    /// <summary>Each frame in which the lobby window shows.</summary>
    public void Slide(float scale, float from, float to)
    {
        if (!IsOpen) return;
        // LoadCatalog takes over the new server, so this happens once for each change. On the
        // shelf it waits until the player goes back to ONLINE.
        if (!isLocal && server != Plugin.ServerAddress) SetMode(useLocal: false);
        // On a small screen it lies on that line.
        if (ui.IsSmall && status != Plugin.status) state.Text = status = Plugin.status;
        // Goes a share of the remaining way, so it slows down towards 1 and does not pass it. A
        // frame of 1/60 s covers 1 - e^-0.2, about 18 %; a quarter of a second covers about 95 %
        // at any frame rate.
        Way += (1 - Way) * (1 - MathF.Exp(-Haste * Time.UnscaledDelta));
        panel.Transform.LocalScale = new(scale);
        panel.AnchoredPosition = new(Maths.Lerp(from, to, Way) * scale, 0);
    }

    void SetMode(bool useLocal)
    {
        isLocal = useLocal;
        LobbyKit.SetModeButton(online, !useLocal);
        LobbyKit.SetModeButton(local, useLocal);
        if (!IsOpen) return;
        if (useLocal) LoadShelf();
        else LoadCatalog();
        // Shows at once what is known already, or the loading message that LoadCatalog has just
        // set. The answer calls Show again.
        ShowFromTop();
    }

    // ---- Levels ----

    /// <summary>Once from each server; after a failure whenever it is looked at.</summary>
    void LoadCatalog()
    {
        // Stands before the early return: otherwise Slide would see a difference and call SetMode
        // in each frame.
        server = Plugin.ServerAddress;
        string address = Plugin.AddressOf(VornakMultiplayerPlugin.CustomLevelsUrl);
        if (address == catalogAddress) return;
        (catalogAddress, catalog, catalogState) = (address, [], "Loading custom levels...");
        Covers.Begin();
        Plugin.Beside(() => LevelCatalog.Download(address), levels => Take(levels, ""), reason => Take([], $"Could not load levels: {reason}"));

        void Take(IReadOnlyList<CatalogEntry> levels, string problem)
        {
            // The player has gone to another server meanwhile.
            if (address != catalogAddress) return;
            (catalog, catalogState) = (levels, problem);
            // Without an address the next LoadCatalog asks again. Slide does not, because the
            // server is still the same.
            if (problem.Length > 0) catalogAddress = "";
            if (!isLocal) Show();
        }
    }

    /// <summary>Another window may have changed it.</summary>
    void LoadShelf() => Plugin.Beside(() => Task.FromResult(LocalLevels.Load()), _ => ShowShelf(), reason => ShowShelf($"Could not load local levels: {reason}"));

    /// <summary>
    /// Follows loading, saving and deleting alike. Called without a problem, it clears the message
    /// of an earlier failure.
    /// </summary>
    void ShowShelf(string problem = "")
    {
        localState = problem;
        if (isLocal) Show();
    }

    void ShowFromTop()
    {
        Show();
        // Set after Show, which gives the list its new height. Show alone keeps the place, as
        // after a deletion.
        rows.GetInParents<ScrollView>()!.Position = 1;
    }

    void Show()
    {
        IReadOnlyList<CatalogEntry> all = isLocal ? LocalLevels.All : catalog;
        string wanted = search.Text.Trim(), problem = isLocal ? localState : catalogState;
        // A new array, so that sorting leaves the catalogue and the shelf in their own order.
        shown = [.. all.Where(level => Matches(level, wanted))];
        Array.Sort(shown, Compare);
        state.Text = problem.Length > 0 ? problem : $"Levels: {shown.Length} / {all.Count}";
        none.Text = shown.Length > 0 || problem.Length > 0 ? "" : all.Count > 0 ? "No level matches." : "Your own levels stand here. Save one in the level editor, or copy a level code and press ADD LEVEL.";
        rows.Show(shown.Length, CardHeight, 7, (i, list) => CreateCard(shown[i], list));
    }

    /// <summary>
    /// The whole search text must stand within one of these texts: "easy short" does not find a
    /// level with difficulty "Easy" and length "Short".
    /// </summary>
    static bool Matches(CatalogEntry level, string wanted) => wanted.Length == 0
        || Array.Exists([level.Name, level.Author, level.Info, level.Type, level.Difficulty, level.Length], text => text.Contains(wanted, StringComparison.OrdinalIgnoreCase));

    /// <summary>
    /// Date and size compare right with left, so the newest and largest come first and an empty
    /// date last. The others go by the alphabet, not by meaning: "Easy", "Hard", "Medium". Equal
    /// ones are ordered by name.
    /// </summary>
    int Compare(CatalogEntry left, CatalogEntry right)
    {
        int order = sort switch
        {
            SortMode.Date => Alphabet(right.Date, left.Date),
            SortMode.Size => right.Code.Length.CompareTo(left.Code.Length),
            SortMode.Difficulty => Alphabet(left.Difficulty, right.Difficulty),
            SortMode.Length => Alphabet(left.Length, right.Length),
            _ => Alphabet(left.Type, right.Type)
        };
        return order != 0 ? order : Alphabet(left.Name, right.Name);

        static int Alphabet(string one, string other) => string.Compare(one, other, StringComparison.OrdinalIgnoreCase);
    }

    void NextSort()
    {
        // From Type, (4 + 1) % 5 = 0 leads back to Date.
        sort = (SortMode)(((int)sort + 1) % 5);
        sortText.Text = $"SORT: {sort.ToString().ToUpperInvariant()}";
        ShowFromTop();
    }

    // ---- The shelf ----

    void AddLevel()
    {
        if (isLocal) editing.Open(null, "");
        else Browser.Open(Plugin.AddressOf(VornakMultiplayerPlugin.LevelCodesPage));
    }

    void AskToDelete(CatalogEntry level)
    {
        deleted = level;
        deletedName.Text = level.Name;
        deletion.Open();
    }

    void Delete()
    {
        deletion.Close();
        // Kept apart from the field, which another AskToDelete may change while the work is still
        // running.
        CatalogEntry level = deleted!;
        Plugin.Beside(() =>
        {
            LocalLevels.Remove(level);
            return Task.FromResult(level);
        }, _ =>
        {
            // Only after the level is gone: if removing fails, its draft stays too.
            Settings.Remove(VornakMultiplayerPlugin.DraftOf(level.Code));
            ShowShelf();
        }, reason => ShowShelf($"Could not delete level: {reason}"));
    }
}
