namespace Vornak.Body;

/// <summary>Lets tails pass through loose things once they have touched them, so that they catch on nothing.</summary>
public sealed class TailPart : Component
{
    protected override void ContactBegan(in Contact contact)
    {
        if (contact.Other.Body is { Type: not BodyType.Kinematic }) PhysicsWorld.IgnorePair(Get<Collider>()!, contact.Other);
    }
}
