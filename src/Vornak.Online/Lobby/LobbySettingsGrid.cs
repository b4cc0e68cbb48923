using Vornak.Engine.Interface;

namespace Vornak.Online;

/// <summary>
/// The part of the lobby window in which a host chooses what is played in his lobby, and a guest sees it. What is chosen stands in the
/// plug-in's <see cref="VornakMultiplayerPlugin.lobbySettings"/>: CREATE LOBBY and APPLY SETTINGS take it from there.
/// </summary>
sealed partial class LobbySettingsGrid
{
    /// <summary>A row and the words by which it is found.</summary>
    /// <param name="Setting">None for those of add-ons.</param>
    readonly record struct Row(string? Setting, Box Box, string[] Words);

    readonly MultiplayerLobbyUi ui;
    readonly Transform area, list;
    readonly InputField search;
    readonly SceneObject nothingFound;
    readonly List<Row> rows = [];

    /// <summary>Each writes what its row says of these settings.</summary>
    readonly List<Action<LobbySettings>> views = [];

    /// <summary>What a guest may not touch.</summary>
    readonly List<Control> hostsOnly = [];

    readonly WeaponPicker weapons;
    readonly GunGameChainEditor chain;
    readonly TeamsEditor teams;
    readonly StatTunerEditor tuner;
    readonly LobbyPresetsDialog presets;

    /// <summary>What the rows say just now, and who was being edited then: a field that is left shows what became of its text.</summary>
    LobbySettings shown = new();
    InputField? edited;
    bool isGuest;

    SettingsPacket? hostsRules;
    LobbySettings hostsSettings = new();

    LobbySettings Own => ui.Plugin.lobbySettings;

    /// <summary>Made with the window.</summary>
    /// <param name="area">Empty. Its centre is that of the group around it; on a small screen it may have any height.</param>
    public LobbySettingsGrid(MultiplayerLobbyUi ui, Box area)
    {
        (this.ui, this.area) = (ui, area.Transform);
        weapons = new(ui);
        chain = new(ui, weapons);
        teams = new(ui);
        tuner = new(ui);
        presets = new(ui);
        float top = area.Size.Y / 2 - 25;
        search = LobbyKit.CreateInput(area.Transform, "", -25, top, 550, 38, 80, 15, hint: "Search lobby settings...");
        search.Changed.Add(Search);
        LobbyKit.CreateIconButton(area.Transform, "close", 281, top, 38, 38).Clicked.Add(() => search.Text = "");
        list = ui.IsSmall ? LobbyKit.CreateScrollArea(area.Transform, 0, -24, 640, area.Size.Y - 48) : LobbyKit.CreateScrollArea(area.Transform, 0, -35, 600, 440);
        nothingFound = LobbyKit.CreateText(area.Transform, "No matching settings", 0, 120, 540, 36, 16, color: LobbyKit.Dim).Owner;
        hostsOnly.AddRange(presets.CreateButtons(AddLine(210, "PRESETS")));
        AddRows();
        Show(Own);
    }

    /// <summary>For what belongs to a lobby but is no setting. On a small screen it scrolls with the settings, above all of them and those made before.</summary>
    /// <param name="y">Its place around the settings where there is room for it.</param>
    /// <param name="words">By which it is found.</param>
    public Transform AddLine(float y, params string[] words)
    {
        if (!ui.IsSmall) return Box.Make("Line", area).At(0, y, 650, 46).Transform;
        Transform line = AddRow(null, null, words);
        line.SiblingIndex = 0;
        return line;
    }

    /// <summary>Each frame in which the window is open.</summary>
    public void Refresh(bool isGuest)
    {
        if (isGuest != this.isGuest) Allow(isGuest);
        LobbySettings now = isGuest ? HostsSettings() : Own;
        if (now != shown || edited != InputField.Focused) Show(now);
        RefreshAddons();
        tuner.Refresh(isGuest);
    }

    /// <summary>A guest only looks.</summary>
    void Allow(bool isGuest)
    {
        this.isGuest = isGuest;
        foreach (Control control in hostsOnly)
        {
            (control as InputField)?.Leave();
            control.Interactive = !isGuest;
        }
        if (!isGuest) return;
        foreach (Dialog dialog in (Dialog[])[weapons.Dialog, chain.Dialog, teams.Dialog, .. presets.Dialogs]) dialog.Close();
    }

    LobbySettings HostsSettings()
    {
        if (hostsRules == MultiplayerSession.Rules) return hostsSettings;
        hostsRules = MultiplayerSession.Rules;
        return hostsSettings = hostsRules.ToLobbySettings();
    }

    void Show(LobbySettings settings)
    {
        (shown, edited) = (settings with { }, InputField.Focused);
        foreach (Action<LobbySettings> view in views) view(shown);
        ShowRows();
    }

    // ---- Search ----

    void Search()
    {
        ShowRows();
        list.Owner.GetInParents<ScrollView>()!.Position = 1;
    }

    void ShowRows()
    {
        string wanted = search.Text.Trim();
        bool isAnyShown = false;
        foreach (Row row in rows)
        {
            bool isShown = (row.Setting == null || LobbySettingsSchema.IsVisible(row.Setting, IsOn)) && IsFound(row, wanted);
            row.Box.Owner.Active = isShown;
            isAnyShown |= isShown;
        }
        nothingFound.Active = !isAnyShown;
    }

    bool IsOn(string setting) => (bool)typeof(LobbySettings).GetField(setting)!.GetValue(shown)!;

    static bool IsFound(Row row, string wanted) => wanted.Length == 0 || Array.Exists(row.Words, word => Matches(word, wanted));

    /// <summary>Players look for what they read, in their language.</summary>
    internal static bool Matches(string text, string wanted) => text.Contains(wanted, StringComparison.OrdinalIgnoreCase)
        || Translation.Current is { } translate && translate(text).Contains(wanted, StringComparison.OrdinalIgnoreCase);
}
