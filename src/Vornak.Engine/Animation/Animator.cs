using System.Numerics;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using static Vornak.Engine.Animation.AnimatorStates;

namespace Vornak.Engine.Animation;

/// <summary>
/// Moves the bones of a figure: the children of its object that are named like the bones of the clips. Once a frame, after
/// the frame's work of all components, it goes on in its clip, calls the clip's operations, takes the way that its
/// parameters open, and writes the pose anew, whatever others did to the bones since.
/// </summary>
public sealed class Animator : Component
{
    float[] parameters = [];
    State? state;
    float phase, secondsInState;

    /// <summary>Events up to this phase were called in the present pass.</summary>
    float calledUpTo;

    // Vectors are x, y and angle.
    Transform?[] bones = [];
    Vector3[] rest = [], pose = [], fadeFrom = [];
    float fadeLength, fadeTime;
    bool hasPose;

    /// <summary>Counts the states entered, to notice that a called operation led to another.</summary>
    int entries;
    int advancedInFrame;

    public AnimatorStates? States
    {
        get;
        set
        {
            field = value;
            state = null;
            bones = [];
            hasPose = false;
            parameters = new float[value?.ParameterCount ?? 0];
        }
    }

    /// <summary>The animator of the legs, whose steps the arms keep.</summary>
    public Animator? Legs { get; set; }

    /// <summary>Factor for everything it does.</summary>
    public float Speed { get; set; } = 1;

    /// <summary>Name of the present state, empty before the first one.</summary>
    public string State => state?.Name ?? "";

    /// <summary>Length of the present clip in seconds.</summary>
    public float Length => state?.Clips[0].Clip.Length ?? 0;

    /// <summary>How far the present pass of the clip has come, 0 to 1.</summary>
    public float Phase => phase;

    /// <summary>
    /// Goes into a state at once, with a fade only if the state asks for one. If it is there already it goes on, unless it
    /// should start anew. An unknown name changes nothing.
    /// </summary>
    public void Play(string name, bool fromStart = false)
    {
        if (States?.Find(name) is { } next && (next != state || fromStart)) Enter(next, next.Fade);
    }

    public void SetFloat(string name, float value)
    {
        if (States?.Parameter(name) is { } place && float.IsFinite(value)) parameters[place] = value;
    }

    public void SetBool(string name, bool value) => SetFloat(name, value ? 1 : 0);

    public float GetFloat(string name) => States?.Parameter(name) is { } place ? parameters[place] : 0;

    /// <summary>Writes the pose now, for code that needs it before the frame's end.</summary>
    public void Evaluate()
    {
        if (state == null) TakeFirstOpen(States?.FirstWays ?? []);
        if (state != null) WritePose(state);
    }

    internal static void AdvanceAll()
    {
        List<Component> all = Find.ListOf(typeof(Animator)).Items;
        for (int i = 0; i < all.Count; i++)
            if (all[i].isRunning) ((Animator)all[i]).Advance();
    }

    void Advance()
    {
        if (advancedInFrame == Time.FrameNumber) return;
        advancedInFrame = Time.FrameNumber;
        float seconds = Time.Delta * Speed;
        fadeTime += seconds;
        if (state != null && seconds > 0) GoOn(state, seconds);
        if (state != null) LeaveIfOpen(state);
        Evaluate();
    }

    void GoOn(State present, float seconds)
    {
        secondsInState += seconds;
        if (present.IsCycle && present.Clips[0].Clip.Stride == 0 && Legs is { isRunning: true, state.IsCycle: true } legs)
        {
            legs.Advance();
            phase = legs.phase;
            return;
        }
        (BoundClip low, BoundClip high, float share) = Mix(present);
        if (present.IsCycle)
        {
            // Feet hold the ground when a pass takes as long as the body needs for its stride.
            float stride = Maths.Lerp(StrideOf(low.Clip), StrideOf(high.Clip), share);
            phase += MathF.Max(0, seconds * parameters[Pace] / stride);
        }
        else phase += seconds / low.Clip.Length * (present.Rate is { } rate ? parameters[rate] : 1);
        CallEvents((share < 0.5f ? low : high).Clip);
    }

    static float StrideOf(AnimationClip clip) => clip.Stride != 0 ? clip.Stride : clip.Speed * clip.Length;

