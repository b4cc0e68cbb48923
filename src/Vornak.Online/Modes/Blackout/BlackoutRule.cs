using Vornak.Engine.Audio;
using Vornak.Engine.Graphics;
using Vornak.Input;

namespace Vornak.Online;

/// <summary>Levels are dark, and every player sees by his headlamp. He can put it out, so as not to be seen.</summary>
public sealed class BlackoutRule : LobbyPart
{
    const float PitchOfSwitch = 8;

    /// <summary>By the player who has worn or switched one.</summary>
    static readonly Dictionary<ushort, Headlamp> headlamps = [];

    static readonly List<BodyScript> players = [];

    /// <summary>How often this player has switched his lamp since the game began.</summary>
    static uint switches;

    static bool Applies => MultiplayerSession.IsInLobby && MultiplayerSession.BlackoutEnabled && GameManager.IsInLevel;

    /// <summary>What the display tells of a player must not give him away: it shows in the cone of this player's lamp only.</summary>
    public static bool IsVisible(BodyScript body) => !Applies || body == NetworkAvatarManager.LocalBody
        || headlamps.GetValueOrDefault(MultiplayerSession.LocalPeerId)?.Illuminates(body.Transform.Position) == true;

    protected internal override void LobbyBegan() => Camera.WillDraw += PlaceHeadlamps;

    protected internal override void LobbyEnded()
    {
        Camera.WillDraw -= PlaceHeadlamps;
        End();
    }

    protected internal override void RulesChanged(SettingsPacket before)
    {
        if (!Rules.BlackoutEnabled) End();
    }

    static void End()
    {
        Darkness.IsOn = false;
        foreach (Headlamp lamp in headlamps.Values) lamp.Remove();
        headlamps.Clear();
    }

    /// <summary>The host knows who sits in the dark. Whoever had this number before is gone.</summary>
    protected internal override void PeerCame(ushort id)
    {
        if (!MultiplayerSession.IsHosting || !Rules.BlackoutEnabled) return;
        foreach ((ushort owner, Headlamp lamp) in headlamps)
            if (lamp.Sequence > 0) MultiplayerSession.Send(new HeadlampPacket(owner, lamp.IsOn, lamp.Sequence), id);
        MultiplayerSession.Send(new HeadlampPacket(id, true, 0), 0);
    }

    protected internal override void PeerLeft(ushort id)
    {
        if (headlamps.Remove(id, out Headlamp? lamp)) lamp.Remove();
    }

    protected internal override void PacketCame(ushort sender, IGamePacket packet)
    {
        if (packet is not HeadlampPacket told || told.OwnerId == 0 || !Rules.BlackoutEnabled) return;
        bool isFromHost = !MultiplayerSession.IsHosting && sender == MultiplayerSession.HostPeerId;
        if (!isFromHost && (told.OwnerId != sender || told.Sequence == 0)) return;
        if (MultiplayerSession.IsHosting) MultiplayerSession.Send(told, 0);
        HeadlampOf(told.OwnerId).Switch(told.Enabled, told.Sequence);
    }

    static Headlamp HeadlampOf(ushort id)
    {
        if (!headlamps.TryGetValue(id, out Headlamp? lamp)) headlamps[id] = lamp = new();
        return lamp;
    }

    protected internal override void Frame()
    {
        (Darkness.IsOn, Darkness.SparesLamps) = (Applies, !Rules.TurnOffLamps && !Rules.RestrictLightEnabled);
        if (!Rules.BlackoutEnabled) return;
        if (Darkness.IsOn && NetworkAvatarManager.LocalBody != null && QVInput.GetKeyDown(Controls.Headlamp)) SwitchOwn();
        players.Clear();
        NetworkAvatarManager.ListPlayers(players);
        foreach (BodyScript body in players) HeadlampOf(NetworkAvatarManager.PeerIdOfBody(body));
        foreach ((ushort id, Headlamp lamp) in headlamps) lamp.Update(Rules, isWorn: Darkness.IsOn && WearerOf(id) != null);
    }

    static void SwitchOwn()
    {
        ushort own = MultiplayerSession.LocalPeerId;
        Headlamp lamp = HeadlampOf(own);
        lamp.Switch(!lamp.IsOn, ++switches);
        MultiplayerSession.Send(new HeadlampPacket(own, lamp.IsOn, switches), 0);
        Sound.Play(Resources.Load<AudioClip>("Sounds/revolverRel5"), Vector2.Zero, twoDimensional: true, pitchShift: false, pitch: PitchOfSwitch);
    }

    /// <summary>Who hides as a thing is not given away: he alone sees by his lamp, or he would find no place to hide.</summary>
    static BodyScript? WearerOf(ushort id) =>
        id != MultiplayerSession.LocalPeerId && PropHuntSystem.IsProp(id) ? null : NetworkAvatarManager.BodyOf(id);

    static void PlaceHeadlamps()
    {
        foreach ((ushort id, Headlamp lamp) in headlamps)
            if (WearerOf(id) is { } body) lamp.Follow(body);
    }
}
