using Vornak.World;

namespace Vornak.Online;

/// <summary>Numbers for the templates of crates, so that a client can make those that came about at the host's. 0 stands for none.</summary>
public static class WorldCratePrefabIds
{
    static readonly string[] folders = ["Building", "Spawnables"];

    /// <summary>From 1 on, the same for all versions of the game.</summary>
    static readonly string[] vanillaNames =
        ["Crate", "ExplodingBarrel", "HalfPallet", "LabCrate Variant", "MetalCrate", "MilitaryCrate", "Pallet", "PalletSplit", "SmallCrate", "SteelBarrel", "WheelPallet"];

    /// <summary>Behind them, for all who have the same content. Found when somebody asks for one.</summary>
    static readonly Lazy<string[]> unknownNames = new(static () =>
    [
        .. folders.SelectMany(static folder => Resources.LoadAll<Template>(folder)).Where(static template => template.GetInChildren<CrateScript>() != null)
            .Select(static template => template.Name).Except(vanillaNames).Order(StringComparer.Ordinal).Take(byte.MaxValue - vanillaNames.Length)
    ]);

    static readonly Dictionary<string, byte> cachedIds = [];

    /// <param name="rawName">As the living object is called.</param>
    public static byte GetId(string rawName)
    {
        string name = WorldReplication.CleanCloneName(rawName);
        if (cachedIds.TryGetValue(name, out byte known)) return known;
        int place = Array.IndexOf(vanillaNames, name);
        if (place < 0 && Array.IndexOf(unknownNames.Value, name) is >= 0 and int unknown) place = vanillaNames.Length + unknown;
        return cachedIds[name] = (byte)(place + 1);
    }

    public static Template? GetTemplate(byte id)
    {
        string? name = id <= vanillaNames.Length ? vanillaNames.ElementAtOrDefault(id - 1) : unknownNames.Value.ElementAtOrDefault(id - 1 - vanillaNames.Length);
        return name == null ? null : folders.Select(folder => Resources.Load<Template>($"{folder}/{name}")).FirstOrDefault(static found => found != null);
    }
}
