/*
 * Wraps a running process so that a test can talk to it by lines and look back at what it said.
 * Two background readers fill the lists through Hear, and the lock on lines guards both lists and
 * the reading position. WaitForLine uses lines up in order, while Lines, HasSaid and Story only
 * look.
 */
using System.Diagnostics;
using System.Text.RegularExpressions;

namespace Vornak.Tests.Processes;

/// <summary>A program with everything that it has said so far.</summary>
public sealed class PartyProcess : IDisposable
{
    const int LinesToldOnFailure = 30, LettersOfAnswerTold = 600, SecondsToAnswer = 180;

    readonly Process process;

    /// <summary>Its answers, and what else it had to say.</summary>
    readonly List<string> lines = [], log = [];
    /// <summary>
    /// Index of the first line that WaitForLine has not looked at. Lines passed over on the way to
    /// a match are not offered again.
    /// </summary>
    int read;

    public string Name { get; }

    public PartyProcess(string name, Process process)
    {
        (Name, this.process) = (name, process);
        process.OutputDataReceived += (_, line) => Hear(lines, line.Data);
        process.ErrorDataReceived += (_, line) => Hear(log, line.Data);
        process.BeginOutputReadLine();
        process.BeginErrorReadLine();
    }

    void Hear(List<string> ears, string? line)
    {
        lock (lines)
        {
            // Null marks the end of a stream.
            if (line != null) ears.Add(line);
            Monitor.PulseAll(lines);
        }
    }

    public void Say(string line)
    {
        process.StandardInput.WriteLine(line);
        process.StandardInput.Flush();
    }

    /// <summary>The next line like this that was not waited for yet.</summary>
    public string WaitForLine(Regex pattern)
    {
        // Set once, so lines that do not match cannot prolong the wait.
        long limit = Environment.TickCount64 + SecondsToAnswer * 1000;
        lock (lines)
            while (true)
            {
                for (; read < lines.Count; read++)
                    if (pattern.IsMatch(lines[read])) return lines[read++];
                // Wait gives up the lock meanwhile, so Hear can add lines. Zero is the least,
                // since -1 would mean waiting forever.
                if (!Monitor.Wait(lines, (int)Math.Max(0, limit - Environment.TickCount64))) throw new TimeoutException($"{Name} never said \"{pattern}\".\n{Story}");
            }
    }

    public string[] Lines
    {
        // A copy, as the readers may add lines while the caller goes through it.
        get { lock (lines) return [.. lines]; }
    }

    public bool HasSaid(string text)
    {
        lock (lines) return lines.Exists(l => l.Contains(text)) || log.Exists(l => l.Contains(text));
    }

    public string Story
    {
        get
        {
            lock (lines)
            {
                string answer = lines.LastOrDefault("");
                return string.Join('\n', [$"--- {Name}{(process.HasExited ? " (ended)" : "")}", .. log.TakeLast(LinesToldOnFailure), answer[..Math.Min(answer.Length, LettersOfAnswerTold)]]);
            }
        }
    }

    /// <summary>As a power cut does it.</summary>
    public void Kill() => process.Kill();

    public int WaitForEnd()
    {
        // Without a time limit this also waits until both outputs are read to their end, so
        // HasSaid then knows everything.
        process.WaitForExit();
        return process.ExitCode;
    }

    public void Dispose()
    {
        if (!process.HasExited) process.Kill();
        // Until then it may write into its folder.
        process.WaitForExit();
        process.Dispose();
    }
}
