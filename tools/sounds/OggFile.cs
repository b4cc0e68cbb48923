using System.Diagnostics;

namespace Synth;

static class OggFile
{
    /// <summary>Encodes with "oggenc" of the vorbis tools. The same sound always gives the same file.</summary>
    public static void Write(string path, float[][] sound, int quality)
    {
        using var encoder = Process.Start(new ProcessStartInfo("oggenc",
            ["--quiet", "--raw", "--raw-rate", $"{Take.Rate}", "--raw-chan", $"{sound.Length}", "--serial", "1", "-q", $"{quality}", "-o", path, "-"])
        {
            RedirectStandardInput = true,
        })!;
        using (var input = encoder.StandardInput.BaseStream)
            input.Write(Samples(sound));
        encoder.WaitForExit();
        if (encoder.ExitCode != 0)
            throw new IOException($"oggenc failed on {path}");
    }

    static byte[] Samples(float[][] sound)
    {
        var data = new byte[sound[0].Length * sound.Length * 2];
        var at = 0;
        for (var i = 0; i < sound[0].Length; i++)
            foreach (var channel in sound)
            {
                var sample = (short)Math.Clamp(Math.Round(channel[i] * 32767), -32768, 32767);
                data[at++] = (byte)sample;
                data[at++] = (byte)(sample >> 8);
            }
        return data;
    }
}
