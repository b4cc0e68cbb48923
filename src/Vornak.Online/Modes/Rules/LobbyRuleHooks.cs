/*
 * Ties two lobby rules to the game's hooks: without cheats, debug mode is refused and cleared, and
 * with NoNpcs, NPCs are removed as they start.
 */
using Vornak.Editor;
using Vornak.Npc;
using Vornak.Player;

namespace Vornak.Online;

/// <summary>Lobbies without NPCs, and those without the developer's keys.</summary>
static class LobbyRuleHooks
{
    /// <summary>
    /// Outside a lobby this holds whatever CheatsEnabled says.
    /// </summary>
    static bool MayCheat => !MultiplayerSession.IsInLobby || MultiplayerSession.CheatsEnabled;

    public static void Attach()
    {
        PlayerHooks.MayDebug.Wrap(static may => () => may() && MayCheat);
        PlayerHooks.Frame.Attach(HookPlace.Rules, start: static (ref _, _, ref _) =>
        {
            // The wrap above only changes the answer of MayDebug; a debugMode that is already on,
            // say from before joining, has to be cleared here.
            if (!MayCheat && GameManager.main is { debugMode: true } game) game.debugMode = false;
            return true;
        });
        NpcHooks.Started.Attach(HookPlace.Rules, start: static (ref call, _, ref _) =>
        {
            if (!MultiplayerSession.IsInLobby || !MultiplayerSession.NoNpcs || SceneList.Current.Name == LevelEditor.Scene) return true;
            // A player's body can have a brain too; it stays, even while the body is inactive.
            if (call.Brain.GetInChildren<BodyScript>(includeInactive: true) is { isPlayer: true }) return true;
            call.Brain.Owner.Active = false;
            call.Brain.Owner.Remove();
            return false;
        });
    }
}
