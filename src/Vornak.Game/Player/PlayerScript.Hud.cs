using Vornak.Engine.Interface;
using Vornak.Mobile;

namespace Vornak.Player;

/// <summary>All that lies over the picture sways a little with the camera and can be hidden as a whole.</summary>
public sealed partial class PlayerScript
{
    /// <summary>In canvas units.</summary>
    const float MostSway = 100;

    public Canvas mainCanvas = null!;
    /// <summary>Holds everything but what stands at the pointer.</summary>
    public Box moveCanvasRect = null!;
    public Vector2 moveCanvasPos;
    public bool canvasVisible = true;

    public Label slowmoText = null!;
    /// <summary>The second one has a parent of its own, shown during slow motion.</summary>
    public Image slowmoBarImage = null!, secondarySlowmoBarImage = null!;
    /// <summary>Fills up until slow motion can be used again.</summary>
    public Image powerImage = null!, powerBackImage = null!;

    void ToggleHud()
    {
        if (!Pressed("ToggleUI") || observed || missFinished) return;
        ShowHud(!canvasVisible);
    }

    void ShowHud(bool isWanted)
    {
        canvasVisible = isWanted;
        ShowCanvases(isWanted);
    }

    /// <summary>The player's and the mission's, which is the first below its manager.</summary>
    void ShowCanvases(bool areShown)
    {
        mainCanvas.Active = areShown;
        if (MissionManager.main is { Transform.ChildCount: > 0 } mission) mission.Transform.Child(0).Owner.Get<Canvas>()?.Active = areShown;
    }

    void SwayHud()
    {
        moveCanvasRect.Size = GameWindow.Size / mainCanvas.ScaleFactor;
        // A finger finds the weapons where they were.
        moveCanvasPos = TouchScreen.IsUsed ? Vector2.Zero : Maths.ClampLength(moveCanvasPos, MostSway);
        moveCanvasRect.Transform.LocalPosition = moveCanvasPos;
        moveCanvasPos = Maths.Lerp(moveCanvasPos, Vector2.Zero, 8 * Time.Delta);
    }

    void ShowPowers()
    {
        slowmoText.Text = NumberTexts.Percent(Maths.Round(10 * slowmoBar));
        slowmoBarImage.Fill = secondarySlowmoBarImage.Fill = slowmoBar / FullSlowmo;
        secondarySlowmoBarImage.Transform.Parent!.Owner.Active = inSlowmo;
        powerImage.Fill = (PowerCooldown - powerSwitchCooldown) / PowerCooldown;
    }
}
