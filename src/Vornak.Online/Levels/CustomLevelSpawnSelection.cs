using Vornak.Core;
using Vornak.Levels;

namespace Vornak.Online;

/// <summary>
/// Where the players of a lobby begin in a level that has several places for it, and where the dead come back: at a place of their team,
/// each at another one as long as there are enough.
/// </summary>
public sealed class CustomLevelSpawnSelection : LobbyPart
{
    const string Tag = "PlayerSpawn";

    readonly record struct SpawnPoint(Vector2 Position, string Team);

    static readonly List<SceneObject> found = [];

    /// <summary>Where players may start in the level that is played.</summary>
    static SpawnPoint[] points = [];

    /// <summary>The player has no team, and has to go to its place once he has chosen one.</summary>
    bool awaitsTeam;

    static ushort Self => MultiplayerSession.LocalPeerId;

    public static void Attach() => EngineCalls.FindWithTag.Wrap(find => tag => tag == Tag && MultiplayerSession.IsInLobby ? FindStart() : find(tag));

    /// <summary>For the level that is just being built.</summary>
    static SceneObject? FindStart()
    {
        found.Clear();
        Find.AllWithTag(Tag, found);
        points = [.. found.Select(static spawn => new SpawnPoint(spawn.Transform.Position, spawn.Get<LevelPartGame>()?.part.team ?? ""))];
        return points.Length == 0 ? null : found[Array.IndexOf(points, PointsFor(Self)[Turn()])];
    }

    /// <summary>Nobody can ask who else begins where, so all count alike: the players of a team in a row, another one first in each level.</summary>
    static int Turn()
    {
        SpawnPoint[] own = PointsFor(Self);
        bool isTeams = TeamSystem.MatchesSpawnTeam(Self, own[0].Team);
        int before = MultiplayerSession.PeerIds().Count(id => id < Self && (!isTeams || TeamSystem.IsTeammate(id)));
        return (before + MultiplayerSession.AnnouncedEpoch) % own.Length;
    }

    /// <summary>Those of his team, or else those that are for everybody, or else all.</summary>
    static SpawnPoint[] PointsFor(ushort player)
    {
        SpawnPoint[] own = Array.FindAll(points, point => TeamSystem.MatchesSpawnTeam(player, point.Team));
        if (own.Length == 0 && TeamSystem.Enabled) own = Array.FindAll(points, static point => string.IsNullOrWhiteSpace(point.Team));
        return own.Length > 0 ? own : points;
    }

    /// <summary>In any order; none in a level that has no such places.</summary>
    internal static Vector2[] PlacesToComeBack() => [.. PointsFor(Self).OrderBy(static _ => Chance.Value).Select(static point => point.Position)];

    protected internal override void SceneEnds() => points = [];
    protected internal override void LobbyEnded() => points = [];

    protected internal override void Frame()
    {
        bool isNew = awaitsTeam;
        awaitsTeam = TeamSystem.Name(Self) == "";
        if (isNew && !awaitsTeam && points.Length > 1 && NetworkAvatarManager.LocalBody is { isAlive: true } body) LocalPlayerReplication.Instance!.BeginAt(body, PointsFor(Self)[Turn()].Position);
    }
}
