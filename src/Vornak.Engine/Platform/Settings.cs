using System.Text.Json;
using System.Text.Json.Serialization;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Platform;

/// <summary>
/// What the game remembers from run to run: whole numbers, floats and texts by name. A name read as another kind counts
/// as absent. Everything is in memory; changes reach the file within seconds, on <see cref="Save"/> and at the end. Several
/// games may share the file: each writes only what it has changed, and reads what the others have at its next start.
/// </summary>
public static class Settings
{
    const double SecondsBetweenWrites = 5;

    static readonly JsonSerializerOptions format = new() { WriteIndented = true };
    static readonly Lock writing = new();

    static Content values = new();
    /// <summary>What the file held when this game last read or wrote it, but for what others have written since.</summary>
    static Content written = new();
    static string? file;
    static volatile bool hasChanged;
    static bool isFailing;
    static double lastWrite;
    static int version, writtenVersion;

    /// <summary>The last write that the game did not wait for.</summary>
    static Task beside = Task.CompletedTask;

    /// <summary>A file fills the dictionaries that are there: new ones would compare names by the player's language, slowly.</summary>
    [JsonObjectCreationHandling(JsonObjectCreationHandling.Populate)]
    sealed class Content
    {
        public SortedDictionary<string, int> Integers { get; private init; } = new(StringComparer.Ordinal);
        public SortedDictionary<string, float> Floats { get; private init; } = new(StringComparer.Ordinal);
        public SortedDictionary<string, string> Texts { get; private init; } = new(StringComparer.Ordinal);

        public Content Copy() => new()
        {
            Integers = new(Integers, StringComparer.Ordinal),
            Floats = new(Floats, StringComparer.Ordinal),
            Texts = new(Texts, StringComparer.Ordinal),
        };
    }

    /// <summary>
    /// Reads the file and keeps it up to date from now on. Without one nothing outlives the run. If the last write failed or
    /// the file has been damaged since, the one before it counts.
    /// </summary>
    public static void Open(string? path)
    {
        file = path;
        values = new();
        hasChanged = false;
        if (path == null) return;
        try { values = Read(path) ?? Read(Files.Previous(path)) ?? new(); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The settings stay as they are, whatever changes in this run: {error.Message}");
            file = null;
        }
        written = values.Copy();
    }

    /// <summary>Nothing if there is no such file. One that makes no sense is put aside, so that no write replaces it.</summary>
    static Content? Read(string path)
    {
        if (!File.Exists(path)) return null;
        try
        {
            Content? content = JsonSerializer.Deserialize<Content>(File.ReadAllText(path));
            // Too large a number is read as an endless one, which no file can hold.
            foreach ((string name, float value) in content?.Floats.ToArray() ?? [])
                if (!float.IsFinite(value)) content!.Floats.Remove(name);
            return content;
        }
        catch (Exception error) when (error is JsonException or InvalidOperationException or IOException)
        {
            Log.Warning($"{Path.GetFileName(path)} cannot be read and is put aside: {error.Message}");
            File.Move(path, path + ".damaged", overwrite: true);
            return null;
        }
    }

    public static bool Has(string name) =>
        values.Integers.ContainsKey(name) || values.Floats.ContainsKey(name) || values.Texts.ContainsKey(name);

    public static int GetInt(string name, int absent = 0) => values.Integers.GetValueOrDefault(name, absent);
    public static float GetFloat(string name, float absent = 0) => values.Floats.GetValueOrDefault(name, absent);
    public static string GetText(string name, string absent = "") => values.Texts.GetValueOrDefault(name, absent);

    public static void SetInt(string name, int value) => Set(values.Integers, name, value);

    /// <summary>What is no number stays out: the file could not hold it.</summary>
    public static void SetFloat(string name, float value)
    {
        if (float.IsFinite(value)) Set(values.Floats, name, value);
    }

    public static void SetText(string name, string value) => Set(values.Texts, name, value);

    static void Set<T>(SortedDictionary<string, T> kind, string name, T value)
    {
        if (kind.TryGetValue(name, out T? before) && EqualityComparer<T>.Default.Equals(before, value)) return;
        Remove(name);
        kind[name] = value;
    }

    public static void Remove(string name)
    {
        values.Integers.Remove(name);
        values.Floats.Remove(name);
        values.Texts.Remove(name);
        hasChanged = file != null;
    }

    /// <summary>Changes are on the disk when this returns.</summary>
    public static void Save()
    {
        if (TakeChanges() is { } changes) Write(changes.Values, changes.Version);
        else beside.Wait();
    }

    /// <summary>Once a frame: many changes become one write, beside the game.</summary>
    internal static void SaveNowAndThen()
    {
        if (file != null && hasChanged && Time.RealNow - lastWrite >= SecondsBetweenWrites) SaveBeside();
    }

    static void SaveBeside()
    {
        if (TakeChanges() is { } changes) beside = Task.Run(() => Write(changes.Values, changes.Version));
    }

    static (Content Values, int Version)? TakeChanges()
    {
        if (!hasChanged) return null;
        hasChanged = false;
        lastWrite = Time.RealNow;
        return (values.Copy(), ++version);
    }

    /// <summary>The first time takes longer than a frame lasts.</summary>
    static void Write(Content values, int version)
    {
        lock (writing)
        {
            // A save may have overtaken this one.
            if (version < writtenVersion) return;
            writtenVersion = version;
            try
            {
                using FileStream turn = WaitForTurn(file + ".lock");
                Files.Replace(file!, JsonSerializer.Serialize(WithChangesOfOthers(values), format));
                written = values;
                isFailing = false;
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                if (!isFailing) Log.Warning($"The settings cannot be saved for now: {error.Message}");
                // The next one may find room.
                hasChanged = isFailing = true;
            }
        }
    }

    /// <summary>Other games that share the file wait until this is closed.</summary>
    static FileStream WaitForTurn(string path)
    {
        for (int tries = 0; ; tries++)
        {
            try { return new(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None); }
            catch (IOException) when (tries < 100) { Thread.Sleep(10); }
        }
    }

    /// <summary>Where the file is gone or damaged, what this game remembers is best.</summary>
    static Content WithChangesOfOthers(Content values)
    {
        if (Read(file!) is not { } shared) return values;
        Change(shared.Integers, written.Integers, values.Integers);
        Change(shared.Floats, written.Floats, values.Floats);
        Change(shared.Texts, written.Texts, values.Texts);
        return shared;
    }

    static void Change<T>(SortedDictionary<string, T> shared, SortedDictionary<string, T> before, SortedDictionary<string, T> now)
    {
        foreach (string name in before.Keys)
            if (!now.ContainsKey(name)) shared.Remove(name);
        foreach ((string name, T value) in now)
            if (!before.TryGetValue(name, out T? old) || !EqualityComparer<T>.Default.Equals(old, value)) shared[name] = value;
    }
}
