namespace Vornak.Creatures;

/// <summary>A wing. It strikes with each flap and flutters in the air.</summary>
public sealed class WingLook : Component
{
    /// <summary>Degrees down and back again, within these seconds.</summary>
    const float Strike = 75, StrikeTime = 0.28f;

    /// <summary>Degrees to each side, and radians per second.</summary>
    const float Flutter = 10, FlutterPace = 30;

    AvyScript flyer = null!;
    float folded;

    protected override void Started()
    {
        flyer = GetInParents<AvyScript>()!;
        folded = Transform.LocalAngle;
    }

    protected override void Frame()
    {
        float stroke = flyer.SinceFlap / StrikeTime, angle = stroke < 1 ? Strike * MathF.Sin(MathF.PI * stroke) : 0;
        if (!flyer.body.grounded && flyer.body.IsConsc()) angle += Flutter * MathF.Sin(FlutterPace * (float)Time.Now);
        Transform.LocalAngle = folded + angle;
    }
}
