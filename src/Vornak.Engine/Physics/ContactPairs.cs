using System.Runtime.InteropServices;
using nkast.Aether.Physics2D.Collision;
using nkast.Aether.Physics2D.Common;
using nkast.Aether.Physics2D.Dynamics;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using NativeContact = nkast.Aether.Physics2D.Dynamics.Contacts.Contact;
using Vector2 = System.Numerics.Vector2;

namespace Vornak.Engine.Physics;

/// <summary>
/// Which colliders touch. The solver reports its pieces while it works; components hear of each pair of colliders once,
/// after the step, in the order in which the touches began. What sleeps goes on touching.
/// </summary>
static class ContactPairs
{
    sealed class Touch
    {
        public Collider A = null!, B = null!;
        public NativeContact? Native;
        public int Pieces;
        public bool IsTrigger, WasTold;
        public Water? Water;

        /// <summary>As A sees it.</summary>
        public Contact Contact;
    }

    static readonly Dictionary<(int, int), Touch> byPair = new(2048);
    static readonly List<Touch> touches = new(2048);
    static readonly Stack<Touch> unused = new(2048);
    static readonly HashSet<(int, int)> ignored = [];

    /// <summary>Those which pass each other for a while, and until when. What was agreed without an end lasts beyond that.</summary>
    static readonly Dictionary<(int, int), (Collider A, Collider B, double Until)> passing = [];
    static int told;

    static (int, int) Pair(Collider a, Collider b) => a.Id < b.Id ? (a.Id, b.Id) : (b.Id, a.Id);

    // ---- While the solver works ----

    public static bool MayMeet(Fixture first, Fixture second)
    {
        Collider a = ((Piece)first.Tag).Collider, b = ((Piece)second.Tag).Collider;
        return (a.Passes & b.Marks | b.Passes & a.Marks) == 0 && !AreIgnored(a, b);
    }

    /// <summary>False lets the two pass for now.</summary>
    public static bool Begin(NativeContact contact)
    {
        Piece pieceA = (Piece)contact.FixtureA.Tag, pieceB = (Piece)contact.FixtureB.Tag;
        Collider a = pieceA.Collider, b = pieceB.Collider;
        bool isTrigger = HasTrigger(contact);
        if (!isTrigger && !(MayRestOn(pieceA, pieceB) && MayRestOn(pieceB, pieceA) && Seams.Smooth(contact, before: default))) return false;
        if (!isTrigger)
        {
            a.SolidTouches++;
            b.SolidTouches++;
        }
        (int, int) pair = Pair(a, b);
        if (!byPair.TryGetValue(pair, out Touch? touch))
        {
            if (!unused.TryPop(out touch)) touch = new();
            (touch.A, touch.B, touch.IsTrigger, touch.WasTold, touch.Pieces) = a.Id < b.Id ? (a, b, isTrigger, false, 0) : (b, a, isTrigger, false, 0);
            touch.Water = !isTrigger ? null : a.IsTrigger ? a.Get<Water>() : b.Get<Water>();
            byPair[pair] = touch;
            touches.Add(touch);
            touch.Native = contact;
            // Now, before the impact is solved, the bodies still have the speed with which they met.
            touch.Contact = Describe(touch);
        }
        touch.Pieces++;
        touch.Native = contact;
        return true;
    }

    /// <summary>Farther in than this, a thing did not come from above.</summary>
    const float Shallow = 0.12f;

    /// <summary>So far one thing that lies on another sinks in.</summary>
    const float Sunken = 0.05f;

    /// <summary>False while a thing passes a platform from below or from the side. It is asked again as long as the two overlap.</summary>
    static bool MayRestOn(Piece platform, Piece thing) => !platform.Collider.HoldsFromAboveOnly || ComesFromAbove(platform, thing);

    static bool ComesFromAbove(Piece platform, Piece thing)
    {
        Vector2 up = platform.Collider.Transform.Up;
        float top = platform.Shape.At(platform.Mount.Pose).Farthest(up), bottom = -thing.Shape.At(thing.Mount.Pose).Farthest(-up);
        float fall = Vector2.Dot(VelocityOf(platform.Collider) - VelocityOf(thing.Collider), up) * Time.StepLength;
        return bottom > top - Shallow - MathF.Max(0, fall);
    }

