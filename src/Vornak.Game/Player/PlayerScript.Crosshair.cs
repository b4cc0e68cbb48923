using Vornak.Engine.Interface;

namespace Vornak.Player;

/// <summary>
/// The crosshair stands at the pointer, a dot where the gun really points, and a line joins them. The cross opens as far
/// as shots stray at that distance.
/// </summary>
public sealed partial class PlayerScript
{
    /// <summary>A crouching body shoots so much closer.</summary>
    const float CrouchingSpread = 0.7f;

    /// <summary>Canvas units for a unit of spread.</summary>
    const float SpreadOnScreen = 100;

    public Box crosshair = null!, crossDot = null!;
    /// <summary>In the world.</summary>
    public LineRenderer crossLine = null!;
    /// <summary>Up, right, down, left.</summary>
    public Box[] crossHairLines = [];
    public Color crossColor;

    void SetUpCrosshair()
    {
        crossColor = Color.FromHsv(Settings.GetFloat("crossHue"), Settings.GetFloat("crossSat"), 1);
        if (Settings.GetInt("xCross") > 0) crosshair.Transform.LocalAngle = 45;
        Vector2 scale = new(0.1f * Settings.GetInt("crossSize"));
        for (int i = 0; i < crosshair.Transform.ChildCount; i++) Paint(crosshair.Transform.Child(i));
        Paint(crossDot.Transform);
        (crossLine.StartColor, crossLine.EndColor) = (crossColor, crossColor.WithAlpha(0));
        crossLine.PointCount = 2;

        void Paint(Transform part)
        {
            part.LocalScale = scale;
            if (part.Owner.Get<Image>() is { } image) image.Color = crossColor;
        }
    }

    /// <summary>As far along the barrel as the pointer is away.</summary>
    Vector2 AimPoint()
    {
        BodyScript body = bodyScript;
        Transform gun = body.gunTransform;
        float distance = Vector2.Distance(gun.Position, PointerInWorld);
        return gun.Position + gun.Right * (body.Transform.LocalScale.X * distance / body.characterScale);
    }

    void PlaceCrosshair()
    {
        crosshair.Transform.Position = QVInput.mousePosition;
        if (Camera.Main is { } camera) crossDot.Transform.Position = camera.WorldToScreen(AimPoint());
        // Empty hands swing along with the body and point nowhere, and so do those of the dead.
        crossDot.Owner.Active = crossLine.Owner.Active = !bodyScript.weapon.isReloading && !bodyScript.unarmed && bodyScript.IsConsc() && !missFinished;
    }

    void OpenCrosshair()
    {
        BodyScript body = bodyScript;
        float spread = body.unarmed || body.weapons[body.currentWeapon] is not { } preset ? 0
            : preset.bulletSpread * SpreadOnScreen * Vector2.Distance(body.weapon.Transform.Position, PointerInWorld);
        spread = Maths.Lerp(spread, CrouchingSpread * spread, body.crouchAmount);
        ReadOnlySpan<Vector2> ways = [new(0, 1), new(1, 0), new(0, -1), new(-1, 0)];
        for (int i = 0; i < crossHairLines.Length; i++) crossHairLines[i].AnchoredPosition = ways[i] * spread;
    }

    void DrawAimLine()
    {
        crossLine.Points[0] = AimPoint();
        crossLine.Points[1] = PointerInWorld;
    }
}
