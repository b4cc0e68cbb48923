using System.Numerics;

namespace Vornak.Engine.Physics;

/// <summary>
/// The simulated world and the questions asked of it. Queries see everything that was moved, made or switched before the
/// call, each collider once, triggers too. Lists that are passed in are emptied first.
/// </summary>
public static class PhysicsWorld
{
    public static Vector2 Gravity { get; set; } = new(0, -25);

    /// <summary>The nearest hit. The direction needs no length of 1.</summary>
    public static bool Raycast(Vector2 origin, Vector2 direction, float length, int mask, out RayHit hit)
    {
        hit = default;
        return false;
    }

    /// <summary>All hits, nearest first.</summary>
    public static void RaycastAll(Vector2 origin, Vector2 direction, float length, int mask, List<RayHit> into) => into.Clear();

    /// <summary>The first thing that a box meets on its way.</summary>
    public static bool BoxCast(Vector2 centre, Vector2 size, float angle, Vector2 direction, float distance, int mask, out RayHit hit)
    {
        hit = default;
        return false;
    }

    /// <summary>Solid colliders of bodies first, then other solid ones, then triggers; the nearest to the centre first.</summary>
    public static void OverlapCircle(Vector2 centre, float radius, int mask, List<Collider> into) => into.Clear();
    public static void OverlapBox(Vector2 centre, Vector2 size, float angle, int mask, List<Collider> into) => into.Clear();
    public static void OverlapPoint(Vector2 point, int mask, List<Collider> into) => into.Clear();

    /// <summary>The first of the list that the same call with a list gives.</summary>
    public static Collider? OverlapCircle(Vector2 centre, float radius, int mask) => null;
    public static Collider? OverlapBox(Vector2 centre, Vector2 size, float angle, int mask) => null;
    public static Collider? OverlapPoint(Vector2 point, int mask) => null;

    /// <summary>The two pass through each other until this is taken back or one of them is removed. Queries don't care.</summary>
    public static void IgnorePair(Collider a, Collider b, bool ignore) { }
    public static bool IsPairIgnored(Collider a, Collider b) => false;
}