    /// <summary>Who walks steps over a limb that lies there, and still comes down on it from above.</summary>
    static bool StepsOver(Piece walker, Piece limb)
    {
        if (walker.Collider.StepHeight == 0 || limb.Collider.Owner.Layer != Layers.Entity) return false;
        float top = limb.Shape.At(limb.Mount.Pose).Farthest(Vector2.UnitY), bottom = -walker.Shape.At(walker.Mount.Pose).Farthest(-Vector2.UnitY);
        float fall = (VelocityOf(limb.Collider) - VelocityOf(walker.Collider)).Y * Time.StepLength;
        return top < bottom + walker.Collider.StepHeight && top > bottom + Sunken + MathF.Max(0, fall);
    }

    static bool PassEachOther(Piece a, Piece b) =>
        a.Collider.StepsAside && b.Collider.StepsAside && !ComesFromAbove(a, b) && !ComesFromAbove(b, a);

    /// <summary>The solver's own kind of trigger would do, but allocates memory for each touch in every step.</summary>
    public static bool HasTrigger(NativeContact contact) =>
        ((Piece)contact.FixtureA.Tag).Collider.IsTrigger || ((Piece)contact.FixtureB.Tag).Collider.IsTrigger;

    public static void BeforeSolving(NativeContact contact, ref Manifold before)
    {
        Piece a = (Piece)contact.FixtureA.Tag, b = (Piece)contact.FixtureB.Tag;
        if (HasTrigger(contact) || StepsOver(a, b) || StepsOver(b, a) || PassEachOther(a, b) || contact.IsTouching && !Seams.Smooth(contact, before)) contact.Enabled = false;
    }

    public static void End(NativeContact contact)
    {
        Collider a = ((Piece)contact.FixtureA.Tag).Collider, b = ((Piece)contact.FixtureB.Tag).Collider;
        if (!byPair.TryGetValue(Pair(a, b), out Touch? touch)) return;
        touch.Pieces--;
        if (touch.Native == contact) touch.Native = null;
        if (touch.IsTrigger) return;
        a.SolidTouches--;
        b.SolidTouches--;
    }

    static Contact Describe(Touch touch)
    {
        NativeContact native = touch.Native!;
        Vector2 velocity = VelocityOf(touch.B) - VelocityOf(touch.A);
        if (touch.IsTrigger) return new(touch.A, touch.B, velocity, default, default);
        native.GetWorldManifold(out nkast.Aether.Physics2D.Common.Vector2 normal, out FixedArray2<nkast.Aether.Physics2D.Common.Vector2> points);
        bool isTurned = ((Piece)native.FixtureA.Tag).Collider != touch.A;
        return new(touch.A, touch.B, velocity, points[0].ToNumerics(), isTurned ? normal.ToNumerics() : -normal.ToNumerics());
    }

    static Vector2 VelocityOf(Collider collider) => collider.Body?.Velocity ?? default;

    /// <summary>The solid touches that a collider has now, as it sees them.</summary>
    public static void Find(Collider collider, List<Contact> into)
    {
        foreach (Touch touch in touches)
        {
            if (touch.IsTrigger || touch.Native == null || touch.A != collider && touch.B != collider) continue;
            touch.Contact = Describe(touch);
            into.Add(Seen(touch, touch.A == collider));
        }
    }

    // ---- Around the step ----

    public static void Float()
    {
        for (int i = 0; i < touches.Count; i++)
            if (touches[i] is { Water: { } water, Pieces: > 0 } touch)
                water.Carry(touch.A.IsTrigger ? touch.B : touch.A, touch.A.IsTrigger ? touch.A : touch.B);
    }

    public static void Tell()
    {
        CollectionsMarshal.AsSpan(touches)[told..].Sort(byAge);
        int kept = 0;
        for (int i = 0; i < touches.Count; i++)
        {
            Touch touch = touches[i];
            // A touch that ends because of what is told now is told of as ended after the next step.
            bool hasEnded = touch.Pieces == 0;
            TellOf(touch, hasEnded);
            if (!hasEnded) { touches[kept++] = touch; continue; }
            byPair.Remove(Pair(touch.A, touch.B));
            (touch.A, touch.B, touch.Native, touch.Water, touch.Contact) = (null!, null!, null, null, default);
            unused.Push(touch);
        }
        touches.RemoveRange(kept, touches.Count - kept);
        told = kept;
    }

    /// <summary>Sorting by a comparer would make a new delegate of it each time.</summary>
    static readonly Comparison<Touch> byAge = static (a, b) => a.A.Id != b.A.Id ? a.A.Id.CompareTo(b.A.Id) : a.B.Id.CompareTo(b.B.Id);

