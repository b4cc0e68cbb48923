/*
 * Turns a StationRuntime into a healing station. Begin builds the picture, screen, lights and
 * tubes and hands Use to the station, which calls it once a use is granted. Use notes the body and
 * the time, plays the sound and heals only on the user's own device. Frame works out screen and
 * tubes afresh from the seconds since usedAt, so a new use simply starts the movement over.
 */
using Vornak.Engine.Graphics;
using Vornak.World;

namespace Vornak.Online;

public sealed class MedicalStationData
{
    public int oneTimeUse;

    /// <summary>Seconds.</summary>
    public int cooldown = 30;
}

/// <summary>Heals a player and puts out his fires. Its screen slides aside, and two tubes reach for him.</summary>
public sealed class MedicalStationRuntime : CustomPropRuntime<MedicalStationData>
{
    /// <summary>Seconds after the use.</summary>
    const double TubesEnd = 3.8, AllEnds = 4.1;

    const float SafeFromFire = 5;

    /// <summary>On the station: where the tubes begin.</summary>
    static readonly Vector2 bloodValve = new(0, 0.1765f), airValve = new(0, 0.3875f);

    /// <summary>
    /// Keyed by seconds after the use; Frame halves the value. At each key it is about 0.857 times
    /// the width that screenWidth has lost, as 0.8026 for 0.936 at 1.5 s, so the two curves must
    /// change together.
    /// </summary>
    static readonly Curve screenPosition = new(
        new(0, 0), new(0.8333333f, 0.5069f, 0.5350666f, 0.5350666f), new(1.5f, 0.8026f), new(3.0833333f, 0.7952f, -0.01145812f, -0.01145812f), new(4.0833335f, 0));

    static readonly Curve screenWidth = new(
        new(0, 1), new(0.8333333f, 0.40858227f, -0.6242286f, -0.6242286f), new(1.5f, 0.06365712f), new(3.0833333f, 0.072244465f, 0.013296533f, 0.013296533f), new(4.0833335f, 1));

    StationRuntime station = null!;
    Transform screen = null!;
    LineRenderer blood = null!, air = null!;
    PointLight[] lights = [];
    BodyScript? recipient;
    /// <summary>
    /// Before the first use the time since it is infinite, and Frame cuts that to AllEnds: 4.1 lies
    /// past the last curve key and past TubesEnd, so no tube shows.
    /// </summary>
    double usedAt = double.NegativeInfinity;

    private protected override void Begin(Vector2 size)
    {
        PropPicture.Show(Owner, "world/medical-station");
        screen = PropPicture.Show(new("Screen", Transform), "world/medical-station-screen", 1).Transform;
        lights = [Light(new(0, 0.294f), new(0, 1, 0)), Light(new(-0.3211f, -0.42885f), new(1, 0, 0)), Light(new(0.32175f, -0.42885f), new(1, 0, 0))];
        (blood, air) = (Tube(new(0.5f, 0, 0)), Tube(Color.White));
        station = Owner.Add<StationRuntime>();
        station.Configure(data.oneTimeUse > 0, data.cooldown, 1.2f, Use);
    }

    PointLight Light(Vector2 place, Color color)
    {
        PointLight light = new SceneObject("Station Light", Transform).Add<PointLight>();
        light.Transform.LocalPosition = place;
        (light.Source, light.Color, light.Radius, light.Intensity) = (LightSource.Gleam, color, 1, 0.5f);
        return light;
    }

    LineRenderer Tube(Color color)
    {
        LineRenderer tube = new SceneObject("Tube", Transform).Add<LineRenderer>();
        (tube.PointCount, tube.StartWidth, tube.EndWidth, tube.StartColor, tube.EndColor, tube.Order, tube.Active) = (2, 0.11f, 0.11f, color, color, 500, false);
        return tube;
    }

    void Use(BodyScript? body, bool isOwn)
    {
        (recipient, usedAt) = (body, Time.Now);
        Sound.Play(EmbeddedAudioLoader.MedicalStationSound, Transform.Position, pitchShift: false);
        if (isOwn && body is { isAlive: true }) Heal(body);
    }

    static void Heal(BodyScript body)
    {
        LobbyHealthRule.RestoreFull(body);
        body.burnIntensity = body.shockTime = 0;
        // The larger value wins, so a longer immunity that the body already has is not cut short.
        body.fireImmunityTime = Math.Max(body.fireImmunityTime, SafeFromFire);
        foreach (LimbScript limb in body.limbs)
        {
            if (!limb.dismembered && limb.passer?.relevantDismember is { } place && place != null) place.currentDamage = 0;
            foreach (FireScript fire in limb.GetAllInChildren<FireScript>()) (fire.canIgnite, fire.damageMult, fire.fuel) = (false, 0, -1);
        }
    }

    protected override void Frame()
    {
        // Asked for the player of this device: once he has used a one-time station its lights stay
        // dark for him, while others may see them lit.
        bool isReady = station.AvailableFor(MultiplayerSession.LocalPeerId);
        foreach (PointLight light in lights) light.Active = isReady;
        float since = (float)Math.Min(Time.Now - usedAt, AllEnds);
        screen.LocalPosition = new(screenPosition.At(since) / 2, 0);
        screen.LocalScale = new(screenWidth.At(since), 1);
        // The body may be unknown here or gone since the use; the screen then still moves, but no
        // tube is drawn.
        blood.Active = air.Active = since < TubesEnd && recipient != null;
        if (!blood.Active) return;
        Reach(blood, bloodValve, recipient!.Transform.Position);
        Reach(air, airValve, recipient.limbs[BodyScript.Head].Transform.Position);
    }

    void Reach(LineRenderer tube, Vector2 from, Vector2 to) => (tube.Points[0], tube.Points[1]) = (Transform.PointToWorld(from), to);
}
