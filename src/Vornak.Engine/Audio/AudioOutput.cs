using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;
using Vornak.Engine.Platform;

namespace Vornak.Engine.Audio;

/// <summary>The sound device. Without one the game runs the same, only silently.</summary>
public static unsafe class AudioOutput
{
    static AudioStream stream;

    public static bool IsOpen { get; private set; }

    public static void Open()
    {
        Raylib.InitAudioDevice();
        if (!Raylib.IsAudioDeviceReady())
        {
            Log.Warning("No sound device: the game is silent.");
            return;
        }
        stream = Raylib.LoadAudioStream(AudioMixer.Rate, 32, 2);
        Raylib.SetAudioStreamCallback(stream, &Fill);
        IsOpen = true;
        Raylib.PlayAudioStream(stream);
    }

    public static void Close()
    {
        if (!IsOpen) return;
        Raylib.UnloadAudioStream(stream);
        Raylib.CloseAudioDevice();
        IsOpen = false;
    }

    /// <summary>Called by the device's own thread, which no exception may leave.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Fill(void* buffer, uint frames)
    {
        Span<float> output = new(buffer, (int)frames * 2);
        try { AudioMixer.Mix(output); }
        catch (Exception error)
        {
            output.Clear();
            Log.Warning($"Sound failed: {error.Message}");
        }
    }
}
