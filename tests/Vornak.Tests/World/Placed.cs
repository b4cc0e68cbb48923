using System.Numerics;
using Vornak.Engine.Scenes;
using Vornak.Levels;

namespace Vornak.Tests.World;

/// <summary>Parts of a level put into a test's scene, with the record that the level would have for them.</summary>
static class Placed
{
    public static T Part<T>(string path, float x, float y, LevelPart? record = null) where T : Component
    {
        SceneObject made = Template.Named("Building/" + path).Create(new Vector2(x, y));
        foreach (IFromLevel component in made.GetAllInChildren<IFromLevel>()) component.TakeFrom(record ?? new());
        return made.GetInChildren<T>()!;
    }

    /// <summary>Hears every activation and remembers those with its number.</summary>
    public static Bell Bell(int id)
    {
        SceneObject made = new("Bell") { Tag = "Activateable" };
        Bell bell = made.Add<Bell>();
        bell.Number = id;
        return bell;
    }
}

sealed class Bell : Component
{
    public int Number, Rings;

    public void Activate(int id) => Rings += id == Number ? 1 : 0;
}
