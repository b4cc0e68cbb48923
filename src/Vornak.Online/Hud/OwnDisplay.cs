using Vornak.Player;

namespace Vornak.Online;

/// <summary>
/// What the player sees of himself in a lobby: nobody slows time there, so nothing shows how much of that is left, and the chat has the
/// room above his health.
/// </summary>
sealed class OwnDisplay : LobbyPart
{
    const float LungsRise = 220;

    /// <summary>From above the health, where the newest line of the chat stands, to beside it.</summary>
    static readonly Vector2 conditionShift = new(576, -68);

    PlayerScript? changed;

    protected internal override void SceneBegan(Scene scene)
    {
        changed = PlayerScript.player;
        if (changed != null) Set(changed, isInLobby: true);
    }

    protected internal override void SceneEnds() => changed = null;

    protected internal override void LobbyEnded()
    {
        if (changed != null) Set(changed, isInLobby: false);
        changed = null;
    }

    static void Set(PlayerScript player, bool isInLobby)
    {
        player.slowmoText.Transform.Parent!.Owner.Active = !isInLobby;
        player.lungVerticalPos += isInLobby ? LungsRise : -LungsRise;
        player.statusText.Box.AnchoredPosition += isInLobby ? conditionShift : -conditionShift;
    }
}
