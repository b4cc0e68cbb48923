/*
 * Passes the pointer and the "Levitate" key on to the LevitatorScript, and shows a line from the
 * body for as long as the key is held.
 */
namespace Vornak.Player;

/// <summary>Telekinesis as the player steers and sees it.</summary>
public sealed partial class PlayerScript
{
    const float LevitLineWidth = 0.027f;

    public LevitatorScript levit = null!;
    /// <summary>From the body to the thing that is held, or to where nothing was.</summary>
    public LineRenderer levitLine = null!;
    public ColorGradient levitGradient = null!, levitBlockedGradient = null!;

    void Levitate()
    {
        // Set before TryGrab, so that the levitator already has this frame's pointer when it
        // grabs.
        levit.point = PointerInWorld;
        if (Pressed("Levitate"))
        {
            levit.TryGrab();
            // This end stays where the key was pressed unless something is held, in which case
            // DrawLevitLine moves it.
            levitLine.Points[1] = PointerInWorld;
        }
        bool isHeld = Held("Levitate");
        if (!isHeld) levit.UnGrab();
        levitLine.Owner.Active = isHeld;
        if (isHeld) DrawLevitLine();
    }

    void DrawLevitLine()
    {
        levitLine.Points[0] = bodyScript.Transform.Position;
        if (levit.currentlyLevitating is { } held && held != null)
        {
            levitLine.Gradient = levitGradient;
            levitLine.StartWidth = levitLine.EndWidth = LevitLineWidth;
            // The grab point is local to the held thing, so the line's end follows it as it moves
            // and turns.
            levitLine.Points[1] = held.Transform.PointToWorld(levit.localGrabPoint);
            return;
        }
        levitLine.Gradient = levitBlockedGradient;
        // Thins the line by a share of its present width: a step of 0.02 seconds takes 6%, from
        // 0.027 to about 0.0254.
        levitLine.StartWidth = levitLine.EndWidth = Maths.Lerp(levitLine.StartWidth, 0, 3 * Time.Delta);
    }
}
