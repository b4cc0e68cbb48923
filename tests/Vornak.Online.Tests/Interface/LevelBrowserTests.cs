/*
 * Drives the level browser from the catalogue to playing, editing and deleting a level, against a
 * small web server on this machine. Each test puts its answers into "files", usually through
 * Share, and then calls Open, which points the plugin at the server and clicks its way to the
 * browser. The server answers on another thread, so tests wait with Until for what the screen
 * shows instead of counting frames. Levels and settings go to a temporary folder that Dispose
 * removes.
 */
using System.Buffers.Binary;
using System.IO.Compression;
using System.Net;
using System.Text;
using System.Text.Json;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Mobile;
using Vornak.Online;

namespace Vornak.Tests.Interface;

/// <summary>The level browser beside the lobby window, by mouse and keys. The test is the server that has the levels of others.</summary>
public sealed class LevelBrowserTests : IDisposable
{
    /// <summary>
    /// Field initialisers run before the constructor body, so this still holds the real folder,
    /// which Dispose gives back.
    /// </summary>
    readonly string data = Files.Data, folder = Directory.CreateTempSubdirectory("vornak-levels").FullName;
    readonly HttpListener server = new();
    readonly string address;

    /// <summary>What it answers, by path.</summary>
    readonly Dictionary<string, byte[]> files = [];

    public LevelBrowserTests()
    {
        Files.Data = folder;
        // Port 0 lets the system pick a free port. The listener is closed at the end of this
        // block, so that the server can take the port over.
        using (System.Net.Sockets.TcpListener free = new(IPAddress.Loopback, 0))
        {
            free.Start();
            // HttpListener accepts only prefixes that end in a slash.
            address = $"http://127.0.0.1:{((IPEndPoint)free.LocalEndpoint).Port}/";
        }
        server.Prefixes.Add(address);
        server.Start();
        // One request is answered after the other, until Dispose closes the server.
        Task.Run(async () =>
        {
            while (server.IsListening)
            {
                HttpListenerContext asked = await server.GetContextAsync();
                // Paths arrive escaped, with %20 for a space, but the keys are written plainly.
                // What is not among them gets a 404 with an empty body.
                bool isThere = files.TryGetValue(Uri.UnescapeDataString(asked.Request.Url!.AbsolutePath), out byte[]? file);
                asked.Response.StatusCode = isThere ? 200 : 404;
                // Whoever has read enough hangs up.
                try { asked.Response.Close(file ?? [], willBlock: true); }
                catch (HttpListenerException) { }
            }
        });
    }

