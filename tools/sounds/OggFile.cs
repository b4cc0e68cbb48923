/*
 * Turns sound, one array of floats for each channel, into raw 16-bit samples and pipes them
 * through an encoder process into a file.
 */
using System.Diagnostics;

namespace Synth;

static class OggFile
{
    /// <summary>Encodes with "oggenc" of the vorbis tools. The same sound always gives the same file.</summary>
    public static void Write(string path, float[][] sound, int quality)
    {
        using Process encoder = Process.Start(new ProcessStartInfo("oggenc",
            ["--quiet", "--raw", "--raw-rate", $"{Take.Rate}", "--raw-chan", $"{sound.Length}", "--serial", "1", "-q", $"{quality}", "-o", path, "-"])
        {
            RedirectStandardInput = true,
        })!;
        // Closing the input tells the encoder that the sound has ended; without it the wait below
        // would not end.
        using (Stream input = encoder.StandardInput.BaseStream)
            input.Write(Samples(sound));
        encoder.WaitForExit();
        if (encoder.ExitCode != 0)
            throw new IOException($"oggenc failed on {path}");
    }

    /// <summary>
    /// The first channel sets the length, so the others must be at least as long.
    /// </summary>
    static byte[] Samples(float[][] sound)
    {
        byte[] data = new byte[sound[0].Length * sound.Length * 2];
        int at = 0;
        for (int i = 0; i < sound[0].Length; i++)
            foreach (float[] channel in sound)
            {
                // Louder values are cut, not wrapped: 1.5 gives 49150 and becomes 32767.
                short sample = (short)Math.Clamp(Math.Round(channel[i] * 32767), -32768, 32767);
                data[at++] = (byte)sample;
                data[at++] = (byte)(sample >> 8);
            }
        return data;
    }
}
