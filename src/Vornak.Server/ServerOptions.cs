/*
 * Keeps the settings of the server and turns words into them. Read takes the command line in
 * pairs, sets what is fixed at the start, and leaves every other word to Change, which the console
 * thread also calls while the server runs. Numbers go through Number, so a bad one ends in a
 * FormatException whose message the caller prints.
 */
using System.Globalization;

namespace Vornak.Server;

/// <summary>
/// What the server was told at its start or while it runs, word by word: "loss 10" for all players, "loss 3:10" for the one
/// with that id in his lobby.
/// </summary>
sealed class ServerOptions
{
    /// <summary>
    /// The defaults named here repeat the initial values below, and the five typed words are the
    /// cases of Change; they have to be kept in step.
    /// </summary>
    public const string Usage = """
        --http PORT       lobby directory (8080; 0 for any free one)
        --udp PORT        relay (27015; 0 for any free one)
        --plaza PORT      the plaza (19132, where players look for it; 0 for any free one)
        --address UDP     the relay's address that players get, as udp://HOST:PORT
        --files FOLDER    serves the files in it, such as servers.json and Levels.json
        --ids NUMBER      no player gets a higher id
        A proxy in front of the directory has to run on this machine and to tell X-Forwarded-For: bans and limits go by address.
        A bad line on purpose, for everybody or, as in 3:10, for one player id:
        --loss PERCENT    datagrams that get lost
        --twice PERCENT   datagrams that arrive twice
        --delay FROM-TO   milliseconds, drawn for each datagram
        --seed NUMBER     the same chances again
        The last five can be typed, without dashes, while it runs.
        """;

    public int HttpPort { get; private set; } = 8080;
    public int UdpPort { get; private set; } = 27015;
    public int PlazaPort { get; private set; } = 19132;
    public string? RelayAddress { get; private set; }
    public string? Files { get; private set; }
    public ushort HighestId { get; private set; } = 64;
    /// <summary>
    /// The relay takes this object once, when it is built, so later changes go into it and never
    /// replace it.
    /// </summary>
    public BadLine Line { get; } = new();

    /// <summary>Fails with a <see cref="FormatException"/> that says what is wrong.</summary>
    public static ServerOptions Read(string[] args)
    {
        ServerOptions options = new();
        for (int i = 0; i < args.Length; i += 2)
        {
            // A word without dashes becomes empty, matches no case and ends as a FormatException
            // in Change.
            string word = args[i].StartsWith("--", StringComparison.Ordinal) ? args[i][2..] : "";
            string value = i + 1 < args.Length ? args[i + 1] : "";
            switch (word)
            {
                case "http": options.HttpPort = Number(word, value, 0, 65535); break;
                case "udp": options.UdpPort = Number(word, value, 0, 65535); break;
                case "plaza": options.PlazaPort = Number(word, value, 0, 65535); break;
                case "address": options.RelayAddress = value; break;
                case "files": options.Files = Path.GetFullPath(value); break;
                default: options.Change(word, value); break;
            }
        }
        return options;
    }

    public void Change(string word, string value)
    {
        if (word == "ids")
        {
            // A lobby is handed this number when it is created, so a change counts for lobbies
            // opened later.
            HighestId = (ushort)Number(word, value, 2, 64);
            return;
        }
        if (word == "seed")
        {
            Line.Seed(Number(word, value, 0, int.MaxValue));
            return;
        }
        string[] parts = value.Split(':');
        // "3:10" gives player 3 and the value "10"; a plain "10" has one part and gives 0, which
        // stands for everybody.
        ushort player = parts.Length == 2 ? (ushort)Number(word, parts[0], 1, 64) : (ushort)0;
        string[] range = parts[^1].Split('-');
        switch (word)
        {
            case "loss": Line.Set(player, line => line with { Loss = Number(word, parts[^1], 0, 100) }); break;
            case "twice": Line.Set(player, line => line with { Twice = Number(word, parts[^1], 0, 100) }); break;
            case "delay":
                // The lower end becomes the least allowed upper end: "50-200" passes, "200-50" is
                // refused. A single "80" is both ends, a constant delay.
                int shortest = Number(word, range[0], 0, 60_000);
                Line.Set(player, line => line with { Shortest = shortest, Longest = Number(word, range[^1], shortest, 60_000) });
                break;
            default: throw new FormatException($"There is no option \"{word}\".");
        }
    }

    /// <summary>
    /// Takes digits only, without sign, blanks or separators, and both limits are allowed. Empty
    /// text and numbers too big for an int fail with the same message.
    /// </summary>
    static int Number(string word, string value, int least, int most) =>
        int.TryParse(value, NumberStyles.None, CultureInfo.InvariantCulture, out int number) && number >= least && number <= most
            ? number : throw new FormatException($"{word} takes a number from {least} to {most}.");
}
