/*
 * Asks for name, description and code of a level and writes them to the local shelf. Open sets
 * which entry is edited and which code is held; Paste may replace that code, and Save hands
 * everything to LocalLevels by way of Plugin.Beside. Success closes the dialog and then calls the
 * function given to the constructor; failure leaves it open with its input, ready for another try.
 */
using Vornak.Engine.Interface;

namespace Vornak.Online;

/// <summary>Puts a level onto the player's shelf, or changes one that stands there. It closes when that is done, and says why it is not.</summary>
sealed class LocalLevelDialog
{
    const int LongestName = 80, LongestInfo = 240;

    readonly VornakMultiplayerPlugin plugin;
    readonly Dialog dialog;
    readonly Label title, state;
    readonly InputField name, info;
    readonly Button save;
    /// <summary>
    /// None means that Save adds a level; otherwise it replaces this one.
    /// </summary>
    CatalogEntry? edited;
    /// <summary>
    /// No field shows the code itself, so the state line tells whether there is one and how large
    /// it is.
    /// </summary>
    string code = "";

    /// <param name="saved">Gets name and code.</param>
    public LocalLevelDialog(VornakMultiplayerPlugin plugin, Transform root, Action<string, string> saved)
    {
        this.plugin = plugin;
        dialog = Dialog.Create(root, "", 580, 430);
        title = LobbyKit.CreateText(dialog.Panel, "", 0, 172, 460, 44, 24, bold: true);
        name = LobbyKit.CreateInput(dialog.Panel, "", 0, 112, 500, 42, LongestName, hint: "Level name");
        info = LobbyKit.CreateInput(dialog.Panel, "", 0, 58, 500, 42, LongestInfo, hint: "Description");
        state = LobbyKit.CreateText(dialog.Panel, "", 0, -4, 500, 60, 13, color: LobbyKit.Dim, tags: false);
        (state.Wrap, state.Overflow) = (true, TextOverflow.Ellipsis);
        LobbyKit.CreateButton(dialog.Panel, "PASTE", -110, -66, 200, 40).Clicked.Add(Paste);
        LobbyKit.CreateButton(dialog.Panel, "COPY", 110, -66, 200, 40).Clicked.Add(Copy);
        save = LobbyKit.CreateButton(dialog.Panel, "SAVE", -110, -150, 200, 44);
        save.Clicked.Add(() => Save(saved));
        name.Submitted.Add(() => Save(saved));
        LobbyKit.CreateButton(dialog.Panel, "CANCEL", 110, -150, 200, 44).Clicked.Add(dialog.Close);
    }

    /// <param name="edited">On the shelf; none for a new level.</param>
    public void Open(CatalogEntry? edited, string code)
    {
        (this.edited, this.code) = (edited, code);
        title.Text = edited == null ? "SAVE LOCAL LEVEL" : "EDIT LOCAL LEVEL";
        name.SetQuietly(edited?.Name ?? "");
        info.SetQuietly(edited?.Info ?? "");
        state.Text = code.Length == 0 ? "No level code pasted." : edited == null ? "Level code is ready to save." : $"Current code: {Size}";
        // A successful save leaves the button off, so each opening has to turn it on again.
        save.Interactive = true;
        dialog.Open();
        name.Focus();
    }

    string Size => CustomLevelBrowserUi.FormatSize(code.Length);

    void Paste()
    {
        string pasted = Clipboard.Text.Trim();
        // A blank clipboard leaves the code that was held before.
        if (pasted.Length > 0) code = pasted;
        state.Text = pasted.Length > 0 ? $"Level code pasted: {Size}" : "Clipboard does not contain a level code.";
    }

    void Copy()
    {
        if (code.Length > 0) Clipboard.Text = code;
        state.Text = code.Length > 0 ? "Level code copied." : "Paste a level code first.";
    }

    void Save(Action<string, string> saved)
    {
        // Submitting the name comes here without the button, so the button's state is tested too.
        // Otherwise a second submit during the work would save the level twice.
        if (!save.Interactive) return;
        (string called, string about, string chosen, CatalogEntry? old) = (name.Text.Trim(), info.Text.Trim(), code, edited);
        if (called.Length == 0 || chosen.Length == 0)
        {
            state.Text = "Enter a level name and code.";
            return;
        }
        save.Interactive = false;
        // The work uses the copies taken above, because the dialog can be cancelled and opened for
        // another level before it ends.
        plugin.Beside(() =>
        {
            if (old == null) LocalLevels.Add(called, about, chosen);
            else LocalLevels.Replace(old, called, about, chosen);
            return Task.FromResult(called);
        }, _ =>
        {
            if (dialog == null) return;
            dialog.Close();
            // Gets the trimmed name and the code that were saved, whatever the fields hold by now.
            saved(called, chosen);
        }, reason => (save.Interactive, state.Text) = (true, $"Could not save level: {reason}"));
    }
}
