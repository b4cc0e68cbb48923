/*
 * Layers the head sprite and the calm face of a character's template inside a square, or shows a
 * question mark when no head sprite turns up. The constructor builds the parts once, and Show then
 * swaps sprites, places and visibility for whichever prefab name it gets.
 */
using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;

namespace Vornak.Online;

/// <summary>The calm head of a player's species, or a question mark while it is not known.</summary>
sealed class HeadPicture
{
    readonly float size;
    readonly Image head, face;
    readonly Label unknown;

    public HeadPicture(Transform parent, float x, float y, float size)
    {
        this.size = size;
        Transform place = Box.Make("Character head", parent).At(x, y, size, size).Transform;
        (head, face) = (Part("Head"), Part("Face"));
        unknown = LobbyKit.CreateText(place, "?", 0, 0, size, size, size / 2, color: LobbyKit.Dim);

        Image Part(string name)
        {
            Image image = Box.Make(name, place).Owner.Add<Image>();
            image.TakesHits = false;
            return image;
        }
    }

    public void Show(string prefab)
    {
        BodyScript? body = Characters.All.Any(character => character.Prefab == prefab) ? Template.Named(prefab).GetInChildren<BodyScript>() : null;
        Sprite? skull = body?.headTransform.Owner.Get<SpriteRenderer>()?.Sprite;
        head.Owner.Active = face.Owner.Active = skull != null;
        unknown.Owner.Active = skull == null;
        if (skull == null) return;
        // The longer side of the skull fills the square: at size 40 a skull of 2 by 1.6 gets scale
        // 20 and is drawn 40 by 32.
        float scale = size / Math.Max(skull.Size.X, skull.Size.Y);
        Put(head, skull, default);
        if (body!.Get<FacialExpression>() is { normalFace: { } calm } expression) Put(face, calm, expression.head.Transform.LocalPosition);
        else face.Owner.Active = false;

        void Put(Image image, Sprite sprite, Vector2 at)
        {
            image.Sprite = sprite;
            // Places are counted from the skull's centre, so the skull itself lands on 0, 0 and
            // the face keeps its offset from it.
            Vector2 centre = (at + sprite.Bounds.Centre - skull.Bounds.Centre) * scale;
            image.Box.At(centre.X, centre.Y, sprite.Size.X * scale, sprite.Size.Y * scale);
        }
    }
}
