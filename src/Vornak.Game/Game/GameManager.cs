namespace Vornak.Game;

/// <summary>
/// What holds for the whole level being played: pause, weather, the player's change of bodies, numbers over hurt bodies,
/// and which characters are awake.
/// </summary>
[StartOrder(30)]
public sealed partial class GameManager : Component
{
    /// <summary>How far beyond the picture things still count as on screen.</summary>
    const float ScreenMargin = 5;

    const float AlertDistance = 8, HardAlertDistance = 16;

    /// <summary>Part of each lamp's light that is left with reduced lighting.</summary>
    const float ReducedLight = 0.85f;

    /// <summary>Null in the menu and in the editor. Whatever may run there too asks <see cref="IsInLevel"/>.</summary>
    public static GameManager main = null!;

    /// <summary>A level is being played: not in the menu, nor in the editor.</summary>
    public static bool IsInLevel => main != null;

    /// <summary>The back walls of all levels so far. Those of earlier ones are gone.</summary>
    public static readonly List<BoxCollider> wallColls = [];

    public readonly List<WeaponPreset> allWeapons = [];

    /// <summary>0 = campaign rules: the player may take over other bodies.</summary>
    public int gameType;

    /// <summary>Bodies cry out when hurt.</summary>
    public bool whinesEnabled;

    /// <summary>What empty hands count as.</summary>
    public WeaponPreset unarmedWep = null!;
    public bool hardMode;

    /// <summary>Enemies that hear a shot from nearer than this go there.</summary>
    public float maxAlertDist;

    protected override void Created()
    {
        main = this;
        hardMode = Settings.GetInt("difficulty") > 0;
        maxAlertDist = hardMode ? HardAlertDistance : AlertDistance;
        Log.Information($"Hard mode enabled: {hardMode}");
    }

    protected override void Removed()
    {
        if (ReferenceEquals(main, this)) main = null!;
    }

    protected override void Started()
    {
        ListBackWalls();
        allWeapons.AddRange(Resources.LoadAll<WeaponPreset>("Weapons"));
        Log.Information($"GameManagerStarted {Owner.Name}");
        AudioListener.Volume = Settings.GetFloat("masterVol");
        whinesEnabled = Settings.GetInt("whines") > 0;
        SetUpPauseMenu();
        UpdateRain();
        UpdateSnow();
        UpdateFog();
        if (Camera.Main?.Get<PostEffects>() is { } effects) ApplyPictureSettings(effects);
        ReduceLight();
    }

    static void ListBackWalls()
    {
        wallColls.RemoveAll(static wall => wall == null);
        List<SceneObject> walls = [];
        Find.AllWithTag("Backwall", walls);
        foreach (SceneObject wall in walls)
            if (wall.Get<BoxCollider>() is { } collider) wallColls.Add(collider);
    }

    public static void ApplyPictureSettings(PostEffects effects)
    {
        effects.Bloom = Settings.GetInt("bloom") > 0;
        effects.FilmGrain = Settings.GetInt("filmGrain") > 0;
        effects.ToneMapping = Settings.GetInt("toneMapping") > 0;
    }

    static void ReduceLight()
    {
        if (Settings.GetInt("lighting") != 1) return;
        foreach (PointLight light in Find.All<PointLight>()) light.Intensity *= ReducedLight;
        foreach (GlobalLight light in Find.All<GlobalLight>()) light.Intensity *= ReducedLight;
    }

    protected override void Frame()
    {
        GameCall call = new() { Game = this };
        GameHooks.Frame.Run(ref call, static (ref c) => c.Game.Manage());
    }

    void Manage()
    {
        if (ErrorDetector.main is { } errors && errors.image.Active) paused = true;
        WakeByDistance();
        pauseCooldown -= Time.Delta;
        FadeNotice();
        if (gameType == 0)
        {
            RememberSafePlace();
            deadFor = player.bodyScript is { isAlive: false } ? deadFor + Time.UnscaledDelta : 0;
            newFor += Time.UnscaledDelta;
            if (canSwap && !paused && player.bodyScript is { isAlive: false } && !player.missFinished && GameHooks.MayTakeBody.Call()) OfferBodies();
        }
        ReadPauseKeys();
        LookForRoof();
        LayWeather();
    }

    static PlayerScript player => PlayerScript.player!;

    /// <summary>Whether a back wall stands behind the point.</summary>
    public static bool HasWallAt(Vector2 point)
    {
        foreach (BoxCollider wall in wallColls)
            if (wall != null && wall.Contains(point)) return true;
        return false;
    }

    public bool IsOnscreen(float x, float y) => Camera.Main is { } camera && camera.View.Grow(ScreenMargin).Contains(new(x, y));

    public bool IsOnscreen(BodyScript body)
    {
        OnscreenCall call = new() { Game = this, Body = body };
        GameHooks.IsOnscreen.Run(ref call, static (ref c) =>
        {
            Vector2 place = c.Body.Transform.Position;
            c.IsOnscreen = c.Body.isPlayer || c.Game.IsOnscreen(place.X, place.Y);
        });
        return call.IsOnscreen;
    }
}
