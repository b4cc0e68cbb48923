/*
 * Edits the stat values of one species at a time, each with a slider and a number field. Open
 * fills the changes from the saved lobby settings or, for a guest, from VornTuner's current
 * values. Turn picks the species, ShowValues writes its figures into the controls, and Change
 * records an edit and shows it again. Edits stay in the dialog until Apply writes them into the
 * lobby settings and, while hosting, updates the lobby. Refresh has to run each frame to keep a
 * guest's view current.
 */
using System.Globalization;
using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;
using Vornak.Menu;

namespace Vornak.Online;

/// <summary>What each species is able to. A host's changes count once they are applied; a guest sees those of his host as they are.</summary>
sealed class StatTunerEditor
{
    readonly MultiplayerLobbyUi ui;
    readonly Dialog dialog;
    readonly Vector2 portraitSize;
    readonly Image portrait;
    readonly Label name, place;
    /// <summary>
    /// The index is the stat's number in VornTunerValues.Stats, and keys and default values are
    /// looked up by it.
    /// </summary>
    readonly List<(Slider Slider, InputField Field)> stats = [];
    /// <summary>
    /// Open switches these off for a guest. The two arrows are not among them, so a guest can still
    /// look through the species.
    /// </summary>
    readonly List<Control> hostsOnly = [];

    /// <summary>Names and figures of the main menu, by template. They stay when the window is made anew in a level.</summary>
    static readonly Dictionary<string, (string Name, Sprite Figure)> figures = [];

    /// <summary>Only what differs from the species' own.</summary>
    Dictionary<string, float> changes = [];
    /// <summary>
    /// The index into Characters.All outlasts closing, so the editor opens again at the same
    /// species. The generation is VornTuner's at the opening or at the guest's last update.
    /// </summary>
    int shown, generation;
    bool isGuest;

    Character Species => Characters.All[shown];
    Vornak.Body.BodyScript Body => VornTuner.Prefab(Species.Prefab)!;

    public StatTunerEditor(MultiplayerLobbyUi ui)
    {
        this.ui = ui;
        if (Find.First<MainMenuManager>() is { } menu)
        {
            // A character without a sprite is left out, and Turn then falls back to the species'
            // name and the head of its prefab.
            foreach (SelectableCharacter character in menu.characters)
                if (character.charSprite != null) figures[character.prefabPath] = (character.name, character.charSprite);
            if (menu.albinoSprite != null) figures["Enemies/AlbinoEnemy"] = ("Albino", menu.albinoSprite);
        }
        dialog = Dialog.CreateEditor(ui, "VORNTUNER", 1000, "Discard tuner edits", out _);
        Transform panel = dialog.Panel;
        (float left, float width) = ui.IsSmall ? (-328, 190) : (-320, 280);
        float arrow = width / 4, way = width / 2.8f;
        portraitSize = new(width, 1.5f * width);
        Image frame = LobbyKit.Shape(panel, "Portrait", "hud/card", null, LobbyKit.Row, default, left, 47, portraitSize.X, portraitSize.Y);
        portrait = Box.Make("Character portrait", frame.Transform).Owner.Add<Image>();
        portrait.TakesHits = false;
        name = LobbyKit.CreateText(frame.Transform, "", 0, portraitSize.Y / 2 - 30, width - 20, 34, 19, bold: true);
        name.UpperCase = true;
        LobbyKit.CreateButton(panel, "<", left - way, -200, arrow, 38).Clicked.Add(() => Turn(-1));
        LobbyKit.CreateButton(panel, ">", left + way, -200, arrow, 38).Clicked.Add(() => Turn(1));
        place = LobbyKit.CreateText(panel, "", left, -200, 1.1f * way, 38, 18);
        Transform list = ui.IsSmall ? LobbyKit.CreateScrollArea(panel, 97, 0, 650, 480) : panel;
        foreach ((string label, float least, float most) in VornTunerValues.Stats) AddStat(list, label, least, most);
        AddButton("RESET CHARACTER", -240, () =>
        {
            // Drops only the keys of the species shown; changes to others stay. Like any edit,
            // this counts after APPLY.
            for (int i = 0; i < stats.Count; i++) changes.Remove(VornTunerValues.Key(Species.Prefab, i));
            ShowValues();
        });
        AddButton("APPLY", 240, Apply);

        void AddButton(string text, float x, Action click)
        {
            Button button = LobbyKit.CreateButton(panel, text, x, -320, 280, 40);
            button.Clicked.Add(click);
            hostsOnly.Add(button);
        }
    }

