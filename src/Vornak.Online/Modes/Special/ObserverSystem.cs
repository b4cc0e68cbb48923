using Vornak.Core;
using Vornak.Player;

namespace Vornak.Online;

/// <summary>
/// The observer whom a player calls by the hidden keys comes to all of a lobby, if its rules allow it. There is only one: the host moves him
/// to the nearest living player, whom he kills instead of ending the game. With the level he is gone.
/// </summary>
public sealed class ObserverSystem : LobbyPart
{
    /// <summary>He begins so far above somebody, and comes at this speed, whatever time does.</summary>
    const float ComesFrom = 20, Speed = 3;

    /// <summary>Nearer than this he has reached a player.</summary>
    const float Near = 1;

    /// <summary>Between two drawings of the same thing, so that they differ.</summary>
    const int Stride = 7919;

    /// <summary>He was called by another player: nobody need be told.</summary>
    static bool isCalled;

    /// <summary>The host's last word.</summary>
    ObserverStatePacket? told;

    static PlayerScript? Watched => MultiplayerSession.IsInLobby && PlayerScript.player is { observed: true } player ? player : null;

    internal static void Attach()
    {
        PlayerHooks.Observify.Attach(HookPlace.Observer, start: static (ref call, _, ref _) => MayCome(call.Player));
        PlayerHooks.Frame.Attach(HookPlace.Observer,
            start: static (ref call, _, ref handed) =>
            {
                // The game's own one would drift to this player alone, and end the game.
                if (Watched != call.Player) return true;
                (handed, call.Player.observed) = (call.Player, false);
                return true;
            },
            finalizer: static (ref call, error, ref handed) =>
            {
                call.Player.observed |= handed != null;
                return error;
            });
        GameHooks.IsObserved.Wrap(isObserved => observed => isObserved(observed) && !MultiplayerSession.IsInLobby);
        EngineCalls.Quit.Wrap(quit => () =>
        {
            if (Watched == null) quit();
        });
        EngineCalls.LogError.Wrap(log => message =>
        {
            // An error would open its screen over everybody's game.
            if (Watched == null || message != PlayerScript.ObserverQuestion) log(message);
        });
        PlayerHooks.Disorder.Wrap(disorder => (thing, number) => WorldReplication.Instance?.bodies.FindBody(thing) is { } known
            ? new Random((int)known.WireId + number * Stride).NextSingle() : disorder(thing, number));
    }

    static bool MayCome(PlayerScript player)
    {
        if (!MultiplayerSession.IsInLobby || isCalled) return true;
        player.sequence2Index = 0;
        if (!MultiplayerSession.AllowObserver) return false;
        MultiplayerSession.Send(new ObserverEventPacket(), MultiplayerSession.IsHosting ? (ushort)0 : MultiplayerSession.HostPeerId);
        return true;
    }

    void Call(PlayerScript player)
    {
        if (player.observed) return;
        isCalled = true;
        try { player.Observify(); }
        finally { isCalled = false; }
    }

    protected internal override void SceneEnds() => told = null;

    /// <summary>Whoever plays on alone would have him to himself: the game would end where another player has called him.</summary>
    protected internal override void LobbyEnded()
    {
        told = null;
        PlayerScript.player?.EndObservation();
    }

    protected internal override void PacketCame(ushort sender, IGamePacket packet)
    {
        if (!Rules.AllowObserver || PlayerScript.player is not { } player) return;
        switch (packet)
        {
            case ObserverEventPacket called:
                if (MultiplayerSession.IsHosting) MultiplayerSession.Send(called, 0);
                Call(player);
                break;
            case ObserverStatePacket { Active: true } state when Maths.IsFinite(new(state.PositionX, state.PositionY)) && float.IsFinite(state.Rotation):
                told = state;
                Call(player);
                break;
            case ObserverKillPacket: LocalPlayerReplication.KillLocalPlayer(PlayerDeathCause.Observer); break;
        }
    }

    protected internal override void AfterFrame()
    {
        if (Watched is not { } player) return;
        if (MultiplayerSession.IsHosting) Approach(player.observer);
        else if (told is { } state) Place(player.observer, new(state.PositionX, state.PositionY), state.Rotation);
    }

    /// <summary>With his face to whom he looks at, and never on his head.</summary>
    static void Place(Transform observer, Vector2 position, float angle)
    {
        observer.SetPose(position, angle);
        observer.LocalScale = new(1, Angles.Direction(angle).X < 0 ? -1 : 1);
    }

    /// <summary>On the host.</summary>
    static void Approach(Transform observer)
    {
        BodyScript? nearest = null;
        foreach (BodyScript body in NetworkAvatarManager.AllPlayers())
        {
            // Without a window the host's own body only fills its place.
            if (!body.isAlive || HeadlessLobbyService.IsHeadlessServer && body == NetworkAvatarManager.LocalBody) continue;
            if (nearest == null || DistanceTo(body) < DistanceTo(nearest)) nearest = body;
        }
        if (nearest == null) return;
        if (HeadlessLobbyService.IsHeadlessServer && DistanceTo(nearest) > Farthest) observer.Position = nearest.Transform.Position + new Vector2(0, ComesFrom);
        Vector2 way = nearest.Transform.Position - observer.Position;
        Place(observer, observer.Position + Maths.ClampLength(way, Speed * Time.UnscaledDelta), Angles.Of(way));
        MultiplayerSession.Send(new ObserverStatePacket(observer.Position.X, observer.Position.Y, observer.Angle, true), 0);
        if (DistanceTo(nearest) >= Near) return;
        if (nearest == NetworkAvatarManager.LocalBody) LocalPlayerReplication.KillLocalPlayer(PlayerDeathCause.Observer);
        else MultiplayerSession.Send(new ObserverKillPacket(), NetworkAvatarManager.PeerIdOfBody(nearest));

        float DistanceTo(BodyScript body) => Vector2.Distance(body.Transform.Position, observer.Position);
    }

    /// <summary>Nobody gets so far from somebody else in play: the host's empty place is there.</summary>
    const float Farthest = 500;
}
