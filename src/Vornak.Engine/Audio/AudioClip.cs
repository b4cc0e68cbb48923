using Raylib_cs;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Audio;

/// <summary>
/// A sound or a piece of music. Its length is known at once; the samples are decoded in the background, when a device
/// is there to play them. Those of long clips live only as long as somebody plays them.
/// </summary>
public sealed class AudioClip
{
    const int ShortSeconds = 8;

    /// <summary>Frames that continue the clip before its start and after its end, for the interpolation between samples.</summary>
    internal const int Before = 1, After = 2;

    readonly string? file;

    /// <summary>In place of a file.</summary>
    readonly byte[]? ogg;
    readonly WeakReference<short[]?> lent = new(null);
    volatile short[]? samples;
    int isDecoding;

    AudioClip(string name, int frames, int channels, int rate) =>
        (Name, Samples, Channels, Rate) = (name, frames, channels, rate);

    AudioClip(string name, in OggInfo info, string? file, byte[]? ogg) : this(name, info.Frames, info.Channels, info.Rate) =>
        (this.file, this.ogg) = (file, ogg);

    /// <summary>The file's name without folder and extension.</summary>
    public string Name { get; }

    /// <summary>Length in samples; two that sound at the same time in two channels count as one.</summary>
    public int Samples { get; }

    /// <summary>Length in seconds.</summary>
    public float Length => (float)Samples / Rate;

    internal int Channels { get; }
    internal int Rate { get; }

    static AudioClip()
    {
        Resources.AddKind("music", ".ogg", static (_, file) => FromFile(file));
        // Without a window nobody else has told the library not to speak of each clip that it reads.
        Raylib.SetTraceLogLevel(TraceLogLevel.Error);
    }

    public static AudioClip FromFile(string file)
    {
        using FileStream stream = File.OpenRead(file);
        return new AudioClip(Path.GetFileNameWithoutExtension(file), OggInfo.Read(stream), file, null).DecodedIfShort();
    }

    /// <summary>A clip from the bytes of an OGG file.</summary>
    public static AudioClip FromOgg(string name, byte[] ogg) => new AudioClip(name, OggInfo.Read(new MemoryStream(ogg)), null, ogg).DecodedIfShort();

    AudioClip DecodedIfShort()
    {
        if (AudioOutput.IsOpen && Length <= ShortSeconds) DecodeInBackground();
        return this;
    }

    /// <summary>A clip from samples in memory, those of several channels side by side.</summary>
    public static AudioClip FromSamples(string name, ReadOnlySpan<short> samples, int channels, int rate = AudioMixer.Rate) =>
        new(name, samples.Length / channels, channels, rate) { samples = WithEnds(samples, channels) };

    /// <summary>The samples with their <see cref="Before"/> and <see cref="After"/>, or null while they are being decoded.</summary>
    internal short[]? Borrow()
    {
        short[]? found = samples;
        if (found != null)
        {
            if (file == null || Length <= ShortSeconds) return found;
            // From here on only the players keep them alive.
            lent.SetTarget(found);
            samples = null;
            return found;
        }
        if (lent.TryGetTarget(out found)) return found;
        DecodeInBackground();
        return samples;
    }

    void DecodeInBackground()
    {
        if (Interlocked.Exchange(ref isDecoding, 1) != 0) return;
        // A recording waits: its time is not that of the clock.
        if (AudioMixer.Recording != null) Decode();
        else ThreadPool.UnsafeQueueUserWorkItem(static clip => clip.Decode(), this, preferLocal: false);
    }

    internal unsafe void Decode()
    {
        short[] decoded = WithEnds(new short[Samples * Channels], Channels);
        try
        {
            Wave wave = Raylib.LoadWaveFromMemory(".ogg", ogg ?? File.ReadAllBytes(file!));
            if (wave.SampleSize == 16 && wave.Channels == Channels)
            {
                int frames = Math.Min((int)wave.SampleCount, Samples);
                decoded = WithEnds(new ReadOnlySpan<short>(wave.Data, frames * Channels), Channels, Samples);
            }
            else Log.Warning($"{file ?? Name}: cannot be decoded");
            Raylib.UnloadWave(wave);
        }
        catch (IOException error) { Log.Warning($"{file}: {error.Message}"); }
        samples = decoded;
        isDecoding = 0;
    }

    static short[] WithEnds(ReadOnlySpan<short> samples, int channels, int frames = 0)
    {
        frames = Math.Max(frames, samples.Length / channels);
        short[] result = new short[(Before + frames + After) * channels];
        Span<short> middle = result.AsSpan(Before * channels, frames * channels);
        samples.CopyTo(middle);
        // Loops run into their own beginning; all other clips begin and end so quietly that it does not matter.
        if (frames < After) return result;
        middle[^(Before * channels)..].CopyTo(result);
        middle[..(After * channels)].CopyTo(result.AsSpan(result.Length - After * channels));
        return result;
    }
}