    /// <summary>Calls what lies between the last frame and this one, in every pass, until a call leads to another state.</summary>
    void CallEvents(AnimationClip clip)
    {
        int entry = entries;
        while (true)
        {
            float upTo = MathF.Min(phase, 1);
            foreach (AnimationEvent e in clip.EventsInOrder)
            {
                float at = e.Time / clip.Length;
                if (at <= calledUpTo || at > upTo) continue;
                Call(e);
                if (entry != entries) return;
            }
            calledUpTo = upTo;
            if (phase < 1) return;
            if (!clip.Loops) { phase = 1; return; }
            phase--;
            calledUpTo = -1;
        }
    }

    void Call(in AnimationEvent e)
    {
        try
        {
            if (e.Text.Length == 0) Owner.Send(e.Operation);
            else Owner.Send(e.Operation, e.Text);
        }
        catch (Exception error) { Log.Exception(error); }
    }

    void LeaveIfOpen(State present)
    {
        parameters[SecondsInState] = secondsInState;
        parameters[IsOver] = phase >= 1 ? 1 : 0;
        bool open = present.Until == null;
        for (int i = 0; !open && i < present.Until!.Length; i++) open = Test.AllHold(present.Until[i], parameters);
        if (open) TakeFirstOpen(present.Ways);
    }

    void TakeFirstOpen(Way[] ways)
    {
        foreach (ref readonly Way way in ways.AsSpan())
        {
            if (!Test.AllHold(way.Condition, parameters)) continue;
            if (way.To == state) return;
            Enter(way.To, way.Fade);
            // Something of the new state is seen at once.
            fadeTime = Time.Delta * Speed;
            return;
        }
    }

    void Enter(State next, float fade)
    {
        entries++;
        state = next;
        phase = secondsInState = fadeTime = 0;
        // A walk starts on standing feet, so the footfall at its very beginning makes no sound.
        calledUpTo = next.IsCycle ? 0 : -1;
        fadeLength = hasPose ? fade : 0;
        if (fadeLength > 0) pose.CopyTo(fadeFrom, 0);
    }

    /// <summary>The two neighbours among the cycles of a state between whose speeds the figure moves, and the share of the faster.</summary>
    (BoundClip Low, BoundClip High, float Share) Mix(State present)
    {
        BoundClip[] clips = present.Clips;
        float speed = parameters[Pace];
        int high = 1;
        while (high < clips.Length - 1 && clips[high].Clip.Speed < speed) high++;
        if (high >= clips.Length) return (clips[0], clips[0], 0);
        float from = clips[high - 1].Clip.Speed, to = clips[high].Clip.Speed;
        return (clips[high - 1], clips[high], Maths.Clamp01((speed - from) / (to - from)));
    }

    void WritePose(State present)
    {
        if (bones.Length == 0) FindBones();
        (BoundClip low, BoundClip high, float share) = Mix(present);
        float faded = fadeLength > fadeTime ? fadeTime / fadeLength : 1;
        for (int i = 0; i < bones.Length; i++)
        {
            if (bones[i] is not { } bone) continue;
            Vector3 now = At(low, i);
            if (share > 0) now = Vector3.Lerp(now, At(high, i), share);
            if (faded < 1)
            {
                // Turns run past a full circle; the way out of them is the short one.
                now.Z = fadeFrom[i].Z + Angles.Between(fadeFrom[i].Z, now.Z);
                now = Vector3.Lerp(fadeFrom[i], now, faded);
            }
            pose[i] = now;
            bone.SetLocalPose(new(now.X, now.Y), now.Z);
        }
        hasPose = true;
    }

    Vector3 At(BoundClip clip, int bone) => clip.Track(bone)?.At(phase * clip.Clip.Length) ?? rest[bone];

    void FindBones()
    {
        string[] names = States!.Bones;
        (bones, rest, pose, fadeFrom) = (new Transform?[names.Length], new Vector3[names.Length], new Vector3[names.Length], new Vector3[names.Length]);
        for (int i = 0; i < names.Length; i++)
            if ((bones[i] = Transform.Find(names[i])) is { } bone) rest[i] = new(bone.LocalPosition, bone.LocalAngle);
    }
}
