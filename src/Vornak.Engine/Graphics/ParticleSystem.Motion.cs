/*
 * Moves, ends, emits and draws the particles of a system, which lie in the first Count entries of
 * one array, oldest first. Frame and RunAhead call Advance, which emits, gathers the solid things
 * near the particles, moves each one, closes the gaps left by the ended ones and last tells a
 * listener of the hits. Play replaces the emission state, and Emit then works from it until it
 * ends the play itself. Draw and Bounds only read what the last steps left behind. The static
 * lists are working space shared by all systems, so their content means nothing outside a running
 * step.
 */
using System.Numerics;
using Vornak.Engine.Graphics.Drawing;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics;

// The life of the particles: they come out, fly, hit things and end.
public sealed partial class ParticleSystem
{
    /// <summary>More at once would be a mistake in the content.</summary>
    const int Most = 20000;

    /// <summary>Slower ones come to rest where they lie.</summary>
    const float RestingSpeed = 0.6f;

    struct Particle
    {
        /// <summary>
        /// In the object's space if InObject, else in the world.
        /// </summary>
        public Vector2 Place, Velocity;
        public float Age, Lifetime, Scale, Angle, Spin;

        /// <summary>For a particle on a straight way: when it will meet something. Found out at its start.</summary>
        public float MeetsAt;
        public ushort Picture;
        public bool IsMirrored, IsAtRest;

        /// <summary>What it lies on, if that can move away.</summary>
        public RigidBody? Bed;

        /// <summary>A lift takes along what lies on it.</summary>
        public readonly bool HasLostBed => Bed is { } bed && (bed.IsRemoved || bed.Velocity.X != 0 || bed.Velocity.Y != 0 && bed.Type != BodyType.Kinematic);
    }

    /// <summary>
    /// Progress of one play, which Play starts afresh. Due is the number of particles owed, with
    /// the fraction carried from step to step.
    /// </summary>
    struct Emission
    {
        public float Time, Due, Pause;
        public int Bursts;
        public bool WaitsForBurst;
    }

    static readonly int solid = Layers.Mask(Layers.Ground);
    static readonly List<ParticleHit> hits = [], sameHits = [];
    static readonly List<Piece> around = [];

    Particle[] particles = [];
    Emission emission;
    /// <summary>
    /// Box round the particles in their own space; only meaningful while Count is above 0.
    /// </summary>
    Bounds reach;

    /// <summary>With no force on them, their whole way is known from the start.</summary>
    bool FliesStraight => Gravity == 0 && Drag == 0;

    void Advance(float seconds)
    {
        // Stays infinite until the first Play, which IsOver relies on to tell "not yet played"
        // from "ended".
        SincePlay += seconds;
        if (IsPlaying) Emit(seconds);
        if (Count == 0) return;
        hits.Clear();
        Vector2 pull = PhysicsWorld.Gravity * Gravity * seconds;
        // Exponential, so that the loss doesn't depend on the step length: a Drag of 1 keeps about
        // 0.61 over half a second, in one step or in ten.
        float kept = MathF.Exp(-Drag * seconds);
        if (Collides) LookAround(seconds, pull);
        Vector2 low = new(float.MaxValue), high = new(float.MinValue);
        int living = 0;
        for (int i = 0; i < Count; i++)
        {
            ref Particle p = ref particles[i];
            p.Age += seconds;
            if (!p.IsAtRest) Move(ref p, seconds, pull, kept);
            // Skipping the copy below is what removes a particle; a later one takes its entry.
            if (p.Age >= p.Lifetime || p.Place.Y < Lowest) continue;
            low = Vector2.Min(low, p.Place);
            high = Vector2.Max(high, p.Place);
            // They close up and keep their order: which smoke lies before which must not change.
            particles[living++] = p;
        }
        Count = living;
        reach = Count > 0 ? new Bounds(low, high).Grow(LargestPicture) : default;
        TellHits();
    }

    /// <summary>Solid things that the particles may meet now.</summary>
    void LookAround(float seconds, Vector2 pull)
    {
        // Inverted at first, so that low.X stays above high.X and the search is left out when
        // every particle rests.
        Vector2 low = new(float.MaxValue), high = new(float.MinValue);
        for (int i = 0; i < Count; i++)
        {
            ref Particle p = ref particles[i];
            if (p.HasLostBed) (p.Bed, p.IsAtRest) = (null, false);
            if (p.IsAtRest)
            {
                // Only vertical movement gets here, since a bed that moves sideways counts as
                // lost.
                if (p.Bed is { } bed) p.Place += bed.Velocity * seconds;
                continue;
            }
            // Drag is left out: it only shortens the way, so the box still holds it.
            Vector2 end = p.Place + (p.Velocity + pull) * seconds;
            low = Vector2.Min(low, Vector2.Min(p.Place, end));
            high = Vector2.Max(high, Vector2.Max(p.Place, end));
        }
        around.Clear();
        if (low.X <= high.X) PhysicsWorld.Find(new(low, high), solid, around);
    }