    static void TellOf(Touch touch, bool hasEnded)
    {
        bool isNew = !touch.WasTold;
        touch.WasTold = true;
        if (!touch.IsTrigger)
        {
            if (isNew) TellBoth(touch, News.Began);
            else if (!hasEnded) TellBoth(touch, News.Lasts);
            return;
        }
        if (isNew) TellBoth(touch, News.Entered);
        else if (!hasEnded) TellBoth(touch, News.Stays);
        if (hasEnded) TellBoth(touch, News.Left);
    }

    enum News { Began, Lasts, Entered, Stays, Left }

    /// <summary>Both objects hear of it, and those of their rigid bodies where these are others.</summary>
    static void TellBoth(Touch touch, News news)
    {
        SceneObject a = touch.A.Owner, b = touch.B.Owner;
        SceneObject? bodyOfA = touch.A.Body?.Owner, bodyOfB = touch.B.Body?.Owner;
        TellObject(a, touch, news, isA: true);
        if (bodyOfA is not null && !ReferenceEquals(bodyOfA, a)) TellObject(bodyOfA, touch, news, isA: true);
        TellObject(b, touch, news, isA: false);
        if (bodyOfB is not null && !ReferenceEquals(bodyOfB, b)) TellObject(bodyOfB, touch, news, isA: false);
    }

    static void TellObject(SceneObject receiver, Touch touch, News news, bool isA)
    {
        IReadOnlyList<Component> components = receiver.Components;
        for (int i = 0; i < components.Count; i++)
        {
            Component component = components[i];
            if (!component.Kind.HasContacts || component.IsRemoved) continue;
            // Whoever heard of it before may have switched off or removed one of the two.
            if (!receiver.IsActive || news != News.Left && (touch.A.IsRemoved || touch.B.IsRemoved)) return;
            try { Tell(component, touch, news, isA); }
            catch (Exception error) { Log.Exception(error); }
        }
    }

    static void Tell(Component component, Touch touch, News news, bool isA)
    {
        Collider other = isA ? touch.B : touch.A;
        switch (news)
        {
            case News.Began: component.ContactBegan(Seen(touch, isA)); break;
            case News.Lasts:
                if (!component.Kind.HasContactLasts) break;
                if (touch.Native != null) touch.Contact = Describe(touch);
                component.ContactLasts(Seen(touch, isA));
                break;
            case News.Entered: component.TriggerEntered(other); break;
            case News.Stays: component.TriggerStays(other); break;
            case News.Left: component.TriggerLeft(other); break;
        }
    }

    static Contact Seen(Touch touch, bool byA)
    {
        Contact seen = touch.Contact;
        return byA ? seen : new(seen.Other, seen.Own, -seen.Velocity, seen.Point, -seen.Normal);
    }

    // ---- Ignored pairs ----

    public static void Ignore(Collider a, Collider b, bool ignore)
    {
        if (a.IsRemoved || b.IsRemoved || !(ignore ? ignored.Add(Pair(a, b)) : ignored.Remove(Pair(a, b)))) return;
        if (ignore)
        {
            a.Ignored.Add(b);
            b.Ignored.Add(a);
        }
        else
        {
            a.Ignored.Remove(b);
            b.Ignored.Remove(a);
        }
        a.FilterAgain();
    }

    public static bool AreIgnored(Collider a, Collider b) =>
        ignored.Count > 0 && ignored.Contains(Pair(a, b)) || passing.Count > 0 && passing.ContainsKey(Pair(a, b));

    public static void LetPass(Collider one, IEnumerable<Collider> others, double until)
    {
        foreach (Collider other in others)
            if (!one.IsRemoved && !other.IsRemoved) passing[Pair(one, other)] = (one, other, Math.Max(until, passing.GetValueOrDefault(Pair(one, other)).Until));
        one.FilterAgain();
    }

    /// <summary>Before a step.</summary>
    public static void EndPassing()
    {
        foreach (((int, int) pair, (Collider a, Collider b, double until)) in passing)
        {
            bool areGone = a.IsRemoved || b.IsRemoved;
            if (!areGone && Time.Now < until) continue;
            passing.Remove(pair);
            if (!areGone) a.FilterAgain();
        }
    }

    /// <summary>What was agreed for a removed collider ends with it.</summary>
    public static void Forget(Collider removed)
    {
        foreach (Collider other in removed.Ignored)
        {
            ignored.Remove(Pair(removed, other));
            other.Ignored.Remove(removed);
        }
        removed.Ignored.Clear();
    }
}
