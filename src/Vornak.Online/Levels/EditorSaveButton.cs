/*
 * Puts one more save button into the level editor whenever it has started, and hands drafts of the
 * open level to the plugin. Attach registers the hooks; the one for the editor's start opens the
 * draft and then calls Add, which copies a button of the editor and gives it another click
 * handler. Whether a click saves back to a level or asks for a new name depends on the target that
 * the plugin holds, not on state kept here.
 */
using Vornak.Editor;
using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;
using Vornak.Levels;

namespace Vornak.Online;

/// <summary>Saves what is open in the level editor to the player's shelf: back to its place there, or under a new name.</summary>
static class EditorSaveButton
{
    /// <summary>Over the editor's own windows.</summary>
    const int Order = 600;

    public static void Attach()
    {
        EditorHooks.Started.Attach(HookPlace.OwnLevels, end: static (ref call, ran, ref _) =>
        {
            if (!ran || VornakMultiplayerPlugin.Instance is not { } plugin) return;
            // Without a level that was handed over, another one is open now.
            if (SceneLoader.main!.levelEditString.Length == 0) plugin.EndLocalLevelEditing();
            plugin.OpenDraft(call.Editor);
            Add(plugin, call.Editor);
        });
        // The flag that tells whether the hooked call ran is passed over here, so the code is kept
        // either way.
        EditorHooks.Copied.Attach(HookPlace.OwnLevels, end: static (ref call, _, ref _) => VornakMultiplayerPlugin.Instance?.KeepDraft(call.Code));
        LevelHooks.LoadScene.Attach(HookPlace.OwnLevels, start: static (ref _, refused, ref _) =>
        {
            // Done at the start of the hook, before the scene is loaded, while the level in the
            // editor can still be read.
            if (!refused) VornakMultiplayerPlugin.Instance?.KeepDraft();
            return true;
        });
    }

    static void Add(VornakMultiplayerPlugin plugin, LevelEditor editor)
    {
        // The button to copy is known by the call it makes, not by its name or place. First throws
        // if no button calls SaveLevel.
        Button copy = Find.All<Button>(includeInactive: true).First(static button => button.Clicked.Calls.Exists(static call => call.Operation == nameof(LevelEditor.SaveLevel)));
        SceneObject made = copy.Owner.Copy(copy.Transform.Parent);
        made.Name = "Save Local Level Changes";
        made.Transform.SiblingIndex = 0;
        Label caption = made.GetInChildren<Label>()!;
        caption.Text = "Save to your levels";
        caption.GetInChildren<Image>()!.Sprite = Resources.Load<Sprite>("hud/download");
        Button save = made.Get<Button>()!;
        // A new event holds none of the copied button's calls, so a click runs only the handler
        // added below.
        save.Clicked = new();
        // Captured by the click handler: the dialog is made at the first click that needs it, and
        // later clicks open the same one.
        LocalLevelDialog? dialog = null;
        save.Clicked.Add(() =>
        {
            // Tested before both ways of saving, so a guest without the shared document can
            // neither overwrite a level nor add one.
            if (MultiplayerLobbyUi.IsGuestOrJoining && LevelEditorReplication.SharedDocument == null) editor.SetInfoText("Wait for the editor to sync before saving.");
            else if (plugin.HasLocalLevelEditorTarget) plugin.SaveEditedLocalLevel(editor);
            else (dialog ??= CreateDialog(plugin, editor)).Open(null, Compression.Compress(editor.GetLevelCode(false)));
        });
    }

    static LocalLevelDialog CreateDialog(VornakMultiplayerPlugin plugin, LevelEditor editor)
    {
        SceneObject root = new("Editor Local Level Save");
        SmallScreen.AddCanvas(root, Order);
        LocalLevelDialog dialog = new(plugin, root.Transform, (name, code) =>
        {
            editor.SetInfoText($"Saved new local level: {name}.");
            if (!MultiplayerLobbyUi.IsGuestOrJoining) plugin.NoteEditedLocalLevel(code, name);
        });
        LobbyKit.AddSounds(root);
        return dialog;
    }
}
