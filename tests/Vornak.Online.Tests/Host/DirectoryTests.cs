/*
 * Checks how text from players and from lobby directories is turned into values: server addresses,
 * the list of servers, failure messages and the list of lobbies. Each test calls static parsing
 * methods with literal text, so none needs a session or a network.
 */
using Vornak.Online;

namespace Vornak.Tests.Host;

public class DirectoryTests
{
    /// <summary>
    /// Without a scheme https is assumed, and the short form leaves it out but keeps http. Path,
    /// query and a default port are dropped, while 8443 stays. Other schemes and blank text fail
    /// and give an empty address.
    /// </summary>
    [Theory]
    [InlineData(" lobby.example ", "https://lobby.example", "lobby.example")]
    [InlineData("http://lobby.example:80/path?x#y", "http://lobby.example", "http://lobby.example")]
    [InlineData("https://lobby.example:8443/", "https://lobby.example:8443", "lobby.example:8443")]
    [InlineData("ftp://lobby.example", "", "")]
    [InlineData("  ", "", "")]
    public void An_address_is_kept_in_full_and_shown_short(string typed, string kept, string shown)
    {
        Assert.Equal(kept.Length > 0, VornakMultiplayerPlugin.TryNormalizeServerAddress(typed, out string normalized));
        Assert.Equal((kept, shown), (normalized, VornakMultiplayerPlugin.DisplayServerAddress(normalized)));
    }

    /// <summary>
    /// Addresses are trimmed and compared without regard to case, so A.EXAMPLE repeats the first.
    /// An empty address and an entry with its location first are skipped; a blank location gets a
    /// default text.
    /// </summary>
    [Fact]
    public void The_list_of_servers_names_each_once_and_skips_what_is_none() => Assert.Equal(
        [new("a.example", "Here \"and\" there"), new("b.example", "Unknown location")],
        VornakMultiplayerPlugin.ParseServerList("""
            [{ "address": " a.example", "location": "Here \"and\" there" }, {"address":"A.EXAMPLE","location":"x"}, {"address":"","location":"x"},
             {"location":"x","address":"c.example"}, {"address":"b.example",
              "location":" "}]
            """));

    /// <summary>
    /// The error field is used where the body is JSON. A brace within HTML does not count as such,
    /// so that failure stays whole.
    /// </summary>
    [Theory]
    [InlineData("Directory request failed (HTTP 403): {\"error\":\"Incorrect password.\"}", "Incorrect password.")]
    [InlineData("Directory request failed (HTTP 502): <html>{</html>", "Directory request failed (HTTP 502): <html>{</html>")]
    [InlineData(" ", "unknown error")]
    public void The_player_reads_the_reason_alone(string failure, string reason) => Assert.Equal(reason, DirectoryJson.GetDirectoryErrorMessage(failure));

    [Fact]
    public void Lobbies_are_listed_by_name_and_what_a_directory_leaves_out_has_its_default()
    {
        List<LobbyInfo> lobbies = DirectoryJson.ParseAndSortLobbies("""{"lobbies":[{"id":"2","name":"Zebra","HostP2P":true,"connectionMode":"auto","players":"3"},{"id":1,"name":"apple"},{"name":"no id"},7]}""");
        // Case does not matter in the order; by character codes Zebra would come first. The entry
        // without an id and the bare 7 are left out.
        Assert.Equal(["apple", "Zebra"], lobbies.Select(static l => l.name));
        Assert.Equal((true, false, false), (lobbies[0].allowSwap, lobbies[0].playerCollisions, lobbies[0].hostP2P));
        // The number of players was sent as text and HostP2P with other capitals, and both are
        // understood.
        Assert.Equal((3, true, ConnectionMode.Auto), (lobbies[1].players, lobbies[1].hostP2P, lobbies[1].connectionMode));
    }
}
