using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Animation;

/// <summary>
/// How the clips of a folder are joined: the file "arms.json" does it for the clips below "arms". States and the ways
/// between them stand in the file. A clip that no state names can be played by its name too; when it is over it stands
/// still or leads to the clip that it names as the next one.
/// </summary>
public sealed class AnimatorStates
{
    /// <summary>Places of the three values that the animator itself knows; others follow as conditions name them.</summary>
    internal const int SecondsInState = 0, IsOver = 1, Pace = 2;

    readonly Dictionary<string, int> parameters = new() { ["time"] = SecondsInState, ["end"] = IsOver, ["speed"] = Pace };
    readonly Dictionary<string, State> states = [];
    readonly List<string> bones = [];

    static AnimatorStates() => Resources.AddKind("animations", ".json", static (path, file) =>
        FromText(File.ReadAllText(file), Resources.LoadAll<AnimationClip>(path)));

    AnimatorStates(Data data, IReadOnlyList<AnimationClip> clips)
    {
        Dictionary<string, BoundClip> byName = clips.ToDictionary(static c => c.Name, Bind);
        foreach ((string name, StateData state) in data.States)
        {
            BoundClip[] own = [.. state.Clips.Select(c => byName.GetValueOrDefault(c) ?? throw new FormatException($"State {name} has no clip {c}."))
                .OrderBy(static c => c.Clip.Speed)];
            states[name] = new(name, own)
            {
                Until = state.Until?.Select(ToCondition).ToArray(),
                Rate = state.Rate == null ? null : ParameterNamed(state.Rate),
            };
        }
        foreach ((string name, BoundClip clip) in byName) states.TryAdd(name, new(name, [clip]));

        Way[] general = [.. data.Ways.Select(ToWay)];
        foreach (State state in states.Values)
        {
            if (data.States.TryGetValue(state.Name, out StateData? described)) state.Ways = [.. described.Ways.Select(ToWay), .. general];
            else if (state.Clips[0].Clip.Next is { } next) state.Ways = [new(ToCondition("end"), StateNamed(next), 0)];
        }
        FirstWays = general;
        Bones = [.. bones];
    }

    internal string[] Bones { get; }
    internal int ParameterCount => parameters.Count;

    /// <summary>Lead to the state of an animator that was never told to play one.</summary>
    internal Way[] FirstWays { get; }

    /// <summary>Every clip is a state by itself.</summary>
    public static AnimatorStates FromClips(IReadOnlyList<AnimationClip> clips) => new(new(), clips);

    internal static AnimatorStates FromText(string text, IReadOnlyList<AnimationClip> clips)
    {
        try { return new(JsonSerializer.Deserialize<Data>(text, JsonSerializerOptions.Web)!, clips); }
        catch (Exception error) when (error is JsonException or InvalidOperationException or IndexOutOfRangeException)
        {
            throw new FormatException(error.Message, error);
        }
    }

    internal State? Find(string name) => states.GetValueOrDefault(name);
    internal int? Parameter(string name) => parameters.TryGetValue(name, out int place) ? place : null;

    BoundClip Bind(AnimationClip clip)
    {
        foreach (string bone in clip.Tracks.Keys)
            if (!bones.Contains(bone)) bones.Add(bone);
        return new(clip, bones);
    }

    Way ToWay(JsonElement[] way) => new(ToCondition(way[0].GetString()!), StateNamed(way[1].GetString()!), way[2].GetSingle());

    State StateNamed(string name) => Find(name) ?? throw new FormatException($"There is no state {name}.");

    /// <summary>Tests such as "!grounded, air > 0", joined by "and".</summary>
    Test[] ToCondition(string text) =>
        [.. text.Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries).Select(ToTest)];

    Test ToTest(string text)
    {
        string[] words = text.Split(' ');
        return words switch
        {
            [['!', .. string name]] => new(ParameterNamed(name), false, 0.5f),
            [string name] => new(ParameterNamed(name), true, 0.5f),
            [string name, ">" or "<", string limit] =>
                new(ParameterNamed(name), words[1] == ">", float.Parse(limit, CultureInfo.InvariantCulture)),
            _ => throw new FormatException($"\"{text}\" is no condition."),
        };
    }

    int ParameterNamed(string name)
    {
        if (!parameters.TryGetValue(name, out int place)) parameters[name] = place = parameters.Count;
        return place;
    }

    /// <summary>A parameter lies above the limit, or below it. Truth values are 0 and 1.</summary>
    internal readonly record struct Test(int Parameter, bool Above, float Limit)
    {
        public static bool AllHold(Test[] condition, float[] values)
        {
            foreach (Test test in condition)
                if (!(test.Above ? values[test.Parameter] > test.Limit : values[test.Parameter] < test.Limit)) return false;
            return true;
        }
    }

    internal readonly record struct Way(Test[] Condition, State To, float Fade);

    internal sealed class State(string name, BoundClip[] clips)
    {
        public readonly string Name = name;

        /// <summary>Several are cycles of steps in the order of their speeds.</summary>
        public readonly BoundClip[] Clips = clips;

        /// <summary>The state can be left when one of these holds, or at any time.</summary>
        public Test[][]? Until { get; init; }

        /// <summary>The parameter that multiplies the speed of the clip.</summary>
        public int? Rate { get; init; }

        public Way[] Ways = [];
        public bool IsCycle => Clips[0].Clip.Speed != 0;
    }

    /// <summary>A clip with its tracks in the order of the animator's bones.</summary>
    internal sealed class BoundClip(AnimationClip clip, List<string> bones)
    {
        public readonly AnimationClip Clip = clip;
        readonly BoneTrack?[] tracks = [.. bones.Select(b => clip.Tracks.GetValueOrDefault(b))];

        public BoneTrack? Track(int bone) => bone < tracks.Length ? tracks[bone] : null;
    }

    sealed class Data
    {
        /// <summary>[condition, next state, seconds of fade], open to every state of the file after its own ways.</summary>
        public JsonElement[][] Ways { get; init; } = [];
        public Dictionary<string, StateData> States { get; init; } = [];
    }

    sealed class StateData
    {
        [JsonRequired] public string[] Clips { get; init; } = [];
        public string[]? Until { get; init; }
        public JsonElement[][] Ways { get; init; } = [];
        public string? Rate { get; init; }
    }
}
