using Vornak.Player;

namespace Vornak.Online;

// What a killer sees of it. Only the victim knows of whom he died; the host tells the killer.
public sealed partial class NetworkAvatarManager
{
    /// <summary>The own player has killed somebody who did not die here, and whom the game has not counted.</summary>
    static void NoteOwnKill()
    {
        ScreenFXManager.main?.OnKill(true);
        Settings.SetInt("kills", Settings.GetInt("kills") + 1);
    }

    static void RoutePlayerKillScreenEffect(ushort killer)
    {
        if (killer == MultiplayerSession.LocalPeerId) NoteOwnKill();
        else MultiplayerSession.Send(new KillScreenEffectPacket(), killer);
    }

    /// <summary>As they are on this device.</summary>
    internal static IEnumerable<BodyScript> AllPlayers()
    {
        if (LocalBody is { } own) yield return own;
        foreach (NetworkAvatarReplication replica in replicas.Values)
            if (replica.remoteBody is { } body && body != null) yield return body;
    }

    /// <summary>The same, for whoever asks in each step.</summary>
    internal static void ListPlayers(List<BodyScript> into)
    {
        if (LocalBody is { } own) into.Add(own);
        foreach (NetworkAvatarReplication replica in replicas.Values)
            if (replica.remoteBody is { } body && body != null) into.Add(body);
    }

    /// <summary>Other players whose bodies are alive, by their ids.</summary>
    internal static ushort[] LivingPlayers() => [.. replicas.Values.Where(static r => r.remoteBody is { isAlive: true }).Select(static r => r.remotePeerId).Order()];

    internal sealed class KillEffects : LobbyPart
    {
        readonly ClaimedDeaths claimed = new();

        protected internal override void PacketCame(ushort sender, IGamePacket packet)
        {
            if (packet is KillScreenEffectPacket) NoteOwnKill();
            // Of an NPC's death (0) its killer has been told already.
            if (sender != 0 && packet is PlayerKillPacket { KillerId: not 0 } kill && kill.KillerId != sender && claimed.Accept(sender)) RoutePlayerKillScreenEffect(kill.KillerId);
        }
    }
}
