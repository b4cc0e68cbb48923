using System.Collections.Concurrent;

namespace Vornak.Engine.Platform;

public enum LogKind { Information, Warning, Error, Assertion, Exception }

public readonly record struct LogLine(LogKind Kind, string Text, string StackTrace);

/// <summary>
/// What the game reports. Lines from other threads reach the listeners at the start of the next frame, so that a
/// listener always runs on the main thread. Errors, assertions and exceptions open the error screen: whatever peers,
/// files or missing devices can cause is at most a warning.
/// </summary>
public static class Log
{
    static readonly ConcurrentQueue<LogLine> fromOtherThreads = new();
    static int mainThread = Environment.CurrentManagedThreadId;

    public static event Action<LogLine>? Written;

    /// <summary>Where lines are printed. Tests may listen instead.</summary>
    public static TextWriter Output { get; set; } = Console.Out;

    public static void Information(string text) => Write(new(LogKind.Information, text, ""));
    public static void Warning(string text) => Write(new(LogKind.Warning, text, ""));
    public static void Error(string text) => Write(new(LogKind.Error, text, Environment.StackTrace));

    public static void Exception(Exception error) =>
        Write(new(LogKind.Exception, $"{error.GetType().Name}: {error.Message}", error.StackTrace ?? ""));

    public static void Assert(bool condition, string text)
    {
        if (!condition) Write(new(LogKind.Assertion, text, Environment.StackTrace));
    }

    /// <summary>The main thread is the one that runs the frames.</summary>
    internal static void DeliverFromOtherThreads()
    {
        mainThread = Environment.CurrentManagedThreadId;
        while (fromOtherThreads.TryDequeue(out LogLine line)) Written?.Invoke(line);
    }

    static void Write(LogLine line)
    {
        string kind = line.Kind == LogKind.Information ? "" : line.Kind.ToString().ToLowerInvariant() + ": ";
        Output.WriteLine(kind + line.Text + (line.StackTrace.Length > 0 ? "\n" + line.StackTrace : ""));
        if (Environment.CurrentManagedThreadId == mainThread) Written?.Invoke(line);
        else fromOtherThreads.Enqueue(line);
    }
}
