namespace Vornak.Audio;

/// <summary>Music in layers that come in one by one.</summary>
public sealed class ProcTrack
{
    static ProcTrack() => Resources.AddKind("music", ".music", Read);

    public string name = "";

    /// <summary>The same clips, each time in another order.</summary>
    public Progression[] progressions = [];
    public float volume = 1;

    static ProcTrack Read(string path, string file)
    {
        AudioClip[] layers = [.. Resources.PathsOf<AudioClip>()
            .Where(clip => clip.StartsWith(path + "-", StringComparison.OrdinalIgnoreCase))
            .Select(static clip => Resources.Load<AudioClip>(clip)!)];
        // "14325": the first layer, then the fourth …
        string[] orders = MusicFile.Read(file, "orders").Split(' ', StringSplitOptions.RemoveEmptyEntries);
        return new()
        {
            name = MusicFile.Read(file, "title"),
            progressions = [.. orders.Select(order => new Progression { Clips = [.. order.Select(digit => layers[digit - '1'])] })],
        };
    }
}

/// <summary>One clip for each layer, the one that comes in first at the front.</summary>
public sealed class Progression
{
    public AudioClip[] Clips = [];
}
