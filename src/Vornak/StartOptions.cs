/*
 * Holds the table of options, from which both the help text and the check of the arguments are
 * made. Complaint walks the arguments once, matches each word that starts with a dash against the
 * spellings of the table, and steps over the value of those that take one. It reads no values
 * itself.
 */
using Vornak.Online;

namespace Vornak;

/// <summary>What can be written behind the game's name. Capitals are written as one likes.</summary>
static class StartOptions
{
    /// <summary>
    /// A space in the name marks an option that takes a value, and Complaint relies on it: "--for
    /// SECONDS" takes the next word, "--help" does not.
    /// </summary>
    static readonly (string Name, string About)[] game =
    [
        ("--scene NAME", "Begins there, for example in arena. A wrong name lists all."),
        ("--level FILE", "Plays this level, from its JSON or its code."),
        ("--for SECONDS", "Ends the game after so long."),
        ("--no-window", "Plays without window and sound."),
        ("--help", "Lists all this.")
    ];

    static readonly (string Name, string About)[] lobby =
    [
        ("-headlessLobby", "Opens a lobby by itself, without window and sound. All that follows is for it."),
        ("-headlessMap FILE", "Its level, from its JSON or its code."),
        ("--master ADDRESS", "The server that lists it, such as http://127.0.0.1:8080."),
        ("--name NAME", "What it is called."),
        ("--host NAME", "What its host is called."),
        ("--operator NAME", "The player who decides without votes."),
        ("--brutal", "Brutal mode."),
        .. LobbySettingsSchema.CommandLineOptions
    ];

    public static string Usage => string.Join('\n', game.Concat(lobby).Select(static option => $"{option.Name,-40} {option.About}"));

    /// <summary>What is wrong with them; nothing when they can be understood.</summary>
    public static string? Complaint(string[] args)
    {
        for (int i = 0; i < args.Length; i++)
        {
            // Discord and desktops add words of their own.
            if (!args[i].StartsWith('-')) continue;
            // An option may be listed as "--[no-]word", so every name is compared in its
            // spellings, without regard to capitals.
            string? option = game.Concat(lobby).Select(static option => option.Name).FirstOrDefault(name => Spellings(name).Contains(args[i], StringComparer.OrdinalIgnoreCase));
            if (option == null) return $"No option \"{args[i]}\". There are: {string.Join(", ", game.Concat(lobby).Select(static option => option.Name))}";
            if (!option.Contains(' ')) continue;
            // The value is skipped unseen, so in "--for -5" the -5 is not taken for an unknown
            // option.
            i++;
            // Only the game's own options are refused here for lacking a value; a lobby option at
            // the end passes.
            if (i == args.Length && game.Any(own => own.Name == option)) return $"Something is missing: {option}";
        }
        return null;
    }

    static string[] Spellings(string name)
    {
        string word = name.Split(' ')[0];
        // "--[no-]word" gives "--word" and "--no-word"; a name without the mark gives the same
        // word twice.
        return [word.Replace("[no-]", ""), word.Replace("[no-]", "no-")];
    }
}
