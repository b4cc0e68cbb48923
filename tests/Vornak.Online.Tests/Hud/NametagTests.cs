/*
 * Tests the tags over other players: what they say, where they stand, what they cost and how they
 * are chosen in the settings. Contents are written straight from NametagContent, while the other
 * tests start a lobby with a display and a mirrored player called Ben and look for his label. Tag
 * settings are stored globally, so a test sets them before BeginWithHud and Dispose removes them
 * afterwards.
 */
using System.Numerics;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Menu;
using Vornak.Net;
using Vornak.Online;
using Vornak.Tests.Modes;
using Vornak.Tests.Players;

namespace Vornak.Tests.Hud;

public sealed class NametagTests : MirrorGame
{
    /// <summary>
    /// The order counts: the first five are switches and follow the captions on the settings page,
    /// and the scale comes last so that [..5] leaves it out.
    /// </summary>
    static readonly string[] settings = ["mpNametagPing", "mpNametagHealth", "mpNametagBackground", "mpNametagAmmo", "mpNametagKD", "mpNametagScale"];

    public override void Dispose()
    {
        base.Dispose();
        foreach (string setting in settings) Settings.Remove(setting);
    }

    void BeginWithHud()
    {
        parts = [new TeamSystem(), new ScoreboardSystem()];
        Begin();
        new SceneObject("Hud").Add<MultiplayerHud>();
        Join(Mirrored);
        Mirror();
    }

    /// <summary>The only text on the display that speaks of him.</summary>
    static Label Text(string name) => Find.All<Label>().Single(label => label.Text.Contains(name) && !label.Text.Contains("joined"));

    static Vector2 Middle(Label label) => label.Transform.PointToWorld(label.Box.Area.Centre);

    /// <summary>
    /// Parts that are not set are left out, and without any the brackets go too. A ping of -1 is
    /// written as a dash. Health of 0.246 reads 25%, but its colour is chosen before rounding.
    /// Markup in a name is escaped, while its square brackets stay.
    /// </summary>
    public static TheoryData<string, string> Contents => new()
    {
        { "Kai", new NametagContent("Kai").Write() },
        { "[MVP] Kai [42 | <color=#FFDD33>60%</color> | 7/30 | 3/1]",
            new NametagContent("Kai") { IsMvp = true, Ping = 42, Health = NametagContent.HealthOf(0.6f), Ammo = (7, 30), Score = (3, 1) }.Write() },
        // The colour goes by what is exact.
        { "K.O. Kai [- | <color=#FF4747>25%</color>]", new NametagContent("Kai") { State = PlayerState.KnockedOut, Ping = -1, Health = NametagContent.HealthOf(0.246f) }.Write() },
        { "[MVP] DEAD &lt;size=0&gt;[x] [0/8]", new NametagContent("<size=0>[x]") { IsMvp = true, State = PlayerState.Dead, Ammo = (0, 8) }.Write() },
    };

    [Theory]
    [MemberData(nameof(Contents))]
    public void A_tag_says_what_is_chosen(string expected, string written) => Assert.Equal(expected, written);

    [Fact]
    public void A_name_stays_over_its_player_and_leads_to_him_when_he_is_out_of_the_picture()
    {
        BeginWithHud();
        Assert.Equal("Ben [-]", Text("Ben").Text);
        // Said under another name, so that the chat does not add a second text with Ben in it,
        // which Text would refuse.
        MultiplayerHud.Instance!.AddMessage("Cid", "Wait!", Mirrored);
        // The first Escape pauses and hides both the tag and the words over the player; the second
        // brings both back.
        foreach (bool isPaused in (bool[])[true, false])
        {
            ScriptedInput.Tap(Key.Escape);
            Run(0.1f);
            Assert.Equal(isPaused ? 0 : 2, Find.All<Label>().Count(static label => label.Text.StartsWith("Ben [") || label.Text == "Wait!"));
        }
        Vector2 distance = default;
        // Walking right pushes Ben out at the left side of the picture.
        ScriptedInput.Hold(Key.D);
        for (int i = 0; MultiplayerHudUi.IsInPicture(Puppet!.Transform.Position); i++)
        {
            Vector2 now = Middle(Text("Ben")) - Camera.Main!.WorldToScreen(Puppet.Transform.Position);
            // The tag must keep its distance from the player to within one pixel from frame to
            // frame. The first pass has nothing to compare with, and near the sides the tag may be
            // held back by the border, so only the middle two thirds count.
            if (i > 0 && MathF.Abs(Middle(Text("Ben")).X - GameWindow.Size.X / 2) < GameWindow.Size.X / 3) Assert.True(Vector2.Distance(distance, now) < 1, $"{distance}, then {now}");
            distance = now;
            // 500 frames are 10 seconds; without this limit a player who is stuck would keep the
            // loop going for ever.
            Assert.True(i < 500, "The camera has not moved.");
            Run(0.02f);
        }
        Run(2);
        ScriptedInput.Release(Key.D);
        Run(0.1f);
        Label edge = Text("Ben");
        Assert.Equal($"Ben ({MathF.Round(Vector2.Distance(Own.Transform.Position, Puppet.Transform.Position))} m)", edge.Text);
        Vector2 place = Middle(edge);
        // Its middle is close to the left border, yet its own left side is not cut off.
        Assert.True(place.X < 100 && edge.Transform.PointToWorld(edge.Box.Area.Min).X >= 0, $"It is at {place}.");
        ScriptedInput.Tap(Key.M);
        Run(0.1f);
        Assert.DoesNotContain(Find.All<Label>(), static label => label.Text.StartsWith("Ben ("));

        others.Tell(Mirrored, DisconnectPacket.ClientClosed());
        Run(0.1f);
        Assert.DoesNotContain(Find.All<Label>(), static label => label.Text.StartsWith("Ben ["));
    }

