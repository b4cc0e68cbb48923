namespace Vornak.Online;

/// <summary>Finds words for a death: by chance one of the lines that suit its cause.</summary>
public static class KillMessageService
{
    const string Player = "%player%", Killer = "%killer%", Weapon = "%weapon%", Plain = $"{Player} died.";

    /// <summary>By cause.</summary>
    static readonly Dictionary<string, string[]> messages = Load();

    static Dictionary<string, string[]> Load()
    {
        Dictionary<string, string[]> read = [];
        if (EmbeddedResources.Read("VornakMultiplayer.killmessages.json") is not { } file) return read;
        IDictionary<string, object?> all = DirectoryJson.Members(System.Text.Encoding.UTF8.GetString(file));
        foreach (IDictionary<string, object?> category in ((List<object?>)all["categories"]!).Cast<IDictionary<string, object?>>())
            read[(string)category["name"]!] = [.. ((List<object?>)category["messages"]!).Cast<string>()];
        return read;
    }

    /// <summary>
    /// With colours. What is not known is empty, and lines that would need it are not chosen, nor those that long names make too long for one
    /// line of the chat: the rest would read as the player's own words.
    /// </summary>
    public static string Create(PlayerDeathCause cause, string player, string killer, string weapon)
    {
        string[] fitting = [.. messages.GetValueOrDefault(Category(cause, killer.Length > 0), [])
            .Where(line => (killer.Length > 0 || !line.Contains(Killer)) && (weapon.Length > 0 || !line.Contains(Weapon)))
            .Select(Fill).Where(static line => SystemChat.FormatColored(line).Count() == 1)];
        return fitting.Length > 0 ? Chance.Of(fitting) : Fill(Plain);

        string Fill(string line) => $"<color=#9F0928>{line.Replace(Player, Name(player)).Replace(Killer, Name(killer)).Replace(Weapon, Name(weapon))}</color>";
    }

    /// <summary>Whether a line can be that of this player's death. None leads anywhere.</summary>
    public static bool IsAbout(string player, string line) => line.Contains(Name(player)) && !line.Contains("://");

    static string Name(string name) => $"<color=#218C83>{SystemChat.EscapeRichText(name)}</color>";

    static string Category(PlayerDeathCause cause, bool hasKiller) => cause switch
    {
        PlayerDeathCause.Fire => "fire",
        PlayerDeathCause.Drowning or PlayerDeathCause.Suffocation => "drowning",
        PlayerDeathCause.Fall => "fall",
        PlayerDeathCause.Saw => "saw",
        PlayerDeathCause.Acid => "acid",
        PlayerDeathCause.SelfKill => "self_kill",
        PlayerDeathCause.Explosion => hasKiller ? "player_explosion" : "explosion",
        PlayerDeathCause.HotPlate => "hot_plate",
        PlayerDeathCause.Observer => "observer",
        PlayerDeathCause.Incinerator => "incinerator",
        PlayerDeathCause.Telekinesis => "telekinesis",
        PlayerDeathCause.EatenByDune => "eaten_by_dune",
        _ => hasKiller ? "player_kill" : ""
    };
}
