using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;
using Vornak.World;

namespace Vornak.Online;

/// <summary>What both sides must do alike when a body is described on one device and shown on another.</summary>
public static partial class NetworkAvatarUtilities
{
    const int MostNameCharacters = 32;

    /// <summary>The bodies that the tails consist of, in an order that is the same everywhere.</summary>
    public static List<RigidBody> GetNetworkTailBodies(BodyScript body)
    {
        List<RigidBody> found = [];
        foreach (Transform tail in body.tails)
            foreach (RigidBody part in tail.Owner.GetAllInChildren<RigidBody>(includeInactive: true))
                if (part.Transform != tail && part != body.rb && !found.Contains(part)) found.Add(part);
        return found;
    }

    public static PlayerSnapshotTailState CreateTailBaseState(Transform reference, Transform node)
    {
        Vector2 offset = node.Position - reference.Position;
        SpriteRenderer[] sprites = node.Owner.GetAllInChildren<SpriteRenderer>(includeInactive: true);
        return new(offset.X, offset.Y, Angles.Between(reference.Angle, node.Angle), sprites is [{ Transform.LocalScale.Y: < 0 }, ..],
            [.. sprites.Select(static s => (Color32)s.Color)]);
    }

    public static void ApplyTailSpriteFlip(SpriteRenderer[] sprites, bool flipped)
    {
        if (sprites is [{ } first, ..] && first.Transform.LocalScale.Y < 0 != flipped) first.Transform.LocalScale *= new Vector2(1, -1);
    }

    public static void ApplyTailSpriteColor(SpriteRenderer[] sprites, Color32[] colors)
    {
        for (int i = 0; i < Math.Min(sprites.Length, colors.Length); i++) sprites[i].Color = colors[i];
    }

    /// <summary>Fires on limbs that hang on this one don't count.</summary>
    public static bool IsBurning(LimbScript limb)
    {
        foreach (FireScript fire in limb.Owner.GetAllInChildren<FireScript>())
            if (fire.GetInParents<LimbScript>() == limb) return true;
        return false;
    }

    public static string SanitizePlayerName(string? name)
    {
        if (string.IsNullOrWhiteSpace(name)) return "Player";
        string clean = name.Replace("<", "").Replace(">", "").Replace('\r', ' ').Replace('\n', ' ').Trim();
        return clean.Length > MostNameCharacters ? clean[..MostNameCharacters] : clean;
    }

    /// <summary>-1 to 1, by chance, but the same for all who know the seed: how far a pellet strays.</summary>
    public static float SpreadValue(int seed, int index)
    {
        if (seed == 0) return 0;
        uint h = unchecked((uint)seed + (uint)(index + 1) * 2654435769u);
        h = unchecked((h ^ h >> 16) * 2246822507u);
        h = unchecked((h ^ h >> 13) * 3266489909u);
        h ^= h >> 16;
        return (h & 0xFFFFFF) / 8388607.5f - 1;
    }
}
