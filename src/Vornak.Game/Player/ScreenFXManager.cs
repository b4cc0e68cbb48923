namespace Vornak.Player;

/// <summary>
/// The colours of the picture and the pace of time. Events push values, which ease back by themselves; in the end one
/// place writes the time scale: the pause, slow motion and full stops all meet here.
/// </summary>
[StartOrder(40)]
public sealed class ScreenFXManager : Component
{
    public const float SlowPace = 0.33f;

    /// <summary>Kills change nothing on screen so soon after a level has started.</summary>
    const float QuietStart = 5;

    public static ScreenFXManager? main;

    public float contrastAmount;
    public PostEffects volume = null!;
    public AudioGroup mixer = AudioMixer.Game;
    /// <summary>Seconds left, in real time. During a full stop nothing sticks to the camera.</summary>
    public float slowmoTime, fullStopTime;
    public float targetVign = PostEffects.RestingVignette;
    public float saturation;
    public float bonusSat;
    public float targetBlur;
    public bool doFogBlur = true;
    public float hueShift;
    public float intensityShift;
    /// <summary>Kills on screen slow time down.</summary>
    public bool slowmo;

    protected override void Started()
    {
        main = this;
        volume = Get<PostEffects>()!;
        targetBlur = CameraFollow.Distance;
        slowmo = Settings.GetInt("slowmo") > 0;
    }

    protected override void Removed()
    {
        if (ReferenceEquals(main, this)) main = null;
    }

    protected override void Frame()
    {
        ScreenCall call = new() { Effects = this };
        CameraHooks.ScreenFrame.Run(ref call, static (ref c) => c.Effects.Ease());
    }

    // ---- Events ----

    public void OnKill(bool onScreen)
    {
        ScreenKillCall call = new() { Effects = this, IsOnscreen = onScreen };
        CameraHooks.ScreenKill.Run(ref call, static (ref c) => c.Effects.ShowKill(c.IsOnscreen));
    }

    void ShowKill(bool onScreen)
    {
        if (Time.SinceSceneLoaded <= QuietStart) return;
        if (PlayerScript.player is { plazmaBurstActivated: true })
        {
            contrastAmount -= 50;
            return;
        }
        contrastAmount += 60;
        if (onScreen && slowmo) slowmoTime += 0.5f;
    }

    public void Teleported() => (hueShift, intensityShift) = (180, 8);

    public void StartSlowmo() => contrastAmount -= 30;

    /// <summary>The player died and may take another body: time stands still.</summary>
    public void PreSwap()
    {
        slowmoTime = 99999;
        fullStopTime = 1;
        contrastAmount += 40;
    }

    public void Swap() => (contrastAmount, slowmoTime) = (100, 0);

    public void PlayerDeath()
    {
        contrastAmount += 80;
        slowmoTime += 2.3f;
        fullStopTime = 2.3f;
    }

    public void DeathMatchDeath()
    {
        contrastAmount += 50;
        slowmoTime += 1;
    }

    // ---- Every frame ----

    void Ease()
    {
        float dt = Time.Delta, real = Time.UnscaledDelta;
        float fog = GameManager.main.fogIntensity;
        contrastAmount = Maths.Lerp(contrastAmount, -45 * fog, 2 * dt);
        hueShift = Maths.Lerp(hueShift, 0, 0.2f * dt);
        intensityShift = Maths.Lerp(intensityShift, 0, dt);
        volume.HueShift = hueShift;
        volume.Exposure = intensityShift + PostEffects.RestingExposure;
        volume.Contrast = contrastAmount;
        volume.Saturation = saturation + bonusSat * 100;
        bonusSat = Maths.MoveTowards(bonusSat, 0, 0.2f * dt);
        Focus(fog);
        slowmoTime -= real;
        fullStopTime -= real;
        Time.Scale = Maths.Lerp(Time.Scale, Pace(), 4 * real);
        mixer.SetFloat("Pitch", Time.Scale);
        volume.Vignette = Maths.Lerp(volume.Vignette, targetVign, 4 * dt);
    }

    /// <summary>Fog and water bring the focus nearer than play, which blurs it.</summary>
    void Focus(float fog)
    {
        float distance = doFogBlur ? targetBlur - 1.7f * fog : targetBlur;
        volume.DepthOfField = distance < 3 && !Device.IsMobile && !GameHooks.IsInPlaza.Call();
        if (volume.DepthOfField) volume.FocusDistance = distance;
    }

    float Pace()
    {
        if (GameManager.main.paused) return 0;
        if (slowmoTime > 0 || PlayerScript.player is { inSlowmo: true }) return fullStopTime > 0 ? 0 : SlowPace;
        slowmoTime = 0;
        return 1;
    }
}
