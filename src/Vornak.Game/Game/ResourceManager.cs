namespace Vornak.Game;

/// <summary>What many things of a scene share: sounds by surface, materials, blood. Sets the world's gravity.</summary>
[StartOrder(10)]
public sealed class ResourceManager : Component
{
    public static ResourceManager main = null!;

    /// <summary>Things rest beyond this squared distance from the camera.</summary>
    public static float maxDistance;

    /// <summary>Every sound of play goes through this.</summary>
    public AudioGroup mixer = AudioMixer.Game;

    /// <summary>Seconds between two stains of one wound. From 1 on there are none.</summary>
    public float bloodCooldown;
    public IReadOnlyList<Sprite> bloodGroundprites = [], wallStains = [];

    /// <summary>The eyes of all species, by the number that their bodies name.</summary>
    public Sprite[] characterEyes = [];
    public IReadOnlyList<AudioClip> breathNoises = [];

    /// <summary>The look of bodies, of which each takes a copy, and that of everything else.</summary>
    public Material snowMat = null!, baseSpriteMaterial = null!;

    /// <summary>Speeds from which a splash is middling or big.</summary>
    public float medWaterEnter = 4, highWaterEnter = 8;

    /// <summary>Bodies are drawn between the steps of the simulation.</summary>
    public bool interpolation;

    readonly Dictionary<SType, IReadOnlyList<AudioClip>> footStepSounds = [];
    readonly List<IReadOnlyList<AudioClip>> splashSounds = [];

    protected override void Created()
    {
        main = this;
        ResourcesCall call = new() { Resources = this };
        LevelHooks.ResourcesCreated.Run(ref call, static (ref _) => SetLoadDistance(ChosenLoadDistance));
        PhysicsWorld.Gravity = new(0, -25);
        interpolation = Settings.GetInt("interp") > 0;
        bloodCooldown = 1 - 0.01f * Settings.GetInt("bloodAmt");
        FramePacing.VerticalSync = Settings.GetInt("vSync") > 0;
        baseSpriteMaterial = Resources.Load<Material>("BaseSpriteMaterial")!;
        snowMat = Resources.Load<Material>("SnowMat")!;
        bloodGroundprites = Resources.LoadAll<Sprite>("Blood/Ground");
        wallStains = Resources.LoadAll<Sprite>("Blood/Wall");
        breathNoises = [.. Enumerable.Range(1, 6).Select(static i => Resources.Load<AudioClip>($"Sounds/breath{i}")).OfType<AudioClip>()];
        foreach (SType surface in Enum.GetValues<SType>())
        {
            string folder = surface == SType.Pavement ? "Concrete" : surface.ToString();
            footStepSounds[surface] = Resources.LoadAll<AudioClip>($"Sounds/Footstep/{folder}");
        }
        foreach (string size in (string[])["Small", "Medium", "Big"]) splashSounds.Add(Resources.LoadAll<AudioClip>($"Sounds/Splash/{size}"));
    }

    protected override void Removed()
    {
        if (ReferenceEquals(main, this)) main = null!;
    }

    protected override void Started() => SceneLoader.Ensure();

    /// <summary>The player's own choice.</summary>
    public static float ChosenLoadDistance => Settings.GetFloat("loadDistance", 1800);

    public static void SetLoadDistance(float squared)
    {
        maxDistance = ObjectUnloader.dist = squared;
        ObjectUnloader.distTwo = squared - ObjectUnloader.StillBand;
    }

    /// <summary>One of the footsteps on that surface.</summary>
    public AudioClip FootSound(SType surface) => Chance.Of(footStepSounds[surface]);

    /// <summary>One of the splashes of a size from 0 to 2.</summary>
    public AudioClip SplashSound(int size) => Chance.Of(splashSounds[size]);

    /// <summary>Size of the splash of something that enters water that fast.</summary>
    public int SpeedToWaterEnterType(float speed) => speed >= highWaterEnter ? 2 : speed >= medWaterEnter ? 1 : 0;
}
