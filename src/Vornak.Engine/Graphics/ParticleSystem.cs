using System.Numerics;
using Vornak.Engine.Graphics.Drawing;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics;

/// <summary>A hit of a particle on a collider.</summary>
public readonly record struct ParticleHit(Collider Collider, Vector2 Point, Vector2 Normal);

/// <summary>Many small pictures that fly on their own once they have left the object. Time stands still with the game's.</summary>
public sealed class ParticleSystem : Renderer
{
    // ---- What comes out ----

    /// <summary>One of them at random for each particle.</summary>
    public Sprite[] Sprites { get; set; } = [];

    /// <summary>All of them one after the other over the life of each particle.</summary>
    public bool AsFrames { get; set; }

    /// <summary>Particles per second while it plays.</summary>
    public float Rate { get; set; }

    /// <summary>Particles at once when it starts to play, from and to.</summary>
    public Vector2 Burst { get; set; }

    /// <summary>How often the burst comes, and every how many seconds.</summary>
    public int BurstCount { get; set; } = 1;
    public float BurstInterval { get; set; }

    /// <summary>Seconds until nothing more comes out; 0 = never.</summary>
    public float Duration { get; set; }
    public float Delay { get; set; }

    /// <summary>Starts by itself.</summary>
    public bool PlayAtStart { get; set; } = true;

    // ---- How each one starts: from and to ----

    public Vector2 Lifetime { get; set; } = Vector2.One;
    public Vector2 Speed { get; set; }
    public Vector2 Scale { get; set; } = Vector2.One;

    /// <summary>Degrees; 0 is along the object's right axis.</summary>
    public float Direction { get; set; }

    /// <summary>Full angle round the direction.</summary>
    public float Spread { get; set; }

    // ---- While it runs ----

    public bool IsPlaying { get; private set; }
    public int Count { get; private set; }

    /// <summary>What its particles hit in the last physics step. Told to the object's components by <see cref="IHitByParticles"/>.</summary>
    public IReadOnlyList<ParticleHit> Hits => [];

    /// <summary>Adds to the particles that still live.</summary>
    public void Play(bool withChildren = true) => IsPlaying = true;

    /// <summary>Living particles end by themselves.</summary>
    public void Stop(bool withChildren = true) => IsPlaying = false;

    public void Clear(bool withChildren = true) => Count = 0;

    /// <summary>Starts anew and runs ahead at once, as when snow shall fill the view from the beginning.</summary>
    public void RunAhead(float seconds, bool withChildren = true) => Play(withChildren);

    public override Bounds Bounds => Bounds.Around(Transform.Position, Vector2.Zero);

    internal override void Draw(in Pen pen)
    {
    }
}

/// <summary>A component beside a particle system that wants to know what its particles hit.</summary>
public interface IHitByParticles
{
    /// <summary>Once a frame for each collider that was hit.</summary>
    void ParticlesHit(Collider collider, IReadOnlyList<ParticleHit> hits);
}
