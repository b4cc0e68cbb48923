namespace Vornak.Levels;

/// <summary>What many things of a scene share: sounds by surface, materials, blood. Sets the world's gravity.</summary>
[StartOrder(10)]
public sealed class ResourceManager : Component
{
    public static ResourceManager main = null!;

    /// <summary>Every sound of play goes through this.</summary>
    public AudioGroup mixer = AudioMixer.Game;

    /// <summary>Seconds between two stains of one wound. From 1 on there are none.</summary>
    public float bloodCooldown;
    public IReadOnlyList<Sprite> bloodGroundprites = [];
    public IReadOnlyList<AudioClip> breathNoises = [];

    /// <summary>The look of bodies, of which each takes a copy, and that of everything else.</summary>
    public Material snowMat = null!, baseSpriteMaterial = null!;

    readonly Dictionary<SType, IReadOnlyList<AudioClip>> footStepSounds = [];

    protected override void Created()
    {
        main = this;
        PhysicsWorld.Gravity = new(0, -25);
        baseSpriteMaterial = Resources.Load<Material>("BaseSpriteMaterial")!;
        snowMat = Resources.Load<Material>("SnowMat")!;
        bloodGroundprites = Resources.LoadAll<Sprite>("Blood/Ground");
        breathNoises = [.. Enumerable.Range(1, 6).Select(static i => Resources.Load<AudioClip>($"Sounds/breath{i}")).OfType<AudioClip>()];
        foreach (SType surface in Enum.GetValues<SType>())
        {
            string folder = surface == SType.Pavement ? "Concrete" : surface.ToString();
            footStepSounds[surface] = Resources.LoadAll<AudioClip>($"Sounds/Footstep/{folder}");
        }
    }

    /// <summary>One of the footsteps on that surface.</summary>
    public AudioClip FootSound(SType surface) => Chance.Of(footStepSounds[surface]);
}
