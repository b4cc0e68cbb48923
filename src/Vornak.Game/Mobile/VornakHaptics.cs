/*
 * Turns events of the game into vibration. The public methods pick a pattern and a strength, and
 * Play alone decides whether it reaches the vibrator. The times of past cues and the shield of the
 * latest one are static, so all callers compete for the same motor. Bootstrap resets that state
 * and creates one lasting object, whose components stop the vibration in the background and watch
 * the player for events.
 */
namespace Vornak.Mobile;

/// <summary>
/// What the player feels in the hands, if the machine can shake. A cue plays its pattern unless the same one played just now
/// or a more important one still does.
/// </summary>
public static partial class VornakHaptics
{
    const string EnabledPref = "QV_Vornak_Haptics", IntensityPref = "QV_Vornak_Haptics_Intensity";
    const float MostStrength = 1.35f;

    /// <summary>When each cue played last, in unscaled time.</summary>
    static readonly Dictionary<string, double> Last = [];
    /// <summary>
    /// Until this unscaled time, cues below protectedPriority are dropped. Play sets the two
    /// together.
    /// </summary>
    static double protectedUntil;
    static int protectedPriority;

    public static bool Enabled => Settings.GetInt(EnabledPref, 1) != 0;

    /// <summary>The player's own factor.</summary>
    static float Intensity => Math.Clamp(Settings.GetFloat(IntensityPref, 1), 0.35f, MostStrength);

    /// <summary>Before the first scene.</summary>
    public static void Bootstrap()
    {
        Last.Clear();
        // The priority can keep its old value, as it counts only before this time.
        protectedUntil = 0;
        // Inactive drivers count too, so a second call does not add another object.
        if (Device.Vibrator == null || Find.First<VornakHapticsDriver>(includeInactive: true) != null) return;
        EngineCalls.NewObject.Call("QV Vornak Haptics Driver", typeof(VornakHapticsDriver), typeof(VornakHapticsGameplayMonitor)).Keep();
    }

    public static void SetEnabled(bool value)
    {
        Settings.SetInt(EnabledPref, value ? 1 : 0);
        Settings.Save();
        // The setting is stored first because Play reads it; the confirming shake would be refused
        // otherwise.
        if (value) Confirm();
        else Device.Vibrator?.Cancel();
    }

    // ---- Controls ----

    public static void Confirm() => Play(ConfirmP);
    public static void UiTick() => Play(Ui);
    public static void Kick() => Play(KickP);

    public static void ControlPressed(Key key) => Play(key switch
    {
        Key.A or Key.D or Key.S or Key.W or Key.UpArrow or Key.DownArrow or Key.RightArrow or Key.LeftArrow => Direction,
        Key.Space => JumpP,
        _ => Ui,
    });

    // ---- Play ----

    public static void DryFire() => Play(Dry);
    public static void ReloadStart() => Play(ReloadStartP);
    public static void ReloadInsert() => Play(ReloadInsertP);
    public static void ReloadComplete() => Play(ReloadDoneP);
    public static void WeaponSwitch() => Play(SwitchP);
    public static void Focus(bool on) => Play(on ? FocusOn : FocusOff);
    public static void LevitateStart() => Play(LevitStartP);
    public static void LevitateRelease() => Play(LevitReleaseP);
    public static void HeartbeatPulse() => Play(Heartbeat);
    public static void OxygenPulse() => Play(Oxygen);
    /// <summary>
    /// Force passes over cooldown and priority, but not over the player's setting or a window
    /// without focus.
    /// </summary>
    public static void Death() => Play(DeathP, force: true);
    public static void Explosion(float strength) => Play(ExplosionP, Math.Clamp(strength, 0.45f, 1.2f));

