using Vornak.Engine.Interface;

namespace Vornak.Mobile;

/// <summary>
/// Where an element of the display stands while touch controls are on the screen, so that none lies over it. It counts in
/// their units then, whatever its own canvas does.
/// </summary>
public sealed class TouchPlace : Component
{
    public Vector2 anchor, pivot, position;

    /// <summary>Makes room for the pause menu, and for what the dead need.</summary>
    public bool isForPlay;

    protected override void Frame()
    {
        if (!TouchScreen.IsUsed) return;
        Box box = Get<Box>()!;
        float above = Transform.Parent!.WorldScale.Y, unit = GameWindow.Size.Y / 1080 / above;
        (box.Anchor, box.Pivot, box.AnchoredPosition) = (anchor, pivot, position * unit);
        Transform.LocalScale = new(unit);
        if (isForPlay) box.Alpha = GameManager.main is { paused: true } || VornakMobileControls.IsWaitingForSwap() ? 0 : 1;
    }
}
