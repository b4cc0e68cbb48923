using Vornak.Editor;
using Vornak.Levels;
using Vornak.Online;

/// <summary>Levels of the player's own shelf, on their way into the level editor and back.</summary>
public sealed partial class VornakMultiplayerPlugin
{
    /// <summary>What is open in the editor, as it stands on the shelf. It stays so while it is tested.</summary>
    (string Code, string Name)? editedLocalLevel;

    /// <summary>As long as a save is under way, another one would not know what it changes.</summary>
    bool isSavingLevel;

    public bool HasLocalLevelEditorTarget => editedLocalLevel != null && !MultiplayerLobbyUi.IsGuestOrJoining;

    public void OpenCustomLevelEditor(string code, string levelName)
    {
        if (MultiplayerLobbyUi.IsGuestOrJoining)
        {
            // The host may call him into a level at any moment.
            status = "Leave the lobby before editing a level of your own.";
            return;
        }
        status = $"Opening level editor: {levelName}";
        Beside(() => Task.FromResult(CustomLevelCode.DecodeAndValidateLevelCode(code, int.MaxValue)), json =>
        {
            SceneLoader loader = SceneLoader.Ensure();
            string before = loader.levelEditString;
            loader.levelEditString = json;
            if (loader.LoadScene(LevelEditor.Scene)) editedLocalLevel = (code, levelName);
            else (loader.levelEditString, status) = (before, "Could not open level editor: Another scene is loading.");
        }, reason => status = $"Could not open level editor: {reason}");
    }

    /// <summary>What is open in the editor stands there, and whoever loads it again gets what was saved.</summary>
    internal void NoteEditedLocalLevel(string code, string levelName)
    {
        editedLocalLevel = (code, levelName);
        LevelEditor.main?.loadString = Compression.Decompress(code);
    }

    public void EndLocalLevelEditing() => editedLocalLevel = null;

    /// <summary>Back to where it came from.</summary>
    public void SaveEditedLocalLevel(LevelEditor editor)
    {
        if (isSavingLevel || editedLocalLevel is not var (code, name)) return;
        isSavingLevel = true;
        string text = editor.GetLevelCode(false);
        Beside(() =>
        {
            string changed = Compression.Compress(text);
            LocalLevels.SaveFromEditor(code, name, changed);
            return Task.FromResult(changed);
        }, changed =>
        {
            isSavingLevel = false;
            Settings.Remove(DraftOf(code));
            NoteEditedLocalLevel(changed, name);
            LevelEditor.main?.SetInfoText($"Saved changes to {name}.");
        }, reason =>
        {
            isSavingLevel = false;
            LevelEditor.main?.SetInfoText($"Could not save changes: {reason}");
        });
    }

    // ---- Drafts ----

    /// <summary>Under this name the settings keep what was changed in a level and not saved.</summary>
    internal static string DraftOf(string code) => CustomLevelProgress.GetHash(code) + "draft";

    /// <summary>Whoever leaves the editor without saving goes on there the next time.</summary>
    internal void KeepDraft()
    {
        if (editedLocalLevel != null && LevelEditor.main is { fadingOut: false } editor) KeepDraft(Compression.Compress(editor.GetLevelCode(false)));
    }

    internal void KeepDraft(string open)
    {
        if (editedLocalLevel is not var (code, _)) return;
        if (open == code) Settings.Remove(DraftOf(code));
        else Settings.SetText(DraftOf(code), open);
    }

    internal void OpenDraft(LevelEditor editor)
    {
        if (editedLocalLevel is not var (code, _) || Settings.GetText(DraftOf(code)) is not { Length: > 0 } draft) return;
        editor.loadString = Compression.Decompress(draft);
        editor.LoadLevel();
        // Whoever does not want them after all loads again.
        editor.loadString = Compression.Decompress(code);
        editor.SetInfoText("Your changes are not saved yet.");
    }
}
