namespace Vornak.World;

/// <summary>Lets whoever stands here when the level begins face the other way.</summary>
public sealed class TurnAround : Component
{
    const float Reach = 0.2f;

    readonly List<Collider> near = [];

    protected override void Started()
    {
        PhysicsWorld.OverlapCircle(Transform.Position, Reach, Layers.All, near);
        foreach (Collider collider in near)
            if (collider.Get<BodyScript>() is { } body) body.SwitchDir(false);
        Owner.Remove();
    }
}
