namespace Vornak.Engine.Platform;

/// <summary>Where the game keeps what it writes.</summary>
public static class Files
{
    static string? data;

    /// <summary>The player's own folder for the game, made when it is first asked for. Tests choose another one.</summary>
    public static string Data
    {
        get => data ??= MakeFolder();
        set => data = Directory.CreateDirectory(value).FullName;
    }

    static string MakeFolder()
    {
        try
        {
            string home = Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create);
            return Directory.CreateDirectory(Path.Combine(home, "Vornak")).FullName;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"What the player does in this run cannot be kept: {error.Message}");
            return Directory.CreateTempSubdirectory("Vornak").FullName;
        }
    }

    /// <summary>Where <see cref="Replace"/> leaves what a file held before.</summary>
    public static string Previous(string file) => file + ".bak";

    /// <summary>Whatever happens meanwhile, the file or its <see cref="Previous"/> one is whole.</summary>
    public static void Replace(string file, string text)
    {
        string written = file + ".tmp";
        using (FileStream stream = File.Create(written))
        {
            stream.Write(System.Text.Encoding.UTF8.GetBytes(text));
            stream.Flush(flushToDisk: true);
        }
        if (File.Exists(file)) File.Move(file, Previous(file), overwrite: true);
        File.Move(written, file);
    }
}
