/*
 * Starts the converter as a child process, feeds it the drawing through standard input and lets it
 * write the picture to the path itself. A non-zero exit code becomes an exception that carries the
 * path and the tool's error output.
 */
using System.ComponentModel;
using System.Diagnostics;
using System.Globalization;

namespace Vornak.Tools.Sprites;

/// <summary>Turns SVG text into a PNG with the command rsvg-convert.</summary>
static class Renderer
{
    public static void Export(string svg, double zoom, string path)
    {
        ProcessStartInfo start = new("rsvg-convert", ["--zoom", zoom.ToString(CultureInfo.InvariantCulture), "--output", path])
        {
            RedirectStandardInput = true,
            RedirectStandardError = true,
        };
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        using Process process = StartOrExplain(start);
        process.StandardInput.Write(svg);
        // Closing the pipe marks the end of the drawing; without it the converter would keep
        // waiting for input and ReadToEnd would not return.
        process.StandardInput.Close();
        string errors = process.StandardError.ReadToEnd();
        process.WaitForExit();
        if (process.ExitCode != 0)
            throw new InvalidDataException($"{path}: {errors.Trim()}");
    }

    static Process StartOrExplain(ProcessStartInfo start)
    {
        try
        {
            return Process.Start(start)!;
        }
        catch (Win32Exception)
        {
            throw new InvalidOperationException("Drawings are exported with rsvg-convert (package librsvg). Install it first.");
        }
    }
}
