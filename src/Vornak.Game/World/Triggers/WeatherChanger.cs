/*
 * Writes value into the one intensity that type picks and calls the matching update of
 * GameManager. The other two intensities stay as they were, and an unknown type changes nothing.
 * TakeFrom reads the type from activId and the value from the X of force.
 */
namespace Vornak.World;

/// <summary>Sets the rain, snow or fog of the level when it is activated.</summary>
public sealed class WeatherChanger : Component, IFromLevel
{
    const int Rain = 0, Snow = 1, Fog = 2;

    public int id, type;

    /// <summary>0 to 1.</summary>
    public float value;

    public void TakeFrom(LevelPart part) => (id, type, value) = (part.id, part.activId, part.force.X);

    public void Activate(int idd)
    {
        if (idd != id) return;
        GameManager game = GameManager.main;
        switch (type)
        {
            case Rain:
                game.rainIntensity = value;
                game.UpdateRain();
                break;
            case Snow:
                game.snowIntensity = value;
                game.UpdateSnow();
                break;
            case Fog:
                game.fogIntensity = value;
                game.UpdateFog();
                break;
        }
    }
}
