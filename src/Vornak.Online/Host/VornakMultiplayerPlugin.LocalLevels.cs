using Vornak.Editor;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Online;

/// <summary>Levels of the player's own shelf, on their way into the level editor and back.</summary>
public sealed partial class VornakMultiplayerPlugin
{
    /// <summary>What is open in the editor, as it stands on the shelf. It stays so while it is tested.</summary>
    (string Code, string Name)? editedLocalLevel;
    bool isSavingLevel;

    public bool HasLocalLevelEditorTarget => editedLocalLevel != null;

    public void OpenCustomLevelEditor(string code, string levelName)
    {
        if (MultiplayerLobbyUi.IsGuest)
        {
            // The host may call him into a level at any moment, and what he has built would be gone.
            status = "Leave the lobby before editing a level of your own.";
            return;
        }
        status = $"Opening level editor: {levelName}";
        Beside(() => Task.FromResult(CustomLevelCode.DecodeAndValidateLevelCode(code, int.MaxValue)), json =>
        {
            SceneLoader loader = SceneLoader.Ensure();
            string before = loader.levelEditString;
            loader.levelEditString = json;
            if (loader.LoadScene("LevelEditor")) editedLocalLevel = (code, levelName);
            else (loader.levelEditString, status) = (before, "Could not open level editor: Another scene is loading.");
        }, reason => status = $"Could not open level editor: {reason}");
    }

    /// <summary>What is open in the editor is on the shelf from now on, or no longer.</summary>
    internal void NoteEditedLocalLevel(string code, string levelName) => editedLocalLevel = (code, levelName);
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
            NoteEditedLocalLevel(changed, name);
            Tell($"Saved changes to {name}.");
        }, reason =>
        {
            // It may have been deleted: the next time he is asked for a name.
            EndLocalLevelEditing();
            Tell($"Could not save changes: {reason}");
        });

        void Tell(string message)
        {
            isSavingLevel = false;
            LevelEditor.main?.SetInfoText(message);
        }
    }
}
