namespace Vornak.World;

/// <summary>A draught that carries along whatever is in it.</summary>
public sealed class PushZoneScript : Component, IFromLevel
{
    /// <summary>A standing body weighs so much more than the things that the force is made for.</summary>
    const float OnBodies = 15;

    public Vector2 force;

    public void TakeFrom(LevelPart part)
    {
        force = part.force;
        Get<BoxCollider>()!.Size = part.size;
    }

    protected override void TriggerStays(Collider other) =>
        other.Body?.AddForce(other.Get<BodyScript>() != null ? OnBodies * force : force);
}
