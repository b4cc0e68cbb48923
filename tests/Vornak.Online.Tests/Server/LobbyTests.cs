/*
 * Checks the rules of admission, removal and silence that Lobby and LobbyTable keep, without
 * sockets or a real clock: the tests hand in the time as plain seconds. Open makes a lobby with
 * four seats, one of them the host's, and Join asks for a seat from a chosen address. A refused
 * join throws a Refusal, whose message Refused gives back for comparison. Setting a member's
 * Address marks him as having really come, which decides how he is treated when room is short or
 * time runs out.
 */
using System.Net;
using Vornak.Server;

namespace Vornak.Tests.Server;

public class LobbyTests
{
    static readonly IPAddress Near = IPAddress.Loopback, Far = IPAddress.Parse("203.0.113.7"), Other = IPAddress.Parse("203.0.113.8");

    static readonly SocketAddress somewhere = new(System.Net.Sockets.AddressFamily.InterNetwork);

    static Lobby Open(ushort highestId = 64, string password = "") => new(new() { Name = "Den", ModVersion = "1", MaxPlayers = 4, Password = password }, Near, highestId, 0);

    static Member Join(Lobby lobby, string name = "Bob", IPAddress? from = null, double now = 0, string version = "1", string password = "") =>
        lobby.Admit(new(password, name, version), from ?? Near, now);

    static string Refused(Action join) => Assert.Throws<Refusal>(join).Message;

    [Fact]
    public void The_directory_alone_keeps_out_who_may_not_come_in()
    {
        Lobby lobby = Open(password: "sesame");
        // Differs from the password in one capital letter, so the comparison must heed case.
        Assert.StartsWith("Incorrect password.", Refused(() => Join(lobby, password: "Sesame")));
        Assert.Contains("version 1", Refused(() => Join(lobby, version: "2", password: "sesame")));
        // Three guests and the host make four. Same name and same address do not matter here, so
        // what refuses the next one is the number of seats.
        for (int i = 0; i < 3; i++) Join(lobby, password: "sesame");
        Assert.Equal("This lobby is full.", Refused(() => Join(lobby, password: "sesame")));
    }

    [Fact]
    public void A_member_who_floods_his_lobby_leaves_time_for_all_others()
    {
        Member flooder = Join(Open());
        // The argument 63 is charged per call: 100,000 calls within one second may pass 1,429 to
        // 1,587 times, which is 90,000 to 100,000 deliveries. MaySendTo changes its own count, so
        // the calls must run once each and in order of time.
        Assert.InRange(Enumerable.Range(0, 100_000).Count(n => flooder.MaySendTo(63, n / 100_000.0)) * 63, 90_000, 100_000);
        Assert.True(flooder.MaySendTo(63, 1.1));
    }

    [Fact]
    public void An_id_comes_back_last()
    {
        Lobby lobby = Open(highestId: 4);
        Assert.Equal([2, 3], [Join(lobby).Id, Join(lobby).Id]);
        lobby.RemoveByHost(2, 0);
        lobby.RemoveByHost(2, 0);
        lobby.RemoveByHost(Lobby.HostId, 0);
        // Id 4 was still unused when 2 was given back, so it goes first although 2 is lower.
        // Removing 2 twice and naming the host must not disturb that order.
        Assert.Equal([4, 2], [Join(lobby).Id, Join(lobby).Id]);
    }

    [Fact]
    public void A_ban_follows_the_address_on_one_machine_the_name_and_in_doubt_whom_the_host_removes()
    {
        Lobby lobby = Open();
        Member evil = Join(lobby, "Evil", Far);
        // One member bears the name, so the ban falls on his address for 60 seconds: another name
        // from Far is refused at 59 and let in at 61, while the name itself may enter from Other.
        Assert.Equal(evil, lobby.BanPlayer("Evil", 60, 0));
        Assert.StartsWith("You are banned", Refused(() => Join(lobby, "Good", Far, now: 59)));
        Join(lobby, "Evil", Other);
        Join(lobby, "Good", Far, now: 61);

        lobby = Open();
        Join(lobby, "Evil");
        Member second = Join(lobby, "Evil", Other);
        // Two bear the name, so nobody is chosen yet and null comes back. The removal by the host
        // then settles it: Other is shut out, and the namesake from Near may still join.
        Assert.Null(lobby.BanPlayer("Evil", 60, 0));
        lobby.RemoveByHost(second.Id, 0);
        Refused(() => Join(lobby, "Evil", Other));
        Join(lobby, "Evil");
    }

    [Fact]
    public void Whoever_falls_silent_makes_room_and_a_silent_host_ends_his_lobby()
    {
        LobbyTable table = new(ServerOptions.Read([]));
        Lobby lobby = table.Create(new() { ModVersion = "1", MaxPlayers = 4 }, Near, 0);
        Member unseen = Join(lobby), seen = Join(lobby);
        seen.Address = somewhere;
        // Moves the host's last sign of life to 30, from which the 35 seconds of silence below are
        // counted: he is kept at 64.9 and gone at 65.
        lobby.HearHost(30);
        table.Sweep(30);
        Assert.Equal((false, true), (unseen.IsPresent, seen.IsPresent));
        // He may still hear why.
        Assert.Contains(unseen, lobby.Members);
        // Sweep returns those whose leaving is complete, two seconds after they ceased to be
        // present, and not at the moment they are dropped.
        Assert.Equal([unseen], table.Sweep(32));

        table.Sweep(64.9);
        Assert.Equal(lobby, table.Find(lobby.Id));
        table.Sweep(65);
        Assert.Null(table.Find(lobby.Id));
        Assert.Contains(lobby.Host, table.Sweep(67));
    }

