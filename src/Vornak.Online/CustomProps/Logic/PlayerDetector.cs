/*
 * Watches an area and reports the players in it who are alive and of the wanted team. Each logic
 * step lists them anew by peer id, compares them with the list of the step before, and then swaps
 * the two lists.
 */
namespace Vornak.Online;

public sealed class PlayerDetectorData
{
    public int outAdd = -1, outRemove = -1;
    public string team = "";
    public int mode;
}

/// <summary>An area that tells when players come and go.</summary>
public sealed class PlayerDetectorRuntime : CustomPropRuntime<PlayerDetectorData>, ILogicTickNode
{
    /// <summary>
    /// Any other mode reports only when the area as a whole becomes occupied or empty.
    /// </summary>
    const int EachPlayer = 0, WhileOccupied = 2;

    /// <summary>
    /// Shared by all detectors and filled anew in each evaluation, so nothing may be kept in it
    /// between them.
    /// </summary>
    static readonly List<BodyScript> players = [];

    List<ushort> inside = [], now = [];
    Vector2 size;

    private protected override void Begin(Vector2 size)
    {
        this.size = size;
        LogicTickService.Register(this);
    }

    void ILogicTickNode.LogicEvaluate()
    {
        if (!IsActive) return;
        now.Clear();
        players.Clear();
        NetworkAvatarManager.ListPlayers(players);
        foreach (BodyScript body in players)
            if (Counts(body)) now.Add(NetworkAvatarManager.PeerIdOfBody(body));
        // Must come before the swap, while inside still holds the previous step.
        Tell();
        (inside, now) = (now, inside);
    }

    /// <summary>
    /// From [1, 2] to [2, 3], EachPlayer sends outRemove for 1, then outAdd for 3; the whole-area
    /// mode sends nothing, as both lists are occupied. WhileOccupied repeats its number in each
    /// step, so it goes through OutputHigh like a gate's level.
    /// </summary>
    void Tell()
    {
        if (data.mode == WhileOccupied) LogicTickService.OutputHigh(now.Count > 0 ? data.outAdd : data.outRemove);
        else if (data.mode == EachPlayer)
        {
            foreach (ushort player in inside)
                if (!now.Contains(player)) LogicTickService.Send(data.outRemove);
            foreach (ushort player in now)
                if (!inside.Contains(player)) LogicTickService.Send(data.outAdd);
        }
        else if (inside.Count > 0 != now.Count > 0) LogicTickService.Send(now.Count > 0 ? data.outAdd : data.outRemove);
    }

    /// <summary>
    /// A player who dies inside no longer counts, and so is reported as leaving.
    /// </summary>
    bool Counts(BodyScript body) => body.isAlive && body.Owner.IsActive && Transform.Covers(size, body.Transform.Position) && IsOfTeam(body);

    /// <summary>Without teams all players are of one, whatever that of their puppets in a fight among them.</summary>
    bool IsOfTeam(BodyScript body) =>
        string.IsNullOrWhiteSpace(data.team)
        || (TeamSystem.Enabled ? TeamSystem.MatchesSpawnTeam(NetworkAvatarManager.PeerIdOfBody(body), data.team) : data.team.Trim() == BodyScript.PlayersTeam);
}
