using Vornak.Engine.Graphics;

namespace Vornak.Online;

/// <summary>Finds the weapon that another player speaks of. Instead of one that is not known here there is the first of all.</summary>
public static class WeaponPresetProvider
{
    static readonly IReadOnlyList<WeaponPreset> all = Resources.LoadAll<WeaponPreset>("Weapons");

    /// <summary>All that can be shown and chosen, each name once, in the order of the names.</summary>
    public static IReadOnlyList<WeaponPreset> AllWeapons { get; } =
        [.. all.Where(static w => w.sprite != null).DistinctBy(static w => w.name, StringComparer.OrdinalIgnoreCase).OrderBy(static w => w.name, StringComparer.OrdinalIgnoreCase)];

    static readonly Dictionary<ulong, WeaponPreset> bySprite = all.Where(static w => w.sprite != null).DistinctBy(SpriteHash).ToDictionary(SpriteHash);

    static readonly Dictionary<ulong, WeaponPreset> byName = all.DistinctBy(NameHash).ToDictionary(NameHash);

    static readonly Dictionary<ulong, Sprite> wounds =
        all.SelectMany(static w => w.woundSprites).Distinct().ToDictionary(static picture => NetworkWireId.FromString(picture.Name));

    /// <summary>The picture of a bullet's hole, by the hash of its name.</summary>
    public static Sprite? FindWound(ulong id) => wounds.GetValueOrDefault(id);

    /// <summary>0 for none.</summary>
    public static ulong NameHash(WeaponPreset? weapon) => NetworkWireId.FromString(weapon?.name);

    /// <summary>0 for none.</summary>
    public static ulong SpriteHash(WeaponPreset? weapon) => NetworkWireId.FromString(NetworkAvatarUtilities.SpriteId(weapon?.sprite));

    /// <param name="id">Its name, or that of its picture.</param>
    public static WeaponPreset? FindWeaponPreset(string id)
    {
        if (id == "") return null;
        foreach (WeaponPreset weapon in all)
            if (weapon.name == id || NetworkAvatarUtilities.SpriteId(weapon.sprite) == id) return weapon;
        return Unknown(id);
    }

    public static WeaponPreset? FindWeaponPresetBySpriteHash(ulong id) => id == 0 ? null : bySprite.GetValueOrDefault(id) ?? Unknown(id);

    public static WeaponPreset? FindWeaponPresetByNameHash(ulong id) => id == 0 ? null : byName.GetValueOrDefault(id) ?? Unknown(id);

    static WeaponPreset? Unknown(object id)
    {
        MultiplayerSession.LogSparingly($"Weapon preset not found for: {NetworkAvatarUtilities.SanitizePlayerName(id.ToString())}. Missing some mods?");
        return all.FirstOrDefault();
    }
}
