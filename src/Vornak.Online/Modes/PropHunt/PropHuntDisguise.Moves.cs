using Vornak.Engine.Input;
using Vornak.Engine.Physics;
using Vornak.Input;
using Vornak.Player;
using Vornak.World;

namespace Vornak.Online;

// How it moves: the own one with its player or by itself, and what happens between things and hunters.
public sealed partial class PropHuntDisguise
{
    /// <summary>Seconds after the last key until the thing is left to itself, and for which it stays so when somebody pulls or pushes it.</summary>
    const double HoldTime = 0.5, PullTime = 0.2, PushTime = 0.15;

    const float PushSpeed = 3;

    /// <summary>How near a hunter comes, and how deep he may be in a thing before he passes through it.</summary>
    const float Gap = 0.005f, Near = 0.06f, Deep = 0.1f;

    /// <summary>Further than this no two of them can touch, and nobody walks in a frame.</summary>
    const float Reach = 5;

    static readonly Key[] movementKeys = [Key.W, Key.A, Key.S, Key.D, Key.Space];
    static readonly string[] movements = ["MoveUp", "MoveDown", "MoveLeft", "MoveRight", "Jump"];
    static readonly List<Collider> around = [];

    /// <summary>In the way of the own thing.</summary>
    static readonly List<Collider> hunters = [];

    /// <summary>What was inside the thing when it was left to itself, until it no longer is.</summary>
    readonly List<Collider> within = [];

    double lastInputAt, looseUntil;

    /// <summary>Where the player stood last.</summary>
    Vector2 lastStand;

    /// <summary>The own thing falls and tumbles like any other, and the player with it.</summary>
    public bool IsLoose { get; private set; }

    /// <summary>Before the player's own work of the frame: a key takes the thing back.</summary>
    internal void ReadInput(PlayerScript player)
    {
        bool moves = player.levit.currentlyLevitating != null;
        foreach (Key key in movementKeys) moves |= QVInput.GetKey(key);
        foreach (string movement in movements) moves |= QVInput.GetKey(player.keys[movement]);
        if (!moves) return;
        (lastInputAt, isNew) = (Time.UnscaledNow, false);
        if (lastInputAt >= looseUntil) StandUp();
    }

    void MoveOwn()
    {
        if (!IsLoose && Time.UnscaledNow - lastInputAt >= HoldTime) LetGo();
        if (IsLoose) CarryPlayer();
        else FollowPlayer();
    }

    // ---- With the player ----

    void FollowPlayer()
    {
        Vector2 goal = OutOfWalls(body.Transform.Position + new Vector2(0, FeetOffset(body)));
        FindHunters(goal);
        Vector2 reached = PushedOut(WayTo(goal)), back = reached - goal;
        bool isHeld = back.LengthSquared() > 0.000001f;
        // No hunter presses him into a wall.
        if (isHeld && !HasRoom(body.Transform.Position + back, body.Transform.Position)) (reached, isHeld) = (goal, false);
        (thing!.Position, thing.Rotation) = (reached, 0);
        if (!isHeld) return;
        body.rb.Position += back;
        Vector2 against = Maths.Normal(back);
        body.rb.Velocity -= Math.Min(0, Vector2.Dot(body.rb.Velocity, against)) * against;
    }

    void FindHunters(Vector2 place)
    {
        hunters.Clear();
        foreach (BodyScript hunter in PropHuntSystem.HunterBodies())
        {
            // While the others hide, nobody stands in their way.
            if (Vector2.Distance(hunter.Transform.Position, place) > Reach || !PropHuntSystem.CanUseGravity(hunter)) continue;
            if (hunter.coll.IsActive) hunters.Add(hunter.coll);
            else hunters.AddRange(hunter.limbs.Where(static limb => limb.rb.Simulated).Select(static limb => limb.Get<Collider>()).OfType<Collider>());
        }
    }

    /// <summary>Up to the first hunter. It would push him along where he is.</summary>
    Vector2 WayTo(Vector2 goal)
    {
        Vector2 from = thing!.Position, way = goal - from, direction = Maths.Normal(way);
        float length = way.Length();
        if (length > Reach) return goal;
        foreach (Collider hunter in hunters)
            foreach (Collider part in solid)
                if (PhysicsWorld.Cast(part, direction, length, hunter, out float free, out Vector2 normal) && Vector2.Dot(direction, normal) < -0.01f)
                    length = Math.Min(length, Math.Max(0, free - Gap));
        return from + direction * length;
    }