    void Move(ref Particle p, float seconds, Vector2 pull, float kept)
    {
        p.Velocity = (p.Velocity + pull) * kept;
        p.Angle += p.Spin * seconds;
        Vector2 way = p.Velocity * seconds;
        // On a straight way the ray is left out until the age at which EmitOne foresaw a hit. Age
        // already includes this step, so the step in which the hit falls does cast it.
        if (Collides && (!FliesStraight || p.Age >= p.MeetsAt) && PhysicsWorld.Raycast(around, p.Place, way, out RayHit hit))
        {
            Hit(ref p, hit);
            return;
        }
        p.Place += way;
    }

    /// <summary>
    /// Puts the particle at the point of the hit; what was left of its way in this step is dropped.
    /// </summary>
    void Hit(ref Particle p, in RayHit hit)
    {
        hits.Add(new(hit.Collider, hit.Point, hit.Normal));
        OnHit?.EmitOne(hit.Point);
        // Advance checks the age right after Move, so the particle goes in this same step.
        if (EndsOnHit) { p.Age = p.Lifetime; return; }
        // Negative when flying into the surface, so taking off away turns it round. With velocity
        // (3, -4), normal (0, 1), Bounce 0.5 and Friction 0.2 the result is (2.4, 2).
        float into = Vector2.Dot(p.Velocity, hit.Normal);
        Vector2 off = hit.Normal * into, along = p.Velocity - off;
        p.Velocity = along * (1 - Friction) - off * Bounce;
        p.Spin *= 1 - Friction;
        p.Place = hit.Point + hit.Normal * 0.02f;
        // Rest needs ground less than 60 degrees steep and a speed that is low after the bounce.
        p.IsAtRest = hit.Normal.Y > 0.5f && p.Velocity.LengthSquared() < RestingSpeed * RestingSpeed;
        p.Bed = p.IsAtRest ? hit.Body : null;
        // The time foreseen was for the old way; 0 makes Move cast a ray in every step from now
        // on.
        p.MeetsAt = 0;
    }

    /// <summary>
    /// Takes the first hit's collider, gathers all hits on it and removes them, until none are
    /// left. The list handed over is refilled for the next collider, so a listener must copy what
    /// it wants to keep.
    /// </summary>
    void TellHits()
    {
        if (hits.Count == 0 || Owner.Get<IHitByParticles>() is not { } listener) return;
        while (hits.Count > 0)
        {
            Collider collider = hits[0].Collider;
            sameHits.Clear();
            for (int i = 0; i < hits.Count; i++)
            {
                if (hits[i].Collider != collider) continue;
                sameHits.Add(hits[i]);
                hits.RemoveAt(i--);
            }
            listener.ParticlesHit(collider, sameHits);
        }
    }

    // ---- Coming out ----

    void Emit(float seconds)
    {
        emission.Time += seconds;
        float playing = emission.Time - Delay;
        if (playing < 0) return;
        // Burst n, counted from 0, is due at n * BurstInterval. A long step catches up: with an
        // interval of 0.1, reaching 0.25 lets out those of 0, 0.1 and 0.2, if BurstCount allows.
        while (emission.WaitsForBurst && playing >= emission.Bursts * BurstInterval)
        {
            int count = Maths.Round(Chance.Range(Burst.X, Burst.Y));
            for (int i = 0; i < count; i++) EmitOne();
            emission.WaitsForBurst = ++emission.Bursts < BurstCount;
        }
        // At a Rate of 30 and 60 steps a second each step adds 0.5, so one comes out every second
        // step.
        if (!IsPausing(seconds)) emission.Due += Rate * seconds;
        for (; emission.Due >= 1; emission.Due--) EmitOne();
        // With a Duration it ends after that time, but not before the last burst. Without one,
        // only a system of bursts alone ends by itself; a stream runs until Stop.
        if (Duration > 0 ? playing >= Duration && !emission.WaitsForBurst : Rate == 0 && Burst.Y > 0 && !emission.WaitsForBurst) IsPlaying = false;
    }

    /// <summary>Below 0 the time until the next pause, above 0 what is left of this one.</summary>
    bool IsPausing(float seconds)
    {
        if (Gaps.Y <= 0) return false;
        float before = emission.Pause;
        // Counts towards 0 from either side. On reaching or crossing it, a new length is drawn
        // with the other sign: -0.01 less a step of 0.05 becomes a pause. Play sets -1, so the
        // first pause comes after a second.
        emission.Pause -= MathF.Sign(before) * seconds;
        if (before * emission.Pause <= 0) emission.Pause = Chance.Range(Gaps.X, Gaps.Y) * (before > 0 ? -1 : 1);
        return emission.Pause > 0;
    }

