namespace Vornak.Levels;

/// <summary>A lamp whose colour and power the level gives.</summary>
public sealed class ColorLampTag : Component, IFromLevel
{
    public void TakeFrom(LevelPart part) => LevelLoader.UpdateLampColor(Owner, part.force.X, LevelLoader.HexToColor(part.team));
}
