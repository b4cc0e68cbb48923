using System.Runtime.InteropServices;

namespace Vornak.Levels;

/// <summary>
/// Some levels would stop the game for minutes: loose things inside each other all push each other. The limits lie far above
/// what anybody builds.
/// </summary>
public sealed partial class LevelLoader
{
    /// <summary>In a square of one unit.</summary>
    const int MostLoose = 300;

    /// <summary>A vehicle counts like so many: its parts hold together and push all others apart.</summary>
    const int LooseInVehicle = 15;

    readonly Dictionary<(float, float), int> loose = [];

    void PlaceParts()
    {
        int tooMany = 0;
        LevelPart? first = null;
        foreach (LevelPart listed in level.parts)
        {
            if (listed.path == LevelParts.Foreign) continue;
            LevelPart part = listed.WithinReason();
            Template template = TemplateOf(part);
            if (HasRoom(template, part.pos)) Place(part, template);
            else if (tooMany++ == 0) first = part;
        }
        if (first != null)
            Log.Warning($"{tooMany} parts of this level are left out, the first '{first.path}' at {first.pos.X:0.#}, {first.pos.Y:0.#}: too many loose things lie in one place.");
    }

    bool HasRoom(Template template, Vector2 place)
    {
        if (template.GetInChildren<RigidBody>() is not { Type: BodyType.Dynamic }) return true;
        ref int there = ref CollectionsMarshal.GetValueRefOrAddDefault(loose, (MathF.Floor(place.X), MathF.Floor(place.Y)), out _);
        return (there += template.Get<VehicleBase>() != null ? LooseInVehicle : 1) <= MostLoose;
    }
}
