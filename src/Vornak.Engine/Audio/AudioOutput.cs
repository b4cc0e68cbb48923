using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;
using Vornak.Engine.Platform;

namespace Vornak.Engine.Audio;

/// <summary>The sound device. Without one the game runs the same, only silently.</summary>
static unsafe class AudioOutput
{
    static AudioStream stream;

    public static bool IsOpen { get; private set; }

    public static void Open()
    {
        if (OperatingSystem.IsLinux()) SilenceAlsa();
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

    /// <summary>Where there is no device, the system's sound library would print a page of complaints.</summary>
    static void SilenceAlsa()
    {
        if (!NativeLibrary.TryLoad("libasound.so.2", out nint library)) return;
        if (NativeLibrary.TryGetExport(library, "snd_lib_error_set_handler", out nint setHandler))
            ((delegate* unmanaged[Cdecl]<delegate* unmanaged[Cdecl]<void*, int, void*, int, void*, void>, int>)setHandler)(&Ignore);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Ignore(void* file, int line, void* function, int error, void* format) { }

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
