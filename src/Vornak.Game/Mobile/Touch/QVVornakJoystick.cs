namespace Vornak.Mobile;

/// <summary>The stick that moves the body: as an axis and as the movement keys.</summary>
public sealed class QVVornakJoystick : TouchStick
{
    /// <summary>Leaning so far to one side turns the body that way.</summary>
    const float TurningLean = 0.2f;

    const int Sectors = 8, NoSector = -1;

    public float deadZone = 0.13f;

    int lastSector = NoSector;

    protected override Vector2 Lean(Vector2 way)
    {
        if (way.Length() < deadZone) way = Vector2.Zero;
        QVInput.SetVirtualMove(way.X, way.Y);
        int sector = way == Vector2.Zero ? NoSector : SectorOf(way);
        if (sector != lastSector && sector != NoSector) VornakHaptics.UiTick();
        lastSector = sector;
        return way;
    }

    /// <summary>0 = right, 2 = up, 4 = left, 6 = down.</summary>
    static int SectorOf(Vector2 way) =>
        Maths.Round((Angles.Of(way) + 360) / (360 / Sectors)) % Sectors;

    protected override void Frame()
    {
        base.Frame();
        // Each frame: whoever aimed backwards meanwhile turns round again by himself.
        float side = QVInput.VirtualMove.X;
        if (IsHeld && MathF.Abs(side) > TurningLean) VornakMobileAssist.Face(MathF.Sign(side));
    }

    protected override void LetGo()
    {
        QVInput.SetVirtualMove(0, 0);
        base.LetGo();
        lastSector = NoSector;
    }
}
