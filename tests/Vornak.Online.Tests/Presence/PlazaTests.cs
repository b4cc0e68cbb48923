/*
 * Runs the plaza's client against a real server on this machine, with Visitor as another player's
 * program and PartnerServer as a server that can also talk nonsense. The constructor points the
 * static Hosts and Ports at the test's own server, and Dispose restores them. The game advances
 * only through Until and Played.Run, and a visitor or partner handles its messages only when
 * Listen is called. A test therefore acts on one side and keeps driving both until the other side
 * shows the result.
 */
using System.Numerics;
using LiteNetLib;
using Vornak.Body;
using Vornak.Editor;
using Vornak.Engine.Audio;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Menu;
using Vornak.Online;
using Vornak.Player;
using Vornak.Server;
using Vornak.Tests.Session;

namespace Vornak.Tests.Presence;

public sealed class PlazaTests : IDisposable
{
    readonly Func<string[]> usualHosts = QVPlazaLink.Hosts;
    readonly int[] usualPorts = QVPlazaLink.Ports;
    /// <summary>
    /// Port 0 lets the system pick a free one, which the constructor then reads from server.Port.
    /// The field can be replaced because one test stops this server and starts another at the same
    /// port.
    /// </summary>
    Plaza server = new(0);

    public PlazaTests() => (QVPlazaLink.Hosts, QVPlazaLink.Ports) = (static () => ["localhost"], [server.Port]);

    public void Dispose()
    {
        server.Dispose();
        (QVPlazaLink.Hosts, QVPlazaLink.Ports) = (usualHosts, usualPorts);
    }

    /// <summary>The others' programs take real time.</summary>
    static void Until(Func<bool> isSo, params Visitor[] visitors)
    {
        // Each round lets the visitors read, checks, and only then runs a frame. 5000 rounds make
        // 100 seconds of game time but may take little more than 5 real ones, so game time runs
        // far ahead of the network here.
        for (int i = 0; i < 5000; i++)
        {
            foreach (Visitor visitor in visitors) visitor.Listen();
            if (isSo()) return;
            Loop.RunFrame(0.02f);
            Thread.Sleep(1);
        }
        Assert.Fail($"It never came about. Status: {QVPlazaLink.Status}");
    }

    static void Enter()
    {
        // The plaza is entered from the menu's scene, and the method returns only when the status
        // shows the connected text, so callers may send at once.
        SceneList.Load("LevelSelect");
        Played.Run(0.1f);
        QVPlazaLink.Enter();
        Until(static () => QVPlazaLink.Status == "QV 광장 연결됨");
    }

    /// <summary>
    /// Looks through inactive things too, and throws if none has the name.
    /// </summary>
    static T Thing<T>(string name) where T : Component => Find.All<T>(includeInactive: true).First(thing => thing.Owner.Name == name);

    static void Click(Component thing)
    {
        Box box = thing.Get<Box>()!;
        // The centre of the box is turned into a world position, so the click lands wherever the
        // layout has put the thing. The short run afterwards lets the game handle it before the
        // next step.
        ScriptedInput.Click(box.Transform.PointToWorld(box.Area.Centre));
        Played.Run(0.1f);
    }


    /// <summary>
    /// Another player's figure is a root of the current scene with this prefix. Null means that
    /// nobody else is shown; with several figures it would be the first.
    /// </summary>
    static SceneObject? Puppet => SceneList.Current.Roots.FirstOrDefault(static root => root.Name.StartsWith("QVXCPuppet_", StringComparison.Ordinal));
    static string[] Names => [.. Find.All<PlainLabel>().Where(static label => label.Owner.Name == "Name").Select(static label => label.Text)];

    /// <summary>
    /// Joins the bounds of the active sprites into one. The fold has no starting value, so a figure
    /// without an active sprite throws.
    /// </summary>
    static Bounds Extent(SceneObject figure) => figure.GetAllInChildren<SpriteRenderer>().Where(static r => r.Active).Select(static r => r.Bounds)
        .Aggregate(static (all, one) => new(Vector2.Min(all.Min, one.Min), Vector2.Max(all.Max, one.Max)));

    /// <summary>
    /// A null stands for the machine's name, normalised the same way, which an empty entry falls
    /// back to. The game's tag and outer blanks are cut, and "n/a" or a bare tag gives "Player".
    /// Twenty digits are cut to 15, while other brackets and markup stay.
    /// </summary>
    [Theory]
    [InlineData("", null)]
    [InlineData("n/a", "Player")]
    [InlineData("[Vornak]  ", "Player")]
    [InlineData("[Vornak] Ann", "Ann")]
    [InlineData(" 안녕 [x] <b> ", "안녕 [x] <b>")]
    [InlineData("12345678901234567890", "123456789012345")]
    public void A_nickname_is_kept_short_and_without_the_name_of_the_game(string typed, string? kept) =>
        Assert.Equal(kept ?? QVPlazaNicknameDialog.Normalize(Environment.MachineName), QVPlazaNicknameDialog.Normalize(typed));

