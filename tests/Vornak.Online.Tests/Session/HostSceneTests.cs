/*
 * Checks what guests are told while a hosted session loads scenes and custom levels. The
 * constructor makes a temporary folder of empty scenes, starts a host against Others and seats
 * player 2; the tests then drive the SceneLoader and read the packets that come out. Frame does
 * the part of the game loop, running the engine and then reporting the current scene to the
 * session. Session and resource folder are shared by the whole process, so Dispose must put them
 * back.
 */
using System.Text;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Net;
using Vornak.Online;

namespace Vornak.Tests.Session;

public sealed class HostSceneTests : IDisposable
{
    /// <summary>
    /// Field initializers run before the constructor's body, so this still catches the folder that
    /// Dispose has to restore.
    /// </summary>
    readonly string before = Resources.Folder, folder = Directory.CreateTempSubdirectory("vornak-scenes").FullName;
    readonly SceneLoader loader = SceneLoader.Ensure();
    readonly Others others = new(1);

    public HostSceneTests()
    {
        Directory.CreateDirectory(Path.Combine(folder, "scenes"));
        foreach (string scene in (string[])["Menu", "Arena", "LevelLoader"]) File.WriteAllText(Path.Combine(folder, "scenes", scene + ".json"), "{}");
        Resources.Folder = folder;
        Resources.Forget();
        LobbySettings settings = new();
        MultiplayerSession.StartHost(new('l', 32), new('k', 32), others.Address, settings, settings.Parse(8), "Ann", 1);
        others.Send(2, new HelloPacket("Cid"));
        others.Expect(PacketType.Accepted);
    }

    public void Dispose()
    {
        MultiplayerSession.Shutdown();
        others.Dispose();
        Resources.Folder = before;
        Resources.Forget();
        Directory.Delete(folder, recursive: true);
    }

    static void Frame()
    {
        Loop.RunFrame(0.02f);
        MultiplayerSession.NoteHostSceneHandle(SceneList.Current.Handle);
        MultiplayerSession.SetHostScene(SceneList.Current.Name);
    }

    /// <summary>
    /// A scene packet is text with one field a line: name, epoch, then optional marks.
    /// "Arena\n4\nR" reads here as "Arena 4 R".
    /// </summary>
    string Told() => others.Expect(PacketType.Scene).Fields.ReadRemainingUtf8().Replace('\n', ' ');

    /// <summary>Somebody asks in the middle of the load, somebody after it: what they hear, and everybody at the beginning.</summary>
    string TellsOf(Func<bool> begin)
    {
        Assert.True(begin());
        string told = Told();
        // A repeated greeting makes the host answer again, which shows what a newcomer hears while
        // the load is still running.
        others.Send(2, new HelloPacket("Cid"));
        string meanwhile = Told();
        Assert.Equal(told, meanwhile);
        while (loader.isLoading) Frame();
        Frame();
        MultiplayerSession.ResendHostScene();
        return $"{told}, {Told()}";
    }

    [Fact]
    public void A_scene_is_announced_when_its_load_begins_and_stays_announced()
    {
        Frame();
        // The frame above has used up epoch 1, and each load that begins adds one.
        Assert.Equal("Menu 2, Menu 2", TellsOf(() => loader.LoadScene("Menu")));
        Assert.Equal("Arena 3, Arena 3", TellsOf(() => loader.LoadScene("Arena")));
        // R tells those present to load the same scene again. It is gone once the load is over, so
        // a later telling does not ask for another reload.
        Assert.Equal("Arena 4 R, Arena 4", TellsOf(() => loader.LoadScene("Arena")));
        // Turns the R of the next reload into A, and of that one alone: epoch 7 below has R again.
        MultiplayerSession.MarkNextSceneReloadAutoRestart();
        Assert.Equal("Arena 5 A, Arena 5", TellsOf(() => loader.LoadScene("Arena")));
        // A scene that does not exist is refused and uses no epoch; the next load is 6.
        Assert.False(loader.LoadScene("Nowhere"));

        string hash = CustomLevelProgress.GetHash("code"), other = CustomLevelProgress.GetHash("other");
        // The code is trimmed before it is hashed and sent, so " code " has the hash of "code".
        Assert.Equal($"LevelLoader 6 H{hash}, LevelLoader 6 H{hash}", TellsOf(() => Start(" code ", "LevelLoader")));
        PacketReader level = others.Expect(PacketType.CustomLevel).Fields;
        Assert.Equal("code"u8, CustomLevelPacket.Read(ref level).Data);
        // A start that fails must leave the former level in force: the reload after it still
        // carries the hash of "code".
        Assert.Throws<InvalidOperationException>(() => Start("failed", "Nowhere"));
        Assert.Equal($"LevelLoader 7 R H{hash}, LevelLoader 7 H{hash}", TellsOf(() => loader.LoadScene("LevelLoader")));
        Assert.Equal($"LevelLoader 8 R H{other}, LevelLoader 8 H{other}", TellsOf(() => Start("other", "LevelLoader")));
        Assert.Equal("Menu 9, Menu 9", TellsOf(() => loader.LoadScene("Menu")));
        Assert.Equal(9, MultiplayerSession.SnapshotEpoch);

        bool Start(string code, string scene)
        {
            MultiplayerSession.StartHostCustomLevel("{}", code, () => loader.LoadScene(scene));
            return true;
        }
    }

    [Fact]
    public void A_lobby_that_begins_in_a_level_has_it_for_everybody()
    {
        // Here the level was opened without StartHostCustomLevel. The session has to compress the
        // text itself, and the hash is that of the compressed code, not of the JSON.
        loader.levelEditString = "{}";
        SceneList.Open("LevelLoader", static _ => { });
        Frame();
        PacketReader level = others.Expect(PacketType.CustomLevel).Fields;
        string code = Encoding.UTF8.GetString(CustomLevelPacket.Read(ref level).Data);
        Assert.Equal("{}", Compression.Decompress(code));
        Assert.Equal($"LevelLoader 1 H{CustomLevelProgress.GetHash(code)}", Told());
    }

    [Fact]
    public void A_level_is_as_hard_for_guests_as_for_the_host()
    {
        // Takes away the settings sent on joining, so that the next ones found are those caused by
        // the load.
        others.Expect(PacketType.Settings);
        // The difficulty is 1 just while the load begins and is 0 again before anything is sent.
        // The guests must get the value that the load began with.
        Settings.SetInt("difficulty", 1);
        try { Assert.True(loader.LoadScene("Arena")); }
        finally { Settings.SetInt("difficulty", 0); }
        while (MultiplayerSession.HasPendingReliablePacket(2, PacketType.Settings)) Thread.Yield();
        MultiplayerSession.SendDueSettings();
        PacketReader told = others.Expect(PacketType.Settings).Fields;
        Assert.True(SettingsPacket.Read(ref told).BrutalModeEnabled);
    }

    /// <summary>Another scene came before it: all go to where the host is.</summary>
    [Fact]
    public void A_load_that_leads_nowhere_is_taken_back()
    {
        loader.LoadScene("Menu");
        while (loader.isLoading) Frame();
        loader.LoadScene("Arena");
        // Opening Menu directly overtakes the load of Arena. The guests are called back under the
        // same epoch 2 that had announced Arena.
        SceneList.Open("Menu", static _ => { });
        for (int frame = 0; frame < 5; frame++) Frame();
        Assert.Equal(["Menu 1", "Arena 2", "Menu 2"], [Told(), Told(), Told()]);
    }
}