    /// <summary>As many as live at once, if it is a burst or a stream that never ends.</summary>
    int Usual => (int)Math.Clamp(Burst.Y + (Duration > 0 ? 0 : Rate * Lifetime.Y) + 1, 16, Most);

    void EmitOne()
    {
        Vector2 local = Offset + Area * new Vector2(Chance.Value - 0.5f, Chance.Value - 0.5f);
        EmitOne(InObject ? local : Transform.PointToWorld(local));
    }

    /// <summary>
    /// The place must already be in the particles' space, as nothing is converted here. Without
    /// sprites or at the upper limit nothing comes out.
    /// </summary>
    void EmitOne(Vector2 place)
    {
        if (Sprites.Length == 0 || Count >= Most) return;
        if (Count == particles.Length) Array.Resize(ref particles, Math.Max(Usual, Count * 2));
        Vector2 direction = Angles.Direction(Direction + Spread * (Chance.Value - 0.5f));
        // Normalised again, so that the object's scale doesn't change the speed.
        if (!InObject) direction = Maths.Normal(Transform.DirectionToWorld(direction));
        ref Particle p = ref particles[Count++];
        p = new()
        {
            Place = place,
            Velocity = direction * Chance.Range(Speed.X, Speed.Y),
            Lifetime = Chance.Range(Lifetime.X, Lifetime.Y),
            Scale = Chance.Range(Scale.X, Scale.Y),
            Angle = Turn == ParticleTurn.Random ? Chance.Range(0, 360f) : 0,
            Spin = Spin == default ? 0 : Chance.Range(Spin.X, Spin.Y),
            Picture = (ushort)(AsFrames ? 0 : Chance.Range(0, Sprites.Length - 1)),
            IsMirrored = MirrorsAtRandom && Chance.Happens(0.5f),
        };
        // One ray over the whole life spares a ray in each step: a hit 2 units away at speed 4
        // gives 0.5 seconds. It sees solid things as they stand now.
        if (Collides && FliesStraight)
            p.MeetsAt = PhysicsWorld.Raycast(p.Place, p.Velocity, p.Velocity.Length() * p.Lifetime, solid, out RayHit hit) ? hit.Distance / p.Velocity.Length() : float.MaxValue;
    }

    // ---- Picture ----

    float LargestPicture
    {
        // Margin for reach, which is measured from the places alone.
        get
        {
            float size = 0;
            foreach (Sprite sprite in Sprites) size = Math.Max(size, Math.Max(sprite.Size.X, sprite.Size.Y));
            return size * Scale.Y + Sway;
        }
    }

    public override Bounds Bounds =>
        Count == 0 ? Bounds.Around(Transform.Position, Vector2.Zero) : InObject ? reach.Transform(Transform.Matrix) : reach;

    internal override void Draw(in Pen pen)
    {
        for (int i = 0; i < Count; i++)
        {
            ref readonly Particle p = ref particles[i];
            float life = p.Age / p.Lifetime;
            Color color = ColorOverLife == null ? Color : Color * ColorOverLife.At(life);
            if (color.A <= 0) continue;
            // With 8 frames, half a life shows index 4. The limit on Picture matters when Sprites
            // is replaced by a shorter array while particles live.
            Sprite sprite = Sprites[AsFrames ? Math.Min((int)(life * Sprites.Length), Sprites.Length - 1) : Math.Min(p.Picture, Sprites.Length - 1)];
            Vector2 size = new(p.Scale * (ScaleOverLife?.At(life) ?? 1));
            if (Stretch > 0) size.X *= 1 + Stretch * p.Velocity.Length();
            if (p.IsMirrored) size.X = -size.X;
            (float sin, float cos) = Turn == ParticleTurn.Along ? Leading(p.Velocity) : MathF.SinCos(p.Angle * Angles.ToRadians);
            Matrix3x2 matrix = new(cos * size.X, sin * size.X, -sin * size.Y, cos * size.Y, p.Place.X, p.Place.Y);
            // Shifts only the picture, not Place, so hits ignore it. Lifetime serves as a phase,
            // so that particles don't swing together.
            if (Sway > 0) matrix.M31 += Sway * MathF.Sin(p.Age * 2 + p.Lifetime * 100);
            if (InObject) matrix *= Transform.Matrix;
            ref readonly PagePlace place = ref SpritePages.Find(sprite);
            pen.Draw(place.Texture, sprite.Bounds, new(place.Min.X, place.Max.Y), new(place.Max.X, place.Min.Y), matrix, Pen.Multiplied(color));
        }
    }

    /// <summary>
    /// The parts of a unit vector are its cosine and sine already. A particle without speed is
    /// drawn unturned.
    /// </summary>
    static (float Sin, float Cos) Leading(Vector2 velocity)
    {
        Vector2 way = Maths.Normal(velocity);
        return way == Vector2.Zero ? (0, 1) : (way.Y, way.X);
    }
}
