namespace Vornak.Online;

/// <summary>Where online play keeps its files, below the player's own folder. Made when they are asked for.</summary>
public static class Paths
{
    public static string GameRootPath => Files.Data;
    public static string HostRootPath => Folder(GameRootPath, "PluginHost");
    public static string ConfigPath => Folder(HostRootPath, "config");
    public static string PluginPath => Folder(HostRootPath, "plugins");

    static string Folder(string parent, string name) => Directory.CreateDirectory(Path.Combine(parent, name)).FullName;
}
