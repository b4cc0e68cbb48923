using Vornak.Engine.Interface;

namespace Vornak.Mobile;

/// <summary>For scenes that want it: a finger on the right of the screen aims.</summary>
public sealed class VornakMobileAim : Component
{
    const int NoFinger = -1;

    /// <summary>Pixels that the aim lies above the finger, which hides it.</summary>
    public float verticalFingerOffset = 34;

    /// <summary>Share of the screen's width from which on fingers aim.</summary>
    public float rightSideStart = 0.34f;

    int fingerId = NoFinger;

    protected override void Frame()
    {
        int finger = fingerId;
        fingerId = NoFinger;
        if (VornakRuntimeBridge.Player() == null) return;
        foreach (Touch touch in Touches.All)
        {
            bool isNew = finger == NoFinger && touch.Phase == TouchPhase.Began && touch.Position.X >= rightSideStart * GameWindow.Size.X && !Pointer.IsOver(touch.Finger);
            if (touch.Finger != finger && !isNew || touch.Phase is TouchPhase.Ended or TouchPhase.Cancelled) continue;
            fingerId = touch.Finger;
            QVInput.SetVirtualMousePosition(touch.Position.X, touch.Position.Y + verticalFingerOffset);
            return;
        }
    }
}