    void AddStat(Transform list, string label, float least, float most)
    {
        // Taken before the row joins the list, so it equals the row's index there. The handlers
        // below keep it to know which stat they change.
        int stat = stats.Count;
        Transform row = LobbyKit.Shape(list, label, "hud/card", null, LobbyKit.Row, default, 145, 235 - 48 * stat, 620, 44).Transform;
        LobbyKit.CreateText(row, label, -205, 0, 180, 32, 13, HorizontalAlignment.Left);
        Image track = Box.Make("Slider", row).At(20, 0, 230, 10).Owner.Add<Image>();
        (track.Color, track.HitMargins) = (LobbyKit.PanelLine, new(-8, -16, -8, -16));
        Slider slider = track.Owner.Add<Slider>();
        Image fill = Box.Make("Fill", track.Transform).Fill().Owner.Add<Image>(), handle = Box.Make("Handle", track.Transform).At(0, 0, 14, 26).Owner.Add<Image>();
        (fill.Color, fill.TakesHits, handle.Color, handle.TakesHits) = (new(1, 0.42f, 0.12f), false, LobbyKit.Caret, false);
        (slider.Least, slider.Most, slider.Filled, slider.Handle) = (least, most, fill.Box, handle.Box);
        LobbyKit.DimWith(slider, fill);
        LobbyKit.DimWith(slider, handle);
        // Rounds to hundredths, which is what the field can show: 1.237 becomes 1.24.
        slider.Changed.Add(value => Change(stat, MathF.Round(value * 100) / 100));

        InputField field = LobbyKit.CreateInput(row, "", 240, 0, 110, 34, 12, centred: true);
        field.Accepts = InputKind.Decimal;
        field.Ended.Add(text =>
        {
            // TryParse also accepts NaN and infinity, hence the second test. A number outside the
            // range is pulled to its nearer end, and unreadable text gives way to the value that
            // still holds.
            if (float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out float value) && float.IsFinite(value)) Change(stat, Math.Clamp(value, least, most));
            else ShowValues();
        });
        stats.Add((slider, field));
        hostsOnly.AddRange([slider, field]);
    }

    public void Open()
    {
        isGuest = MultiplayerLobbyUi.IsGuestOrJoining;
        // The guest gets a copy of the dictionary. If the saved text is refused, the reason goes
        // to the plug-in's status and the dialog stays shut.
        try { changes = isGuest ? new(VornTuner.Values) : VornTunerValues.Parse(ui.Plugin.lobbySettings.VornTuner, clampToRange: true); }
        catch (ArgumentException error)
        {
            ui.Plugin.status = error.Message;
            return;
        }
        generation = VornTuner.Generation;
        foreach (Control control in hostsOnly) control.Interactive = !isGuest;
        dialog.Open();
        // A step of zero keeps the species but fills all the controls from the changes just read.
        Turn(0);
    }

    /// <summary>Each frame in which the lobby window is open.</summary>
    public void Refresh(bool isGuest)
    {
        if (!dialog.IsOpen) return;
        // Whoever joins or leaves meanwhile would edit somebody else's changes.
        if (isGuest != this.isGuest) dialog.Close();
        // Only a guest follows VornTuner; for a host this would overwrite edits not yet applied.
        if (!isGuest || generation == VornTuner.Generation) return;
        generation = VornTuner.Generation;
        changes = new(VornTuner.Values);
        ShowValues();
    }

    void Turn(int step)
    {
        int count = Characters.All.Count;
        // Adding the count keeps the sum from going below zero: with 8 species, going back from
        // the first gives (0 - 1 + 8) % 8 = 7, the last.
        shown = (shown + step + count) % count;
        bool isInMenu = figures.TryGetValue(Species.Prefab, out (string Name, Sprite Figure) figure);
        name.Text = isInMenu ? figure.Name : Species.Name;
        place.Text = $"{shown + 1} / {count}";
        portrait.Sprite = isInMenu ? figure.Figure : Body.headTransform.Owner.Get<SpriteRenderer>()?.Sprite;
        portrait.Owner.Active = portrait.Sprite != null;
        // The menu's figures end at the waist: they rise from the lower edge.
        if (portrait.Sprite is { } sprite) portrait.Box.Pin(new(0.5f, 0), default, sprite.Size * (portraitSize.X / sprite.Size.X));
        ShowValues();
    }

    void ShowValues()
    {
        for (int i = 0; i < stats.Count; i++)
        {
            float value = changes.TryGetValue(VornTunerValues.Key(Species.Prefab, i), out float changed) ? changed : VornTunerValues.DefaultValue(Body, i);
            // Set quietly, because Change ends in this method and a change reported from here
            // would lead back into it.
            stats[i].Slider.SetQuietly(value);
            stats[i].Field.SetQuietly(value.ToString("0.##", CultureInfo.InvariantCulture));
        }
    }

    void Change(int stat, float value)
    {
        if (isGuest) return;
        string key = VornTunerValues.Key(Species.Prefab, stat);
        // Half of the smallest step counts as equal: with a default of 1.5, setting 1.5 again
        // drops the entry, while 1.51 is kept.
        if (MathF.Abs(value - VornTunerValues.DefaultValue(Body, stat)) < 0.005f) changes.Remove(key);
        else changes[key] = value;
        ShowValues();
    }

    void Apply()
    {
        // The setting is assigned only when both calls succeed. A refusal leaves the old one in
        // force and the dialog open with its edits.
        try { ui.Plugin.lobbySettings.VornTuner = VornTuner.Normalize(VornTunerValues.Serialize(changes), clampToRange: false); }
        catch (ArgumentException error)
        {
            ui.Plugin.status = error.Message;
            return;
        }
        if (MultiplayerSession.IsHosting) ui.Plugin.UpdateHostedLobby();
        dialog.Close();
    }
}
