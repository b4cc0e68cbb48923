/*
 * Edits a copy of the gun game's weapon sequence in a dialog with one row for each stage. Open
 * reads the copy from the lobby settings; the rows and the add button change it through Insert,
 * Replace, Move or a removal, the first two after a choice in the weapon picker. Each change ends
 * in Show, which brings title, empty notice and rows up to date. Only the save button writes the
 * copy back, so closing the dialog in another way leaves the settings as they were.
 */
using System.Globalization;
using Vornak.Engine.Interface;

namespace Vornak.Online;

/// <summary>The weapons of a gun game, one after another. What is changed counts once it is saved.</summary>
sealed class GunGameChainEditor
{
    readonly MultiplayerLobbyUi ui;
    readonly WeaponPicker weapons;
    readonly Label title;
    readonly SceneObject isEmpty;
    readonly RowsInView list;
    /// <summary>
    /// The copy being edited, counted from 0, while the texts count stages from 1. Each Open puts a
    /// new list here, so handlers must reach it through the field.
    /// </summary>
    List<string> stages = [];

    public Dialog Dialog { get; }

    public GunGameChainEditor(MultiplayerLobbyUi ui, WeaponPicker weapons)
    {
        (this.ui, this.weapons) = (ui, weapons);
        Dialog = Dialog.CreateEditor(ui, "GUNGAME SEQUENCE", 900, "Discard chain edits", out title);
        list = LobbyKit.CreateLongList(Dialog.Panel, 0, 0, 840, 480);
        isEmpty = LobbyKit.CreateText(Dialog.Panel, "THE CHAIN IS EMPTY. ADD A WEAPON TO BEGIN.", 0, 190, 790, 60, 16, color: LobbyKit.Dim).Owner;
        // The count is read at the click, so the weapon goes behind the last stage of that moment.
        LobbyKit.CreateButton(Dialog.Panel, "+ ADD WEAPON", -270, -310, 280, 42).Clicked.Add(() => Insert(stages.Count));
        LobbyKit.CreateButton(Dialog.Panel, "SAVE CHAIN", 270, -310, 280, 42).Clicked.Add(() =>
        {
            ui.Plugin.lobbySettings.GGSequence = string.Join(';', stages);
            Dialog.Close();
        });
    }

    public void Open()
    {
        stages = LobbyWeaponRules.Sequence(ui.Plugin.lobbySettings.GGSequence);
        Dialog.Open();
        Show();
        list.GetInParents<ScrollView>()!.Position = 1;
    }

    /// <summary>
    /// With three stages, the plus in the second row gives place 2 and the title says stage 3; the
    /// old third stage becomes the fourth.
    /// </summary>
    void Insert(int place) => weapons.Open($"GUNGAME // INSERT STAGE {place + 1}", LobbyWeaponRules.None, chosen =>
    {
        stages.Insert(place, chosen);
        Show();
        // Only a weapon that became the last one scrolls the list to its end; one put in between
        // leaves the view where it is.
        if (place == stages.Count - 1) list.GetInParents<ScrollView>()!.Position = 0;
    });

    void Replace(int place) => weapons.Open($"GUNGAME // REPLACE STAGE {place + 1}", stages[place], chosen =>
    {
        stages[place] = chosen;
        Show();
    });

    void Move(int place, int destination)
    {
        LobbyWeaponRules.MoveSequenceEntry(stages, place, destination);
        Show();
    }

    /// <summary>
    /// Has to follow every change of the stages, since the rows' handlers hold the index they were
    /// made with and would otherwise act on another stage.
    /// </summary>
    void Show()
    {
        title.Text = $"GUNGAME SEQUENCE // {stages.Count} STAGES";
        isEmpty.Active = stages.Count == 0;
        list.Show(stages.Count, 68, 6, MakeRow);
    }

    Box MakeRow(int i, Transform parent)
    {
        Box row = LobbyKit.CreateRow(parent, 68);
        row.Size = new(790, 68);
        InputField place = LobbyKit.CreateInput(row.Transform, $"{i + 1}", -362, 0, 54, 34, 9, 12, centred: true);
        (place.Accepts, place.Label!.Box.Size) = (InputKind.WholeNumber, new(50, 30));
        ui.Tooltips.Add(place, "Enter a stage number to move this weapon directly to that position.");
        place.Ended.Add(text =>
        {
            // In a chain of five, a 4 typed in the second row calls Move(1, 3). A 0, a 6, no
            // number at all or the row's own 2 moves nothing, and the field shows 2 again.
            if (int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out int wanted) && wanted >= 1 && wanted <= stages.Count && wanted != i + 1) Move(i, wanted - 1);
            else place.SetQuietly($"{i + 1}");
        });

        Button stage = LobbyKit.CreateButton(row.Transform, "", -100, 0, 450, 52);
        Label name = LobbyKit.CreateText(stage.Transform, stages[i], 45, 0, 340, 46, 15, tags: false);
        name.Overflow = TextOverflow.Ellipsis;
        // An entry that the picker does not find still gets its row, with its text but no picture.
        if (WeaponPicker.Find(stages[i]) is { } weapon) WeaponPicker.AddPicture(stage.Transform, -175, 76, 42).Sprite = weapon.sprite;
        stage.Clicked.Add(() => Replace(i));

        AddArrow(174, 90, i - 1);
        AddArrow(220, -90, i + 1);
        Button insert = LobbyKit.CreateButton(row.Transform, "+", 278, 0, 36, 36, 20);
        insert.Clicked.Add(() => Insert(i + 1));
        ui.Tooltips.Add(insert, "Insert a weapon after this stage.");
        LobbyKit.CreateIconButton(row.Transform, "delete", 340, 0, 36, 36, LobbyKit.Delete).Clicked.Add(() =>
        {
            stages.RemoveAt(i);
            Show();
        });
        return row;

        void AddArrow(float x, float angle, int destination)
        {
            Button arrow = LobbyKit.CreateButton(row.Transform, "", x, 0, 36, 36);
            LobbyKit.CreateIcon(arrow.Transform, "arrow", 0, 0, 22, LobbyKit.Text).Transform.LocalAngle = angle;
            // The first row's upward arrow would lead to -1 and the last row's downward one to the
            // count, so both are disabled.
            arrow.Interactive = destination >= 0 && destination < stages.Count;
            arrow.Clicked.Add(() => Move(i, destination));
        }
    }
}
