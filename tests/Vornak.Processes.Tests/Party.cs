using System.Diagnostics;
using System.Text.Json;
using System.Text.RegularExpressions;

namespace Vornak.Tests.Processes;

/// <summary>
/// A lobby server and games without windows, each a process of its own, as on the machines of several players. All of them end
/// with the test, whatever comes of it, and with the test run, however that ends.
/// </summary>
public sealed partial class Party : IDisposable
{
    readonly List<PartyProcess> processes = [];
    readonly string home = Directory.CreateTempSubdirectory("vornak-party").FullName;

    public PartyProcess Server { get; }
    public string DirectoryAddress { get; }

    /// <param name="line">What is wrong with it, in the server's own words.</param>
    public Party(string line = "")
    {
        // The system gives it ports that nobody has.
        Server = Start("server", "Vornak.Server", ["--http", "0", "--udp", "0", "--plaza", "0", .. line.Split(' ', StringSplitOptions.RemoveEmptyEntries)]);
        try
        {
            DirectoryAddress = Address().Match(Server.WaitForLine(Address())).Value;
            // On a busy machine its first answer takes longer than games wait for one.
            PlayersListed("");
        }
        catch
        {
            Dispose();
            throw;
        }
    }

    [GeneratedRegex("http://[0-9.:]+")]
    private static partial Regex Address();

    public Player Join(string name) => new(name, Start(name, "Vornak.Peer", [name, DirectoryAddress]));

    /// <summary>The program that players start.</summary>
    public PartyProcess StartGame(string name, params string[] arguments) => Start(name, "Vornak", arguments);

    PartyProcess Start(string name, string program, string[] arguments)
    {
        ProcessStartInfo start = new("dotnet", [Path.Combine(AppContext.BaseDirectory, $"{program}.dll"), .. arguments])
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            RedirectStandardError = true,
            Environment =
            {
                ["XDG_DATA_HOME"] = Path.Combine(home, name), ["XDG_RUNTIME_DIR"] = RuntimeFolder(name), ["DISPLAY"] = "",
                ["DOTNET_STARTUP_HOOKS"] = Path.Combine(AppContext.BaseDirectory, "Vornak.Peer.dll"), ["VORNAK_TEST_RUNNER"] = Environment.ProcessId.ToString()
            }
        };
        processes.Add(new(name, Process.Start(start)!));
        return processes[^1];
    }

    /// <summary>As the directory lists it; nothing when it does not.</summary>
    public int? PlayersListed(string lobby)
    {
        using HttpClient http = new();
        using JsonDocument list = JsonDocument.Parse(http.GetStringAsync($"{DirectoryAddress}/v1/lobbies").Result);
        foreach (JsonElement listed in list.RootElement.EnumerateArray())
            if (listed.GetProperty("name").GetString() == lobby) return listed.GetProperty("players").GetInt32();
        return null;
    }

    [GeneratedRegex(@"Forwarded \d+ datagrams, (\d+) bytes")]
    private static partial Regex Traffic();

    /// <summary>By the relay, since it began; it tells each second.</summary>
    public long BytesForwarded => Server.Lines.Sum(static l => Traffic().Match(l) is { Success: true } m ? long.Parse(m.Groups[1].Value) : 0);

    /// <summary>A file that one of the games keeps among its settings.</summary>
    public string FileOf(string player, string name) => Directory.GetFiles(Path.Combine(home, player), name, SearchOption.AllDirectories).Single();

    /// <summary>Where a game looks for the programs that run beside it.</summary>
    public string RuntimeFolder(string player) => Path.Combine(home, "run", player);

    public string NewFile(string content)
    {
        string file = Path.Combine(home, Path.GetRandomFileName());
        File.WriteAllText(file, content);
        return file;
    }

    const int LongestWait = 240;

    /// <summary>Asks again and again until everything is as it should be. Machines differ in speed, so the limit is generous.</summary>
    public void Until(string what, Func<bool> isSo)
    {
        Stopwatch waited = Stopwatch.StartNew();
        while (!isSo())
        {
            if (waited.Elapsed.TotalSeconds > LongestWait)
                throw new TimeoutException($"Not within {LongestWait} s: {what}\n{string.Join('\n', processes.Select(static p => p.Story))}");
            Thread.Sleep(100);
        }
    }

    public void Dispose()
    {
        foreach (PartyProcess process in processes) process.Dispose();
        Directory.Delete(home, recursive: true);
    }
}