    [Fact]
    public void An_enemy_keeps_his_health_to_himself()
    {
        rules.Pvp = true;
        // All five switches are on, so it is the PvP rule alone that keeps the health out of the
        // tag.
        foreach (string setting in settings[..5]) Settings.SetInt(setting, 1);
        BeginWithHud();
        Assert.Equal("Ben [- | 0/0]", Text("Ben").Text);
    }

    [Fact]
    public void Eight_players_cost_next_to_nothing_while_nothing_changes()
    {
        (rules.Teams, rules.TeamsCfg) = (true, "Red:red;Blue:#00F");
        foreach (string setting in settings[..5]) Settings.SetInt(setting, 1);
        BeginWithHud();
        // With the player himself and Ben these six make eight, which leaves seven tags.
        for (ushort id = 3; id <= 8; id++)
        {
            Join(id);
            Mirror(id);
        }
        MultiplayerHud hud = MultiplayerHud.Instance!;
        // Made here besides those of the display, so that Place can be measured alone, without the
        // rest of a frame.
        Nametags tags = new(hud.Ui);
        CoopMarkers markers = new(hud.Ui);
        // The first round may create labels and write their texts; only the later ones must
        // allocate nothing.
        Look();
        float[] heights = [.. Find.All<Label>().Where(static label => label.Text.StartsWith("Ben [")).Select(static label => Middle(label).Y).Distinct()];
        // Seven different heights show that tags of players who stand together are stacked and do
        // not cover each other.
        Assert.Equal(7, heights.Length);
        System.Diagnostics.Stopwatch watch = System.Diagnostics.Stopwatch.StartNew();
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 1000; i++) Look();
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
        // Milliseconds for 1000 rounds are the same number as microseconds for one, so the limit
        // is one millisecond a frame.
        Assert.True(watch.ElapsedMilliseconds < 1000, $"{watch.ElapsedMilliseconds} µs a frame.");

        void Look()
        {
            tags.Place();
            markers.Place();
        }
    }

    [Fact]
    public void What_tags_say_is_chosen_in_the_settings_and_kept()
    {
        SceneList.Load("LevelSelect");
        Run(0.1f);
        MainMenuManager menu = Find.First<MainMenuManager>()!;
        menu.EnterSettings();
        menu.ShowSettingsPage(1);
        Run(2);
        SceneObject page = menu.settingsPages[1];
        Assert.Equal("Kai [255]", Text("Kai").Text);
        // Remembered to show that clicks on the tag switches leave the crosshair alone.
        int crosshair = Settings.GetInt("xCross");
        foreach (string caption in (string[])["Ping", "Health", "Background", "Ammo", "K/D"])
        {
            float row = Text(caption).Box.AnchoredPosition.Y;
            // A switch has no text of its own and is found by standing at the same height as its
            // caption.
            Toggle toggle = page.GetAllInChildren<Toggle>().Single(toggle => toggle.Get<Box>()!.AnchoredPosition.Y == row);
            ScriptedInput.Click(toggle.Transform.PointToWorld(toggle.Get<Box>()!.Area.Centre));
            Run(0.1f);
        }
        // Each click turns a switch over: ping was on and goes, the others were off and come. The
        // background has no words, so only its stored value below tells of it.
        Assert.Equal("Kai [<color=#FFDD33>65%</color> | 14/30 | 5/2]", Text("Kai").Text);
        Assert.Equal([0, 1, 1, 1, 1], settings[..5].Select(static setting => Settings.GetInt(setting)));
        Assert.Equal((crosshair, 1f), (Settings.GetInt("xCross"), NametagSettings.Scale));
        Assert.Empty(ShownTexts.FaultsIn(page));
    }
}
