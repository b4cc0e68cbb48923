using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;

namespace Vornak.Online;

/// <summary>
/// The lamp on a player's head, and a glow on his face. It is no part of the body, which is mirrored when he turns round and tells the
/// others of all lights that it has; it outlives the body, as the next one wears it as it was.
/// </summary>
sealed class Headlamp
{
    const float Power = 2, FacePower = 0.25f, OffSeconds = 0.05f;

    /// <summary>Above the middle of the head.</summary>
    const float Rise = 0.15f;

    /// <summary>Share of the cone's angle that has full light.</summary>
    const float Core = 0.59375f;

    readonly SceneObject home = new("Headlamp");
    readonly PointLight cone, face;
    double switchedAt = double.MinValue;

    /// <summary>How bright the cone was when it was switched.</summary>
    float before;

    public Headlamp()
    {
        home.Keep();
        cone = home.Add<PointLight>();
        (cone.InnerRadius, cone.Direction) = (0.4f, -90);
        face = new SceneObject("Face", home.Transform).Add<PointLight>();
        (face.InnerRadius, face.Radius) = (0.1f, 0.8f);
        home.Active = false;
    }

    public bool IsOn { get; private set; } = true;

    /// <summary>The number of the last switch: older ones come too late.</summary>
    public uint Sequence { get; private set; }

    public void Remove() => home.Remove();

    /// <summary>What is older than the last switch changes nothing.</summary>
    public void Switch(bool on, uint sequence)
    {
        if (sequence != 0 && sequence <= Sequence) return;
        (IsOn, Sequence, switchedAt, before) = (on, sequence, Time.UnscaledNow, cone.Intensity);
    }

    /// <summary>Follows the rules of the lobby, and flickers when it is switched on.</summary>
    /// <param name="isWorn">Somebody is there to wear it.</param>
    public void Update(SettingsPacket rules, bool isWorn)
    {
        home.Active = isWorn;
        (cone.Radius, cone.Angle, cone.InnerAngle) = (rules.HeadlampRadius, rules.HeadlampAngle, rules.HeadlampAngle * Core);
        cone.StopsAt = rules.RestrictLightEnabled ? 1 << Layers.Ground : 0;
        float elapsed = (float)(Time.UnscaledNow - switchedAt);
        cone.Intensity = IsOn ? PowerAfter(elapsed) : before * Maths.Clamp01(1 - elapsed / OffSeconds);
        face.Intensity = cone.Intensity / Power * FacePower;
    }

    /// <summary>Each switch flickers a little differently, and alike on all devices.</summary>
    float PowerAfter(float elapsed)
    {
        float chance = (Sequence * 1103515245 + 57) % 256 / 255f;
        return elapsed switch
        {
            < 0.025f => 0.15f + 0.2f * chance,
            < 0.055f => 1.4f + 0.6f * chance,
            < 0.085f => 0.05f,
            < 0.125f => 1 + chance,
            < 0.18f => 0.35f + 0.3f * chance,
            _ => Power
        };
    }

    /// <summary>To where the head is seen.</summary>
    public void Follow(BodyScript body)
    {
        Transform head = body.headTransform;
        home.Transform.SetPose(head.PointToWorld(new(0, Rise)), Angles.Of(head.DirectionToWorld(Vector2.UnitX)));
    }

    /// <summary>Whether a place lies in its cone, whatever stands between.</summary>
    public bool Illuminates(Vector2 place)
    {
        Vector2 way = place - home.Transform.Position;
        return IsOn && home.Active && way.Length() <= cone.Radius
            && (way.Length() < 0.1f || MathF.Abs(Angles.Between(Angles.Of(way), home.Transform.Angle)) <= cone.Angle / 2);
    }
}
