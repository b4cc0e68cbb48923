using System.IO.Pipes;
using DiscordIPC;
using DiscordIPC.Internal;
using Vornak.Engine.Scenes;
using Vornak.Online;

namespace Vornak.Tests.Presence;

/// <summary>The environment of this process leads to scratch folders, never to the home of whoever tests nor to his Discord.</summary>
public sealed class DiscordTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("vdc").FullName;
    /// <summary>
    /// Filled before the constructor's body runs, so these are the values from outside. A variable
    /// that was not set is kept as null, and setting it to null in Dispose removes it again. PATH
    /// is here because one test changes it.
    /// </summary>
    readonly Dictionary<string, string?> usual = new[] { "XDG_RUNTIME_DIR", "HOME", "PATH" }.ToDictionary(static name => name, Environment.GetEnvironmentVariable);

    public DiscordTests()
    {
        foreach (string name in (string[])["XDG_RUNTIME_DIR", "HOME"]) Environment.SetEnvironmentVariable(name, folder);
    }

    public void Dispose()
    {
        foreach ((string name, string? value) in usual) Environment.SetEnvironmentVariable(name, value);
        Directory.Delete(folder, recursive: true);
    }

    static void Until(Func<bool> isSo) => Assert.True(SpinWait.SpinUntil(isSo, 10_000), "It never came about.");

    [Fact]
    public void The_line_tells_what_changed_and_hears_who_wants_to_join()
    {
        using DiscordStandIn discord = new(folder);
        List<string> asked = [];
        DiscordIpcClient client = new() { UpdatePeriod = TimeSpan.FromMilliseconds(50), Join = asked.Add, JoinRequest = user => asked.Add(user.ToString()) };
        // Both are queued before the line opens, and only the later one may go out: one activity
        // arrives and its details are "new".
        client.QueueActivity(new() { Details = "old" });
        client.QueueActivity(new() { Details = "new" });
        client.Start(42);
        Until(() => discord.Activities.Length == 1);
        (int Kind, string Text)[] heard = discord.Heard;
        // The one frame of kind 0 carries the client id and must come first. Three of kind 1
        // follow, beginning with the subscription to ACTIVITY_JOIN.
        Assert.Equal([0, 1, 1, 1], heard.Select(static frame => frame.Kind));
        Assert.StartsWith("""{"v":1,"client_id":"42","nonce":""", heard[0].Text);
        Assert.StartsWith("""{"cmd":"SUBSCRIBE","evt":"ACTIVITY_JOIN","nonce":""", heard[1].Text);
        Assert.Equal("new", discord.Activities[0]["details"]!.GetValue<string>());

        // Nothing changes, nothing is told.
        Thread.Sleep(300);
        // The pause lasts six update periods of 50 ms, so an activity that was sent again would
        // show as a fifth frame.
        Assert.Equal(4, discord.Heard.Length);
        // Kind 3 must come back as kind 4 with its text unchanged, blank included. The error and
        // the join without data must leave nothing in the list, while "dispatch" in small letters
        // counts like "DISPATCH".
        discord.Say(3, """{"any": 1}""");
        discord.Say(1, """{"evt":"ERROR","data":{"code":4000}}""");
        discord.Say(1, """{"cmd":"DISPATCH","evt":"ACTIVITY_JOIN"}""");
        discord.Say(1, """{"cmd":"dispatch","evt":"ACTIVITY_JOIN","data":{"secret":"den:1"}}""");
        discord.Say(1, """{"cmd":"DISPATCH","evt":"ACTIVITY_JOIN_REQUEST","data":{"user":{"id":"9","username":"Bob"}}}""");
        Until(() => asked.Count == 2 && discord.Heard.Length == 5);
        Assert.Equal(["den:1", new IPCUser("9", "Bob", "").ToString()], asked);
        Assert.Equal((4, """{"any": 1}"""), discord.Heard[4]);
        client.AnswerJoinRequest(new("9", "Bob", ""), isAccepted: true);
        Until(() => discord.Heard.Length == 6);
        Assert.StartsWith("""{"cmd":"SEND_ACTIVITY_JOIN_INVITE","args":{"user_id":"9"},"nonce":""", discord.Heard[5].Text);
        client.Stop();
        Until(() => !discord.IsOpen);
    }

    /// <summary>
    /// One bad frame for each case: a kind of 5, a length of 16,777,217 (one above 16 MiB), a
    /// negative length, JSON that breaks off, and a frame of kind 2 with a code.
    /// </summary>
    [Theory]
    [InlineData(5, "{}", null)]
    [InlineData(1, "", 0x1000001)]
    [InlineData(1, "", -1)]
    [InlineData(1, "{\"a\":", null)]
    [InlineData(2, """{"code":1000}""", null)]
    public void What_makes_no_sense_ends_the_line_and_nothing_else(int kind, string text, int? length)
    {
        using DiscordStandIn discord = new(folder);
        DiscordIpcClient client = new();
        client.Start(42);
        Until(() => discord.Heard.Length == 3);
        discord.Say(kind, text, length);
        Until(() => !client.IsConnected);
        client.Start(42);
        Until(() => discord.Heard.Length == 6);
        client.Stop();
    }

    [Fact]
    public async Task On_Windows_the_same_frames_go_through_a_pipe()
    {
        Assert.Equal(["discord-ipc-0", "discord-ipc-9"], [DiscordIpcClient.PipeNames.First(), DiscordIpcClient.PipeNames.Last()]);
        string name = Path.GetFileName(folder);
        await using NamedPipeServerStream discord = new(name, PipeDirection.InOut, 1, PipeTransmissionMode.Byte, PipeOptions.Asynchronous);
        // The wait begins before the client opens the pipe and is awaited only afterwards.
        // Awaiting it here would never end, as nobody would connect.
        Task opening = discord.WaitForConnectionAsync();
        using Connection line = new(DiscordIpcClient.OpenPipe(name));
        await opening;
        line.Write(Opcode.Pong, "{}");
        byte[] frame = new byte[10];
        await discord.ReadExactlyAsync(frame);
        // Kind and length are 32-bit numbers with the low byte first, then comes the text: 4, 2
        // and the two bytes of "{}" make ten.
        Assert.Equal([4, 0, 0, 0, 2, 0, 0, 0, (byte)'{', (byte)'}'], frame);
        TaskCompletionSource<Packet> came = new();
        Task reading = line.Read(came.SetResult);
        await discord.WriteAsync(frame);
        Assert.Equal((Opcode.Pong, "{}"), ((await came.Task).Opcode, (await came.Task).RawJson));
        // Read runs until the line closes, so this has to come before awaiting it. The using
        // declaration disposes the line once more at the end, which Connection must bear.
        line.Dispose();
        await reading;
    }

    [Fact]
    public void Friends_can_start_the_game_by_an_address()
    {
        Assert.Equal(
        [
            (@"Software\Classes\discord-42", "", "URL:Run game 42 protocol"), (@"Software\Classes\discord-42", "URL Protocol", ""),
            (@"Software\Classes\discord-42\DefaultIcon", "", @"C:\My games\Vornak.exe"), (@"Software\Classes\discord-42\shell\open\command", "", "\"C:\\My games\\Vornak.exe\"")
        ], GameRegistration.RegistryValues(42, @"C:\My games\Vornak.exe"));
        if (OperatingSystem.IsWindows()) return;

        string tool = Path.Combine(folder, "xdg-mime");
        // This script stands first in PATH and so runs in place of the real xdg-mime. It writes
        // the arguments it was given into a file, which is compared below.
        File.WriteAllText(tool, $"#!/bin/sh\necho \"$@\" > {folder}/told\n");
        File.SetUnixFileMode(tool, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
        Environment.SetEnvironmentVariable("PATH", $"{folder}:{usual["PATH"]}");
        Assert.True(GameRegistration.RegisterLinux(42, "/opt/a \"b\"/Vornak"));
        Assert.Equal("default discord-42.desktop x-scheme-handler/discord-42\n", File.ReadAllText(Path.Combine(folder, "told")));
        string entry = File.ReadAllText(Path.Combine(folder, ".local/share/applications/discord-42.desktop"));
        // The path holds a blank and quotes, so the whole is quoted and each inner quote gets a
        // backslash before it.
        Assert.Contains("\nExec=\"/opt/a \\\"b\\\"/Vornak\" %u\n", entry);
        Assert.EndsWith("MimeType=x-scheme-handler/discord-42;\n", entry);
    }

    [Fact]
    public void An_activity_has_buttons_or_a_way_to_join_but_never_both()
    {
        Activity full = new()
        {
            Details = "", SmallImage = new("a.png", "A"), Button1 = new("Site", "https://a"), Button2 = new("More", "https://b"), Party = new("den", 3, 8, Public: true), JoinSecret = "den:1"
        };
        // A join secret drives out both buttons. Empty details are still written, and a public
        // party adds privacy 1.
        Assert.Equal("""{"details":"","timestamps":{"start":5},"assets":{"small_image":"a.png","small_text":"A"},"party":{"id":"den","size":[3,8],"privacy":1},"secrets":{"join":"den:1"},"instance":true}""",
            MiniJson.Serialize(full.ToJson(5)));
        // Without the secret the buttons return and "instance" goes too. Null details leave out
        // their key.
        Assert.Equal("""{"timestamps":{"start":5},"buttons":[{"label":"Site","url":"https://a"},{"label":"More","url":"https://b"}],"party":{"id":"den","size":[3,8]}}""",
            MiniJson.Serialize((full with { Details = null, SmallImage = null, Party = new("den", 3, 8), JoinSecret = null }).ToJson(5)));
    }

    [Fact]
    public void Drafts_are_shown_in_turn()
    {
        Drafts.StartRolling();
        Drafts.Roll();
        Assert.Null(RichPresence.Activity.Details);
        foreach (string name in (string[])["a", "b"]) Drafts.Save(name, new() { Details = name });
        Drafts.StartRolling();
        // Three rolls over two drafts wrap round to the first.
        Assert.Equal(["a", "b", "a"], Enumerable.Range(0, 3).Select(static _ =>
        {
            Drafts.Roll();
            return RichPresence.Activity.Details;
        }));
        Drafts.StopRolling();
        Drafts.Roll();
        Assert.False(Drafts.Show("c"));
        Assert.True(Drafts.Show("b"));
        Assert.Equal("b", RichPresence.Activity.Details);
        // The activity is static and would outlive this test.
        RichPresence.Activity = new();
    }
}
