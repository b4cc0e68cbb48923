/*
 * Does the per-frame upkeep that QVInput's static state relies on. Frame drops stale edges and
 * releases keys whose pulse is due; AfterFrame then lets fingers outside the interface move the
 * virtual pointer. Pulses sit in a static list, so Pulse needs no instance, but a driver must run
 * to end them.
 */
using Vornak.Engine.Interface;

namespace Vornak.Input;

/// <summary>Keeps virtual input in step with the frames: ends pulses, turns fingers into the pointer, lets go without focus.</summary>
public sealed class QVInputDriver : Component
{
    readonly record struct PulseState(Key key, int releaseFrame);

    static readonly List<PulseState> pulses = [];
    static readonly List<Graphic> touchRaycastResults = new(8);

    public static void Pulse(Key key, int frames)
    {
        QVInput.SetVirtualKey(key, true);
        // Called in frame 10 with 2 frames, the press shows in 11, Frame releases the key in 12,
        // and the release shows in 13.
        pulses.Add(new(key, Time.FrameNumber + frames));
    }

    protected override void Created()
    {
        Touches.ActAsMouse = false;
        Owner.Keep();
    }

    protected override void Frame()
    {
        Touches.ActAsMouse = false;
        QVInput.GiveAimBackToMouse();
        QVInput.PruneOldEdges();
        // Backwards, so that RemoveAt shifts no entry still to be visited.
        for (int i = pulses.Count - 1; i >= 0; i--)
        {
            if (pulses[i].releaseFrame > Time.FrameNumber) continue;
            QVInput.SetVirtualKey(pulses[i].key, false);
            pulses.RemoveAt(i);
        }
    }

    protected override void AfterFrame()
    {
        QVInput.ShowPointer();
        foreach (Touch touch in Touches.All)
        {
            if (touch.Phase is not (TouchPhase.Began or TouchPhase.Moved)) continue;
            // A finger registered by a control stays excluded after sliding off it, until
            // EndUiPointer.
            if (QVInput.IsUiPointer(touch.Finger) || IsOverUi(touch.Position)) continue;
            QVInput.SetVirtualMousePosition(touch.Position.X, touch.Position.Y);
            // Tapping a body while one's own is dead chooses it.
            if (touch.Phase == TouchPhase.Began && IsWaitingForSwap()) QVInput.PulseVirtualKey(Key.Mouse0, 2);
        }
    }

    static bool IsOverUi(Vector2 position)
    {
        Pointer.FindHits(position, touchRaycastResults);
        return touchRaycastResults.Count > 0;
    }

    public static bool IsWaitingForSwap() =>
        PlayerScript.player != null && PlayerScript.player.bodyScript != null && !PlayerScript.player.bodyScript.isAlive && GameManager.IsInLevel;

    protected override void FocusChanged(bool hasFocus)
    {
        // A virtual key whose release goes unreported meanwhile would otherwise stay held.
        if (!hasFocus) QVInput.ReleaseAll();
    }

    protected override void PauseChanged(bool isPaused)
    {
        if (isPaused) QVInput.ReleaseAll();
    }
}