    [Fact]
    public void Clicks_and_a_name_lead_from_the_menu_into_the_plaza()
    {
        SceneList.Load("LevelSelect");
        Played.Run(1);
        MainMenuManager menu = Find.First<MainMenuManager>()!;
        menu.EnterLevelSelect();
        Played.Run(1);
        // Kept to prove further down that D, Space and Return, pressed while the dialog is open,
        // do not move the menu beneath it.
        int mission = menu.curIndex;
        Click(Thing<Button>("QV Plaza"));
        Assert.Empty(ShownTexts.FaultsIn(Thing<Image>("Shade").Owner));
        ScriptedInput.Type("wasd [한]");
        foreach (Key key in (Key[])[Key.D, Key.Space, Key.Return]) ScriptedInput.Tap(key);
        Played.Run(0.1f);
        ScriptedInput.Tap(Key.Escape);
        Played.Run(0.1f);
        // Escape closes the dialog without storing the typed name, and screen and mission are as
        // before.
        Assert.Equal((false, MainMenuManager.Missions, mission, ""), (QVPlazaNicknameDialog.IsOpen, menu.currentScreen, menu.curIndex, Settings.GetText("QVPlaza.Name")));

        Click(Thing<Button>("QV Plaza"));
        ScriptedInput.Type("wasd [한]");
        Played.Run(0.1f);
        // The text is a label inside the button, so the button is found by going up from it.
        Click(Find.All<PlainLabel>().First(static label => label.Text == "PLAY").GetInParents<Button>()!);
        Until(static () => QVPlazaLink.Status == "QV 광장 연결됨");
        Assert.Equal("[Vornak] wasd [한]", QVPlazaNicknameDialog.PlazaName());
        // Entering must not write a level into the setting where the editor keeps its own.
        Assert.Equal("", Settings.GetText("editorLevel"));
    }

    [Fact]
    public void Players_of_both_games_stand_beside_each_other_with_their_names()
    {
        Enter();
        Played.Run(1);
        using Visitor visitor = new(server.Port, "<b>손님</b> [x]");
        Until(() => visitor.Heard.Exists(static m => m[0] == 4), visitor);
        byte[] pose = visitor.Heard.Last(static m => m[0] == 4);
        // The name starts at byte 6 of a pose, and "[Vornak] " with its blank takes 9 bytes.
        Assert.Equal("[Vornak] ", System.Text.Encoding.UTF8.GetString(pose, 6, 9));

        visitor.Stand(1.2f, -3.5f);
        Until(static () => Puppet != null, visitor);
        // The markup is shown as typed, not obeyed.
        Assert.Equal(["[Y:X] <b>손님</b> [x]"], Names);
        BodyScript own = PlayerScript.player!.bodyScript;
        Bounds he = Extent(Puppet!), ground = Extent(own.limbs[0].Transform.Parent!.Owner);
        // The visitor says 1.2 and stands at 1 here, so positions are converted between the two
        // games. His feet must be level with the own body's and his height nearly equal.
        Assert.Equal(1, Puppet!.Transform.Position.X, 0.01f);
        Assert.Equal(ground.Min.Y, he.Min.Y, 0.1f);
        Assert.Equal(ground.Size.Y, he.Size.Y, 0.4f);

        // Whatever makes no sense costs its message.
        using (Complaints complaints = new(LogKind.Warning))
        {
            // Not a number, infinity, a size of zero, a pose of 4 bytes, one of 590 zeros, one
            // that announces 255 parts and ends there (position, angle and size fill the 20 bytes
            // before the count), and an unknown kind. None may log a warning or move the figure.
            visitor.Stand(float.NaN, 0);
            visitor.Stand(0, float.PositiveInfinity);
            visitor.Stand(0, 0, 0);
            visitor.Say(3, static (ref m) => m.WriteInt32(7));
            visitor.Say(3, static (ref m) => m.WriteBytes(new byte[590]));
            visitor.Say(3, static (ref m) => m.WriteBytes([.. new byte[20], 255]));
            visitor.Say(77, static (ref _) => { });
            Thread.Sleep(100);
            Played.Run(0.5f);
            Assert.Empty(complaints);
        }
        Assert.Equal(1, Puppet!.Transform.Position.X, 0.01f);
        // The visitor is still connected but sends no valid pose. After 11 more seconds of game
        // time he still counts, and 2 seconds later he is gone.
        Played.Run(11);
        Assert.Equal(1, QVPlazaLink.PlayerCount);
        Played.Run(2);
        Assert.Equal((0, null), (QVPlazaLink.PlayerCount, Puppet));

        // A new pose over the same line brings him back.
        visitor.Stand(0, -3.5f);
        Until(static () => Puppet != null, visitor);
        visitor.Dispose();
        Until(static () => Puppet == null);
    }

