/*
 * Offers two dialogs: one saves, applies and deletes named presets, the other asks before the
 * lobby's settings go back to their defaults. Both are built once in the constructor, and
 * CreateButtons adds the buttons that open them. Presets and settings belong to ui.Plugin; the
 * list is drawn from there by Show on opening and after each change that Try carries through.
 */
using Vornak.Engine.Interface;

namespace Vornak.Online;

/// <summary>Settings that were kept under a name, and the way back to the usual ones.</summary>
sealed class LobbyPresetsDialog
{
    const int LongestName = 32;

    readonly MultiplayerLobbyUi ui;
    readonly Dialog presets, reset;
    readonly RowsInView list;
    readonly InputField name;

    public IEnumerable<Dialog> Dialogs => [presets, reset];

    public LobbyPresetsDialog(MultiplayerLobbyUi ui)
    {
        this.ui = ui;
        presets = Dialog.Create(ui.Root, "PRESETS", 680, 610);
        Button close = LobbyKit.CreateIconButton(presets.Panel, "close", 290, 255, 40, 40);
        close.Clicked.Add(presets.Close);
        ui.Tooltips.Add(close, "Close presets");
        LobbyKit.CreateText(presets.Panel, "PRESET NAME", -230, 202, 160, 30, 14, HorizontalAlignment.Left, color: LobbyKit.Dim);
        name = LobbyKit.CreateInput(presets.Panel, "", 25, 202, 330, 40, LongestName);
        LobbyKit.CreateButton(presets.Panel, "SAVE", 255, 202, 110, 40).Clicked.Add(() => Try(() => ui.Plugin.SaveLobbyPreset(name.Text)));
        list = LobbyKit.CreateLongList(presets.Panel, 0, -50, 620, 430);

        reset = Dialog.Create(ui.Root, "RESET LOBBY SETTINGS?", 580, 240);
        LobbyKit.CreateText(reset.Panel, "All settings will be set to their default values", 0, 10, 540, 60, 18).Wrap = true;
        LobbyKit.CreateButton(reset.Panel, "RESET", -125, -72, 210, 44).Clicked.Add(() =>
        {
            // A new object takes the place of the old one, so code that keeps a reference to the
            // settings would go on writing into the discarded ones.
            ui.Plugin.lobbySettings = new();
            reset.Close();
        });
        LobbyKit.CreateButton(reset.Panel, "CANCEL", 125, -72, 210, 44).Clicked.Add(reset.Close);
    }

    /// <summary>That open the two dialogs.</summary>
    public Button[] CreateButtons(Transform line)
    {
        // A finger is not to meet the wrong one.
        (float x, float width, float height) = ui.IsSmall ? (-55, 410, 38) : (-24, 540, 30);
        // In the small layout the wide button ends at 150 and the icon begins at 219, a gap of 69.
        // Otherwise they stand at 246 and 258, a gap of 12.
        Button open = LobbyKit.CreateButton(line, "PRESETS", x, 0, width, height, 13), empty = LobbyKit.CreateIconButton(line, "delete", ui.IsSmall ? 237 : 276, 0, 36, height, LobbyKit.Delete);
        open.Clicked.Add(() =>
        {
            presets.Open();
            // Filled on each opening, so that presets changed in the meantime appear.
            Show();
            name.Focus();
        });
        empty.Clicked.Add(reset.Open);
        ui.Tooltips.Add(empty, "Reset lobby settings");
        return [open, empty];
    }

    /// <summary>The file may be read-only, or the name missing.</summary>
    void Try(Action change)
    {
        // When the change throws, Show is skipped and the rows stay as they were. The four
        // expected kinds of error become the plugin's status text; others go on to the caller.
        try
        {
            change();
            Show();
        }
        catch (Exception error) when (error is InvalidOperationException or IOException or UnauthorizedAccessException or InvalidDataException) { ui.Plugin.status = error.Message; }
    }

    void Show() => list.Show(ui.Plugin.LobbyPresets.Count, 46, 6, (i, parent) =>
    {
        // The buttons hold on to the preset and not to its index, which would mean another preset
        // once an earlier one is deleted.
        LobbyPreset preset = ui.Plugin.LobbyPresets[i];
        Box row = LobbyKit.CreateRow(parent);
        row.Size = new(580, 46);
        float applyAt = ui.IsSmall ? 180 : 215;
        // The label begins at -275 in both layouts and ends 40 before the middle of the apply
        // button. With applyAt 215 it is 450 wide around -50 and ends at 175.
        Label label = LobbyKit.CreateText(row.Transform, preset.name, applyAt / 2 - 157.5f, 0, applyAt + 235, 36, 16, HorizontalAlignment.Left, true, tags: false);
        (label.Verbatim, label.Overflow) = (true, TextOverflow.Ellipsis);
        Button apply = LobbyKit.CreateIconButton(row.Transform, "connect", applyAt, 0, 38, 38), delete = LobbyKit.CreateIconButton(row.Transform, "delete", 262, 0, 38, 38, LobbyKit.Delete);
        apply.Clicked.Add(() =>
        {
            ui.Plugin.ApplyLobbyPreset(preset);
            presets.Close();
        });
        // Goes through Try because deleting can fail like saving, and because the list has to be
        // drawn again without this row.
        delete.Clicked.Add(() => Try(() => ui.Plugin.DeleteLobbyPreset(preset)));
        ui.Tooltips.Add(apply, "Apply preset");
        ui.Tooltips.Add(delete, "Delete preset");
        return row;
    });
}
