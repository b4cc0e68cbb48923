using Vornak.Engine.Scenes;

namespace Vornak.Engine.Animation;

/// <summary>An operation that a clip calls, with a text or an empty one, on the components of the animator's object.</summary>
public readonly record struct AnimationEvent(float Time, string Operation, string Text);

/// <summary>How some bones move over a stretch of time, and what happens meanwhile.</summary>
public sealed class AnimationClip
{
    readonly AnimationEvent[] events;
    readonly Dictionary<string, BoneTrack> tracks = [];

    static AnimationClip()
    {
        ContentReader.Add<AnimationEvent>(static node => node.Items is [{ IsNumber: true } time, { IsText: true } operation, ..]
            ? new AnimationEvent((float)time.Number, operation.Text, node.Items.Count > 2 ? node.Items[2].Text : "") : null);
        ContentReader.Add<BoneKey>(static node =>
            node.Items is [{ IsNumber: true } time, { IsNumber: true } x, { IsNumber: true } y, { IsNumber: true } angle, ..]
            ? new BoneKey((float)time.Number, new((float)x.Number, (float)y.Number, (float)angle.Number), node.Items.Count > 4 && node.Items[4].Text == "line")
            : null);
        Resources.AddKind("animations", ".json", static (path, file) =>
            ContentNode.Read(file) is { } clip ? new AnimationClip(Path.GetFileName(path), clip) : null);
    }

    internal AnimationClip(string name, ContentNode clip)
    {
        ClipFile data = ContentReader.Read<ClipFile>(clip);
        if (data.Length <= 0) throw new FormatException("A clip needs a length above 0.");
        (Name, Length, Loops, Next, Speed, Stride) = (name, data.Length, data.Loop, data.Next, data.Speed, data.Stride);
        events = [.. data.Events.OrderBy(static e => e.Time)];
        foreach ((string bone, BoneKey[] keys) in data.Bones) tracks[bone] = new(keys, Loops ? Length : null);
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
    internal ContentNode? Next { get; }

    /// <summary>The pace that a cycle of steps is made for, in units a second; 0 for other clips.</summary>
    public float Speed { get; }

    /// <summary>The way covered by one pass of a cycle. 0: the arms, which take the phase of the legs.</summary>
    internal float Stride { get; }

    internal IReadOnlyDictionary<string, BoneTrack> Tracks => tracks;

    sealed class ClipFile
    {
        public float Length { get; set; }
        public bool Loop { get; set; }
        public ContentNode? Next { get; set; }
        public float Speed { get; set; }
        public float Stride { get; set; }

        /// <summary>[time, operation, text], the text only where there is one.</summary>
        public AnimationEvent[] Events { get; set; } = [];

        /// <summary>Bone to keys [time, x, y, angle], with "line" as a fifth entry where the way to the next key is straight.</summary>
        public Dictionary<string, BoneKey[]> Bones { get; set; } = [];
    }
}