    /// <summary>Out of hunters, but for those who stand on it.</summary>
    Vector2 PushedOut(Vector2 place)
    {
        const int tries = 3;
        thing!.Position = place;
        for (int i = 0; i < tries; i++)
            foreach (Collider hunter in hunters)
                foreach (Collider part in solid)
                {
                    float gap = PhysicsWorld.Distance(part, hunter, out Vector2 normal);
                    if (gap >= 0 || normal.Y > 0.5f && hunter.Bounds.Centre.Y > part.Bounds.Max.Y) continue;
                    thing.Position += normal * (gap - Gap);
                }
        return thing.Position;
    }

    /// <summary>The nearest place at which it is not inside a wall; the same one when there is none.</summary>
    Vector2 OutOfWalls(Vector2 place)
    {
        const int tries = 4;
        Vector2 before = thing!.Position;
        thing.Position = place;
        for (int i = 0; i < tries && DeepestWall(out Vector2 wayOut) is > Sunken and var depth; i++) thing.Position += depth * wayOut;
        Vector2 found = DeepestWall(out _) > Sunken ? place : thing.Position;
        thing.Position = before;
        return found;
    }

    /// <summary>So far what lies on the ground sinks in, and one thing in another.</summary>
    const float Sunken = 0.02f, Lying = 0.05f;

    float DeepestWall(out Vector2 wayOut)
    {
        (float deepest, wayOut) = (0, default);
        foreach (Collider part in solid)
        {
            Bounds bounds = part.Bounds;
            PhysicsWorld.OverlapBox(bounds.Centre, bounds.Size, 0, Layers.Mask(Layers.Ground), around);
            foreach (Collider ground in around)
            {
                if (!IsFixed(ground)) continue;
                float depth = -PhysicsWorld.Distance(part, ground, out Vector2 normal);
                if (depth > deepest) (deepest, wayOut) = (depth, -normal);
            }
        }
        return deepest;
    }

    static bool IsFixed(Collider ground) =>
        ground is { IsTrigger: false, HoldsFromAboveOnly: false, Body: null or { Type: not BodyType.Dynamic } } && ground.GetInParents<PropHuntHitbox>() == null;

    // ---- By itself ----

    void LetGo()
    {
        if (IsLoose || !body.CanMove()) return;
        body.StopClimbing();
        if (DeepestWall(out _) > Sunken) return;
        (IsLoose, lastStand) = (true, body.Transform.Position);
        Vector2 velocity = body.rb.Velocity;
        body.rb.Velocity = default;
        body.rb.Simulated = false;
        NoteWhatIsWithin();
        foreach (Collider part in solid) (part.Owner.Layer, part.Passes) = (Layers.Ground, 0);
        (thing!.Type, thing.Velocity) = (BodyType.Dynamic, velocity);
        thing.WakeUp();
    }

    /// <summary>It would be hurled out of the things that it stood in.</summary>
    void NoteWhatIsWithin()
    {
        foreach (Collider part in solid)
        {
            Bounds bounds = part.Bounds;
            PhysicsWorld.OverlapBox(bounds.Centre, bounds.Size, 0, Layers.All, around);
            foreach (Collider other in around)
            {
                bool isThing = other.Body is { Type: BodyType.Dynamic } || other.GetInParents<PropHuntHitbox>() != null;
                if (!isThing || other.IsTrigger || (other.Passes & OwnMark) != 0 || solid.Contains(other) || within.Contains(other) || !IsWithin(other)) continue;
                within.Add(other);
                foreach (Collider own in solid) PhysicsWorld.IgnorePair(own, other);
            }
        }
    }

    /// <summary>Deeper than what only lies on it or below.</summary>
    bool IsWithin(Collider other)
    {
        foreach (Collider part in solid)
            if (PhysicsWorld.Distance(part, other, out _) < -Lying) return true;
        return false;
    }

    void MeetAgain(int place)
    {
        foreach (Collider own in solid) PhysicsWorld.IgnorePair(own, within[place], false);
        within.RemoveAt(place);
    }

    void CarryPlayer()
    {
        for (int i = within.Count - 1; i >= 0; i--)
            if (within[i].IsRemoved || !IsWithin(within[i])) MeetAgain(i);
        body.Transform.Position = StandingPlace;
        if (!IsInDanger()) return;
        StandUp();
        lastInputAt = Time.UnscaledNow;
    }

