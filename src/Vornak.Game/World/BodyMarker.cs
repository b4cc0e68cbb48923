namespace Vornak.World;

/// <summary>A marker in a level that changes whoever stands on it when the level begins, before their brains start, and goes.</summary>
[StartOrder(51)]
public abstract class BodyMarker : Component
{
    const float Reach = 0.2f;

    protected abstract void Change(BodyScript body);

    protected override void Started()
    {
        List<Collider> here = [];
        PhysicsWorld.OverlapCircle(Transform.Position, Reach, Layers.All, here);
        foreach (Collider collider in here)
            if (collider.Get<BodyScript>() is { } body) Change(body);
        Owner.Remove();
    }
}
