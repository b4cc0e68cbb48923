using nkast.Aether.Physics2D.Collision;
using nkast.Aether.Physics2D.Common;
using nkast.Aether.Physics2D.Dynamics;
using NativeBodyType = nkast.Aether.Physics2D.Dynamics.BodyType;

namespace Vornak.Engine.Physics;

/// <summary>
/// Tells the solver which pieces have come near each other. Its own way lists all that lie close together, also those that
/// never meet, such as the tiles of a floor: with thousands of things in one place that takes seconds.
/// </summary>
sealed class PairFinder : IBroadPhase
{
    readonly DynamicTree<FixtureProxy> tree = new();
    readonly BroadPhaseQueryCallback listIfTheyMayMeet;

    /// <summary>
    /// The pieces of the ground once more, by their numbers in the other tree: most questions are for them alone, and where many
    /// have fallen they would go through thousands of limbs.
    /// </summary>
    readonly DynamicTree<int> ground = new();
    readonly List<int> placeInGround = [];
    readonly BroadPhaseQueryCallback passOn;
    readonly BroadPhaseRayCastCallback passOnRay;
    BroadPhaseQueryCallback asker = null!;
    BroadPhaseRayCastCallback rayAsker = null!;
    const int NotGround = -1, Ground = 1 << Layers.Ground;

    /// <summary>Pieces that have moved or changed since the last search. One that has gone meanwhile is not marked any more.</summary>
    readonly List<int> moved = [];
    readonly List<bool> hasMoved = [];

    /// <summary>Both numbers in one, the lower first. The solver's results depend on their order.</summary>
    readonly List<long> pairs = [];
    int asking;
    Fixture askingPiece = null!;

    public PairFinder()
    {
        listIfTheyMayMeet = ListIfTheyMayMeet;
        passOn = id => asker(ground.GetUserData(id));
        passOnRay = (ref RayCastInput ray, int id) => rayAsker(ref ray, ground.GetUserData(id));
    }

    public int ProxyCount { get; private set; }

    public void UpdatePairs(BroadphaseDelegate callback)
    {
        foreach (int id in moved)
        {
            if (!hasMoved[id]) continue;
            (asking, askingPiece) = (id, GetProxy(id).Fixture);
            tree.GetFatAABB(id, out AABB around);
            tree.Query(listIfTheyMayMeet, ref around);
        }
        foreach (int id in moved) hasMoved[id] = false;
        moved.Clear();
        pairs.Sort();
        foreach (long pair in pairs) callback((int)(pair >> 32), (int)pair);
        pairs.Clear();
    }

    bool ListIfTheyMayMeet(int other)
    {
        // When both have moved, the higher one finds the other.
        if (other == asking || other > asking && hasMoved[other]) return true;
        if (MayMeet(askingPiece, GetProxy(other).Fixture)) pairs.Add((long)Math.Min(asking, other) << 32 | (uint)Math.Max(asking, other));
        return true;
    }

    static bool MayMeet(Fixture a, Fixture b) =>
        (a.CollidesWith & b.CollisionCategories) != 0 && (b.CollidesWith & a.CollisionCategories) != 0
        && (a.Body.BodyType == NativeBodyType.Dynamic || b.Body.BodyType == NativeBodyType.Dynamic);

    public int AddProxy(ref AABB around)
    {
        int id = tree.AddProxy(ref around);
        ProxyCount++;
        TouchProxy(id);
        return id;
    }

    public void RemoveProxy(int id)
    {
        hasMoved[id] = false;
        ProxyCount--;
        LeaveGround(id);
        tree.RemoveProxy(id);
    }

    public void MoveProxy(int id, ref AABB around, Vector2 way)
    {
        if (!tree.MoveProxy(id, ref around, way)) return;
        LeaveGround(id);
        TouchProxy(id);
    }

    void LeaveGround(int id)
    {
        if (placeInGround[id] == NotGround) return;
        ground.RemoveProxy(placeInGround[id]);
        placeInGround[id] = NotGround;
    }

    void JoinOrLeaveGround(int id)
    {
        bool isGround = GetProxy(id).Fixture is { } piece && (int)piece.CollisionCategories == Ground;
        if (isGround == (placeInGround[id] != NotGround)) return;
        if (!isGround) { LeaveGround(id); return; }
        tree.GetFatAABB(id, out AABB around);
        placeInGround[id] = ground.AddProxy(ref around);
        ground.SetUserData(placeInGround[id], id);
    }

    public void TouchProxy(int id)
    {
        while (hasMoved.Count <= id)
        {
            hasMoved.Add(false);
            placeInGround.Add(NotGround);
        }
        JoinOrLeaveGround(id);
        if (hasMoved[id]) return;
        hasMoved[id] = true;
        moved.Add(id);
    }

    public void SetProxy(int id, ref FixtureProxy proxy)
    {
        tree.SetUserData(id, proxy);
        JoinOrLeaveGround(id);
    }

    /// <summary>For those who want nothing but pieces on these layers.</summary>
    public void Query(BroadPhaseQueryCallback callback, ref AABB area, int mask)
    {
        if (mask != Ground) { tree.Query(callback, ref area); return; }
        asker = callback;
        ground.Query(passOn, ref area);
    }

    public void RayCast(BroadPhaseRayCastCallback callback, ref RayCastInput ray, int mask)
    {
        if (mask != Ground) { tree.RayCast(callback, ref ray); return; }
        rayAsker = callback;
        ground.RayCast(passOnRay, ref ray);
    }

    public FixtureProxy GetProxy(int id) => tree.GetUserData(id);
    public void GetFatAABB(int id, out AABB around) => tree.GetFatAABB(id, out around);
    public bool TestOverlap(int a, int b) => tree.TestFatAABBOverlap(a, b);
    public void Query(BroadPhaseQueryCallback callback, ref AABB area) => tree.Query(callback, ref area);
    public void RayCast(BroadPhaseRayCastCallback callback, ref RayCastInput ray) => tree.RayCast(callback, ref ray);
    public void ShiftOrigin(Vector2 origin) => tree.ShiftOrigin(origin);
}