    /// <summary>What kills or presses players does nothing to things: he has to bear it himself.</summary>
    bool IsInDanger()
    {
        if (DeepestWall(out _) > Deep) return true;
        PhysicsWorld.OverlapPoint(thing!.CentreOfMass, Layers.All, around);
        foreach (Collider other in around)
            if (other.IsTrigger && KillZone.IsDeadly(other)) return true;
        return false;
    }

    /// <summary>With the feet at the bottom of the thing, however it lies.</summary>
    Vector2 StandingPlace
    {
        get
        {
            Bounds all = solid[0].Bounds;
            foreach (Collider part in solid) all = all.Merge(part.Bounds);
            return new(all.Centre.X, all.Min.Y - FeetOffset(body));
        }
    }

    void StandUp()
    {
        if (!IsLoose) return;
        IsLoose = false;
        Vector2 place = FreePlace(StandingPlace);
        (body.rb.Simulated, body.rb.Position, body.rb.Velocity) = (true, place, thing!.Velocity);
        (thing.Type, thing.Velocity, thing.AngularVelocity) = (BodyType.Kinematic, default, 0);
        foreach (Collider part in solid) (part.Owner.Layer, part.Passes) = (Layers.Default, WorldBodyReplication.ThingMark);
        while (within.Count > 0) MeetAgain(0);
    }

    /// <summary>A player needs more room than many a thing. Without any near it he is where he stood last.</summary>
    Vector2 FreePlace(Vector2 wanted)
    {
        const float step = 0.2f, farthest = 1.4f;
        Vector2 middle = thing!.CentreOfMass;
        for (float up = 0; up <= farthest; up += step)
            for (float aside = 0; aside <= farthest; aside += step)
                foreach (int side in (ReadOnlySpan<int>)[1, -1])
                    if (HasRoom(wanted + new Vector2(side * aside, up), middle)) return wanted + new Vector2(side * aside, up);
        return lastStand;
    }

    bool HasRoom(Vector2 place, Vector2 from)
    {
        const float tight = 0.95f;
        PhysicsWorld.OverlapBox(place, tight * body.GetFullColliderSize(), 0, Layers.Mask(Layers.Ground), around);
        if (around.Exists(IsFixed)) return false;
        Vector2 way = place - from;
        return !PhysicsWorld.Raycast(from, way, way.Length(), Layers.Mask(Layers.Ground), out RayHit hit) || !IsFixed(hit.Collider);
    }

    // ---- Between hunters and things ----

    /// <summary>In each physics step in which a hunter holds it.</summary>
    internal void FeelPull(Vector2 point, Vector2 localPoint)
    {
        LetGo();
        if (!IsLoose) return;
        looseUntil = Time.UnscaledNow + PullTime;
        LevitatorScript.Pull(thing!, point, localPoint);
    }

    internal void FeelPush(int direction)
    {
        LetGo();
        if (!IsLoose) return;
        looseUntil = Time.UnscaledNow + PushTime;
        thing!.AddImpulse(new(direction * thing.Mass * Math.Max(0, PushSpeed - thing.Velocity.X * direction), 0));
    }

    /// <summary>On the device of a hunter: he stands on it, runs against it, and never gets stuck in it.</summary>
    void MeetOwnPlayer()
    {
        bool hunts = PropHuntSystem.CanUseGravity(NetworkAvatarManager.LocalBody);
        foreach (Collider part in solid) part.HoldsFromAboveOnly = !hunts;
        if (!hunts || NetworkAvatarManager.LocalBody is not { } hunter || Vector2.Distance(hunter.Transform.Position, thing!.Position) > Reach) return;
        int direction = hunter.CurrentState switch { EntityState.MoveRight => 1, EntityState.MoveLeft => -1, _ => 0 };
        foreach (Collider part in solid)
        {
            float gap = PhysicsWorld.Distance(part, hunter.coll, out Vector2 normal);
            if (gap < -Deep) PhysicsWorld.IgnorePair(part, hunter.coll);
            else if (gap > 0) PhysicsWorld.IgnorePair(part, hunter.coll, false);
            if (gap > Near || direction * normal.X > -0.5f) continue;
            PropHuntSystem.Push(peer, direction);
            return;
        }
    }

    public float DistanceFrom(Vector2 point) => solid.Length == 0 ? float.PositiveInfinity : solid.Min(part => DistanceTo(part, point));

    /// <summary>The host judges pushes by it; a box around the thing is near enough.</summary>
    static float DistanceTo(Collider part, Vector2 point) => Vector2.Distance(point, Vector2.Clamp(point, part.Bounds.Min, part.Bounds.Max));
}
