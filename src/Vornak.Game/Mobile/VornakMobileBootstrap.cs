/*
 * Gets the display's highest refresh rate and holds the game to it. Configure requests the rate,
 * applies it and creates one kept component unless one exists. That component applies the stored
 * rate again every quarter second, and requests a new one when focus returns or a pause ends.
 */
namespace Vornak.Mobile;

/// <summary>Shows as many frames as the display can, and keeps it that way whatever else changes it.</summary>
public static class VornakMobileBootstrap
{
    const int LeastRate = 60;

    static int displayRate;

    /// <summary>Before the first scene.</summary>
    public static void Configure()
    {
        RequestDisplayRate();
        ApplyFrameSync();
        GameWindow.KeepsScreenOn = true;
        if (Find.First<VornakMobileFrameSync>(includeInactive: true) != null) return;
        EngineCalls.NewObject.Call("QV Mobile Frame Sync", typeof(VornakMobileFrameSync)).Keep();
    }

    /// <summary>
    /// The highest of the three counts: 90 and 119.9 give 120, while 0 and 0 give 60. So the field
    /// is above 0 after a request, which ApplyFrameSync uses to tell whether one was made.
    /// </summary>
    public static void RequestDisplayRate() =>
        displayRate = Math.Max(LeastRate, Math.Max(FramePacing.DisplayRate, Maths.Round(QVAndroidHelper.RequestHighestRefreshRate())));

    public static void ApplyFrameSync()
    {
        if (displayRate <= 0) RequestDisplayRate();
        if (Settings.GetInt("vSync") != 1) Settings.SetInt("vSync", 1);
        FramePacing.VerticalSync = !Device.IsMobile;
        FramePacing.TargetRate = displayRate;
    }
}

public sealed class VornakMobileFrameSync : Component
{
    const float SecondsBetweenChecks = 0.25f;

    double nextCheck;

    protected override void Created() => VornakMobileBootstrap.ApplyFrameSync();

    protected override void Frame()
    {
        // Unscaled time lets the checks go on while game time is slowed or stopped.
        if (Time.UnscaledNow < nextCheck) return;
        nextCheck = Time.UnscaledNow + SecondsBetweenChecks;
        VornakMobileBootstrap.ApplyFrameSync();
    }

    protected override void FocusChanged(bool hasFocus)
    {
        if (hasFocus) Refresh();
    }

    protected override void PauseChanged(bool isPaused)
    {
        if (!isPaused) Refresh();
    }

    /// <summary>The window may have come back on another display.</summary>
    static void Refresh()
    {
        VornakMobileBootstrap.RequestDisplayRate();
        VornakMobileBootstrap.ApplyFrameSync();
    }
}
