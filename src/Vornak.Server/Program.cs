/*
 * Runs the server process: reads the options, builds one lobby table, starts relay, directory and
 * plaza, then sweeps the table once a second until the directory begins to stop. The relay comes
 * before the directory, which is handed it. A background thread meanwhile changes the same options
 * object from typed lines. The process returns 1 for options it cannot read, and 0 after help or
 * an ordinary stop.
 */
using System.Globalization;
using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;
using Microsoft.AspNetCore.Hosting.Server;
using Microsoft.AspNetCore.Hosting.Server.Features;
using Vornak.Net;
using Vornak.Server;

if (args.Contains("--help"))
{
    Console.WriteLine(ServerOptions.Usage);
    return 0;
}
ServerOptions options;
try { options = ServerOptions.Read(args); }
catch (FormatException error)
{
    Console.Error.WriteLine($"{error.Message}\n\n{ServerOptions.Usage}");
    return 1;
}

LobbyTable lobbies = new(options);
using Relay relay = new(lobbies, options);
await using WebApplication directory = LobbyDirectory.Start(lobbies, relay, options);
// Asked of the running server, not of the options, because port 0 becomes a real port only at the
// start.
string address = directory.Services.GetRequiredService<IServer>().Features.Get<IServerAddressesFeature>()!.Addresses.First();
Console.WriteLine($"Lobby directory: http://127.0.0.1:{new Uri(address).Port}");
foreach (IPAddress own in OwnAddresses()) Console.WriteLine($"For friends in your network: http://{own}:{new Uri(address).Port}");
using Plaza? plaza = OpenPlaza();
Console.WriteLine($"Relay: {options.RelayAddress ?? $"udp://127.0.0.1:{relay.Port}"}");

using CancellationTokenSource ending = new();
// Cancels the wait for the next tick, whose exception ends the loop; then plaza, directory and
// relay are disposed in that order.
directory.Lifetime.ApplicationStopping.Register(ending.Cancel);
// In the background, since a blocked ReadLine would otherwise keep the process alive.
new Thread(ObeyTypedWords) { IsBackground = true }.Start();
using PeriodicTimer second = new(TimeSpan.FromSeconds(1));
try
{
    while (await second.WaitForNextTickAsync(ending.Token))
    {
        // The relay's threads handle datagrams under this lock too, so none comes between the
        // sweep and the forgetting.
        lock (lobbies.Sync) relay.Forget(lobbies.Sweep(Clock.Seconds));
        (long datagrams, long bytes, long lost) = relay.TakeCounts();
        if (datagrams + lost > 0) Console.WriteLine(string.Create(CultureInfo.InvariantCulture, $"Forwarded {datagrams} datagrams, {bytes} bytes; lost {lost}."));
    }
}
catch (OperationCanceledException) { }
return 0;

// Lobbies work without it.
Plaza? OpenPlaza()
{
    try
    {
        Plaza opened = new(options.PlazaPort);
        Console.WriteLine($"Plaza: udp port {opened.Port}");
        return opened;
    }
    catch (IOException error)
    {
        Console.Error.WriteLine($"There is no plaza: {error.Message}");
        return null;
    }
}

static IEnumerable<IPAddress> OwnAddresses() => NetworkInterface.GetAllNetworkInterfaces()
    .Where(static card => card.OperationalStatus == OperationalStatus.Up && card.NetworkInterfaceType != NetworkInterfaceType.Loopback)
    .SelectMany(static card => card.GetIPProperties().UnicastAddresses)
    .Select(static found => found.Address)
    .Where(static own => own.AddressFamily == AddressFamily.InterNetwork);

void ObeyTypedWords()
{
    while (Console.ReadLine() is { } typed)
    {
        string[] words = typed.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (words.Length == 0) continue;
        // A missing value becomes empty text, which Change refuses with a FormatException.
        try { options.Change(words[0], words.Length > 1 ? words[1] : ""); }
        catch (FormatException error) { Console.Error.WriteLine(error.Message); }
    }
}
