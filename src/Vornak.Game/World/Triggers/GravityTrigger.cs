namespace Vornak.World;

/// <summary>Turns the weight of everything in the level. It stays so until something turns it again.</summary>
public sealed class GravityTrigger : Component, IFromLevel
{
    public int id;
    public Vector2 gravity = new(0, -25);

    public void TakeFrom(LevelPart part) => (id, gravity) = (part.id, part.force);

    public void Activate(int idd)
    {
        if (idd == id) PhysicsWorld.Gravity = gravity;
    }
}
