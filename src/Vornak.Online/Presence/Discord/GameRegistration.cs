using System.Diagnostics;
using System.Runtime.Versioning;
using Microsoft.Win32;

namespace DiscordIPC.Internal;

/// <summary>Makes the system start the game for addresses that begin with "discord-" and the game's number: so a friend who joins gets it running.</summary>
static class GameRegistration
{
    const int MillisecondsToRegister = 10_000;

    /// <summary>Takes its time.</summary>
    /// <param name="program">The full path of the game.</param>
    public static bool Register(long applicationId, string program)
    {
        if (OperatingSystem.IsWindows())
        {
            RegisterWindows(applicationId, program);
            return true;
        }
        return OperatingSystem.IsLinux() && RegisterLinux(applicationId, program);
    }

    /// <summary>Keys below those of the player, the names of their values (empty for a key's own), and what they are set to.</summary>
    internal static (string Key, string Name, string Value)[] RegistryValues(long id, string program)
    {
        string key = $@"Software\Classes\discord-{id}";
        return [(key, "", $"URL:Run game {id} protocol"), (key, "URL Protocol", ""), ($@"{key}\DefaultIcon", "", program), ($@"{key}\shell\open\command", "", $"\"{program}\"")];
    }

    [SupportedOSPlatform("windows")]
    static void RegisterWindows(long id, string program)
    {
        foreach ((string path, string name, string value) in RegistryValues(id, program))
        {
            using RegistryKey key = Registry.CurrentUser.CreateSubKey(path);
            key.SetValue(name, value);
        }
    }

    internal static bool RegisterLinux(long id, string program)
    {
        if (Environment.GetEnvironmentVariable("HOME") is not { Length: > 0 } home) return false;
        string scheme = $"discord-{id}", folder = Path.Combine(home, ".local", "share", "applications");
        Directory.CreateDirectory(folder);
        File.WriteAllText(Path.Combine(folder, $"{scheme}.desktop"), $"""
            [Desktop Entry]
            Name=Game {id}
            Exec="{program.Replace(@"\", @"\\").Replace("\"", "\\\"")}" %u
            Type=Application
            NoDisplay=true
            Categories=Discord;Games;
            MimeType=x-scheme-handler/{scheme};

            """);
        using Process? tool = Process.Start(new ProcessStartInfo("xdg-mime", ["default", $"{scheme}.desktop", $"x-scheme-handler/{scheme}"]) { RedirectStandardOutput = true, RedirectStandardError = true });
        return tool != null && tool.WaitForExit(MillisecondsToRegister) && tool.ExitCode == 0;
    }
}
