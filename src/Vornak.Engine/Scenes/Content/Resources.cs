using System.Runtime.CompilerServices;
using Vornak.Engine.Platform;

namespace Vornak.Engine.Scenes;

/// <summary>
/// Everything below the content folder, found by path: below the folder itself or below the folder of the asset's kind,
/// without extension and without regard to letter case. An asset is loaded when it is first asked for and then kept.
/// A missing one is null.
/// </summary>
public static class Resources
{
    static readonly Dictionary<Type, Kind> kinds = new()
    {
        [typeof(Template)] = new("templates/", ".json", static (path, file) => new Template(path, file)),
        [typeof(SceneFile)] = new("scenes/", ".json", static (path, file) => new SceneFile(Path.GetFileName(path), file)),
    };

    /// <summary>The nearest folder "content" at or above the program.</summary>
    public static string Folder { get; set; } = FindFolder();

    /// <summary>
    /// Makes the files with that extension loadable as T. <paramref name="home"/> is the folder that may be left out in
    /// paths. The loader gets the path below the content folder and the file; its failure is reported as a warning.
    /// </summary>
    public static void AddKind<T>(string home, string extension, Func<string, string, T?> load) where T : class =>
        kinds[typeof(T)] = new(home.ToLowerInvariant() + "/", extension, load);

    public static T? Load<T>(string? path) where T : class =>
        string.IsNullOrEmpty(path) ? null : (T?)KindOf<T>().Load(path);

    internal static bool IsKind(Type type) => KindOf(type) != null;
    internal static object? Load(Type type, string path) => path.Length == 0 ? null : KindOf(type)!.Load(path);

    /// <summary>The file of an asset, or null.</summary>
    internal static string? FileOf<T>(string path) where T : class => KindOf<T>().FileOf(path);

    public static bool Exists<T>(string path) where T : class => KindOf<T>().FullPath(path) != null;

    /// <summary>All of a kind below a folder, in ordinal order of their paths.</summary>
    public static IReadOnlyList<T> LoadAll<T>(string folder) where T : class
    {
        Kind kind = KindOf<T>();
        List<T> found = [];
        foreach (string path in kind.PathsBelow(folder))
            if (kind.Load(path) is T asset) found.Add(asset);
        return found;
    }

    /// <summary>Paths of all assets of a kind below a folder, without loading them.</summary>
    public static IReadOnlyList<string> PathsOf<T>(string folder = "") where T : class => KindOf<T>().PathsBelow(folder);

    /// <summary>Drops what was loaded, for tests and for content that changed on disk.</summary>
    public static void Forget()
    {
        foreach (Kind kind in kinds.Values) kind.Forget();
        Template.Unread.Clear();
        ContentNode.ForgetReports();
    }

    static Kind KindOf<T>() => KindOf(typeof(T)) ?? throw new InvalidOperationException($"{typeof(T).Name} is no kind of asset.");

    static Kind? KindOf(Type type)
    {
        // An asset type may add itself in its static constructor, which nobody has needed so far.
        if (!kinds.ContainsKey(type)) RuntimeHelpers.RunClassConstructor(type.TypeHandle);
        return kinds.GetValueOrDefault(type);
    }

    /// <summary>The full path of a file below the content folder without which there is no game. Fails with a plain sentence if it is missing.</summary>
    internal static string Needed(string file) =>
        Path.Combine(Folder, file) is var path && File.Exists(path) ? path : throw new FileNotFoundException($"The game cannot run without its file {path}.");

    static string FindFolder()
    {
        for (DirectoryInfo? d = new(AppContext.BaseDirectory); d != null; d = d.Parent)
        {
            string folder = Path.Combine(d.FullName, "content");
            if (Directory.Exists(folder)) return folder;
        }
        return Path.Combine(AppContext.BaseDirectory, "content");
    }

    sealed class Kind(string home, string extension, Func<string, string, object?> load)
    {
        readonly Dictionary<string, object?> loaded = new(StringComparer.OrdinalIgnoreCase);
        SortedDictionary<string, (string Path, string File)>? files;

        public void Forget() { loaded.Clear(); files = null; }

        public object? Load(string path)
        {
            if (loaded.TryGetValue(path, out object? asset)) return asset;
            if (FullPath(path) is not { } full) { loaded[path] = null; return null; }
            if (!loaded.TryGetValue(full, out asset))
            {
                try { asset = load(full, Files[full].File); }
                catch (Exception error) when (error is IOException or FormatException or InvalidDataException)
                {
                    Log.Warning(ContentNode.Describe(full + extension, error));
                }
                loaded[full] = asset;
            }
            loaded[path] = asset;
            return asset;
        }

        /// <summary>Spelled as on disk.</summary>
        public string? FullPath(string path) => Find(path).Path;
        public string? FileOf(string path) => Find(path).File;

        (string? Path, string? File) Find(string path) =>
            Files.TryGetValue(path, out (string, string) found) || Files.TryGetValue(home + path, out found) ? found : default;

        public List<string> PathsBelow(string folder)
        {
            List<string> found = [];
            string start = folder.Length == 0 || folder.EndsWith('/') ? folder : folder + "/";
            foreach ((string path, _) in Files.Values)
                if (start.Length > 0 && path.StartsWith(start, StringComparison.OrdinalIgnoreCase)
                    || path.StartsWith(home + start, StringComparison.OrdinalIgnoreCase)) found.Add(path);
            return found;
        }

        /// <summary>Path below the content folder to file, ordered alike on every machine.</summary>
        SortedDictionary<string, (string Path, string File)> Files
        {
            get
            {
                if (files != null) return files;
                files = new(StringComparer.OrdinalIgnoreCase);
                if (!Directory.Exists(Folder)) return files;
                foreach (string file in Directory.EnumerateFiles(Folder, "*" + extension, SearchOption.AllDirectories))
                {
                    string path = Path.GetRelativePath(Folder, file).Replace('\\', '/')[..^extension.Length];
                    files[path] = (path, file);
                }
                return files;
            }
        }
    }
}
