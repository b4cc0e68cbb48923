using Vornak.Engine.Scenes;

namespace Vornak.Engine.Physics;

public abstract class Collider : Component
{
}
