using Vornak.Engine.Animation;
using Vornak.Engine.Audio;

namespace Vornak.Online;

/// <summary>The numbers by which players tell each other what sounded. The highest bits say what kind of sound it is.</summary>
static class PlayerSoundIds
{
    public const uint Footstep = 0x8000_0000, Pain = 0x1000_0000, Death = 0x1100_0000, Animated = 0x2000_0000,
        Kick = 0x4000_0001, Hit = 0x4000_0002, BoneCrunch = 0x4000_0003, WeaponPickup = 0x4000_0004, Telekinesis = 0x5000_0000;

    const uint KindOfAnimated = 0xFFFF_0000, KindOfCry = 0xFF00_0000, NameBits = 0x0FFF_FFFF;

    /// <summary>The same content gives the same list everywhere.</summary>
    static readonly Lazy<string[]> animatedSoundNames = new(static () =>
    [
        // Beside these folders lie files that are no clips.
        .. ((string[])["animations/arms", "animations/body"]).SelectMany(Resources.LoadAll<AnimationClip>).SelectMany(static clip => clip.Events)
            .Where(static e => e.Operation == "DoSound" && !string.IsNullOrWhiteSpace(e.Text)).Select(static e => e.Text).Distinct().Order(StringComparer.Ordinal)
    ]);

    static readonly Lazy<Dictionary<uint, AudioClip>> clips = new(static () =>
    {
        Dictionary<uint, AudioClip> found = [];
        foreach (AudioClip clip in Resources.LoadAll<AudioClip>("Sounds")) found[OfName(clip.Name)] = clip;
        return found;
    });

    public static uint OfClip(string name) => name switch { "Kick" => Kick, "Hit" => Hit, "boneCrunch" => BoneCrunch, _ => OfName(name) };

    /// <summary>FNV-1a, whatever the case of the letters.</summary>
    static uint OfName(string name)
    {
        uint hash = 2166136261;
        foreach (char letter in name) hash = unchecked((hash ^ char.ToLowerInvariant(letter)) * 16777619);
        return hash & NameBits;
    }

    /// <summary>Null for a sound that no clip's event makes.</summary>
    public static uint? OfAnimated(string name) => Array.IndexOf(animatedSoundNames.Value, name) is >= 0 and < ushort.MaxValue and var place ? Animated + (uint)place : null;

    /// <param name="body">Whose voice it is.</param>
    public static AudioClip? Clip(uint id, BodyScript? body)
    {
        int index = (int)(id & ~KindOfCry);
        if ((id & Footstep) != 0) return ResourceManager.main?.FootSound((SType)Math.Min(id & 0xFF, (uint)SType.Ice));
        if ((id & KindOfCry) == Death) return body?.deathNoises.ElementAtOrDefault(index);
        if ((id & KindOfCry) == Pain) return body?.painNoises.ElementAtOrDefault(index);
        if ((id & KindOfAnimated) == Animated) return Named(animatedSoundNames.Value.ElementAtOrDefault((int)(id & ~KindOfAnimated)));
        return id switch
        {
            Kick => Named("Kick"),
            Hit => Named("Hit"),
            BoneCrunch => Named("boneCrunch"),
            WeaponPickup => Named("wepPickup"),
            _ => clips.Value.GetValueOrDefault(id)
        };
    }

    static AudioClip? Named(string? name) => name == null ? null : Resources.Load<AudioClip>("Sounds/" + name);
}
