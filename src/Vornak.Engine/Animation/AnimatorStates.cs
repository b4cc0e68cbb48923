using System.Globalization;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Animation;

/// <summary>
/// How the clips of a folder are joined: the file "arms.json" does it for the clips below "arms". States and the ways
/// between them stand in the file. A clip that no state names can be played by its name too; when it is over it stands
/// still or leads to the clip that it names as the next one. What is missing is reported, and the rest goes without it.
/// </summary>
public sealed class AnimatorStates
{
    /// <summary>Places of the three values that the animator itself knows; others follow as conditions name them.</summary>
    internal const int SecondsInState = 0, IsOver = 1, Pace = 2;

    readonly Dictionary<string, int> parameters = new() { ["time"] = SecondsInState, ["end"] = IsOver, ["speed"] = Pace };
    readonly Dictionary<string, State> states = [];
    readonly List<string> bones = [];

    static AnimatorStates() => Resources.AddKind("animations", ".json", static (path, file) =>
        ContentNode.Read(file) is { } states ? new AnimatorStates(states, Resources.LoadAll<AnimationClip>(path)) : null);

    internal AnimatorStates(ContentNode file, IReadOnlyList<AnimationClip> clips) : this(ContentReader.Read<StatesFile>(file), clips) { }

    AnimatorStates(StatesFile file, IReadOnlyList<AnimationClip> clips)
    {
        Dictionary<string, BoundClip> byName = clips.ToDictionary(static c => c.Name, Bind);
        foreach ((string name, StateEntry entry) in file.States)
        {
            BoundClip[] own = [.. Known(entry.Clips, byName, "clip").OrderBy(static c => c.Clip.Speed)];
            if (own.Length == 0) continue;
            states[name] = new(name, own)
            {
                Until = entry.Until?.Select(ToCondition).ToArray(),
                Rate = entry.Rate == null ? null : ParameterNamed(entry.Rate),
                Fade = entry.Fade,
            };
        }
        foreach ((string name, BoundClip clip) in byName) states.TryAdd(name, new(name, [clip]));

        FirstWays = ToWays(file.Ways);
        foreach (State state in states.Values)
        {
            if (file.States.TryGetValue(state.Name, out StateEntry? entry)) state.Ways = [.. ToWays(entry.Ways), .. FirstWays];
            else if (state.Clips[0].Clip.Next is { } next) state.Ways = [.. Known([next], states, "clip").Select(static to => new Way([new(IsOver, true, 0.5f)], to, 0))];
        }
        Bones = [.. bones];
    }

    internal string[] Bones { get; }
    internal int ParameterCount => parameters.Count;

    /// <summary>Lead to the state of an animator that was never told to play one.</summary>
    internal Way[] FirstWays { get; }

    /// <summary>Every clip is a state by itself.</summary>
    public static AnimatorStates FromClips(IReadOnlyList<AnimationClip> clips) => new(new StatesFile(), clips);

    internal State? Find(string name) => states.GetValueOrDefault(name);
    internal int? Parameter(string name) => parameters.TryGetValue(name, out int place) ? place : null;

    BoundClip Bind(AnimationClip clip)
    {
        foreach (string bone in clip.Tracks.Keys)
            if (!bones.Contains(bone)) bones.Add(bone);
        return new(clip, bones);
    }

    static IEnumerable<T> Known<T>(ContentNode[] names, Dictionary<string, T> all, string what)
    {
        foreach (ContentNode name in names)
        {
            if (all.TryGetValue(name.Text, out T? found)) yield return found;
            else name.Warn($"there is no {what} '{name.Text}'");
        }
    }

    Way[] ToWays(ContentNode[] entries)
    {
        List<Way> ways = [];
        foreach (ContentNode entry in entries)
        {
            if (entry.Items is not [{ IsText: true } condition, { IsText: true } next, { IsNumber: true } fade])
                entry.Warn("a way is written as [condition, next state, seconds of fade]");
            else
                foreach (State to in Known([next], states, "state")) ways.Add(new(ToCondition(condition), to, (float)fade.Number));
        }
        return [.. ways];
    }

    /// <summary>Tests such as "!grounded, air > 0", all of which must hold.</summary>
    Test[] ToCondition(ContentNode condition) =>
        [.. condition.Text.Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries).Select(test => ToTest(test, condition))];

    Test ToTest(string text, ContentNode condition)
    {
        string[] words = text.Split(' ');
        switch (words)
        {
            case [['!', .. string name]]: return new(ParameterNamed(name), false, 0.5f);
            case [string name]: return new(ParameterNamed(name), true, 0.5f);
            case [string name, ">" or "<", string number] when float.TryParse(number, CultureInfo.InvariantCulture, out float limit):
                return new(ParameterNamed(name), words[1] == ">", limit);
            default:
                condition.Warn($"'{text}' is no condition");
                return Test.Never;
        }
    }

    int ParameterNamed(string name)
    {
        if (!parameters.TryGetValue(name, out int place)) parameters[name] = place = parameters.Count;
        return place;
    }

    /// <summary>A parameter lies above the limit, or below it. Truth values are 0 and 1.</summary>
    internal readonly record struct Test(int Parameter, bool Above, float Limit)
    {
        public static readonly Test Never = new(IsOver, true, float.PositiveInfinity);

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

        /// <summary>Seconds in which the figure comes into the state when it is played by name.</summary>
        public float Fade { get; init; }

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

    sealed class StatesFile
    {
        /// <summary>[condition, next state, seconds of fade], open to every state of the file after its own ways.</summary>
        public ContentNode[] Ways { get; set; } = [];
        public Dictionary<string, StateEntry> States { get; set; } = [];
    }

    sealed class StateEntry
    {
        public ContentNode[] Clips { get; set; } = [];
        public ContentNode[]? Until { get; set; }
        public ContentNode[] Ways { get; set; } = [];
        public string? Rate { get; set; }
        public float Fade { get; set; }
    }
}
