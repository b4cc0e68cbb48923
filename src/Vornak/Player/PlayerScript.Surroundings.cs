/*
 * Finds the nearest usable button, marks it with an outline and a key icon, and presses it on
 * "Use". OfferButton fills the list on first need and asks NearestButton for a candidate.
 */
using Vornak.Game;

namespace Vornak.Player;

/// <summary>What stands around the body and can be used.</summary>
public sealed partial class PlayerScript
{
    const float ButtonReach = 1, ButtonKeyHeight = 0.85f;

    /// <summary>All buttons of the level that can still be pressed. Another layer that removes one empties this.</summary>
    public List<ButtonScript>? buttons;
    public SpriteRenderer buttonOutline = null!, buttonKeyIcon = null!;

    void SetUpSurroundings()
    {
        // OfferButton switches only the renderer's own Active, so an owner turned off here keeps
        // the icon hidden.
        if (Settings.GetInt("keyPrompts") == 0) buttonKeyIcon.Owner.Active = false;
    }

    void OfferButton()
    {
        buttons ??= [.. Find.All<ButtonScript>()];
        ButtonScript? near = bodyScript.IsConsc() ? NearestButton() : null;
        buttonOutline.Active = buttonKeyIcon.Active = near != null;
        if (near == null) return;
        buttonOutline.Transform.SetPose(near.Transform.Position, near.Transform.Angle);
        buttonKeyIcon.Transform.Position = near.Transform.Position + new Vector2(0, ButtonKeyHeight);
        if (!Pressed("Use")) return;
        near.Activated();
        // A button for one use leaves the list, so it is not offered again.
        if (near.activateOnce) buttons.Remove(near);
    }

    ButtonScript? NearestButton()
    {
        ButtonScript? nearest = null;
        // Squared distances are compared with the squared reach: 0.6 across and 0.7 up gives 0.85,
        // which is within 1. Exactly 1 is out of reach.
        float least = ButtonReach * ButtonReach;
        foreach (ButtonScript button in buttons!)
        {
            float distance = Vector2.DistanceSquared(button.Transform.Position, bodyScript.Transform.Position);
            if (distance < least) (nearest, least) = (button, distance);
        }
        return nearest;
    }
}
