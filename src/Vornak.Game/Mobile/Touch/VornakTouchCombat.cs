/*
 * Turns one finger on the screen into aim, shots and lifting by way of virtual input. Frame looks
 * for the followed finger among the touches: Begin takes a new one, Process presses Fire or
 * Levitate once the finger has moved or rested long enough, and End makes a short, still touch
 * into a single shot. The followed finger and the two held flags carry the gesture from frame to
 * frame. Cancel is the one way out, releasing both keys and forgetting the finger.
 */
using Vornak.Engine.Interface;

namespace Vornak.Mobile;

/// <summary>
/// For scenes that want it: the free screen fights. A tap shoots once, a finger that moves keeps firing, one that rests lifts
/// things.
/// </summary>
public sealed class VornakTouchCombat : Component
{
    const int NoFinger = -1;

    /// <summary>Unscaled seconds.</summary>
    public float longPressSeconds = 0.34f;
    public float dragThresholdPixels = 18;

    /// <summary>Pixels that the aim lies above the finger, which hides it.</summary>
    public float verticalAimOffset = 28;

    int finger = NoFinger;
    Vector2 start;
    double began;
    bool attackHold, levitate;

    protected override void Frame()
    {
        if (VornakRuntimeBridge.Player() == null)
        {
            Cancel();
            return;
        }
        foreach (Touch touch in Touches.All)
        {
            // Only a touch that just began can be taken, so a finger that went down on a control
            // does not start to fire when it slides off.
            if (finger == NoFinger && touch.Phase == TouchPhase.Began && !QVInput.IsUiPointerBlocked && !Pointer.IsOver(touch.Finger)) Begin(touch);
            else if (touch.Finger == finger) Process(touch);
            else continue;
            return;
        }
        // Reached when no touch is the followed finger, even if its end was not reported.
        // Otherwise a held key would stay down.
        Cancel();
    }

    protected override void Disabled() => Cancel();

    void Begin(Touch touch)
    {
        (finger, start, began) = (touch.Finger, touch.Position, Time.UnscaledNow);
        SetAim(touch.Position);
    }

    void Process(Touch touch)
    {
        if (touch.Phase is TouchPhase.Ended or TouchPhase.Cancelled)
        {
            End(touch);
            return;
        }
        // The choice is made once per touch and movement goes first: 20 pixels from the start
        // fires, while 0.34 seconds within 18 pixels lifts. Later movement only shifts the aim.
        if (!attackHold && !levitate)
        {
            if (HasMoved(touch)) QVInput.SetVirtualKey(KeyBindings.Of("Fire"), attackHold = true);
            else if (IsLong)
            {
                QVInput.SetVirtualKey(KeyBindings.Of("Levitate"), levitate = true);
                VornakHaptics.LevitateStart();
            }
        }
        if (attackHold || levitate) SetAim(touch.Position);
    }

    void End(Touch touch)
    {
        SetAim(touch.Position);
        // Must be worked out before Cancel, which clears the held flags. A cancelled touch does
        // not shoot.
        bool isTap = touch.Phase == TouchPhase.Ended && !attackHold && !levitate && !IsLong && !HasMoved(touch);
        // Fire is released before the pulse presses it; the other way round, the release would
        // come after the pulse.
        Cancel();
        if (isTap) QVInput.PulseVirtualKey(KeyBindings.Of("Fire"), 2);
    }

    bool HasMoved(Touch touch) => Vector2.Distance(touch.Position, start) >= dragThresholdPixels;
    bool IsLong => Time.UnscaledNow - began >= longPressSeconds;

    void SetAim(Vector2 place) => QVInput.SetVirtualMousePosition(place.X, place.Y + verticalAimOffset);

    void Cancel()
    {
        // Frame comes here whenever no finger is followed; without this return it would write both
        // keys as released each time.
        if (finger == NoFinger) return;
        if (levitate) VornakHaptics.LevitateRelease();
        QVInput.SetVirtualKey(KeyBindings.Of("Fire"), false);
        QVInput.SetVirtualKey(KeyBindings.Of("Levitate"), false);
        finger = NoFinger;
        attackHold = levitate = false;
    }
}
