/*
 * Works the chat with scripted keys, letters and mouse and checks what others receive, what the
 * player sees and that the game below does not react. BeginWithHud starts the game before it adds
 * the HUD, and after each input Run lets frames pass, since input and layout take effect only
 * then. Inputs given without a Run between them fall into the same frame, which some tests do on
 * purpose. PlaceOf finds a line on the screen by its text.
 */
using System.Numerics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Net;
using Vornak.Online;
using Vornak.Tests.Players;

namespace Vornak.Tests.Hud;

public sealed class ChatTests : MirrorGame
{
    MultiplayerHud hud = null!;

    void BeginWithHud()
    {
        Begin();
        hud = new SceneObject("Hud").Add<MultiplayerHud>();
        Run(0.1f);
    }

    static void Press(Key key)
    {
        ScriptedInput.Tap(key);
        Run(0.1f);
    }

    Vector2 PlaceOf(string text)
    {
        Label line = Find.All<Label>().Single(label => label.Text.Contains(text));
        return line.Transform.PointToWorld(line.Box.Area.Centre);
    }

    [Fact]
    public void What_is_typed_reaches_the_others_and_not_the_game()
    {
        BeginWithHud();
        // The others' packets are read in order, so the message about his coming is taken out
        // before the one that is typed.
        Join(Mirrored);
        // All are told that he has come.
        others.Expect(PacketType.Chat);
        Settings.SetInt("Open chat", (int)Key.T);
        float start = Own.Transform.Position.X;
        // The letter that opens the chat is typed in the same frame.
        ScriptedInput.Type("t");
        Press(Key.T);
        Assert.True(hud.ChatOpen && Mouse.CursorIsShown);
        // D is both a letter and the key for walking. The position checked further down shows that
        // he has not moved.
        ScriptedInput.Hold(Key.D);
        ScriptedInput.Type("d");
        Run(0.3f);
        ScriptedInput.Release(Key.D);
        // As on a slow machine: the last letter and Return in one frame.
        ScriptedInput.Type("!");
        Press(Key.Return);
        PacketReader said = others.Expect(PacketType.Chat).Fields;
        // Neither the t that opened the chat nor Return is part of the text, and the "!" from the
        // frame of Return is not lost.
        Assert.Equal("d!", ChatPacket.Read(ref said).Text);
        Assert.Contains(hud.ChatHistory, static line => line.Message == "d!");
        Assert.False(hud.ChatOpen || Mouse.CursorIsShown);

        int lines = hud.ChatHistory.Count;
        Press(Key.T);
        ScriptedInput.Type("never mind");
        Press(Key.Escape);
        // Escape throws the text away: no new line, no open chat, and no pause.
        Assert.Equal((lines, false, false), (hud.ChatHistory.Count, hud.ChatOpen, GameManager.main!.paused));
        Assert.Equal(start, Own.Transform.Position.X, 0.05f);

        // Without the lobby nobody listens, and the keys are the game's again.
        Press(Key.T);
        MultiplayerSession.Shutdown();
        Run(0.1f);
        Assert.Equal((false, false), (hud.ChatOpen, Mouse.CursorIsShown));
    }

    /// <summary>
    /// Commands and names are completed in any case, and /tp gets a space as a name must follow. A
    /// finished :roza: stays as it is, and the colon in an address does not begin an emoji. The
    /// caret must end behind the new text.
    /// </summary>
    [Theory]
    [InlineData("/t", "/tp ")]
    [InlineData("/TP b", "/TP Ben")]
    [InlineData("/swap an", "/swap Angler")]
    [InlineData("hi :r", "hi :roza:")]
    [InlineData("hi :roza:", "hi :roza:")]
    [InlineData("http://a", "http://a")]
    public void Tab_goes_on_with_what_was_begun(string typed, string completed)
    {
        BeginWithHud();
        Join(Mirrored);
        hud.OpenChat();
        Run(0.1f);
        ScriptedInput.Type(typed);
        Run(0.1f);
        Press(Key.Tab);
        Assert.Equal((completed, completed.Length), (InputField.Focused!.Text, InputField.Focused.Caret));
    }

