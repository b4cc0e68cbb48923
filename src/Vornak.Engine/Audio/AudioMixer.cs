using System.Collections.Concurrent;

namespace Vornak.Engine.Audio;

/// <summary>
/// Adds up everything that sounds. Each block: the game's orders, the voices into their groups, the groups with their
/// controls into one sum, the listener's volume, and a limiter. With a device its thread asks for blocks; without one
/// the game's frames let the same time pass in silence. The two threads share no lock.
/// </summary>
public static class AudioMixer
{
    public const int Rate = 44100;

    /// <summary>Frames between two looks at orders and settings: 3 ms.</summary>
    internal const int BlockLength = 128;

    static readonly ConcurrentQueue<Order> orders = new();
    static readonly List<Voice> voices = [];
    static readonly Limiter limiter = new();
    static readonly float[] block = new float[BlockLength * 2];
    static int blockUsed = BlockLength * 2;
    static float listenerVolume = 1;
    static long clock;
    static double skipped;

    /// <summary>Everything in the world; water, injury and slow motion act on it.</summary>
    public static AudioGroup Game { get; } = new("Game");

    /// <summary>The simple music. A dip of the game's volume takes it along, the game's pitch and low-pass do not.</summary>
    public static AudioGroup Music { get; } = new("Music", volumeOf: Game);

    /// <summary>What is so loud that a dip of the game's volume leaves it alone. Its pitch and low-pass are the game's.</summary>
    public static AudioGroup Loud { get; } = new("Loud", soundsLike: Game);

    /// <summary>What nothing in the world changes.</summary>
    public static AudioGroup Default { get; } = new("Default");

    static readonly AudioGroup[] groups = [Game, Music, Loud, Default];

    internal static AudioGroup? Named(string name) =>
        Array.Find(groups, group => group.Name.Equals(name, StringComparison.OrdinalIgnoreCase));

    /// <summary>Frames since the start of the program.</summary>
    internal static long Clock => Volatile.Read(ref clock);

    /// <summary>Once a frame.</summary>
    internal static void RunFrame(float realSeconds)
    {
        if (Recording != null) Record(realSeconds);
        else if (!AudioOutput.IsOpen) Skip(realSeconds);
        AudioListener.FollowCamera();
        AudioSource.PlaceAll();
    }

    /// <summary>Takes up what a device would play, left and right in turn, while the game runs without one.</summary>
    internal static List<float>? Recording { get; set; }

    static void Record(float seconds)
    {
        float[] played = new float[(int)(seconds * Rate) * 2];
        Mix(played);
        Recording!.AddRange(played);
    }

    internal static void Give(in Order order) => orders.Enqueue(order);

    /// <summary>Fills the output, left and right in turn, with what comes next.</summary>
    internal static void Mix(Span<float> output)
    {
        while (output.Length > 0)
        {
            if (blockUsed == block.Length) MixBlock();
            int count = Math.Min(output.Length, block.Length - blockUsed);
            block.AsSpan(blockUsed, count).CopyTo(output);
            blockUsed += count;
            output = output[count..];
        }
    }

    static void MixBlock()
    {
        foreach (AudioGroup group in groups) group.BeginBlock();
        CarryOutOrders();
        for (int i = voices.Count - 1; i >= 0; i--)
            if (!voices[i].Mix(clock)) Forget(i);

        Array.Clear(block);
        foreach (AudioGroup group in groups) group.AddTo(block);
        float step = (AudioListener.Volume - listenerVolume) / block.Length;
        foreach (ref float sample in block.AsSpan()) sample *= listenerVolume += step;
        limiter.Work(block);
        blockUsed = 0;
        Volatile.Write(ref clock, clock + BlockLength);
    }

    /// <summary>Time passes, and nobody listens.</summary>
    internal static void Skip(double seconds)
    {
        skipped += seconds * Rate;
        long frames = (long)skipped;
        skipped -= frames;
        foreach (AudioGroup group in groups) group.ArriveAtControls();
        CarryOutOrders();
        for (int i = voices.Count - 1; i >= 0; i--)
            if (!voices[i].Skip(clock, frames)) Forget(i);
        Volatile.Write(ref clock, clock + frames);
    }

    static void CarryOutOrders()
    {
        while (orders.TryDequeue(out Order order))
        {
            Voice voice = order.Voice;
            voice.CarryOut(order, clock);
            if (voice.IsListed) continue;
            voice.IsListed = true;
            voices.Add(voice);
        }
    }

    static void Forget(int index)
    {
        voices[index].IsListed = false;
        voices[index] = voices[^1];
        voices.RemoveAt(voices.Count - 1);
    }
}