    [Fact]
    public void After_the_server_was_away_all_meet_again()
    {
        Enter();
        // Read before the server is disposed, as the client keeps asking at this port and the next
        // server has to open there.
        int port = server.Port;
        server.Dispose();
        Until(static () => QVPlazaLink.Status.StartsWith("QV 광장 서버에 연결 중…", StringComparison.Ordinal));
        server = new(port);
        Until(static () => QVPlazaLink.Status == "QV 광장 연결됨");
    }

    [Theory]
    [InlineData("menu")]
    [InlineData("editor key")]
    [InlineData("mission")]
    public void Every_way_out_ends_the_plaza(string way)
    {
        // One tile at (3, 4) serves as the player's own level. The editor must show exactly this
        // at the end, whichever way led out of the plaza.
        string own = Compression.Compress(new Level { parts = [new(new(3, 4), 0, "Building/WhiteTile") { size = new(2, 2) }] }.Write());
        Settings.SetText("editorLevel", own);
        Enter();
        using Visitor visitor = new(server.Port, "Guest");
        Until(() => visitor.Heard.Exists(static m => m[0] == 4), visitor);
        // Single throws unless exactly one source is playing this clip, so a doubled tune fails
        // here. The source is kept to see it fall silent later.
        AudioSource music = Find.All<AudioSource>().Single(static source => source.IsPlaying && source.Clip == Resources.Load<AudioClip>("Music/QVPlaza/Seven"));
        Assert.True(GameHooks.IsInPlaza.Call());
        if (way == "menu") GameManager.main.MainMenu();
        else if (way == "editor key") GameManager.main.BackToEditor();
        else SceneLoader.Ensure().LoadScene("arena");
        // Kind 5 reaches the visitor once the player has left, so the server has noticed it too
        // and not only the own game.
        Until(() => visitor.Heard.Exists(static m => m[0] == 5), visitor);
        Assert.Equal(way == "mission" ? "arena" : "LevelSelect", SceneList.Current.Name);
        Assert.False(GameHooks.IsInPlaza.Call() || music.IsPlaying);
        Played.Run(1);
        SceneLoader.Ensure().LoadScene("LevelEditor");
        Until(static () => SceneList.Current.Name == "LevelEditor");
        Assert.Equal([new Vector2(3, 4)], Level.Read(LevelEditor.main!.GetLevelCode(false)).parts.Select(static part => part.pos));
    }

    [Fact]
    public void Whoever_opens_a_lobby_leaves_the_plaza_and_cannot_go_back()
    {
        Enter();
        using Others others = new(1);
        LobbySettings rules = new() { ConnectionMode = ConnectionMode.Relay };
        MultiplayerSession.StartHost(new('l', 32), new('k', 32), others.Address, rules, rules.Parse(8), "Ann", 1);
        // The session is static, so it has to be shut down even if a check fails, or later tests
        // would run inside it.
        try
        {
            // Waits until no scene is loading. Otherwise the check below could not tell a load
            // begun by Enter from one that was still going on.
            Until(static () => SceneList.Current.Name == "LevelSelect" && SceneLoader.main is { isLoading: false });
            QVPlazaLink.Enter();
            Played.Run(0.1f);
            Assert.Equal((null, false), (MenuHooks.OpenNameDialog, SceneLoader.main!.isLoading));
        }
        finally { MultiplayerSession.Shutdown(); }
    }

    /// <summary>A server of the partner's game, which also says what ours never does.</summary>
    sealed class PartnerServer : IDisposable
    {
        readonly EventBasedNetListener listener = new();
        readonly NetManager manager;

        public int Port => manager.LocalPort;
        public int Hellos { get; private set; }

        public PartnerServer(int protocol)
        {
            manager = new(listener) { AutoRecycle = true };
            listener.ConnectionRequestEvent += static request => request.Accept();
            listener.NetworkReceiveEvent += (_, message, _, _) =>
            {
                // Only kind 1, the greeting, is counted and answered. The handler runs inside
                // PollEvents, so Hellos can change only during Listen.
                if (message.GetByte() != 1) return;
                Hellos++;
                Say([2, .. BitConverter.GetBytes(protocol), 5, 0, 0, 0, 0, 0, 0, 0, 2]);
            };
            manager.Start();
        }

