/*
 * Wraps a running program so that a test can send it orders and wait for lines of its answer. Both
 * output streams arrive on other threads and pass through Hear into one list, which is also the
 * lock; WaitForLine sleeps on it until Hear wakes it. The process must already be started with its
 * streams redirected, as the constructor begins to read at once.
 */
using System.Diagnostics;
using System.Text.RegularExpressions;

namespace Vornak.Tests.Processes;

/// <summary>A program with everything that it has said so far.</summary>
public sealed class PartyProcess : IDisposable
{
    const int LinesToldOnFailure = 40, SecondsToAnswer = 60;

    readonly Process process;
    readonly List<string> lines = [];
    /// <summary>
    /// The first line that WaitForLine has not looked at. It only moves forward, so lines skipped
    /// for one pattern are lost to later waits, though HasSaid still finds them.
    /// </summary>
    int read;

    public string Name { get; }

    public PartyProcess(string name, Process process)
    {
        (Name, this.process) = (name, process);
        process.OutputDataReceived += (_, line) => Hear(line.Data);
        process.ErrorDataReceived += (_, line) => Hear(line.Data);
        process.BeginOutputReadLine();
        process.BeginErrorReadLine();
    }

    void Hear(string? line)
    {
        lock (lines)
        {
            if (line != null) lines.Add(line);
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
        long limit = Environment.TickCount64 + SecondsToAnswer * 1000;
        lock (lines)
            while (true)
            {
                for (; read < lines.Count; read++)
                    if (pattern.IsMatch(lines[read])) return lines[read++];
                // Wait gives up the lock while it sleeps, so Hear can add lines. The time left is
                // never below zero, since -1 would mean waiting for ever. Story takes the same
                // lock again, which the owning thread may do.
                if (!Monitor.Wait(lines, (int)Math.Max(0, limit - Environment.TickCount64))) throw new TimeoutException($"{Name} never said \"{pattern}\".\n{Story}");
            }
    }

    public bool HasSaid(string text)
    {
        lock (lines) return lines.Exists(l => l.Contains(text));
    }

    public string Story
    {
        get { lock (lines) return $"--- {Name}{(process.HasExited ? " (ended)" : "")}\n{string.Join('\n', lines.TakeLast(LinesToldOnFailure))}"; }
    }

    /// <summary>As a power cut does it.</summary>
    public void Kill() => process.Kill();

    public int WaitForEnd()
    {
        process.WaitForExit();
        return process.ExitCode;
    }

    public void Dispose()
    {
        if (!process.HasExited) process.Kill();
        process.Dispose();
    }
}