    public static void Gunshot(WeaponPreset preset)
    {
        bool isNamed(string kind) => preset.name.Contains(kind, StringComparison.OrdinalIgnoreCase);
        // The heavy test goes first: a weapon with 5 bullets and a fireDelay of 0.1 feels like a
        // shotgun, though its delay alone would make it a rifle.
        if (preset.recoil >= 1.4f || preset.bulletAmount > 4 || isNamed("shotgun")) Play(Shotgun);
        else Play(isNamed("rifle") || preset.fireDelay <= 0.12f || isNamed("smg") ? Rifle : Pistol);
    }

    /// <summary>The lost share of full health.</summary>
    public static void Damage(float fraction)
    {
        // A loss of 0.1 plays the medium pattern at 0.8. From 0.28 on the sum exceeds 1, so the
        // heavy one plays at full strength. A loss of 0.01 or less is not felt.
        if (fraction >= 0.28f) Play(DamageHeavy, Maths.Clamp01(fraction + 0.8f));
        else if (fraction >= 0.1f) Play(DamageMedium, Maths.Clamp01(fraction + 0.7f));
        else if (fraction > 0.01f) Play(DamageLight, 0.8f);
    }

    /// <summary>Units a second.</summary>
    public static void Landing(float downwardSpeed)
    {
        // A speed of 10 gives about 0.71, 14 gives 1, and from 16.8 on it stays at 1.2. Rising or
        // slow bodies give nothing.
        if (downwardSpeed >= 10) Play(LandingHeavy, Math.Clamp(downwardSpeed / 14, 0.7f, 1.2f));
        else if (downwardSpeed >= 4.5f) Play(LandingLight, 0.85f);
    }

    /// <summary>One beat as a cardiograph draws it, with so many seconds to the next.</summary>
    public static void HeartbeatEcg(float rr)
    {
        rr = Math.Clamp(rr, 0.33f, 1.2f);
        // Both pauses grow with the beat. At 0.6 seconds pr is 82 and st is 134, which makes the
        // whole pattern 431 ms and leaves a rest before the next beat.
        int pr = (int)Maths.Lerp(70, 110, (rr - 0.33f) / 0.87f), st = (int)Math.Max(40, 400 * MathF.Sqrt(rr) - 24 - 16 - 135);
        // It shares its cue name with Heartbeat, so either holds the other back. The cooldown of
        // 0.8 beats lets the next beat through on time.
        Play(new("heartbeat", [0, 40, pr, 24, 16, st, 45, 45, 45], [0, 46, 0, 255, 120, 0, 60, 118, 54], 4, Math.Max(0.2f, 0.8f * rr)));
    }

    static void Play(Pattern pattern, float strength = 1, bool force = false)
    {
        // A refused cue is dropped, not queued, and leaves the cooldowns and the shield as they
        // were.
        if (Device.Vibrator is not { } vibrator || !Enabled || !GameWindow.HasFocus) return;
        double now = Time.UnscaledNow;
        if (!force && Last.TryGetValue(pattern.Cue, out double last) && now - last < pattern.Cooldown) return;
        // Equal priority gets through, so shots of a pistol and a rifle can replace each other.
        if (!force && now < protectedUntil && pattern.Priority < protectedPriority) return;
        Last[pattern.Cue] = now;
        protectedPriority = pattern.Priority;
        // The shield covers 72% of the pattern, within limits: 91 ms give about 0.066 seconds,
        // while the 8 ms of Ui are raised to 0.035.
        protectedUntil = now + Math.Clamp(0.72f * pattern.Duration, 0.035f, 0.65f);

        // The limit applies to the product of both factors. An amplitude of 232 at 1.35 would be
        // 313 and is cut to 255 below.
        float scale = Math.Clamp(Intensity * strength, 0.2f, MostStrength);
        Span<int> amplitudes = stackalloc int[pattern.Amplitudes.Length];
        for (int i = 0; i < amplitudes.Length; i++)
            // Too weak to feel is still not off.
            amplitudes[i] = pattern.Amplitudes[i] < 1 ? 0 : Math.Clamp(Maths.Round(pattern.Amplitudes[i] * scale), 1, 255);
        vibrator.Play(pattern.Timings, amplitudes);
    }
}
