namespace Vornak.World;

/// <summary>Shows a thing torn once it is. A blast then throws it, though the joint that held it has swallowed the push.</summary>
public sealed class TornPicture : Component
{
    public Sprite? sprite;
    RigidBody body = null!;
    Vector2 push;

    protected override void Created() => body = Get<RigidBody>()!;

    protected override void Step() => push = body.PushedBy;

    protected override void JointBroke(Joint joint)
    {
        Get<SpriteRenderer>()!.Sprite = sprite;
        body.AddImpulse(push * body.Mass);
    }
}
