namespace Vornak.Engine.Audio;

/// <summary>The clock that sounds are started by. It runs on while the game or the sounds stand still.</summary>
public static class AudioClock
{
    /// <summary>In seconds.</summary>
    public static double Time => (double)AudioMixer.Clock / AudioMixer.Rate;
}
