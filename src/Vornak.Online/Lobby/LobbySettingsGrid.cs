using Vornak.Engine.Interface;

namespace Vornak.Online;

/// <summary>
/// The part of the lobby window in which a host chooses what is played in his lobby, and a guest sees it. What is chosen stands in the
/// plug-in's <see cref="VornakMultiplayerPlugin.lobbySettings"/>: CREATE LOBBY and APPLY SETTINGS take it from there.
/// </summary>
sealed class LobbySettingsGrid
{
    /// <summary>The host has changed what his players don't feel yet. APPLY SETTINGS glows meanwhile.</summary>
    public bool HasUnappliedEdits => false;

    /// <summary>Made with the window.</summary>
    /// <param name="area">Empty. Its centre is that of the group around it.</param>
    public LobbySettingsGrid(MultiplayerLobbyUi ui, Box area)
    {
    }

    /// <summary>Each frame in which the window is open.</summary>
    public void Refresh(bool isGuest)
    {
    }
}
