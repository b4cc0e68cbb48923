using Vornak.Editor;
using Vornak.Engine.Interface;
using Vornak.Levels;

namespace Vornak.Online;

// Every way out of the editor asks here first: what the player has built is in the host's level then, or in a file.
public sealed partial class LevelEditorReplication
{
    /// <summary>The host wants to close the editor, and counts such wishes.</summary>
    bool closing;
    int transition;
    double nextCloseSend;

    public static void AttachHooks()
    {
        EditorHooks.Change.Attach(HookPlace.Editor, start: static (ref call, _, ref _) => CanEdit || Refuse(call));
        EditorHooks.Collect.Attach(HookPlace.Editor, start: static (ref call, _, ref _) =>
        {
            if (instance is { editor: { } shared } all && shared == call.Editor) all.world.Glide(double.PositiveInfinity);
            return true;
        });
        EditorHooks.PlayTest.Attach(HookPlace.Editor,
            start: static (ref call, refused, ref _) => !refused && MayLeave(call.Editor, isTest: true) && MayTest(call.Editor),
            finalizer: static (ref _, error, ref _) =>
            {
                MultiplayerSession.ForgetComingLevel();
                return error;
            });
        EditorHooks.BackToMenu.Attach(HookPlace.Editor, start: static (ref call, _, ref _) => MayLeave(call.Editor, isTest: false), end: static (ref call, ran, ref _) =>
        {
            // The next time he opens the editor alone, and his own level.
            if (ran && instance is { editor: { } shared, isHost: false } && shared == call.Editor) SceneLoader.main!.levelEditString = "";
        });
        LevelHooks.LoadScene.Attach(HookPlace.Editor, start: static (ref _, _, ref _) => PrepareSceneChange(), end: static (ref call, _, ref _) =>
        {
            if (!call.Started) instance?.leaving = false;
        });
    }

    static bool Refuse(in EditorCall call)
    {
        if (call.Operation != "Frame" && instance is { ready: true, failed: false, leaving: false }) call.Editor.SetInfoText("Editing Denied");
        return false;
    }

    // ---- Questions ----

    /// <summary>The buttons of the editor. A second press leaves once the host has confirmed all.</summary>
    static bool MayLeave(LevelEditor left, bool isTest) => instance is not { editor: { } shared } all || shared != left || all.isHost || all.TryLeave(isTest);

    bool TryLeave(bool isTest)
    {
        EndEdits();
        if (failed)
        {
            if (isTest) editor!.SetInfoText("Sync stopped. Save the level and return to the menu.");
            return !isTest && TryPreserveRecovery();
        }
        if (!ready) return !isTest;
        // Who has been silent for so long confirms nothing.
        bool isHostGone = IsHostSilent;
        if (closing && !isHostGone) return false;
        if (pending == null && FindUnconfirmed().IsEmpty) return true;
        if (isHostGone || pending == null && !document.CanEdit(Self)) return TryPreserveRecovery();
        if (pending == null) Propose();
        editor!.SetInfoText("Awaiting for the host to confirm edits...");
        return false;
    }

    /// <summary>In a lobby all play the level that is tested.</summary>
    static bool MayTest(LevelEditor tested)
    {
        if (!MultiplayerSession.IsActive) return true;
        if (!MultiplayerSession.IsHosting)
        {
            tested.SetInfoText("Only the host can start the playtest.");
            return false;
        }
        try
        {
            string text = tested.GetLevelCode(false);
            MultiplayerSession.SetComingLevel(text, Compression.Compress(text));
            return true;
        }
        catch (Exception error) when (error is InvalidOperationException or InvalidDataException)
        {
            tested.SetInfoText($"Could not start multiplayer playtest: {error.Message}");
            return false;
        }
    }

    /// <summary>Whether another scene may be loaded now. Asked again later, if not.</summary>
    public static bool PrepareSceneChange()
    {
        if (LevelEditor.main is not { fadingOut: false } open) return true;
        if (instance is { editor: { } shared } all && shared == open && !all.PrepareToLeave()) return false;
        if (open.isOwn) open.KeepLevel();
        return true;
    }

    /// <summary>The game ends when all copies are written.</summary>
    public static void PrepareToQuit()
    {
        PrepareSceneChange();
        instance?.checkpoint?.Wait(TimeSpan.FromSeconds(2));
    }

    bool PrepareToLeave()
    {
        if (leaving) return true;
        // The host may be gone for good, and his level with him.
        if (ready && checkpointRevision != document.Revision) BeginCheckpoint();
        EndEdits();
        // The host's editor keeps the level itself.
        bool isSafe = isHost || !failed && pending == null && LastDraft() is null or { IsEmpty: true };
        if (isSafe) return leaving = true;
        if (!TryPreserveRecovery()) return false;
        // The editor's own line goes with it.
        MultiplayerHud.AddSystemMessage(editor!.infoText.Text);
        return leaving = true;
    }

    /// <summary>What is being typed or dragged counts.</summary>
    void EndEdits()
    {
        applying = true;
        try
        {
            if (InputField.Focused is { } typed && Array.IndexOf(editor!.objMenu.GetAllInChildren<InputField>(), typed) >= 0) typed.Leave();
            editor!.hasGrabPos = false;
            // Nothing hangs on the pointer of somebody who can't place it.
            editor.miniHeldObj.Sprite = null;
        }
        finally { applying = false; }
    }

    // ---- The host closes the editor ----

    void ReceiveClose(in EditorClosePacket close)
    {
        if (ready && close.Session != document.Session) return;
        if (close.Transition < transition || close.Transition == transition && !closing && close.Closing) return;
        EndEdits();
        (transition, closing, nextCloseSend) = (close.Transition, close.Closing, 0);
        editor!.SetInfoText(closing ? "Host is closing the editor. Finishing local edits..." : "Editor close cancelled.");
    }

    /// <summary>Tells the host that nothing is on its way any more.</summary>
    void AnswerClose()
    {
        if (!closing || !ready && !failed || Time.UnscaledNow < nextCloseSend) return;
        nextCloseSend = Time.UnscaledNow + 1;
        bool isRecovered = failed || ready && !document.CanEdit(Self) && !FindUnconfirmed().IsEmpty;
        if (isRecovered ? !TryPreserveRecovery() : pending != null || buffered.Count > 0 || !FindUnconfirmed().IsEmpty) return;
        MultiplayerSession.Send(new EditorCloseReadyPacket(epoch, document.Session, transition, document.Revision, document.Checksum(), isRecovered), MultiplayerSession.HostPeerId);
    }
}
