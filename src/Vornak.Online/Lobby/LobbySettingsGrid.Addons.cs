/*
 * Builds rows for the sections that add-ons register with MultiplayerApi, and keeps their controls
 * in step with them. RefreshAddons adds sections not listed yet and, a few times a second, runs
 * the readers collected in addonViews. Input goes the other way through Change, which ignores
 * guests, calls the add-on by way of MultiplayerApi.Invoke and asks for an early read. The rows
 * and the list of controls for hosts are shared with the rest of the class.
 */
using Vornak.Engine.Interface;
using VornakMultiplayer;

namespace Vornak.Online;

// Below the lobby's own settings stand those that add-ons bring. An add-on that fails shows what it showed before, and harms nobody else.
sealed partial class LobbySettingsGrid
{
    const double SecondsBetweenReads = 0.25;

    /// <summary>To it long options shrink.</summary>
    const float LeastLetters = 12;

    /// <summary>
    /// Holds owners and not titles. RefreshAddons compares its count with that of the registered
    /// sections, which relies on one section for each owner.
    /// </summary>
    readonly HashSet<string> listedAddons = [];

    /// <summary>Each asks an add-on what one of its controls is to say.</summary>
    readonly List<(string Owner, Action Read)> addonViews = [];
    /// <summary>
    /// Zero asks for a read at the next refresh. The clock is the unscaled one, so a change of the
    /// game's time scale does not alter the pace.
    /// </summary>
    double nextRead;

    void RefreshAddons()
    {
        if (listedAddons.Count < MultiplayerApi.LobbySections.Count) AddSections();
        if (Time.UnscaledNow < nextRead) return;
        nextRead = Time.UnscaledNow + SecondsBetweenReads;
        // The try stands inside the loop, so a reader that throws loses its own turn and the rest
        // still run. Without sparing, its message could be logged about four times a second.
        foreach ((string owner, Action read) in addonViews)
            try { read(); }
            catch (Exception error) { MultiplayerSession.LogSparingly($"{owner}: {error.Message}"); }
    }

    void AddSections()
    {
        // Remembers where the new rows begin, so that sounds are not added a second time to the
        // older ones.
        int first = rows.Count;
        foreach ((string owner, LobbySection section) in MultiplayerApi.LobbySections)
            if (listedAddons.Add(owner)) AddSection(owner, section);
        foreach (Row row in rows.Skip(first)) LobbyKit.AddSounds(row.Box.Owner);
        // New controls have to take on the present role at once; going over the older ones too
        // changes nothing for them.
        foreach (Control control in hostsOnly) control.Interactive = !isGuest;
        ShowRows();
    }

