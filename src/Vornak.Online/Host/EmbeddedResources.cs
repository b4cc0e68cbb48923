using Vornak.Engine.Audio;
using Vornak.Engine.Graphics;

namespace Vornak.Online;

/// <summary>Pictures and sounds that online play carries in its own module, by names like "VornakMultiplayer.Assets.UI.close.png".</summary>
static class EmbeddedResources
{
    public static byte[]? Read(string name)
    {
        using Stream? stream = typeof(EmbeddedResources).Assembly.GetManifestResourceStream(name);
        if (stream == null) return null;
        byte[] bytes = new byte[stream.Length];
        stream.ReadExactly(bytes);
        return bytes;
    }
}

public static class EmbeddedSpriteLoader
{
    static readonly Dictionary<string, Sprite> loaded = [];

    /// <summary>The picture of that name as it was first asked for; nothing when there is none.</summary>
    public static Sprite? Load(string name, float pixelsPerUnit, float pivotX, float pivotY)
    {
        if (loaded.TryGetValue(name, out Sprite? known)) return known;
        return EmbeddedResources.Read(name) is { } png ? loaded[name] = new(name, Pixels.FromPng(png), new(pivotX, pivotY), pixelsPerUnit) : null;
    }
}

/// <summary>Read when online play first makes a sound.</summary>
public static class EmbeddedAudioLoader
{
    public static AudioClip? LocatorSound { get; } = Load("Assets.Sounds.locator");
    public static AudioClip? MedicalStationSound { get; } = Load("CustomProps.Assets.medical-station");
    public static AudioClip? RespawnSound { get; } = Load("Assets.Sounds.respawn");
    public static AudioClip? SprayerSound { get; } = Load("Assets.Sounds.sprayer");
    public static AudioClip? StunSound { get; } = Load("Assets.Sounds.stun");

    static AudioClip? Load(string sound)
    {
        string name = $"VornakMultiplayer.{sound}.ogg";
        if (EmbeddedResources.Read(name) is { } ogg) return AudioClip.FromOgg(name, ogg);
        VornakMultiplayerPlugin.LogInfo($"Embedded audio not found: {name}");
        return null;
    }
}
