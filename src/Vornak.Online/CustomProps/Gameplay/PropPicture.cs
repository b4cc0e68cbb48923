/*
 * Adds a background sprite to a prop and returns that same prop, so that a caller can create a
 * child and picture it in one expression.
 */
using Vornak.Engine.Graphics;

namespace Vornak.Online;

static class PropPicture
{
    /// <summary>Behind everybody, but before the walls.</summary>
    public static SceneObject Show(SceneObject prop, string sprite, int order = 0)
    {
        SpriteRenderer picture = prop.Add<SpriteRenderer>();
        (picture.Sprite, picture.SortingLayer, picture.Order) = (Resources.Load<Sprite>(sprite), SortingLayer.Background, 999 + order);
        return prop;
    }
}
