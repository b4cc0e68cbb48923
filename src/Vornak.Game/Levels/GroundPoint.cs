namespace Vornak.Levels;

/// <summary>A corner of a piece of ground. Those with the same number become one outline.</summary>
public sealed class GroundPoint : Component, IFromLevel
{
    public int id;
    public bool used;

    public void TakeFrom(LevelPart part) => id = part.id;
}
