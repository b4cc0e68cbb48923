using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using Vornak.Net;
using Vornak.Server;

namespace Vornak.Bench;

/// <summary>How many datagrams the relay passes on when a full lobby sends all it can, all of it on this machine.</summary>
public static class RelayBench
{
    const int Players = 64, Senders = 4, Seconds = 3;

    /// <summary>Of a player who moves, shoots and is asked for his ping; about as long as a snapshot.</summary>
    const int DatagramsASecond = 40, Bytes = 500;

    public static void Run()
    {
        ServerOptions options = ServerOptions.Read(["--udp", "0"]);
        LobbyTable lobbies = new(options);
        using Relay relay = new(lobbies, options);
        Lobby lobby = lobbies.Create(new() { MaxPlayers = Players }, IPAddress.Loopback, Clock.Seconds);
        while (lobby.Members.Count < Players) lobby.Admit(new("", "Ben", ""), IPAddress.Loopback, Clock.Seconds);
        Socket[] players = [.. lobby.Members.Select(member => Enter(lobby, member, relay.Port))];

        double full = Measure(relay, players, DatagramsASecond), most = Measure(relay, players, int.MaxValue);
        int wanted = Players * (Players - 1) * DatagramsASecond;
        Table.Line($"{Players} players through the relay", $"{full / wanted:0%}", "100%");
        Table.Line("datagrams passed on in a second", $"{most:#,0}", $"{wanted:#,0}");
        foreach (Socket player in players) player.Dispose();
    }

    static Socket Enter(Lobby lobby, Member member, int port)
    {
        Socket socket = new(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp);
        socket.Connect(IPAddress.Loopback, port);
        socket.Send(UdpDatagram.Auth(lobby.Id, member.Key));
        socket.Receive(new byte[100]);
        return socket;
    }

    /// <summary>Datagrams in a second. Nobody reads them: what the relay can't do is lost before it.</summary>
    static double Measure(Relay relay, Socket[] players, int perSecond)
    {
        byte[] datagram = new byte[Bytes];
        UdpDatagram.Control(UdpDatagram.UdpData).CopyTo(datagram, 0);
        long start = Stopwatch.GetTimestamp();
        relay.TakeCounts();
        Thread[] senders = [.. players.Chunk(players.Length / Senders).Select(own => new Thread(() =>
        {
            for (long round = 0; Stopwatch.GetElapsedTime(start).TotalSeconds < Seconds; round++)
            {
                while (Stopwatch.GetElapsedTime(start).TotalSeconds < (double)round / perSecond) Thread.Sleep(1);
                foreach (Socket player in own) player.Send(datagram);
            }
        }))];
        foreach (Thread sender in senders) sender.Start();
        foreach (Thread sender in senders) sender.Join();
        return relay.TakeCounts().Datagrams / Stopwatch.GetElapsedTime(start).TotalSeconds;
    }
}
