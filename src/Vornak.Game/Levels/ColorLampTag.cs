namespace Vornak.Levels;

/// <summary>A lamp whose colour and power the level gives.</summary>
public sealed class ColorLampTag : Component, IFromLevel
{
    public void TakeFrom(LevelPart part)
    {
        bool shines = part.force.X > 0;
        // One that is dark at first may be lit later, and its look is made for its power.
        LevelLoader.UpdateLampColor(Owner, shines ? part.force.X : 1, LevelLoader.HexToColor(part.team));
        if (!shines) Get<PointLight>()!.Intensity = 0;
    }
}
