using Vornak.Editor;
using Vornak.Engine.Interface;

namespace Vornak.Mobile;

/// <summary>
/// The mouse of the level editor for fingers: one presses, selects and drags, two push the view and zoom it. It comes before
/// the editor, which reads in the same frame what it sets.
/// </summary>
[Order(-500)]
public sealed class QVLevelEditorTouch : Component
{
    /// <summary>A finger that stays so many unscaled seconds or moves so many pixels presses; before that it only taps.</summary>
    const float PressDelay = 0.07f, MoveToPress = 14;

    const float LeastView = 1, LargestView = 50;
    const int NoFinger = -1, TwoFingers = -2;

    static readonly List<Graphic> hits = new(8);

    LevelEditor? editor;
    Scene? scene;
    int primaryId = NoFinger;
    double primaryStart;
    Vector2 primaryStartPos;
    bool leftHeld, rightHeld, primaryOnUi;

    /// <summary>Pixels between two fingers in the frame before, or 0.</summary>
    float lastPinch;

    /// <summary>After the first scene.</summary>
    public static void Boot()
    {
        if (Find.First<QVLevelEditorTouch>(includeInactive: true) != null) return;
        EngineCalls.NewObject.Call("QV Level Editor Touch", typeof(QVLevelEditorTouch)).Keep();
    }

    protected override void PauseChanged(bool isPaused)
    {
        if (isPaused) ReleaseAll();
    }

    protected override void Frame()
    {
        if (SceneList.Current != scene)
        {
            scene = SceneList.Current;
            ReleaseAll();
            editor = Find.First<LevelEditor>();
        }
        if (editor == null || !(Device.IsMobile || Touches.AreSupported)) return;
        ReadOnlySpan<Touch> touches = Touches.All;
        if (touches.Length == 0) ReleaseAll();
        else if (touches.Length > 1) MoveView(touches[0], touches[1]);
        else Press(touches[0]);
    }

    void ReleaseAll()
    {
        HoldLeft(false);
        HoldRight(false);
        primaryId = NoFinger;
        lastPinch = 0;
    }

    void HoldLeft(bool isHeld)
    {
        if (isHeld != leftHeld) QVInput.SetVirtualKey(Key.Mouse0, leftHeld = isHeld);
    }

    void HoldRight(bool isHeld)
    {
        if (isHeld != rightHeld) QVInput.SetVirtualKey(Key.Mouse1, rightHeld = isHeld);
    }

    static bool OverUi(Touch touch)
    {
        Pointer.FindHits(touch.Position, hits);
        return hits.Count > 0;
    }

    void MoveView(Touch a, Touch b)
    {
        HoldLeft(false);
        primaryId = TwoFingers;
        if (OverUi(a) && OverUi(b)) return;
        Vector2 middle = (a.Position + b.Position) / 2;
        QVInput.SetVirtualMousePosition(middle.X, middle.Y);
        HoldRight(true);
        float distance = Vector2.Distance(a.Position, b.Position);
        if (Camera.Main is { } camera && distance > 1 && lastPinch > 1)
            camera.ViewHeight = Math.Clamp(camera.ViewHeight * lastPinch / distance, LeastView, LargestView);
        lastPinch = distance;
    }

    void Press(Touch touch)
    {
        lastPinch = 0;
        HoldRight(false);
        if (touch.Phase == TouchPhase.Began)
        {
            (primaryId, primaryStart, primaryStartPos) = (touch.Finger, Time.UnscaledNow, touch.Position);
            primaryOnUi = QVInput.IsUiPointer(touch.Finger) || OverUi(touch);
        }
        // The last of two fingers does nothing until it is lifted.
        if (touch.Finger != primaryId || primaryOnUi) return;
        QVInput.SetVirtualMousePosition(touch.Position.X, touch.Position.Y);
        if (touch.Phase is not (TouchPhase.Ended or TouchPhase.Cancelled))
        {
            if (Time.UnscaledNow - primaryStart >= PressDelay || Vector2.Distance(touch.Position, primaryStartPos) >= MoveToPress) HoldLeft(true);
            return;
        }
        if (!leftHeld && touch.Phase == TouchPhase.Ended) QVInput.PulseVirtualKey(Key.Mouse0, 2);
        HoldLeft(false);
        primaryId = NoFinger;
    }
}