    [Fact]
    public void Strangers_who_never_come_keep_no_friend_out()
    {
        Lobby lobby = Open();
        for (int i = 0; i < 3; i++) Join(lobby, from: Far);
        // Far holds all three guest seats with members who have not come. Each friend displaces
        // one of them, but further joins from Far displace nobody.
        Member[] friends = [Join(lobby, from: Other), Join(lobby, from: Near)];
        for (int i = 0; i < 9; i++) Refused(() => Join(lobby, from: Far));
        Assert.All(friends, static f => Assert.True(f.IsPresent));

        // Those who have come stay, however many live in one house.
        lobby = Open();
        for (int i = 0; i < 3; i++) Join(lobby, from: Far).Address = somewhere;
        Assert.Equal("This lobby is full.", Refused(() => Join(lobby, from: Other)));
    }

    [Fact]
    public void Whoever_comes_again_after_his_game_has_died_finds_his_place_free()
    {
        Lobby lobby = Open();
        Member[] friends = [Join(lobby, "Bob"), Join(lobby, "Cid"), Join(lobby, "Dan")];
        // At 11 Cid has been silent for six seconds and the others for one. His old place is given
        // up when name and address both match; Bob is too fresh, and Far is the wrong address.
        foreach (Member friend in friends) (friend.Address, friend.LastHeard) = (somewhere, friend.Name == "Cid" ? 5 : 10);
        Refused(() => Join(lobby, "Bob", now: 11));
        Refused(() => Join(lobby, "Cid", from: Far, now: 11));
        Join(lobby, "Cid", now: 11);
        Assert.Equal([true, false, true], friends.Select(static f => f.IsPresent));
    }

    [Fact]
    public void Nobody_fills_a_lobby_with_players_whom_its_host_never_hears()
    {
        LobbyTable table = new(ServerOptions.Read([]));
        Lobby lobby = table.Create(new() { ModVersion = "1", MaxPlayers = 4 }, Near, 0);
        Member guest = Join(lobby), silent = Join(lobby, from: Far), second = Join(lobby, from: Far);
        foreach (Member member in (Member[])[guest, silent, second]) member.Address = somewhere;
        // The host's beat lists guest alone. A full lobby therefore gives up silent, the earlier
        // of the two unlisted members, and the sweep at 30 drops second though he was just heard.
        lobby.Beat(new(2, "", [guest.Id]));
        Join(lobby, from: Other);
        Assert.Equal((true, false, true), (guest.IsPresent, silent.IsPresent, second.IsPresent));
        foreach (Member member in lobby.Members) member.LastHeard = 30;
        lobby.HearHost(30);
        table.Sweep(30);
        Assert.Equal((true, false), (guest.IsPresent, second.IsPresent));
    }

    [Fact]
    public void A_password_can_not_be_found_by_trying()
    {
        Lobby lobby = Open(password: "0042");
        // Guesses 0100 to 1099 leave out the right one and fall within one second. Just 32 to 50
        // are judged at all; after that Far is refused even with the right password until its
        // allowance has recovered, while Other is unaffected.
        string[] answers = [.. Enumerable.Range(100, 1000).Select(n => Refused(() => Join(lobby, from: Far, password: $"{n:0000}", now: n / 1000.0)))];
        Assert.InRange(answers.Count(static a => a == "Incorrect password."), 32, 50);
        Refused(() => Join(lobby, from: Far, password: "0042", now: 50));
        Join(lobby, from: Other, password: "0042", now: 50);
        Join(lobby, from: Far, password: "0042", now: 70);
    }

    [Fact]
    public void One_address_can_not_flood_the_list_nor_a_dead_host_stay_in_it()
    {
        LobbyTable table = new(ServerOptions.Read([]));
        for (int i = 0; i < 100; i++)
            try { table.Create(new(), Far, 0); }
            catch (Refusal) { }
        // A lobby is not listed until its host has an Address, however many were created.
        Assert.Empty(table.Open(0));
        // None of the hundred creations from loopback may be refused, as nothing here catches a
        // Refusal.
        foreach (Lobby opened in (Lobby[])[table.Create(new(), Other, 0), .. Enumerable.Range(0, 100).Select(_ => table.Create(new(), Near, 0))]) opened.Host.Address = somewhere;
        Assert.Equal(101, table.Open(10).Count());
        Lobby alive = table.Open(10).First();
        alive.HearHost(10);
        // Hosts silent for 20 seconds are off the list before the table drops them; ten seconds
        // were still tolerated above.
        Assert.Equal([alive], table.Open(20));
        table.Sweep(35);
        table.Sweep(37);
        // Throws if the swept lobbies still counted against Far.
        table.Create(new(), Far, 37);
    }
}
