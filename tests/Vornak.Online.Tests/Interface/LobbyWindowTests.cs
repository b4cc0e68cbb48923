/*
 * Plays the lobby window by mouse and keys against an HTTP server run by the test itself, with
 * Others speaking for the rest of the lobby. Serve answers on a background task from the fields
 * listed and welcome, which a test fills before the window asks. Open adds the plugin, loads the
 * menu and clicks MULTIPLAYER; the tests then click on texts they find and use Until to run frames
 * until an answer has arrived. Session, language and Files.Data are static, so Dispose sets them
 * back.
 */
using System.Net;
using System.Text;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Mobile;
using Vornak.Net;
using Vornak.Online;
using Vornak.Tests.Session;

namespace Vornak.Tests.Interface;

/// <summary>The lobby window over the main menu, by mouse and keys. The test is the lobby server, and the others in the lobby.</summary>
public sealed class LobbyWindowTests : IDisposable
{
    const ushort Host = 1, Guest = 2;

    static readonly string lobby = new('l', 32), key = new('k', 32);

    readonly string data = Files.Data, folder = Directory.CreateTempSubdirectory("vornak-lobby").FullName;
    readonly HttpListener directory = new();
    readonly string address;
    Others? others;

    /// <summary>What the server lists, and its answer to whoever wants to come in.</summary>
    string listed = "[]";
    (int Status, string Text) welcome;

    public LobbyWindowTests()
    {
        Files.Data = folder;
        // Port 0 lets the system pick a free port. The block ends this listener before the HTTP
        // server takes the port over.
        using (System.Net.Sockets.TcpListener free = new(IPAddress.Loopback, 0))
        {
            free.Start();
            address = $"http://127.0.0.1:{((IPEndPoint)free.LocalEndpoint).Port}";
        }
        directory.Prefixes.Add(address + "/");
        directory.Start();
        // Runs beside the test, whose own thread is busy with frames and would otherwise wait for
        // an answer that nobody gives.
        Task.Run(Serve);
    }

