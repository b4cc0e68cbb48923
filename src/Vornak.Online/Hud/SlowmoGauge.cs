using Vornak.Player;

namespace Vornak.Online;

/// <summary>Nobody slows time in a lobby, so nothing shows how much of that is left.</summary>
sealed class SlowmoGauge : LobbyPart
{
    SceneObject? hidden;

    protected internal override void SceneBegan(Scene scene)
    {
        hidden = PlayerScript.player?.slowmoText.Transform.Parent!.Owner;
        hidden?.Active = false;
    }

    protected internal override void SceneEnds() => hidden = null;

    protected internal override void LobbyEnded() => hidden?.Active = true;
}
