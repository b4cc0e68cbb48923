using System.Numerics;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics;

/// <summary>How a particle is turned.</summary>
public enum ParticleTurn
{
    AsDrawn,

    /// <summary>Its right side leads the way.</summary>
    Along,
    Random,
}

/// <summary>
/// Many small pictures that fly on their own once they have left the object. Time stands still with the game's. An effect is
/// several systems: one on the object, the others on its children. Two numbers are the ends of a range, from which each
/// particle takes its own value.
/// </summary>
public sealed partial class ParticleSystem : Renderer, IShownAgain
{
    // ---- What comes out ----

    /// <summary>One of them at random for each particle.</summary>
    public Sprite[] Sprites { get; set; } = [];

    /// <summary>All of them one after the other over the life of each particle.</summary>
    public bool AsFrames { get; set; }

    /// <summary>Particles per second while it plays.</summary>
    public float Rate { get; set; }

    /// <summary>Particles at once when it starts to play.</summary>
    public Vector2 Burst { get; set; }

    /// <summary>How often the burst comes, and every how many seconds.</summary>
    public int BurstCount { get; set; } = 1;
    public float BurstInterval { get; set; }

    /// <summary>Seconds until nothing more comes out; 0 = never.</summary>
    public float Duration { get; set; }
    public float Delay { get; set; }

    /// <summary>Pauses in between, in seconds; what comes out between two of them takes as long.</summary>
    public Vector2 Gaps { get; set; }

    /// <summary>Starts by itself.</summary>
    public bool PlayAtStart { get; set; } = true;

    /// <summary>The object goes once this system and those below have ended.</summary>
    public bool RemovesObject { get; set; }

    // ---- How each one starts ----

    public Vector2 Lifetime { get; set; } = Vector2.One;
    public Vector2 Speed { get; set; }
    public Vector2 Scale { get; set; } = Vector2.One;

    /// <summary>Degrees; 0 is along the object's right axis.</summary>
    public float Direction { get; set; }

    /// <summary>Full angle round the direction.</summary>
    public float Spread { get; set; }

    /// <summary>Particles begin anywhere in this rectangle around the offset.</summary>
    public Vector2 Area { get; set; }
    public Vector2 Offset { get; set; }

    public ParticleTurn Turn { get; set; }

    /// <summary>Degrees per second.</summary>
    public Vector2 Spin { get; set; }
    public bool MirrorsAtRandom { get; set; }

    // ---- On the way ----

    /// <summary>Share of the world's gravity; negative rises.</summary>
    public float Gravity { get; set; }

    /// <summary>Speed lost, as a share for each second.</summary>
    public float Drag { get; set; }

    /// <summary>World units to and fro while it drifts.</summary>
    public float Sway { get; set; }

    /// <summary>Longer by this share for each unit of speed.</summary>
    public float Stretch { get; set; }

    /// <summary>Factor over its life, from 0 to 1.</summary>
    public Curve? ScaleOverLife { get; set; }
    public ColorGradient? ColorOverLife { get; set; }

    /// <summary>They stay on the object and move with it.</summary>
    public bool InObject { get; set; }

    // ---- Hits on solid ground ----

    public bool Collides { get; set; }

    /// <summary>Share of the speed that is left off the surface, and lost along it.</summary>
    public float Bounce { get; set; }
    public float Friction { get; set; }
    public bool EndsOnHit { get; set; }

    /// <summary>Height in the world below which they end, such as that of the water they fall back into.</summary>
    public float Lowest { get; set; } = float.NegativeInfinity;

    /// <summary>Puts out one particle at each hit, such as the splash of a drop.</summary>
    public ParticleSystem? OnHit { get; set; }

    // ---- Running it ----

    public bool IsPlaying { get; private set; }

    /// <summary>Seconds since it last began to play.</summary>
    public float SincePlay { get; private set; } = float.PositiveInfinity;

    /// <summary>Particles that live.</summary>
    public int Count { get; private set; }

    /// <summary>Adds to the particles that still live.</summary>
    public void Play(bool withChildren = true)
    {
        IsPlaying = true;
        SincePlay = 0;
        emission = new() { WaitsForBurst = Burst.Y > 0, Pause = -1 };
        if (Delay <= 0) Emit(0);
        if (withChildren) ForChildren(static s => s.Play());
    }

    /// <summary>Living particles end by themselves.</summary>
    public void Stop(bool withChildren = true)
    {
        IsPlaying = false;
        if (withChildren) ForChildren(static s => s.Stop());
    }

    public void Clear(bool withChildren = true)
    {
        Count = 0;
        if (withChildren) ForChildren(static s => s.Clear());
    }

    /// <summary>Starts anew and runs ahead at once, as when snow shall fill the view from the beginning.</summary>
    public void RunAhead(float seconds, bool withChildren = true)
    {
        const float step = 0.05f;
        Clear(withChildren: false);
        Play(withChildren: false);
        for (float t = 0; t < seconds; t += step) Advance(step);
        if (withChildren) ForChildren(s => s.RunAhead(seconds));
    }

    void ForChildren(Action<ParticleSystem> call)
    {
        for (int i = 0; i < Transform.ChildCount; i++)
            if (Transform.Child(i).Owner.Get<ParticleSystem>() is { } child) call(child);
    }

    protected internal override void Started()
    {
        if (PlayAtStart && !IsPlaying) Play(withChildren: false);
    }

    bool IShownAgain.IsOver => SincePlay < float.PositiveInfinity && !IsPlaying && Count == 0;

    void IShownAgain.BeginAgain() => (IsPlaying, SincePlay, Count) = (false, float.PositiveInfinity, 0);

    protected internal override void Frame()
    {
        if (Time.Delta > 0) Advance(Time.Delta);
        if (RemovesObject && HasEnded) Owner.Remove();
    }

    bool HasEnded
    {
        get
        {
            if (IsPlaying || Count > 0) return false;
            for (int i = 0; i < Transform.ChildCount; i++)
                if (Transform.Child(i).Owner.Get<ParticleSystem>() is { HasEnded: false }) return false;
            return true;
        }
    }
}

/// <summary>A component beside a particle system that wants to know what its particles hit.</summary>
public interface IHitByParticles
{
    /// <summary>Once a frame for each collider that was hit, with all hits on it.</summary>
    void ParticlesHit(Collider collider, IReadOnlyList<ParticleHit> hits);
}

/// <summary>A hit of a particle on a collider.</summary>
public readonly record struct ParticleHit(Collider Collider, Vector2 Point, Vector2 Normal);