    /// <summary>
    /// Ends the session before its connection. Closing the server also ends the wait in
    /// GetContextAsync and with it Serve.
    /// </summary>
    public void Dispose()
    {
        MultiplayerSession.Shutdown();
        others?.Dispose();
        directory.Close();
        VornakLocalizationRuntime.SetLanguage("en");
        Files.Data = data;
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>
    /// Takes one request after the other and reads the two fields anew for each, so a test can
    /// change an answer between requests.
    /// </summary>
    async Task Serve()
    {
        while (directory.IsListening)
        {
            HttpListenerContext context = await directory.GetContextAsync();
            // A path that ends in "/join" gets welcome, others below "/v1/" get listed, and the
            // rest get 404. Creating a lobby falls under the second case, so the test for it puts
            // the new lobby's data into listed.
            string asked = context.Request.RawUrl!;
            (int status, string text) = asked.EndsWith("/join", StringComparison.Ordinal) ? welcome : asked.StartsWith("/v1/", StringComparison.Ordinal) ? (200, listed) : (404, "");
            context.Response.StatusCode = status;
            // Whoever has read enough hangs up.
            try { context.Response.Close(Encoding.UTF8.GetBytes(text), willBlock: true); }
            catch (HttpListenerException) { }
        }
    }

    /// <summary>
    /// Builds the JSON list with the position as id. Names go in unescaped, so a backslash and an n
    /// in a name reach the window as a line break, while a quotation mark would break the JSON.
    /// </summary>
    static string Listing(params IEnumerable<string> names) =>
        $"[{string.Join(',', names.Select(static (name, i) => $$"""{"id":"{{i}}","name":"{{name}}","hostName":"{{name}}","map":"LevelSelect","players":1,"maxPlayers":8}"""))}]";

    static void Run(float seconds) => Played.Run(seconds);

    /// <summary>
    /// Looks before it runs a frame, so a condition that already holds costs nothing. The sleep
    /// gives server and connection real time to answer, and after 20,000 frames the test fails
    /// instead of hanging.
    /// </summary>
    static void Until(Func<bool> isSo)
    {
        for (int i = 0; !isSo(); i++)
        {
            Assert.True(i < 20_000, "Nothing came.");
            Loop.RunFrame(0.01f);
            Thread.Sleep(1);
        }
    }

    /// <summary>
    /// Keep lets the plugin outlive the change of scene. The menu gets a moment to appear before
    /// its button is clicked.
    /// </summary>
    static VornakMultiplayerPlugin Open()
    {
        SceneObject owner = new("Plugin");
        owner.Keep();
        VornakMultiplayerPlugin plugin = owner.Add<VornakMultiplayerPlugin>();
        SceneList.Load("LevelSelect");
        Run(0.2f);
        Click("MULTIPLAYER");
        return plugin;
    }

    static SceneObject Window => SceneList.Kept.Roots.Single(static root => root.Name == "Multiplayer Lobby");

    /// <summary>
    /// Within this class the name hides the engine's Find, which is why that one is written out in
    /// full. Gives null if no label has exactly this text, so tests also use it to prove that
    /// something is gone.
    /// </summary>
    static Label? Find(string text) => Vornak.Engine.Scenes.Find.All<Label>().FirstOrDefault(label => label.Text == text);

    static void Click(string text) => Click(Find(text)!);

    /// <summary>
    /// Clicks at the place of the thing, so whatever lies over it there gets the click.
    /// </summary>
    static void Click(Component thing)
    {
        ScriptedInput.Click(thing.Transform.Position);
        Run(0.1f);
    }

    /// <summary>
    /// Other buttons are named "connect" too; only those within a RowsInView belong to the lobby
    /// list. Found anew at each use, since its rows come and go.
    /// </summary>
    static Button JoinButton => Vornak.Engine.Scenes.Find.All<Button>().First(static button => button.Owner.Name == "connect" && button.GetInParents<RowsInView>() != null);

    [Fact]
    public void Four_clicks_lead_into_the_lobby_of_whoever_has_sent_his_address()
    {
        others = new(Guest);
        listed = Listing("Den");
        welcome = (200, $$"""{"id":"{{lobby}}","relayKey":"{{key}}","relayAddress":"{{others.Address}}","peerId":2,"hostPeerId":1,"maxPlayers":8,"connectionMode":"Relay"}""");
        VornakMultiplayerPlugin plugin = Open();
        // The address stands in the middle of a sentence. The comparison at the end shows that
        // only the address was taken from it.
        Clipboard.Text = $"come and play: {address} !";
        Click("PASTE");
        Until(static () => Find("Den") != null);
        Click(JoinButton);
        Until(static () => MultiplayerSession.IsActive);
        // The host accepts only after the guest's session has begun, so there is somebody to hear
        // it.
        others.Send(Host, new AcceptedPacket("Ann"));
        Until(static () => Find("[HOST] Ann") != null);
        Assert.Equal((true, false), (Find("LEAVE") != null, Find("CREATE LOBBY") != null));
        Click("LEAVE");
        // Leaving ends the session and brings back the button for a new lobby, but the pasted
        // server stays chosen.
        Assert.Equal((false, true, address), (MultiplayerSession.IsActive, Find("CREATE LOBBY") != null, plugin.lobbyServerAddress));
    }

    /// <summary>
    /// The server's own words must reach the player whatever the status is, so the same status
    /// comes with different reasons.
    /// </summary>
    [Theory]
    [InlineData(409, "This lobby is full.")]
    [InlineData(409, "This lobby plays version 0.5.2.")]
    [InlineData(404, "This lobby is closed.")]
    public void Whoever_is_not_let_in_reads_why(int status, string reason)
    {
        listed = Listing("Den");
        welcome = (status, $$"""{"error":"{{reason}}"}""");
        Open().SelectLobbyServer(address);
        Until(static () => Find("Den") != null);
        // A click on the lobby's name joins just as its button does.
        Click("Den");
        Until(() => Find($"Could not join lobby: {reason}") != null);
        // After a refusal the button works again, so one can try once more.
        Assert.True(JoinButton.Interactive);
    }

    /// <summary>
    /// Finds the field by the text it holds at the moment and replaces that text.
    /// </summary>
    static void Write(string shown, string text)
    {
        Click(Vornak.Engine.Scenes.Find.All<InputField>().First(field => field.Text == shown));
        ScriptedInput.Type(text);
        Run(0.1f);
    }

    [Fact]
    public void A_lobby_opens_on_the_server_whose_address_was_just_written_and_the_others_hear_of_a_new_name()
    {
        others = new(Host);
        // The answer to creating a lobby: its id and the host's key, with the test's own
        // connection as relay.
        listed = $$"""{"id":"{{lobby}}","hostRelayKey":"{{key}}","relayAddress":"{{others.Address}}","hostPeerId":1}""";
        VornakMultiplayerPlugin plugin = Open();
        Write(plugin.lobbyServerAddress, address["http://".Length..]);
        Click("CREATE LOBBY");
        Until(static () => MultiplayerSession.IsHosting);
        Assert.Equal(address, plugin.lobbyServerAddress);
        // There it stays, and the window says so.
        Write(address, "elsewhere.example");
        ScriptedInput.Tap(Key.Return);
        Run(0.1f);
        // While the lobby is open, what was typed is dropped and the old address holds.
        Assert.Equal(address, plugin.lobbyServerAddress);

        others.Tell(Guest, new HelloPacket("Ben"));
        Write(plugin.playerName, "Ann");
        ScriptedInput.Tap(Key.Return);
        Until(static () => Find("[HOST] Ann") != null);
        string told;
        // Packets with the earlier name may come first, so it reads on until one bears the new
        // name.
        do
        {
            PacketReader identity = others.Expect(PacketType.Identity).Fields;
            told = IdentityPacket.Read(ref identity).Name;
        }
        while (told != "Ann");

        // Whoever takes another's name is still banned under his own.
        others.Tell(Guest, new IdentityPacket("Ann", ""));
        // The guest came in as "Ben" and now calls himself "Ann". PlayerName follows the change,
        // FirstPlayerName keeps the name he came with.
        Assert.Equal(("Ann", "Ben"), (MultiplayerSession.PlayerName(Guest), MultiplayerSession.FirstPlayerName(Guest)));
    }

    [Fact]
    public void Nobody_changes_his_server_without_being_asked()
    {
        VornakMultiplayerPlugin plugin = Open();
        string before = plugin.lobbyServerAddress;
        // The first refresh has to be over, or its result would replace the list that is put in by
        // hand next.
        Until(() => plugin.status != "Refreshing lobbies...");
        // This lobby lies on a server other than the chosen one, which is what makes the window
        // ask.
        plugin.lobbies = [new() { id = "1", name = "Den", server = address, maxPlayers = 8 }];
        welcome = (409, """{"error":"This lobby is full."}""");
        Run(0.1f);
        Click(JoinButton);
        Click("No...");
        // With "No..." the old server stays. With "Yes" the server is changed first and then
        // asked, and its refusal shows that the request reached it.
        Assert.Equal(before, plugin.lobbyServerAddress);
        Click(JoinButton);
        Click("Yes");
        Until(static () => Find("Could not join lobby: This lobby is full.") != null);
        Assert.Equal(address, plugin.lobbyServerAddress);
    }

    /// <summary>
    /// Of 8 places 7 may be taken. A "v" or space before the version makes no difference, and a
    /// lobby that names none is let through; another version or a full lobby closes the way.
    /// </summary>
    [Theory]
    [InlineData(VornakMultiplayerPlugin.PluginVersion, 1, true)]
    [InlineData($" v{VornakMultiplayerPlugin.PluginVersion}", 7, true)]
    [InlineData("", 1, true)]
    [InlineData(VornakMultiplayerPlugin.PluginVersion, 8, false)]
    [InlineData("0.5.2", 1, false)]
    public void Only_a_lobby_of_the_same_version_with_room_lets_one_in(string version, int players, bool isOpen)
    {
        // Rewrites the JSON from Listing, which has one player and no version.
        listed = Listing("Den").Replace("\"players\":1", $"\"players\":{players},\"modVersion\":\"{version}\"");
        Open().SelectLobbyServer(address);
        Until(static () => Find("Den") != null);
        Assert.Equal(isOpen, Vornak.Engine.Scenes.Find.All<Button>().Any(static button => button.Interactive && button.GetInParents<RowsInView>() != null));
        // Only a version that differs is shown in the list, so the player sees why he can't join.
        Assert.Equal(version == "0.5.2", Find("0.5.2") != null);
    }

    [Fact]
    public void The_pause_menu_leads_to_the_window()
    {
        VornakMultiplayerPlugin plugin = Open();
        Played.BeginOnFloor();
        // Below zero, so the wait between two pauses doesn't hold back the call that follows.
        GameManager.main!.pauseCooldown = -1;
        GameManager.main.Pause();
        Run(0.1f);
        Click("MULTIPLAYER");
        // Opening the window from the pause menu also ends the pause.
        Assert.Equal((true, false), (plugin.visible, GameManager.main.paused));
        ScriptedInput.Tap(Key.Escape);
        Run(0.1f);
        // The same press of Escape that closes the window must not pause the game again.
        Assert.Equal((false, false), (plugin.visible, GameManager.main.paused));
    }

    [Fact]
    public void A_wrong_password_is_asked_for_again_and_Escape_closes_one_window_after_the_other()
    {
        // Slips the password mark into the JSON before the players.
        listed = Listing("Den").Replace("\"players\"", "\"hasPassword\":true,\"players\"");
        welcome = (403, """{"error":"Incorrect password."}""");
        VornakMultiplayerPlugin plugin = Open();
        plugin.SelectLobbyServer(address);
        Until(static () => Find("Den") != null);
        Click(JoinButton);
        Assert.NotNull(Find("Enter the password to join this lobby."));
        // Typed without a click, so the password field has the focus when the question opens.
        ScriptedInput.Type("guess");
        Run(0.1f);
        ScriptedInput.Tap(Key.Return);
        // The refusal brings the question back with the server's reason in it.
        Until(static () => Find("Incorrect password.") != null);
        ScriptedInput.Tap(Key.Escape);
        Run(0.1f);
        // The first Escape closes only the question; the lobby window needs a second one.
        Assert.Equal((null, true), (Find("Incorrect password."), plugin.visible));
        ScriptedInput.Tap(Key.Escape);
        Run(0.1f);
        Assert.False(plugin.visible);
    }

    /// <summary>
    /// The host counts as a player and has id 1. For 3 players, ids 2 and 3 say hello and two peers
    /// are awaited; for 1, nobody is. The field others is overwritten, so whoever calls this twice
    /// disposes the first one himself.
    /// </summary>
    void BeginAsHost(int players)
    {
        others = new(Host);
        LobbySettings rules = new() { ConnectionMode = ConnectionMode.Relay };
        MultiplayerSession.StartHost(lobby, key, others.Address, rules, rules.Parse(64), "Ann", Host);
        for (ushort id = 2; id <= players; id++) others.Send(id, new HelloPacket($"Player {id}"));
        Until(() => MultiplayerSession.PeerIds().Length == players - 1);
    }

    /// <summary>
    /// Pings change between the press and the release of the mouse. If the list rebuilt or moved
    /// its rows at that moment, the click would be lost or meet another player.
    /// </summary>
    [Fact]
    public void Every_click_on_Kick_counts_while_pings_change()
    {
        Open();
        BeginAsHost(64);
        Run(0.1f);
        for (ushort id = 2; id < 7; id++)
        {
            // The label's parent is the player's row, and the first button in it is Kick.
            Button kick = Find($"Player {id}")!.Transform.Parent!.Owner.GetAllInChildren<Button>()[0];
            ScriptedInput.Point(kick.Transform.Position);
            ScriptedInput.Hold(Key.Mouse0);
            // The higher the id, the further back the time in the answer, so the peers get pings
            // that differ from one another.
            foreach (ushort peer in MultiplayerSession.PeerIds()) others!.Send(peer, new PongPacket(Clock.Now - 100_000 * peer));
            Run(0.1f);
            ScriptedInput.Release(Key.Mouse0);
            Run(0.1f);
            Assert.False(MultiplayerSession.HasPeer(id));
        }
    }

    [Theory]
    [InlineData(false, "Host closed the lobby.")]
    [InlineData(true, "You were removed from the lobby.")]
    public void Whoever_has_lost_his_host_reads_why_in_the_menu(bool isKicked, string reason)
    {
        VornakMultiplayerPlugin plugin = Open();
        others = new(Guest);
        Assert.True(MultiplayerSession.Connect(others.Address, lobby, key, "Ben", Guest, Host, 8, ConnectionMode.Relay, out string error), error);
        others.Send(Host, new AcceptedPacket("Ann"));
        Until(static () => MultiplayerSession.IsConnected);
        // The guest has to be in a level with the window hidden, so that the way back to the menu
        // and the reopening can be seen.
        SceneLoader.Ensure().LoadScene("arena");
        Until(static () => SceneList.Current.Name == "arena" && !SceneLoader.main!.isLoading);
        Assert.False(plugin.visible);
        others.Send(Host, DisconnectPacket.ClientClosed());
        // Over a bad line the reason comes last.
        if (isKicked) others.Send(Host, DisconnectPacket.PeerLeft(Guest));
        // The scene's name alone is not enough, since the loader may still be at work when it
        // changes.
        Until(static () => SceneList.Current.Name == "LevelSelect" && !SceneLoader.main!.isLoading);
        Run(0.1f);
        Assert.Equal((true, true), (plugin.visible, Find(reason) != null));
    }

    [Fact]
    public void A_host_plays_the_level_that_somebody_wishes_or_declines()
    {
        VornakMultiplayerPlugin plugin = Open();
        // The window is closed, so the question has to show without it.
        plugin.visible = false;
        BeginAsHost(2);
        // A real level with nothing but a spawn point, since it is going to be loaded.
        string code = Vornak.Levels.Compression.Compress(new Vornak.Levels.Level { parts = [new(default, 0, "Building/PlayerSpawn")] }.Write());
        Wish();
        Click("DECLINE");
        // Declining starts no loading.
        Assert.False(SceneLoader.Ensure().isLoading);
        Wish();
        // He was shooting.
        Click("LOAD");
        // The click that came as soon as the question appeared has no effect, so LOAD is still
        // there. After a second of waiting the same click counts.
        Run(1);
        Assert.NotNull(Find("LOAD"));
        Click("LOAD");
        Until(static () => SceneList.Current.Name == "LevelLoader" && !SceneLoader.main!.isLoading);
        Run(0.1f);
        // An empty status means that loading left no complaint behind.
        Assert.Equal("", plugin.status);

        void Wish()
        {
            others!.Send(2, new CustomLevelSuggestionPacket(code, 513));
            Until(static () => Find("Player 2 suggests loading their map (513 KiB).") != null);
        }
    }

    [Fact]
    public void Who_never_stops_wishing_does_not_keep_the_host_from_his_lobby()
    {
        Open();
        BeginAsHost(2);
        Until(IsAsked);
        Click("DECLINE");
        // After a refusal the same player may not ask again for a while. Ten tries with 0.1
        // seconds each cover about the first second, and after that Until waits for the question
        // to return.
        for (int i = 0; i < 10; i++) Assert.False(IsAsked());
        Until(IsAsked);
        // Nobody is left to play with.
        MultiplayerSession.Shutdown();
        Run(0.1f);
        // An open question disappears with the session it belongs to.
        Assert.Null(Find("DECLINE"));

        // Sends one more wish, gives it 0.1 seconds and tells whether the question is on the
        // screen.
        bool IsAsked()
        {
            others!.Send(2, new CustomLevelSuggestionPacket("code", 1));
            Run(0.1f);
            return Find("DECLINE") != null;
        }
    }

    [Fact]
    public void Nobody_of_the_last_lobby_is_listed_in_the_next()
    {
        Open();
        BeginAsHost(3);
        Run(0.1f);
        // The host has a row of his own, so 3 players are 3 rows.
        Assert.Equal(3, Players());
        MultiplayerSession.Shutdown();
        // The next BeginAsHost puts a new object into the field, and Dispose would then no longer
        // reach this one.
        others!.Dispose();
        BeginAsHost(1);
        Run(0.1f);
        Assert.Equal(1, Players());

        static int Players() => Vornak.Engine.Scenes.Find.All<Image>().Count(static image => image.Owner.Name == "Lobby Player");
    }

    [Fact]
    public void What_is_said_can_be_read_below_the_window()
    {
        Open();
        BeginAsHost(2);
        others!.Send(2, new ChatPacket(1, false, "Are you there?"));
        Until(static () => Vornak.Engine.Scenes.Find.All<Label>().Any(static label => label.Text.EndsWith("Player 2: Are you there?", StringComparison.Ordinal)));
        Run(0.5f);
        Box line = Vornak.Engine.Scenes.Find.All<Label>().Single(static label => label.Text.EndsWith("Player 2: Are you there?", StringComparison.Ordinal)).Box;
        Box window = Window.Transform.Find("Lobby window/Panel")!.Owner.Get<Box>()!;
        // Area is measured in the label's own space; the matrix carries it into the window's,
        // where it can be compared with other boxes.
        Bounds said = line.Area.Transform(line.Transform.Matrix);
        // Y grows upwards: the line must not reach below the screen, and its top may pass the
        // panel's lower edge by 1 at most.
        Assert.InRange(said.Min.Y, 0, said.Max.Y);
        Assert.InRange(said.Max.Y, 0, window.Area.Transform(window.Transform.Matrix).Min.Y + 1);

        // Nor does it lie over the menu's buttons, once they show again.
        ScriptedInput.Tap(Key.Escape);
        Run(0.1f);
        Box quit = Find("QUIT")!.Box;
        said = line.Area.Transform(line.Transform.Matrix);
        // The menu's buttons stand on the left, so the line has to begin to the right of QUIT
        // while it still shows.
        Assert.True(line.Owner.IsActive && said.Min.X > quit.Area.Transform(quit.Transform.Matrix).Max.X, $"{said}");
    }

    /// <summary>
    /// Five sizes with two languages each make ten cases.
    /// </summary>
    public static TheoryData<int, int, string> Screens
    {
        get
        {
            TheoryData<int, int, string> screens = [];
            foreach ((int width, int height) in ((int, int)[])[(1280, 720), (1920, 1080), (2560, 1080), (1024, 768), (800, 450)])
                foreach (string language in (string[])["en", "ko"]) screens.Add(width, height, language);
            return screens;
        }
    }

    /// <summary>
    /// Goes from a wide window to a small one and back. RELAY SERVER stands for one column and
    /// LOBBY NAME for the other; the small window shows one at a time and the wide one both.
    /// </summary>
    [Fact]
    public void In_a_small_window_there_is_one_column_whose_letters_can_be_read_and_whose_buttons_a_finger_meets()
    {
        VornakMultiplayerPlugin plugin = Open();
        plugin.lobbyName = "Den";
        Assert.True(Shows("RELAY SERVER") && Shows("LOBBY NAME"));

        // What is open on the window stays until it is closed.
        Click("PRESETS");
        GameWindow.Size = new(800, 450);
        Settings.SetInt("vornak_force_mobile_ui", 1);
        Run(0.1f);
        // The change of layout must not close the dialog that was open before it.
        Assert.True(Shows("PRESET NAME"));
        ScriptedInput.Tap(Key.Escape);
        Run(0.1f);
        Assert.True(Shows("RELAY SERVER") && !Shows("LOBBY NAME"));
        AssertLarge();
        Click("NEW LOBBY");
        // The name of the lobby was set before the change, so "Den" shows that the new layout has
        // taken it over.
        Assert.True(!Shows("RELAY SERVER") && Shows("LOBBY NAME") && Shows("Den"));
        AssertLarge();
        // Opens the dialogs directly, inactive ones included, so that those no click has led to
        // are measured too.
        foreach (Dialog dialog in Window.GetAllInChildren<Dialog>(includeInactive: true))
        {
            dialog.Open();
            Run(0.04f);
            AssertLarge();
            dialog.Close();
        }

        Settings.SetInt("vornak_force_mobile_ui", 0);
        GameWindow.Size = new(1280, 720);
        Run(0.1f);
        Assert.True(Shows("RELAY SERVER") && Shows("LOBBY NAME"));

        static bool Shows(string text) => Find(text) != null;

        static void AssertLarge()
        {
            // Sizes in pixels of the window: letters of 11, and for a finger 8 percent of the
            // height, which is 0.08 * 450 = 36.
            const float letters = 11, finger = 0.08f * 450;
            foreach (Label label in Window.GetAllInChildren<Label>()) Assert.True(label.FontSize * label.Transform.WorldScale.Y >= letters, label.Text);
            foreach (Button button in Window.GetAllInChildren<Button>())
            {
                Graphic hit = button.Get<Graphic>()!;
                // Measures where a touch counts, not what is drawn. Negative margins widen that
                // area: a box of 30 with -5 above and below gives 40, before the scale is applied.
                float height = (hit.Box.Area.Size.Y - hit.HitMargins.Top - hit.HitMargins.Bottom) * hit.Transform.WorldScale.Y;
                Assert.True(height >= finger, $"{button.Owner.Name} of {button.GetInParents<Dialog>()?.Owner.Name}: {height}");
            }
        }
    }

    /// <summary>Whatever lobbies and players are called.</summary>
    [Theory]
    [MemberData(nameof(Screens))]
    public void All_texts_have_room(int width, int height, string language)
    {
        GameWindow.Size = new(width, height);
        VornakLocalizationRuntime.SetLanguage(language);
        // Names meant to burst the list: a markup tag, about a million wide letters, a hundred
        // Korean ones, a line break, and then 500 ordinary lobbies.
        listed = Listing(["<size=90>Den", new('W', 1 << 20), new('한', 100), "a\\nb", .. Enumerable.Range(0, 500).Select(static i => $"Lobby {i}")]);
        VornakMultiplayerPlugin plugin = Open();
        plugin.SelectLobbyServer(address);
        Until(static () => Find("<size=90>Den") != null);
        // The status changes when the refresh is done, and its text is among those checked next.
        Until(() => plugin.status.StartsWith("Found ", StringComparison.Ordinal));
        AssertReadable();
        BeginAsHost(3);
        // A player who is already in says hello again with the widest name, so the list of players
        // is tested with it too.
        others!.Send(2, new HelloPacket(new('W', 32)));
        others.Send(2, new CustomLevelSuggestionPacket("code", 5000));
        Run(1);
        AssertReadable();
        foreach (Dialog dialog in Window.GetAllInChildren<Dialog>(includeInactive: true))
        {
            dialog.Open();
            Run(0.04f);
            Assert.Empty(ShownTexts.FaultsIn(dialog.Owner));
            dialog.Close();
        }

        static void AssertReadable()
        {
            // A small window has them on two pages.
            foreach (string place in (string[])["NEW LOBBY", MultiplayerSession.IsActive ? "LOBBY PLAYERS" : "PUBLIC LOBBIES"])
            {
                // In a small window this click turns to the page. The second name depends on the
                // session, because players take the place of the public lobbies once one is
                // active.
                Click(place);
                Assert.Empty(ShownTexts.FaultsIn(Window.Transform.Find("Lobby window")!.Owner));
            }
        }
    }
}