    [Fact]
    public void Whoever_reads_older_lines_is_left_where_he_is()
    {
        BeginWithHud();
        for (int i = 0; i < 100; i++) hud.AddMessage("Ben", $"line {i};", Mirrored);
        Assert.Equal(80, hud.ChatHistory.Count);
        hud.OpenChat();
        Run(0.1f);
        // The wheel turns what is under the pointer, so it is put on the chat first.
        ScriptedInput.Point(PlaceOf("line 99;"));
        Run(0.1f);
        ScriptedInput.TurnWheel(5);
        Run(0.1f);
        Vector2 place = PlaceOf("line 93;");
        hud.AddMessage("Ben", "two\nlines " + new string('W', 90), Mirrored);
        hud.AddMessage("Ben", "another;", Mirrored);
        Run(0.1f);
        Assert.Equal(place, PlaceOf("line 93;"));
        // Far more than needed, to end exactly at the bottom. From there the view follows: the
        // newest line takes the place of the last.
        ScriptedInput.TurnWheel(-50);
        Run(0.1f);
        Vector2 bottom = PlaceOf("another;");
        hud.AddMessage("Ben", "news;", Mirrored);
        Run(0.1f);
        Assert.Equal(bottom, PlaceOf("news;"));
    }

    [Fact]
    public void A_link_opens_by_a_click_but_not_by_a_drag()
    {
        List<Uri> opened = [];
        Action<Uri> before = Browser.Show;
        // Catches the address instead of starting a browser. The field is static, so it is put
        // back in the finally block even if a check fails.
        Browser.Show = opened.Add;
        try
        {
            BeginWithHud();
            hud.AddMessage("Ben", "https://a.example/" + new string('x', 40), Mirrored);
            hud.OpenChat();
            Run(0.1f);
            Vector2 link = PlaceOf("a.example") - new Vector2(60, 0);
            ScriptedInput.Point(link);
            ScriptedInput.Hold(Key.Mouse0);
            Run(0.1f);
            // Pressed and released 30 units apart, which is a drag and must open nothing.
            ScriptedInput.Point(link + new Vector2(30, 0));
            Run(0.1f);
            ScriptedInput.Release(Key.Mouse0);
            Run(0.1f);
            Assert.Empty(opened);
            ScriptedInput.Click(link);
            Run(0.1f);
            Assert.Equal("a.example", Assert.Single(opened).Host);

            // What is typed goes on where it was.
            ScriptedInput.Type("a");
            Run(0.1f);
            // A click beside the link must not take the focus from the input field, else the b
            // would be lost and only "a" sent.
            ScriptedInput.Click(link + new Vector2(0, 60));
            Run(0.1f);
            ScriptedInput.Type("b");
            Press(Key.Return);
            Assert.Equal("ab", hud.ChatHistory[^1].Message);
        }
        finally { Browser.Show = before; }
    }

    [Fact]
    public void An_open_chat_makes_no_garbage_while_nothing_is_said()
    {
        BeginWithHud();
        // What the game itself allocates with the chat closed. Only the surplus over this is held
        // against the chat.
        long closed = Garbage();
        for (int i = 0; i < 80; i++) hud.AddMessage("Ben", $"line {i} with https://a.example and <color=red>red", Mirrored);
        hud.OpenChat();
        // Laying out 80 new lines may allocate. These six seconds let that pass before the second
        // measurement.
        Run(6);
        Assert.InRange(Garbage() - closed, long.MinValue, 1000);

        // Bytes allocated by this thread in one second of game time, after half a second to
        // settle. Work on other threads is not counted.
        static long Garbage()
        {
            Run(0.5f);
            long before = GC.GetAllocatedBytesForCurrentThread();
            Run(1);
            return GC.GetAllocatedBytesForCurrentThread() - before;
        }
    }
}
