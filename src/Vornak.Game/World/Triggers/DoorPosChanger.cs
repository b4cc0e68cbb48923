/*
 * Hearing its own number moves point2 of the doors numbered targetId; Travel reads that point in
 * each step, so a door standing open sets off again.
 */
namespace Vornak.World;

/// <summary>Gives doors another open place.</summary>
public sealed class DoorPosChanger : Component, IFromLevel
{
    public int id;

    /// <summary>Number of the doors.</summary>
    public int targetId;
    public Vector2 pos;

    public void TakeFrom(LevelPart part) => (id, targetId, pos) = (part.id, part.activId, part.force);

    public void Activate(int idd)
    {
        if (idd != id) return;
        foreach (DoorScript door in Find.All<DoorScript>())
            if (door.id == targetId) door.point2.Position = pos;
    }
}