    public void Dispose()
    {
        // The server stops first, and the data path leaves the folder before it is deleted.
        server.Close();
        VornakLocalizationRuntime.SetLanguage("en");
        Files.Data = data;
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>
    /// A level with a single part, whose text tells the tests later which level, or which version
    /// of it, has been loaded.
    /// </summary>
    static string CodeOf(string text) => Compression.Compress(new Level { parts = [new(default, 0, "Building/Text") { team = text }] }.Write());

    /// <summary>
    /// Replaces the whole catalogue. The name also serves as author, and Type as difficulty and
    /// date too, so a level of type "3" is dated later than one of type "1".
    /// </summary>
    void Share(params IEnumerable<(string Name, string Type, string Code)> levels) => files["/Levels.json"] = Encoding.UTF8.GetBytes(
        $"[{string.Join(',', levels.Select(static level => JsonSerializer.Serialize(new { name = level.Name, author = level.Name, code = level.Code, length = "short", difficulty = level.Type, type = level.Type, info = "", date = level.Type })))}]");

    static void Run(float seconds) => Played.Run(seconds);

    static void Until(Func<bool> isSo)
    {
        // Downloads take real time while frames take only game time, so each round also sleeps for
        // a millisecond. A wait gives up after 20,000 rounds, which is at least 20 real seconds.
        for (int i = 0; !isSo(); i++)
        {
            Assert.True(i < 20_000, "Nothing came.");
            Loop.RunFrame(0.01f);
            Thread.Sleep(1);
        }
    }

    VornakMultiplayerPlugin Open()
    {
        SceneObject owner = new("Plugin");
        // The plugin has to survive the change of scene that follows.
        owner.Keep();
        VornakMultiplayerPlugin plugin = owner.Add<VornakMultiplayerPlugin>();
        // Set before the browser opens, as opening it asks for the catalogue.
        plugin.UseDirectory(address.TrimEnd('/'));
        SceneList.Load("LevelSelect");
        Run(0.2f);
        Click("MULTIPLAYER");
        Click("NEW LOBBY");
        Click(Icon("search"));
        Run(1);
        return plugin;
    }

    /// <summary>
    /// This name hides the engine's Find within the class, which is why the engine's is written out
    /// in full.
    /// </summary>
    static Label? Find(string text) => Vornak.Engine.Scenes.Find.All<Label>().FirstOrDefault(label => label.Text == text);
    static Button Icon(string name) => Vornak.Engine.Scenes.Find.All<Button>().First(button => button.Owner.Name == name);
    /// <summary>
    /// The first label on a card is the name of its level, and Single makes sure that just one card
    /// bears it.
    /// </summary>
    static Button IconOf(string level, string name) => Cards.Single(card => card.GetAllInChildren<Label>()[0].Text == level).GetAllInChildren<Button>().First(button => button.Owner.Name == name);
    static IEnumerable<SceneObject> Cards => Vornak.Engine.Scenes.Find.All<Image>().Select(static image => image.Owner).Where(static thing => thing.Name == "Level");
    static IEnumerable<string> Names => Cards.Select(static card => card.GetAllInChildren<Label>()[0].Text);

    static void Click(string text) => Click(Find(text)!);
    /// <summary>
    /// Words such as SAVE may also stand in the window behind, so only the one open dialog is
    /// searched.
    /// </summary>
    static void ClickInDialog(string text) => Click(Vornak.Engine.Scenes.Find.All<Dialog>().Single().GetAllInChildren<Label>().First(label => label.Text == text));

    static void Click(Component thing)
    {
        ScriptedInput.Click(thing.Transform.Position);
        Run(0.1f);
    }

    [Fact]
    public void A_level_is_found_by_its_name_sorted_and_played()
    {
        string code = CodeOf("tower");
        // A name with quotes and a backslash has to come through the JSON unharmed.
        Share(("Old \\ \"tower\"", "1", code), ("New tower", "2", code), ("Cellar", "3", CodeOf("cellar")));
        Open();
        Until(static () => Find("Levels: 3 / 3") != null);
        Assert.Equal(["Cellar", "New tower", "Old \\ \"tower\""], Names);
        // The label is searched for again each time, because its text names the current order and
        // changes with the click. Two clicks lead to the exact reverse of the order at the start.
        for (int i = 0; i < 2; i++) Click(Vornak.Engine.Scenes.Find.All<Label>().First(static label => label.Text.StartsWith("SORT", StringComparison.Ordinal)));
        Assert.Equal(["Old \\ \"tower\"", "New tower", "Cellar"], Names);
        Click("Search levels");
        // Capitals do not matter, and the T rules out nothing but names without "new t": "Old
        // tower" goes although it has the second word.
        ScriptedInput.Type("NEW T");
        Run(0.1f);
        Assert.Equal(["New tower"], Names);
        Click(IconOf("New tower", "play"));
        Until(static () => SceneList.Current.Name == "LevelLoader");
        Assert.Equal("tower", Vornak.Engine.Scenes.Find.All<LevelPartGame>()[0].part.team);
    }

    [Fact]
    public void What_is_wrong_with_a_catalogue_is_said_and_it_can_be_asked_again()
    {
        // Broken on purpose: it is no JSON, and the one level in it has an empty code.
        files["/Levels.json"] = Encoding.UTF8.GetBytes("""<html>{"name":"No level","code":""");
        Open();
        Until(static () => Find("Could not load levels: The catalog contains no levels.") != null);
        // 70 << 20 spaces are 73,400,320 characters, above the 64 MB limit of 67,108,864 bytes,
        // but they pack into a short code. Both levels are listed all the same, since a code is
        // unpacked only when the level is played.
        Share(("Bomb", "x", Compression.Compress(new string(' ', 70 << 20))), ("Nonsense", "x", "nonsense"));
        // The tab that is already open asks the server again.
        Click("ONLINE");
        Until(static () => Find("Levels: 2 / 2") != null);
        Click(IconOf("Bomb", "play"));
        Until(static () => Find("Could not load custom level: The level is larger than 64 MB.") != null);
        Click(IconOf("Nonsense", "play"));
        Until(static () => Find("Could not load custom level: This is no level code.") != null);
    }

    /// <summary>All of it as it says, but what is packed in it.</summary>
    static byte[] Png(int width, int height, long unpacked)
    {
        using MemoryStream png = new(), packed = new();
        // The stream is closed before its bytes are taken, as only then is the end of the packed
        // data written. The memory stream below it stays open.
        using (ZLibStream zip = new(packed, CompressionLevel.Fastest, leaveOpen: true))
            for (byte[] piece = new byte[1 << 16]; unpacked > 0; unpacked -= piece.Length) zip.Write(piece, 0, (int)Math.Min(piece.Length, unpacked));
        // The 13 bytes of a PNG header: width and height are filled in below, then come 8 bits a
        // channel, colour type 6 for RGBA, and zeros for the remaining methods.
        byte[] head = [0, 0, 0, 0, 0, 0, 0, 0, 8, 6, 0, 0, 0];
        BinaryPrimitives.WriteInt32BigEndian(head, width);
        BinaryPrimitives.WriteInt32BigEndian(head.AsSpan(4), height);
        png.Write([0x89, 0x50, 0x4E, 0x47, 0x0D, 0x0A, 0x1A, 0x0A]);
        foreach ((string kind, byte[] content) in ((string, byte[])[])[("IHDR", head), ("IDAT", packed.ToArray()), ("IEND", [])])
        {
            byte[] number = new byte[4];
            BinaryPrimitives.WriteInt32BigEndian(number, content.Length);
            // A chunk is its length, its kind, its content and a checksum. The length counts the
            // content alone, and the checksum is left at zero.
            png.Write([.. number, .. Encoding.ASCII.GetBytes(kind), .. content, 0, 0, 0, 0]);
        }
        return png.ToArray();
    }

    [Fact]
    public void Cards_show_their_pictures_and_do_without_those_that_hold_too_much()
    {
        // The cards come out in reverse, the latest date first, so Lock Break, the only one with a
        // usable picture, is last in the expected list.
        Share(("Lock Break [v2]", "1", "a"), ("Wide", "2", "b"), ("Bomb", "3", "c"), ("None", "4", "d"));
        // The picture is found although its file is called otherwise: the part in brackets is
        // dropped and the space is an underscore.
        files["/files.json"] = Encoding.UTF8.GetBytes("""{"tree":[{"path":"README.md"},{"path":"Images/Lock_Break.png"}]}""");
        (files["/Images/Lock_Break.png"], files["/Images/Wide.png"], files["/Images/Bomb.png"]) = (Png(1000, 300, 1_200_300), Png(5000, 1, 20_001), Png(10, 10, 20 << 20));
        Open();
        // Once the good picture is there, the others get a little real time as well, so that a
        // refused one would show up if it were accepted late.
        Until(static () => Cards.Any(static card => card.Get<Image>()!.Sprite != null));
        Run(0.3f);
        Thread.Sleep(300);
        Run(0.3f);
        // Lock Break holds the right amount: 300 rows of 1000 × 4 bytes and one filter byte make
        // 1,200,300. Bomb claims 10 × 10, which needs 410 bytes, but unpacks to 20 MB. Scaling
        // alone would make 1000 × 300 into 640 × 192, so the height of 146 shows that the picture
        // is also fitted to the card.
        Assert.Equal([null, null, null, new(640, 146)], Cards.Select(static card => card.Get<Image>()!.Sprite?.PixelSize));
    }

    [Fact]
    public void A_level_is_put_on_the_shelf_called_otherwise_opened_in_the_editor_saved_back_and_deleted()
    {
        VornakMultiplayerPlugin plugin = Open();
        Click("LOCAL");
        Click("ADD LEVEL");
        ScriptedInput.Type("Tower");
        Run(0.1f);
        Clipboard.Text = "nonsense";
        ClickInDialog("PASTE");
        ClickInDialog("SAVE");
        // A refused code leaves the dialog open with the name in it, so only the code has to be
        // pasted again.
        Until(static () => Find("Could not save level: This is no level code.") != null);
        Clipboard.Text = CodeOf("first");
        ClickInDialog("PASTE");
        ClickInDialog("SAVE");
        Until(static () => Names.Contains("Tower"));

        Click(IconOf("Tower", "edit"));
        // Typing replaces the old name and does not add to it, as the shelf must then show exactly
        // "Castle".
        ScriptedInput.Type("Castle");
        Run(0.1f);
        ClickInDialog("SAVE");
        Until(static () => Names.Contains("Castle"));

        Click(IconOf("Castle", "configure"));
        // Until loading and fading are over the editor is not ready for changes.
        Until(static () => SceneList.Current.Name == "LevelEditor" && SceneLoader.main is { isLoading: false, fadeAmount: 0 });
        Vornak.Engine.Scenes.Find.All<LevelPartGame>()[0].part.team = "second";
        Vornak.Editor.LevelEditor.main!.CloseWarning();
        Run(0.1f);
        Click("Save to your levels");
        Until(static () => Find("Saved changes to Castle.") != null);
        // The shelf keeps packed codes, so the text can be found only after unpacking.
        Assert.Contains("second", Compression.Decompress(LocalLevels.Load().Single().Code));
        // Loads the level afresh, to show that the editor itself also goes back to what was just
        // saved.
        Vornak.Editor.LevelEditor.main!.LoadLevel();
        Assert.Equal("second", Vornak.Engine.Scenes.Find.All<LevelPartGame>()[0].part.team);

        // What he has not saved is there again, also if the game dies, but not on the shelf.
        Vornak.Engine.Scenes.Find.All<LevelPartGame>()[0].part.team = "third";
        // A draft is filed under the code of the level it started from, so that code is needed to
        // look for it.
        string saved = LocalLevels.Load().Single().Code;
        // The draft is written without any click while frames go by; leaving before that would
        // lose the change.
        Until(() => Settings.GetText(VornakMultiplayerPlugin.DraftOf(saved)).Length > 0);
        BackToShelf();
        Click(IconOf("Castle", "configure"));
        Until(static () => Find("Your changes are not saved yet.") != null);
        Assert.Equal("third", Vornak.Engine.Scenes.Find.All<LevelPartGame>()[0].part.team);
        Assert.Contains("second", Compression.Decompress(LocalLevels.Load().Single().Code));
        // Loading on purpose drops the draft and returns to the saved level.
        Vornak.Editor.LevelEditor.main!.LoadLevel();
        Assert.Equal("second", Vornak.Engine.Scenes.Find.All<LevelPartGame>()[0].part.team);

        // From play too the editor leads back to the shelf.
        BackToShelf();
        Click(IconOf("Castle", "play"));
        Until(static () => SceneList.Current.Name == "LevelLoader" && SceneLoader.main is { isLoading: false, fadeAmount: 0 });
        GameManager.main.BackToEditor();
        Until(static () => SceneList.Current.Name == "LevelEditor" && SceneLoader.main is { isLoading: false, fadeAmount: 0 });
        // The plugin must still know which shelf level is being edited after the detour through
        // play.
        Assert.True(plugin.HasLocalLevelEditorTarget);

        BackToShelf();
        Click(IconOf("Castle", "delete"));
        ClickInDialog("DELETE");
        Until(static () => !Names.Any());
        Assert.Empty(LocalLevels.Load());

        static void BackToShelf()
        {
            // The way back starts only when no other change of scene is still under way.
            Until(static () => SceneLoader.main is { isLoading: false, fadeAmount: 0 });
            Vornak.Editor.LevelEditor.main!.BackToMenu();
            Until(static () => SceneList.Current.Name == "LevelSelect" && SceneLoader.main is { isLoading: false, fadeAmount: 0 });
            Click("MULTIPLAYER");
            // Neither NEW LOBBY nor LOCAL is clicked here, because the window comes back to where
            // it was left.
            Click(Icon("search"));
            Until(static () => Names.Contains("Castle"));
            Run(1);
        }
    }

    /// <summary>Whatever levels are called.</summary>
    [Theory]
    [MemberData(nameof(LobbyWindowTests.Screens), MemberType = typeof(LobbyWindowTests))]
    public void All_texts_have_room(int width, int height, string language)
    {
        GameWindow.Size = new(width, height);
        VornakLocalizationRuntime.SetLanguage(language);
        string code = CodeOf("");
        // Markup, great length in narrow and wide scripts, a line break, and a word that the
        // interface uses itself.
        string[] names = ["<size=90>Den", new('W', 80), new('한', 80), "a\nb", "PLAY"];
        // 500 more levels make the list far longer than the window.
        Share([.. names.Select(name => (name, name, code)), .. Enumerable.Range(0, 500).Select(i => ($"Level {i}", "x", code))]);
        foreach (string name in names)
        {
            LocalLevels.Add(name, name, code);
            // Progress is recorded for the active level, so the one just added is made active
            // first. Its card then has progress to show as well.
            CustomLevelProgress.SetActive(CustomLevelProgress.GetHash(LocalLevels.All[^1].Code));
            CustomLevelProgress.Record("U");
        }
        Open();
        Until(static () => Names.Any());
        AssertReadable();
        Click("LOCAL");
        Until(static () => Names.Contains("PLAY"));
        AssertReadable();
        // Leaves only the long name in the list, so that its buttons are within reach of the
        // mouse.
        Click("Search levels");
        ScriptedInput.Type("WWW");
        Run(0.1f);
        foreach (string dialog in (string[])["delete", "edit"])
        {
            Click(IconOf(new('W', 80), dialog));
            SceneObject panel = Vornak.Engine.Scenes.Find.All<Dialog>().Single().Owner;
            Assert.Empty(ShownTexts.FaultsIn(panel));
            // Closes the dialog, since Single would fail in the next round if two were open.
            ScriptedInput.Tap(Key.Escape);
            Run(0.1f);
        }

        static void AssertReadable()
        {
            Run(0.5f);
            // The lobby window lives among the kept objects and not in the current scene, so it is
            // looked for there.
            Assert.Empty(ShownTexts.FaultsIn(SceneList.Kept.Roots.Single(static root => root.Name == "Multiplayer Lobby")));
        }
    }
}
