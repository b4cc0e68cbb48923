namespace Vornak.Online;

/// <summary>Files that nobody but the player may read.</summary>
static class OwnersFile
{
    public static void Write(string path, byte[] content)
    {
        // The rights hold from its first moment; those of a file that was there would stay as they were.
        File.Delete(path);
        FileStreamOptions options = new() { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using FileStream file = new(path, options);
        file.Write(content);
    }
}
