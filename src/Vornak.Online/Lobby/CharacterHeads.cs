using Vornak.Engine.Graphics;
using Vornak.Player;

namespace Vornak.Online;

/// <summary>Small pictures of the species that players can be.</summary>
static class CharacterHeads
{
    static readonly Dictionary<string, Sprite?> heads = [];

    /// <summary>The calm face of a character's template; null for what is none.</summary>
    public static Sprite? Of(string prefab)
    {
        if (heads.TryGetValue(prefab, out Sprite? head)) return head;
        if (!Characters.All.Any(character => character.Prefab == prefab)) return null;
        Transform? bone = Resources.Load<Template>(prefab)?.GetInChildren<BodyScript>()?.headTransform;
        return heads[prefab] = bone?.Owner.GetInChildren<FacialExpression>()?.normalFace ?? bone?.Owner.GetInChildren<SpriteRenderer>()?.Sprite;
    }
}