    void AddSection(string owner, LobbySection section)
    {
        // Whoever looks for one of its settings finds all of them.
        string[] words =
        [
            section.Title, .. section.Toggles.Select(static t => t.Label), .. section.Inputs.Select(static i => i.Label),
            .. section.Choices.SelectMany(static c => c.Options.Prepend(c.Label)), .. section.Buttons.Select(static b => b.Label)
        ];
        Transform heading = AddRow(null, null, words);
        heading.Owner.Get<Image>()!.Color = new(0.23f, 0.15f, 0.11f);
        heading.Owner.Get<Box>()!.Size = new(560, 34);
        LobbyKit.CreateText(heading, section.Title, 0, 0, 520, 34, 14, HorizontalAlignment.Left, bold: true, tags: false);

        foreach ((string label, Func<bool> read, Action<bool> write) in section.Toggles)
        {
            Toggle toggle = LobbyKit.CreateToggle(AddRow(null, null, words), label, false);
            toggle.GetInChildren<Label>()!.Tags = false;
            toggle.Changed.Add(isOn => Change(owner, () => write(isOn)));
            hostsOnly.Add(toggle);
            addonViews.Add((owner, () => toggle.SetQuietly(read())));
        }
        foreach ((string label, Func<string?> read, Func<string, bool> write, int limit, LobbySection.InputKind kind, string? range) in section.Inputs)
        {
            // Text has a wide field and is written at every change. Numbers have a narrow one and
            // are written when editing ends, so the 1 on the way to 12 does not reach the add-on.
            bool isText = kind == LobbySection.InputKind.Text;
            Transform row = AddRow(null, null, words);
            AddTitle(row, label, isText ? 185 : 290, tags: false);
            // Decimals may have a comma or an exponent.
            InputField field = AddField(row, isText ? 95 : 195, isText ? 330 : 120, limit, isText ? InputKind.Text : InputKind.WholeNumber, range);
            // AddField centres whatever is not text, so a decimal is first made as a whole number
            // and then allowed more characters.
            if (kind == LobbySection.InputKind.Decimal) field.Accepts = InputKind.Text;
            (isText ? field.Changed : field.Ended).Add(text => Change(owner, () => write(text)));
            addonViews.Add((owner, () => MultiplayerLobbyUi.ShowIn(field, read() ?? "")));
        }
        foreach ((string label, string[] options, Func<int> read, Action<int> write) in section.Choices) AddChoice(owner, AddRow(null, null, words), label, options, read, write);
        foreach ((string label, Action click, bool allowGuests) in section.Buttons)
        {
            Button button = LobbyKit.CreateButton(AddRow(null, null, words), label, 0, 0, 520, 38);
            button.GetInChildren<Label>()!.Tags = false;
            // Does not go through Change, which would drop the click of a guest where allowGuests
            // lets him press.
            button.Clicked.Add(() => MultiplayerApi.Invoke(owner, click));
            if (!allowGuests) hostsOnly.Add(button);
        }
    }

    void AddChoice(string owner, Transform row, string label, string[] options, Func<int> read, Action<int> write)
    {
        const float room = 324, line = 46;
        int columns = Math.Min(3, options.Length), lines = (options.Length - 1) / columns;
        float top = lines * line / 2, width = room / columns;
        row.Owner.Get<Box>()!.Size = new(560, (lines + 1) * line);
        LobbyKit.CreateText(row, label, -162, top, 196, 32, 15, HorizontalAlignment.Left, tags: false);
        Button[] buttons = new Button[options.Length];
        for (int i = 0; i < options.Length; i++)
        {
            // A for loop has one variable for all its rounds, so the click needs a copy of its
            // own.
            int option = i;
            Button button = buttons[i] = LobbyKit.CreateButton(row, options[i], width * (i % columns + 0.5f) - 64, top - i / columns * line, width - 6, 36, 14);
            Label text = button.GetInChildren<Label>()!;
            (text.Tags, text.Overflow, text.LeastFontSize) = (false, TextOverflow.Ellipsis, LeastLetters);
            button.Clicked.Add(() => Change(owner, () =>
            {
                // Pressing the option already chosen reports no change, and so nothing is noted in
                // the plugin.
                if (read() == option) return false;
                write(option);
                return true;
            }));
            hostsOnly.Add(button);
        }
        // Differs from any likely index, so the first read paints the buttons, even for -1, which
        // leaves them all unmarked. Later reads repaint when the choice has moved.
        int shownOption = int.MinValue;
        addonViews.Add((owner, () =>
        {
            int chosen = read();
            if (chosen == shownOption) return;
            shownOption = chosen;
            for (int i = 0; i < buttons.Length; i++) LobbyKit.SetModeButton(buttons[i], i == chosen);
        }));
    }

    /// <summary>
    /// For writers that return nothing: whatever they do counts as a change. A lambda that returns
    /// a bool, as for the inputs, picks the other overload.
    /// </summary>
    void Change(string owner, Action write) => Change(owner, () =>
    {
        write();
        return true;
    });

    /// <param name="write">Returns whether it changed anything.</param>
    void Change(string owner, Func<bool> write)
    {
        if (isGuest) return;
        // The change is noted after the add-on has answered true, so a write that throws or
        // refuses is not noted.
        MultiplayerApi.Invoke(owner, () =>
        {
            if (write()) ui.Plugin.NoteAddonChange();
        });
        // Reset even when nothing was changed, so that the control soon shows what the add-on
        // really holds.
        nextRead = 0;
    }
}
