using System.Runtime.InteropServices;

namespace Vornak.Levels;

/// <summary>
/// A stranger's level may put thousands of things into one place, where each would push or look at all others in every
/// step. Those for which there is no room are left out.
/// </summary>
public sealed partial class LevelLoader
{
    internal const int MostParts = 20_000;

    /// <summary>Things of about one size in a place of that size. Loose ones inside each other burst apart.</summary>
    const int MostLoose = 4, MostOthers = 20;

    /// <summary>Nothing touches back walls, so they may be decorated as one likes.</summary>
    const int MostBackWalls = 200;

    readonly Dictionary<(int Most, Vector2 Size, Vector2 Place), int> crowds = [];
    readonly List<Vector2> leftOut = [];

    void PlaceParts()
    {
        for (int i = 0; i < level.parts.Length; i++)
        {
            LevelPart part = level.parts[i].WithinReason();
            if (i >= MostParts || !TryPlace(part)) leftOut.Add(part.pos);
        }
        if (leftOut.Count > 0)
            Log.Warning($"{leftOut.Count} parts of this level are left out, the first at {leftOut[0].X:0.#}, {leftOut[0].Y:0.#}: too many lie in one place.");
    }

    bool HasRoom(SceneObject made)
    {
        Collider[] colliders = made.GetAllInChildren<Collider>();
        if (colliders.Length == 0) return true;
        Bounds around = colliders[0].Bounds;
        foreach (Collider collider in colliders) around = around.Merge(collider.Bounds);
        Vector2 size = new(Rounded(around.Size.X), Rounded(around.Size.Y));
        // Characters pass through each other.
        bool isLoose = colliders[0] is { Body.Type: BodyType.Dynamic, Owner.Layer: Layers.Ground };
        int most = isLoose ? MostLoose : made.Tag == "Backwall" ? MostBackWalls : MostOthers;
        if (Count(most, size, around.Centre / size) > most) return false;
        // Great ones of all sizes lie over each other where their middles are near.
        return isLoose || size.X <= 1 || size.Y <= 1 || Count(most, Vector2.Zero, around.Centre) <= most;
    }

    int Count(int most, Vector2 size, Vector2 place) =>
        ++CollectionsMarshal.GetValueRefOrAddDefault(crowds, (most, size, new(MathF.Floor(place.X), MathF.Floor(place.Y))), out _);

    /// <summary>Up to the next power of two.</summary>
    static float Rounded(float length) => MathF.Pow(2, MathF.Ceiling(MathF.Log2(MathF.Max(length, 0.1f))));
}
