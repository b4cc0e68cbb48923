namespace Vornak.Weapons;

// A ray goes through things from the nearest on, until what it can pass through is used up. Limbs leave half of the damage,
// standing bodies a third.
public sealed partial class WeaponScript
{
    const float RayPush = 1.6f, TracerTime = 0.05f;

    /// <summary>A shot in the hands of an NPC that is so strong is weakened.</summary>
    const float GarandInNpcHands = 0.82f;

    static readonly int shootable = Layers.Mask(Layers.Entity, Layers.EntityStand, Layers.Ground, Layers.Default, Layers.Water);

    static readonly List<RayHit> hits = [];

    struct Flight
    {
        /// <summary>Part of the damage that is left.</summary>
        public float Share;
        /// <summary>What it can still pass through. The ray ends below 0.</summary>
        public int Budget;
        public bool HitLiving;
        /// <summary>False once it has met a corpse.</summary>
        public bool CountsAsShot;
        /// <summary>It met a friend: nothing more comes of the whole shot.</summary>
        public bool MetFriend;
    }

    bool TraceRay(Vector2 direction)
    {
        Flight flight = new()
        {
            Share = stats.name == "Garand" && !body.isPlayer ? GarandInNpcHands : 1,
            Budget = stats.penetration,
            CountsAsShot = true,
        };
        FindHits(direction, stats.range);
        foreach (RayHit hit in hits)
        {
            if (ignoredCols.Contains(hit.Collider)) continue;
            if (GoesThroughWater(hit)) continue;
            Meet(hit, ref flight);
            if (flight.MetFriend) return false;
            if (flight.Budget >= 0) continue;
            DrawTracer(Muzzle, hit.Point);
            break;
        }
        if (body.isPlayer && flight.CountsAsShot && MissionManager.main is { } mission)
        {
            if (flight.HitLiving) mission.hitShots++;
            else mission.missedShots++;
        }
        return true;
    }

    /// <summary>Water stops no bullet; drops show where it goes in.</summary>
    public static bool GoesThroughWater(in RayHit hit)
    {
        if (hit.Object.Tag != "Water") return false;
        hit.Object.Get<WaterScript>()?.TakeShot(hit.Point);
        return true;
    }

    /// <summary>What a thing uses up of the weapon's penetration. Nothing passes through a wall.</summary>
    public static int PassingCost(in RayHit hit) => hit.Object.Get<BodyScript>() != null ? 2 : hit.Object.Get<LimbScript>() != null ? 1 : 1000;

    /// <summary>On the barrel's line, but beside the body: a barrel may reach into a wall, and arms past a pane or somebody who stands close.</summary>
    Vector2 Origin
    {
        get
        {
            Vector2 breech = Transform.PointToWorld(new(0, stats.barrelPosition.Y));
            return breech - Math.Max(0, Vector2.Dot(breech - body.Transform.Position, Forward)) * Forward;
        }
    }

    void FindHits(Vector2 direction, float range) => WeaponHooks.Hits.Call(Origin, direction, range, shootable, hits);

    /// <summary>The first thing so near that a shot would hit now.</summary>
    internal RayHit? Ahead(float range)
    {
        FindHits(Forward, range);
        foreach (RayHit hit in hits)
            if (!ignoredCols.Contains(hit.Collider) && hit.Object.Tag != "Water") return hit;
        return null;
    }

    void Meet(in RayHit hit, ref Flight flight)
    {
        float damage = stats.damage + Chance.Range(-stats.damageRange, stats.damageRange) - hit.Distance * stats.falloff;
        damage = flight.Share * Math.Clamp(damage, 1, 999999);
        if (hit.Body is { } pushed) WeaponHooks.Push.Call(pushed, flight.Share * stats.knockback * RayPush * Forward, hit.Point);

        flight.Budget -= PassingCost(hit);
        if (hit.Object.Get<BodyScript>() is { } standing)
        {
            if (standing.team != body.team) HitBody(standing, hit, damage, ref flight);
            // The player's side shoots past its own, whatever that costs.
            else if (body.team == BodyScript.PlayersTeam) flight.Budget = Math.Max(flight.Budget, 0);
            else
            {
                Enrage(standing);
                flight.MetFriend = true;
            }
        }
        else if (hit.Object.Get<LimbScript>() is { } limb)
        {
            flight.MetFriend = limb.body.team == body.team;
            if (!flight.MetFriend) HitLimb(limb, hit, damage, ref flight);
        }
        else if (hit.Object.Tag == "Lamp") BreakLamp(hit);
        else HitThing(hit);
        if (hit.Object.Get<Flammable>() != null) FireScript.Light(hit.Object, hit.Point);
    }

    /// <summary>A comrade who is hit may have had enough of it.</summary>
    void Enrage(BodyScript comrade)
    {
        if (!Chance.Happens(0.05f)) return;
        comrade.team = "rebel";
        if (comrade.Brain is { } brain) brain.targetBody = body;
    }

    void DrawTracer(Vector2 from, Vector2 to) => DrawTracer(stats, from, to);

    public static void DrawTracer(WeaponPreset stats, Vector2 from, Vector2 to)
    {
        if (stats.tracerLine?.Show(from, 0, TracerTime).Get<LineRenderer>() is not { } line) return;
        (line.Points[0], line.Points[1]) = (from, to);
    }
}
