namespace Vornak.Engine.Scenes;

/// <summary>Copies a living object with all below it.</summary>
static class ObjectCopy
{
    public static SceneObject Of(SceneObject original, Transform? parent) => throw new NotImplementedException();
}
