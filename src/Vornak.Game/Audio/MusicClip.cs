using System.Globalization;

namespace Vornak.Audio;

/// <summary>A whole piece of music.</summary>
public sealed class MusicClip
{
    static MusicClip() => Resources.AddKind("music", ".music", static (path, file) => new MusicClip
    {
        clip = Resources.Load<AudioClip>(path),
        trackName = MusicFile.Read(file, "title"),
        startTimes = [.. MusicFile.Read(file, "starts").Split(' ', StringSplitOptions.RemoveEmptyEntries)
            .Select(static seconds => float.Parse(seconds, CultureInfo.InvariantCulture))],
    });

    public AudioClip? clip;

    /// <summary>Seconds into the clip at which it may begin.</summary>
    public float[] startTimes = [];

    /// <summary>Shown when it begins.</summary>
    public string trackName = "";
}
