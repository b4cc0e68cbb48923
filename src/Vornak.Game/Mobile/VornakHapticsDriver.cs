namespace Vornak.Mobile;

/// <summary>Nothing shakes for a game that lies in the background.</summary>
public sealed class VornakHapticsDriver : Component
{
    protected override void FocusChanged(bool hasFocus)
    {
        if (!hasFocus) Device.Vibrator?.Cancel();
    }

    protected override void PauseChanged(bool isPaused)
    {
        if (isPaused) Device.Vibrator?.Cancel();
    }
}
