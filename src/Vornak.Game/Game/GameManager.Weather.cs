namespace Vornak.Game;

/// <summary>Rain, snow and fog of a level, which stay outside when the player is under a roof.</summary>
public sealed partial class GameManager
{
    /// <summary>Drops and flakes a second in full weather.</summary>
    const float FullRain = 600, FullSnow = 300;
    const float FullFog = 0.9f;
    const float RoofInterval = 0.5f, HighestRoof = 100;

    /// <summary>Share of the rain that is heard under a roof.</summary>
    const float RainIndoors = 0.4f;

    /// <summary>0 to 1.</summary>
    public float rainIntensity, snowIntensity, fogIntensity;

    /// <summary>Each has one child: the splashes, and the nearer flakes.</summary>
    public ParticleSystem rain = null!, snow = null!;

    /// <summary>A veil over the view; its two children are the drifting banks.</summary>
    public SpriteRenderer fogSprite = null!;

    /// <summary>Falling or not falling matches the settings.</summary>
    public bool updatedSnow;
    public bool underRoof;
    public float roofCheckTime;

    readonly List<RayHit> above = [];

    static bool WeatherIsOff => Settings.GetInt("weather") != 0;

    /// <summary>What falls on things and bodies here, 0 to 1: nothing where the player wants neither.</summary>
    public float Rainfall => WeatherIsOff ? 0 : rainIntensity;
    public float Snowfall => WeatherIsOff ? 0 : snowIntensity;

    public void UpdateRain()
    {
        rainIntensity = Maths.Clamp01(rainIntensity);
        rain.Rate = Rainfall * FullRain;
    }

    public void UpdateSnow()
    {
        snowIntensity = Maths.Clamp01(snowIntensity);
        if (WeatherIsOff) return;
        snow.Rate = NearSnow.Rate = snowIntensity * FullSnow;
        updatedSnow = false;
    }

    public void UpdateFog()
    {
        fogIntensity = Maths.Clamp01(fogIntensity);
        fogSprite.Color = fogSprite.Color.WithAlpha(fogIntensity * FullFog);
        for (int i = 0; i < 2; i++) fogSprite.Transform.Child(i).Owner.Get<SpriteRenderer>()!.Color = fogSprite.Color;
    }

    ParticleSystem NearSnow => snow.Transform.Child(0).Owner.Get<ParticleSystem>()!;
    ParticleSystem RainSplashes => rain.Transform.Child(0).Owner.Get<ParticleSystem>()!;

    /// <summary>What can fall itself is no roof.</summary>
    void LookForRoof()
    {
        roofCheckTime -= Time.Delta;
        if (roofCheckTime >= 0) return;
        roofCheckTime = RoofInterval;
        PhysicsWorld.RaycastAll(player.bodyScript.Transform.Position, Vector2.UnitY, HighestRoof, Layers.Mask(Layers.Ground), above);
        underRoof = above.Exists(static hit => hit.Body is null or { Type: not BodyType.Dynamic });
    }

    void LayWeather()
    {
        SortingLayer layer = underRoof ? SortingLayer.Background : SortingLayer.Default;
        int order = underRoof ? -1 : 0;
        foreach (ParticleSystem system in (ReadOnlySpan<ParticleSystem>)[rain, RainSplashes, snow])
            (system.SortingLayer, system.Order) = (layer, order);
        // The nearer flakes fall before everything.
        (NearSnow.SortingLayer, NearSnow.Order) = underRoof ? (layer, order) : (SortingLayer.Foreground, 1);
    }

    void HearRain()
    {
        AudioSource sound = rain.Get<AudioSource>()!;
        sound.Volume = Maths.Lerp(sound.Volume, rain.Rate / FullRain * (underRoof ? RainIndoors : 1), 3 * Time.Delta);
    }

    protected override void AfterFrame()
    {
        HearRain();
        if (Camera.Main is not { } camera) return;
        rain.Transform.Position = camera.Transform.Position;
        snow.Transform.Position = camera.Transform.Position + camera.Transform.Up * (camera.ViewHeight * 3.5f);
        if (updatedSnow) return;
        updatedSnow = true;
        if (WeatherIsOff)
        {
            snow.Stop();
            snow.Clear();
        }
        else snow.RunAhead(10);
    }
}
