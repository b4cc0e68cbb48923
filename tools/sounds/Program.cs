/*
 * Renders the sound and music recipes below a folder into clips beside them, several files at a
 * time. Render runs on many threads and shares only the list of results, which is printed once all
 * are done; any fault ends the run with 1.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using Synth;

if (args.Length == 0 || !Directory.Exists(args[0]))
{
    Console.Error.WriteLine("""
        synth FOLDER [--only PART] [--list]
          FOLDER   with .sound and .music files; the clips are written beside them
          --only   files whose path contains PART
          --list   length, peak, loudness, brightness of every clip
        """);
    return 1;
}

// Index 0 is the folder, so the option counts only after it and needs a word behind it. An empty
// text lets every path through.
string only = Array.IndexOf(args, "--only") is > 0 and var at ? args[at + 1] : "";
List<string> list = new();
Stopwatch clock = Stopwatch.StartNew();
// Music takes longest, so it starts first.
IOrderedEnumerable<string> files = Directory.EnumerateFiles(args[0], "*.*", SearchOption.AllDirectories)
    .Where(path => Path.GetExtension(path) is ".sound" or ".music")
    .Where(path => Path.GetFileName(Path.GetDirectoryName(path)) != Score.Instruments && path.Contains(only))
    .OrderBy(path => path.EndsWith(".music") ? 0 : 1);

try
{
    // Without buffering, files are handed out one by one, which keeps the music in front.
    Parallel.ForEach(Partitioner.Create(files, EnumerablePartitionerOptions.NoBuffering), Render);
}
catch (AggregateException faults)
{
    foreach (Exception fault in faults.Flatten().InnerExceptions)
        Console.Error.WriteLine(fault.Message);
    return 1;
}

// Threads finish in any order; sorting makes the output steady.
list.Sort(StringComparer.Ordinal);
list.ForEach(Console.WriteLine);
Console.WriteLine($"{list.Count} clips in {clock.Elapsed.TotalSeconds:0.0} s");
return 0;

void Render(string path)
{
    Recipe recipe = Recipe.Load(path);
    bool music = path.EndsWith(".music");
    foreach ((string? name, float[][]? sound) in music ? Clips.Music(recipe) : Clips.Sounds(recipe))
    {
        string clip = Path.Combine(Path.GetDirectoryName(path)!, name + ".ogg");
        OggFile.Write(clip, sound, quality: music ? 2 : 5);
        // List cannot take additions from several threads at once.
        lock (list)
            list.Add(args.Contains("--list") ? $"{Path.GetRelativePath(args[0], clip),-46}{Clips.Describe(sound)}" : clip);
    }
}
