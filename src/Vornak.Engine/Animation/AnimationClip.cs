using System.Numerics;
using System.Text.Json;
using System.Text.Json.Serialization;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Animation;

/// <summary>An operation that a clip calls, with a text or an empty one, on the components of the animator's object.</summary>
public readonly record struct AnimationEvent(float Time, string Operation, string Text);

/// <summary>How some bones move over a stretch of time, and what happens meanwhile.</summary>
public sealed class AnimationClip
{
    readonly AnimationEvent[] events;
    readonly Dictionary<string, BoneTrack> tracks = [];

    static AnimationClip() => Resources.AddKind("animations", ".json", static (_, file) => FromFile(file));

    AnimationClip(string name, Data data)
    {
        if (data.Length <= 0) throw new FormatException("A clip needs a length above 0.");
        (Name, Length, Loops, Next, Speed, Stride) = (name, data.Length, data.Loop, data.Next, data.Speed, data.Stride);
        events = [.. data.Events.Select(static e =>
            new AnimationEvent(e[0].GetSingle(), e[1].GetString()!, e.Length > 2 ? e[2].GetString()! : "")).OrderBy(static e => e.Time)];
        foreach ((string bone, JsonElement[][] keys) in data.Bones) tracks[bone] = ToTrack(keys);
    }

    /// <summary>The file's name without folder and extension.</summary>
    public string Name { get; }

    /// <summary>In seconds.</summary>
    public float Length { get; }
    public bool Loops { get; }

    /// <summary>In the order of their times.</summary>
    public IReadOnlyList<AnimationEvent> Events => events;

    internal ReadOnlySpan<AnimationEvent> EventsInOrder => events;

    /// <summary>Name of the clip that follows where no state says otherwise.</summary>
    internal string? Next { get; }

    /// <summary>The pace that a cycle of steps is made for, in units a second; 0 for other clips.</summary>
    public float Speed { get; }

    /// <summary>The way covered by one pass of a cycle. 0: the arms, which take the phase of the legs.</summary>
    internal float Stride { get; }

    internal IReadOnlyDictionary<string, BoneTrack> Tracks => tracks;

    public static AnimationClip FromFile(string file) => FromText(Path.GetFileNameWithoutExtension(file), File.ReadAllText(file));

    internal static AnimationClip FromText(string name, string text)
    {
        try { return new(name, JsonSerializer.Deserialize<Data>(text, JsonSerializerOptions.Web)!); }
        catch (Exception error) when (error is JsonException or InvalidOperationException or IndexOutOfRangeException)
        {
            throw new FormatException(error.Message, error);
        }
    }

    BoneTrack ToTrack(JsonElement[][] keys)
    {
        float[] times = [.. keys.Select(static k => k[0].GetSingle())];
        Vector3[] poses = [.. keys.Select(static k => new Vector3(k[1].GetSingle(), k[2].GetSingle(), k[3].GetSingle()))];
        bool[] straight = [.. keys.Select(static k => k.Length > 4 && k[4].GetString() == "line")];
        return new(times, poses, straight, Loops ? Length : null);
    }

    sealed class Data
    {
        [JsonRequired] public float Length { get; init; }
        public bool Loop { get; init; }
        public string? Next { get; init; }
        public float Speed { get; init; }
        public float Stride { get; init; }
        public JsonElement[][] Events { get; init; } = [];

        /// <summary>Bone to keys [time, x, y, angle], with "line" as a fifth entry where the way to the next key is straight.</summary>
        [JsonRequired] public Dictionary<string, JsonElement[][]> Bones { get; init; } = [];
    }
}
