namespace Vornak.Player;

/// <summary>Slow motion: earned by hurting enemies, spent in real time.</summary>
public sealed partial class PlayerScript
{
    /// <summary>Seconds of game time between two uses, and the most real seconds that can be saved up.</summary>
    const float PowerCooldown = 3, FullSlowmo = 10;

    public bool inSlowmo;
    /// <summary>Seconds of real time left.</summary>
    public float slowmoBar;
    public float powerSwitchCooldown;
    public AudioClip? slowmoSound, unslowmoSound;
    public AudioSource? slowmoSource;

    void SlowTime()
    {
        if (Pressed("Slowmo") && slowmoBar > 1 && !IsHeldStill)
        {
            if (inSlowmo) LeaveSlowmo();
            else if (powerSwitchCooldown < 0) EnterSlowmo();
        }
        else if (inSlowmo && (slowmoBar <= 0 || !bodyScript.IsConsc())) LeaveSlowmo();
        if (!inSlowmo) powerSwitchCooldown -= Time.Delta;
        else if (!GameManager.main.paused) slowmoBar -= Time.UnscaledDelta;
        slowmoBar = Math.Clamp(slowmoBar, 0, FullSlowmo);
    }

    void EnterSlowmo()
    {
        inSlowmo = true;
        slowmoBar -= 1;
        PlaySwitch(slowmoSound);
        powerSwitchCooldown = PowerCooldown;
        ScreenFXManager.main?.StartSlowmo();
        Time.Scale = ScreenFXManager.SlowPace;
    }

    void LeaveSlowmo()
    {
        inSlowmo = false;
        PlaySwitch(unslowmoSound);
    }

    void PlaySwitch(AudioClip? clip)
    {
        if (slowmoSource == null) return;
        slowmoSource.Clip = clip;
        slowmoSource.Play();
    }
}
