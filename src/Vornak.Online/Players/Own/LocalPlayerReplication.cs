using Vornak.Body;
using Vornak.Engine.Platform;
using Vornak.Player;

namespace Vornak.Online;

/// <summary>This player, as the others see him: his body is told to everybody 50 times a second.</summary>
public sealed partial class LocalPlayerReplication : Component
{
    /// <summary>Seconds.</summary>
    const double SnapshotInterval = 0.02;

    double nextSnapshot;

    public static LocalPlayerReplication? Instance { get; private set; }

    /// <summary>The template of the character that this player has chosen.</summary>
    public static string CharacterPrefab =>
        Settings.GetText("charPrefab") is { } chosen && NetworkAvatarReplication.CharacterTemplate(chosen) != null ? chosen : PlayerScript.FirstCharacter;

    protected override void Created() => Instance = this;

    protected override void Removed() => Instance = null;

    /// <summary>When all of the frame's work is done.</summary>
    protected override void AfterFrame()
    {
        if (Time.UnscaledNow < nextSnapshot || !MultiplayerSession.IsConnected || HeadlessLobbyService.IsHeadlessServer) return;
        if (NetworkAvatarManager.LocalBody is not { } body) return;
        nextSnapshot = Time.UnscaledNow + SnapshotInterval;
        MultiplayerSession.Send(Serialize(PacketSequences.NextPlayerSnapshot(), body), 0);
    }

    internal void SendFullInventory() { }
}
