using Vornak.World;

namespace Vornak.Online;

/// <summary>Players ride along in a kart that somebody else drives, each behind the one before. Outside a lobby it takes one.</summary>
public sealed class KartPassengers : LobbyPart
{
    /// <summary>How many sit before each passenger, and how he is drawn before or behind them.</summary>
    readonly Dictionary<BodyScript, (int Place, Depth Depth)> seated = [];

    // An enemy who fights beside it would get in too.
    internal static void AttachHooks() => VehicleHooks.MayRideAlong.Wrap(static may => body => may(body) || MultiplayerSession.IsInLobby && body.isPlayer);

    /// <summary>They shoot over each other's heads.</summary>
    internal static bool RideTogether(ushort one, ushort other) =>
        NetworkAvatarManager.BodyOf(one)?.curVehicle is { } kart && NetworkAvatarManager.BodyOf(other)?.curVehicle == kart;

    protected internal override void Frame()
    {
        foreach ((BodyScript body, (int place, Depth depth)) in seated)
        {
            if (!body.IsRemoved && PlaceOf(body) == place) continue;
            depth.PutBack();
            seated.Remove(body);
        }
        Seat(NetworkAvatarManager.LocalBody);
        foreach (NetworkAvatarReplication other in NetworkAvatarManager.RemotePlayers) Seat(other.remoteBody);
    }

    /// <summary>0 for drivers and whoever walks.</summary>
    static int PlaceOf(BodyScript body) => body.curVehicle is { } kart ? kart.passengers.IndexOf(body) + 1 : 0;

    void Seat(BodyScript? body)
    {
        if (body is { IsRemoved: false, inVehicle: true } && PlaceOf(body) is var place and > 0 && !seated.ContainsKey(body))
            seated[body] = (place, new(body.Transform.Root.Owner, -place));
    }

    protected internal override void SceneEnds() => seated.Clear();

    /// <summary>Who plays on alone has no driver.</summary>
    protected internal override void LobbyEnded()
    {
        foreach ((BodyScript body, (_, Depth depth)) in seated)
        {
            depth.PutBack();
            if (!body.IsRemoved && body.IsMine) body.ExitVehicle();
        }
        seated.Clear();
    }
}
