namespace Vornak.Online;

/// <summary>Whoever goes back to the menu leaves the lobby that he joined.</summary>
static class MultiplayerClientMainMenuPatch
{
    public static void Attach()
    {
        GameHooks.MainMenu.Attach(HookPlace.Scenes, start: static (ref _, _, ref _) =>
        {
            if (MultiplayerSession.IsConnected && !MultiplayerSession.IsHosting) VornakMultiplayerPlugin.Instance?.LeaveLobby();
            return true;
        });
        // The level is the host's, and only he can take it into the editor.
        GameHooks.BackToEditor.Attach(HookPlace.Scenes, start: static (ref call, _, ref _) =>
        {
            if (!MultiplayerLobbyUi.IsGuest) return true;
            call.Game.MainMenu();
            return false;
        });
        // A guest is not offered a way to the editor that would end in the menu, without his friends.
        GameHooks.Pause.Attach(HookPlace.Scenes, end: static (ref call, _, ref _) =>
        {
            if (MultiplayerLobbyUi.IsGuest) call.Game.editorButton.Active = false;
        });
    }
}
