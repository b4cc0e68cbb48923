using Vornak.Player;

namespace Vornak.Online;

/// <summary>This player, as the others see him: his body is told to everybody 50 times a second.</summary>
public sealed partial class LocalPlayerReplication : Component
{
    /// <summary>Seconds.</summary>
    const double SnapshotInterval = 0.02, StateInterval = 0.1;

    double nextSnapshot, nextState;
    bool specialLinesWereVisible;

    public static LocalPlayerReplication? Instance { get; private set; }

    /// <summary>The template of the character that this player has chosen.</summary>
    public static string CharacterPrefab =>
        Settings.GetText("charPrefab") is { } chosen && NetworkAvatarReplication.CharacterTemplate(chosen) != null ? chosen : PlayerScript.FirstCharacter;

    /// <summary>The next body will be of that species.</summary>
    internal static void ChooseCharacter(Character chosen) => Settings.SetText("charPrefab", chosen.Prefab);

    protected override void Created() => Instance = this;

    protected override void Removed()
    {
        RestoreLocalVehiclePhysics();
        Instance = null;
    }

    /// <summary>When all of the frame's work is done.</summary>
    protected override void AfterFrame()
    {
        UpdateLocalVehicleLock();
        double now = Time.UnscaledNow;
        if (now < nextSnapshot || !MultiplayerSession.IsConnected || HeadlessLobbyService.IsHeadlessServer) return;
        if (WorldReplication.IsLeaving || MultiplayerSession.IsGuest && !VornakMultiplayerPlugin.IsWithHost || NetworkAvatarManager.LocalBody is not { } body) return;
        nextSnapshot = now + SnapshotInterval;
        MultiplayerSession.Send(Serialize(PacketSequences.NextPlayerSnapshot(), body), 0);
        if (now >= nextState)
        {
            nextState = now + StateInterval;
            MultiplayerSession.Send(SerializeState(body, now), 0);
        }
        SendSpecialLines(body);
    }

    /// <summary>While one is shown, and once more when it no longer is.</summary>
    void SendSpecialLines(BodyScript body)
    {
        PlayerSpecialLinesPacket lines = new(NetworkAvatarUtilities.CreateWeaponLaserState(PlayerScript.player!.levitLine),
            NetworkAvatarUtilities.CreateWeaponLaserState(body.Get<CrystalTongue>()?.line));
        bool areVisible = lines.Levitator.Visible || lines.CrystalTongue.Visible;
        if (areVisible || specialLinesWereVisible) MultiplayerSession.Send(lines, 0);
        specialLinesWereVisible = areVisible;
    }
}
