namespace Vornak.World;

/// <summary>Keeps the angle that it was made with, however the thing that it hangs on turns: flames, the arm of a saw.</summary>
public sealed class FixedAngle : Component
{
    float angle;

    protected override void Started() => angle = Transform.Angle;

    protected override void AfterFrame()
    {
        if (Transform.Angle != angle) Transform.Angle = angle;
    }
}
