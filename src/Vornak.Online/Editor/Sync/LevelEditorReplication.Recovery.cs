using System.Globalization;
using Vornak.Levels;

namespace Vornak.Online;

// Copies of the level and of unconfirmed work, for the player: nothing reads them but the editor, from the clipboard.
public sealed partial class LevelEditorReplication
{
    const double CheckpointInterval = 30, ConflictInterval = 2, LongestPeace = 5;

    /// <summary>Seconds until a copy that could not be kept anywhere is tried again.</summary>
    const double RetryInterval = 2;

    /// <summary>What was kept last, and where: in a file, or as a code in the clipboard.</summary>
    string savedText = "", savedFile = "", savedCode = "";
    double nextAttempt;

    /// <summary>While the same things go on conflicting, their one file is written anew.</summary>
    string conflictFile = "";
    readonly HashSet<Guid> conflicting = [];
    double lastConflict, nextConflictFile;

    /// <summary>Each editor that was shared has left one, and the one before it.</summary>
    const int MostCheckpoints = 40;
    const string Confirmed = "-confirmed.json";

    int checkpointRevision = -1;
    double nextCheckpoint;
    Task<string>? checkpoint;

    static string RecoveryFolder => Directory.CreateDirectory(Path.Combine(Files.Data, "MultiplayerEditorRecovery")).FullName;

    bool IsKept => File.Exists(savedFile) || savedCode.Length > 0 && Clipboard.Text == savedCode;

    /// <summary>True when nothing can be lost.</summary>
    bool TryPreserveRecovery()
    {
        if (Time.UnscaledNow < nextAttempt) return false;
        string text = document.ToLevel(LastDraft()).Write();
        if (text == savedText && IsKept || TrySave(text)) return true;
        string code = Compression.Compress(text);
        Clipboard.Text = code;
        if (Clipboard.Text != code)
        {
            nextAttempt = Time.UnscaledNow + RetryInterval;
            editor!.SetInfoText("Could not preserve edits. Export the level before leaving.");
            return false;
        }
        (savedText, savedFile, savedCode) = (text, "", code);
        editor!.SetInfoText("Recovery copied to clipboard. Paste it into a file after leaving.");
        return true;
    }

    /// <summary>Also where the editor can't be read any more.</summary>
    EditorDraft? LastDraft()
    {
        try { return FindUnconfirmed(); }
        catch (Exception error)
        {
            VornakMultiplayerPlugin.LogInfo($"Could not capture editor before leaving: {error}");
            return parked;
        }
    }

    /// <param name="file">The one to write anew; a new one without it.</param>
    bool TrySave(string text, string file = "")
    {
        bool isNew = file.Length == 0;
        try
        {
            string name = DateTime.UtcNow.ToString("yyyyMMdd-HHmmss-fff", CultureInfo.InvariantCulture);
            if (isNew) file = Path.Combine(RecoveryFolder, $"{name}-{Guid.NewGuid():N}.json");
            File.WriteAllText(file, text);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            VornakMultiplayerPlugin.LogInfo($"Could not save editor recovery: {error.Message}");
            return false;
        }
        (savedText, savedFile, savedCode) = (text, file, "");
        if (!isNew) return true;
        editor!.SetInfoText($"Unconfirmed edits backed up: {file}");
        VornakMultiplayerPlugin.LogInfo($"Editor recovery saved: {file}");
        return true;
    }

    /// <summary>What the host's level does not take over is in a file, as this player had it.</summary>
    void SaveConflict(EditorDraft draft, EditorObjectChange[] changes)
    {
        double now = Time.UnscaledNow;
        bool goesOn = now < lastConflict + LongestPeace && Array.Exists(changes, change => conflicting.Contains(change.Id));
        lastConflict = now;
        if (!goesOn)
        {
            conflicting.Clear();
            conflictFile = "";
        }
        foreach (DraftChange change in draft.Changes) conflicting.Add(change.Id);
        if (goesOn && now < nextConflictFile) return;
        nextConflictFile = now + ConflictInterval;
        if (TrySave(document.ToLevel(draft).Write(), conflictFile)) conflictFile = savedFile;
    }

    /// <summary>The confirmed level, now and then, beside the game.</summary>
    void KeepCheckpoint()
    {
        if (checkpoint is { IsCompleted: true } written)
        {
            checkpoint = null;
            if (written.Result.Length > 0)
            {
                checkpointRevision = -1;
                VornakMultiplayerPlugin.LogInfo($"Editor checkpoint failed: {written.Result}");
                editor!.SetInfoText("Auto backup failed. Editor sync is still active.");
            }
        }
        if (checkpoint != null || Time.UnscaledNow < nextCheckpoint || checkpointRevision == document.Revision) return;
        nextCheckpoint = Time.UnscaledNow + CheckpointInterval;
        BeginCheckpoint();
    }

    void BeginCheckpoint()
    {
        checkpointRevision = document.Revision;
        Level level = document.ToLevel();
        string name = $"{document.Session:N}{Confirmed}";
        // Whoever leaves just after a copy was begun wants the later one.
        checkpoint = (checkpoint ?? Task.FromResult("")).ContinueWith(_ => WriteCheckpoint(level, name), TaskScheduler.Default);
    }

    /// <summary>Returns what went wrong.</summary>
    static string WriteCheckpoint(Level level, string name)
    {
        try
        {
            Files.Replace(Path.Combine(RecoveryFolder, name), level.Write());
            foreach (FileInfo old in new DirectoryInfo(RecoveryFolder).GetFiles($"*{Confirmed}*").OrderByDescending(static file => file.LastWriteTimeUtc).Skip(MostCheckpoints))
                old.Delete();
            return "";
        }
        catch (Exception error) { return error.Message; }
    }
}