        public void Listen() => manager.PollEvents();
        public void Say(params byte[] message) => manager.SendToAll(message, DeliveryMethod.ReliableOrdered);
        /// <summary>
        /// The length takes a single byte, so a text may have at most 255 characters. In ASCII each
        /// is one byte, which keeps the length true.
        /// </summary>
        public void Extend(string text) => Say([9, (byte)text.Length, .. System.Text.Encoding.ASCII.GetBytes(text)]);
        public void Dispose() => manager.Stop();
    }

    /// <summary>
    /// Until drives only visitors, so the partner is polled inside the condition, once in each
    /// round.
    /// </summary>
    static bool Hears(PartnerServer partner, Func<bool> isSo)
    {
        partner.Listen();
        return isSo();
    }

    [Fact]
    public void The_partners_world_is_left_to_its_own_players()
    {
        using PartnerServer partner = new(9000);
        QVPlazaLink.Ports = [partner.Port];
        QVPlazaLink.Enter();
        Until(() => Hears(partner, static () => QVPlazaLink.Status == "QV 광장 연결됨"));
        using Complaints complaints = new(LogKind.Warning);
        // Numbers without end, a text longer than its message, a pose cut off.
        foreach (byte[] damaged in (byte[][])[[], [4], [4, 9, 0, 0, 0, 1, 65, .. Enumerable.Repeat((byte)255, 60)], [8, 255, 255, 255, 255, 7], [9, 200, 1], [5, 1], [2]]) partner.Say(damaged);
        // With "x" where a number belongs, this pair must not cause a second greeting. The same
        // pair with 5 does so below, when Hellos goes from 1 to 2.
        partner.Extend("DAUTH|x");
        partner.Extend("DSJOIN|3");
        // Real time for the messages to arrive, then game time for the client to read them.
        Thread.Sleep(100);
        Played.Run(2);
        Assert.Equal((1, "QV 광장 연결됨", 0), (partner.Hellos, QVPlazaLink.Status, QVPlazaLink.PlayerCount));
        partner.Extend("DAUTH|5");
        partner.Extend("DSJOIN|3");
        Until(() => Hears(partner, () => partner.Hellos == 2));
        Assert.Empty(complaints);
    }

    [Fact]
    public void A_server_with_another_language_says_so_and_is_not_asked_again()
    {
        using PartnerServer partner = new(9001);
        QVPlazaLink.Ports = [partner.Port];
        QVPlazaLink.Enter();
        Until(() => Hears(partner, static () => QVPlazaLink.Status == "광장 프로토콜이 다릅니다"));
        // 100 rounds of 0.2 seconds give the client 20 seconds of game time, in which another
        // attempt would raise Hellos above 1.
        for (int i = 0; i < 100; i++)
        {
            partner.Listen();
            Played.Run(0.2f);
        }
        Assert.Equal((1, "광장 프로토콜이 다릅니다"), (partner.Hellos, QVPlazaLink.Status));
    }

    [Fact]
    public void Poses_make_no_garbage()
    {
        Enter();
        Played.Run(1);
        long before = 0;
        for (int i = 0; i < 40; i++)
        {
            // The first ones fill the pools of the line, which takes its time to send each.
            if (i == 20) before = GC.GetAllocatedBytesForCurrentThread();
            QVPlazaLink.Instance!.SendPose();
            Thread.Sleep(20);
        }
        // The counter covers this thread alone, from round 20 to 39. A single allocation in
        // SendPose makes the difference positive.
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    [Fact]
    public void The_manifest_knows_every_species_as_it_is()
    {
        QVXCManifest own = QVCrossplay.Manifest(QVCrossplay.GameVornak)!;
        // Templates with a blank in their name, or without a body, do not count as species.
        string[] species = [.. Resources.LoadAll<Template>("Enemies").Where(static t => !t.Name.Contains(' ') && t.GetInChildren<BodyScript>() != null).Select(static t => t.Name)];
        Assert.Equal(species.Order(), own.characters.Select(static c => c.key).Order());
        foreach (QVXCCharacter character in own.characters)
        {
            BodyScript body = Template.Named($"Enemies/{character.key}").GetInChildren<BodyScript>()!;
            (uint, string)[] drawn = body.Owner.GetAllInChildren<SpriteRenderer>(includeInactive: true)
                .Where(r => r.Sprite != null && QVCrossplay.PartPath(body.Transform, r.Transform).StartsWith("Limbs#", StringComparison.Ordinal))
                .Select(r => (QVCrossplay.HashOf(character.key, body.Transform, r.Transform), r.Sprite!.Name)).ToArray();
            // Species are sorted before they are compared, but parts are not: their order in the
            // manifest must be that of the sprites in the body.
            Assert.Equal(drawn, character.parts.Select(static part => (part.hash, part.sprite)));
            // Keeps two empty lists from passing as equal.
            Assert.InRange(drawn.Length, 10, 31);
        }
    }
}
