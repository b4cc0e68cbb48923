/*
 * A level part gives the body its team and crateDamage.
 */
namespace Vornak.Body;

public sealed partial class BodyScript : IFromLevel
{
    void IFromLevel.TakeFrom(LevelPart part)
    {
        // Id 0 gives false, 1 true.
        crateDamage = part.id >= 1;
        team = part.team;
    }
}
