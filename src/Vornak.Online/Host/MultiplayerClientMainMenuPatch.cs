using Vornak.Menu;

namespace Vornak.Online;

/// <summary>Whoever goes back to the menu leaves the lobby that he joined. In it, he goes where the host goes.</summary>
static class MultiplayerClientMainMenuPatch
{
    public static void Attach()
    {
        GameHooks.MainMenu.Attach(HookPlace.Scenes, start: static (ref _, _, ref _) =>
        {
            if (MultiplayerSession.IsGuest) VornakMultiplayerPlugin.Instance?.LeaveLobby();
            return true;
        });
        // The level is the host's, and only he can take it into the editor.
        GameHooks.BackToEditor.Attach(HookPlace.Scenes, start: static (ref call, _, ref _) =>
        {
            if (!MultiplayerLobbyUi.IsGuestOrJoining) return true;
            call.Game.MainMenu();
            return false;
        });
        // A guest is not offered a way to the editor that would end in the menu, without his friends.
        GameHooks.Pause.Attach(HookPlace.Scenes, end: static (ref call, _, ref _) =>
        {
            if (MultiplayerLobbyUi.IsGuestOrJoining) call.Game.editorButton.Active = false;
        });
        // From the results the same key leads on and on. Ahead of his host he would be alone in the next mission, among enemies that don't move.
        MenuHooks.MissionChosen.Attach(HookPlace.Scenes, start: static (ref _, _, ref _) =>
        {
            if (!MultiplayerLobbyUi.IsGuestOrJoining) return true;
            MultiplayerSession.ShowSystemChat("Only the host can start a mission.");
            return false;
        });
    }
}
