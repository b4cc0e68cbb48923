/*
 * Checks which lines are heard from whom, for how long, and where their labels stand. The
 * constructor lays the ground, and Speaker adds a body with an active brain that does not wander,
 * together with its Chatter. Some tests call Say with a text, its importance and its seconds.
 * Others cause an event, such as a death, and look for the text among the lines for it.
 */
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;
using Vornak.Engine.Scenes;
using Vornak.Npc;
using Vornak.Tests.Body;

namespace Vornak.Tests.Npc;

public sealed class SpeechTests
{
    /// <summary>
    /// Not readonly, since one test replaces it to begin a second scene.
    /// </summary>
    BodyWorld world = new();

    public SpeechTests() => world.Ground();

    (AIScript Brain, Chatter Voice) Speaker(float x, string team)
    {
        AIScript brain = world.Body(x, team: team).Brain!;
        (brain.Active, brain.moveIdle) = (true, false);
        return (brain, brain.GetInChildren<Chatter>()!);
    }

    [Fact]
    public void The_more_important_line_is_heard_until_its_time_is_over()
    {
        Chatter voice = Speaker(0, "badguys").Voice;
        world.Run(0.1f);
        voice.Say("first", 5, 1);
        voice.Say("lesser", 2, 1);
        Assert.Equal("first", voice.text.Text);
        voice.Say("greater", 8, 1);
        Assert.Equal("greater", voice.text.Text);
        world.Run(1.1f);
        // Empty, so the lesser line was turned away and not kept for later. The same call succeeds
        // now that nothing more important is running.
        Assert.Equal("", voice.text.Text);
        voice.Say("lesser", 2, 1);
        Assert.Equal("lesser", voice.text.Text);
    }

    [Fact]
    public void Two_who_speak_side_by_side_can_both_be_read()
    {
        Camera.Main!.ViewHeight = 20;
        Chatter first = Speaker(0, "badguys").Voice, second = Speaker(0.5f, "badguys").Voice, far = Speaker(30, "badguys").Voice;
        world.Run(0.1f);
        foreach (Chatter voice in (Chatter[])[first, second, far]) voice.Say("Somebody moved my crate.", 999, 1);
        // At once: it may be in the picture of this frame.
        float height = first.text.Transform.Position.Y;
        // The first to speak keeps its place and the neighbour's label moves up. The one at 30 is
        // too far off to be moved.
        Assert.True(second.text.Transform.Position.Y > height + 10);
        Assert.Equal(height, far.text.Transform.Position.Y, 1f);
        world.Run(0.5f);
        // 2000 outranks the line of 999 that is still running. Once this speaker is gone, the
        // second label must come down to the usual height.
        first.Say("Gone.", 2000, 0.1f);
        first.Remove();
        world.Frame();
        Assert.Equal(height, second.text.Transform.Position.Y, 1f);

        // Nobody of an earlier scene is in the way.
        world = new();
        world.Ground();
        // The same view height as in the first scene, so that the label can be compared with the
        // height measured there.
        Camera.Main!.ViewHeight = 20;
        Chatter next = Speaker(0.5f, "badguys").Voice;
        world.Run(0.1f);
        next.Say("Somebody moved my crate.", 999, 1);
        world.Frame();
        Assert.Equal(height, next.text.Transform.Position.Y, 1f);
    }

    [Fact]
    public void In_a_crowd_only_so_many_speak_at_once_that_one_can_read_them()
    {
        Chatter[] crowd = [.. Enumerable.Range(0, 5).Select(i => Speaker(i, "badguys").Voice)];
        world.Run(0.1f);
        foreach (Chatter voice in crowd) voice.Dismembered();
        // All five are hurt before another frame runs, and two of them must stay without text.
        Assert.Equal(3, crowd.Count(static voice => voice.text.Text.Length > 0));
    }

    [Fact]
    public void Fighters_greet_their_target_and_mourn_those_who_fall()
    {
        (AIScript dying, Chatter lastWords) = Speaker(0, "badguys");
        (AIScript friend, Chatter mourner) = Speaker(-2, "badguys");
        world.Body(9, team: BodyScript.PlayersTeam);
        world.Until(() => dying.isFighting && friend.isFighting, patience: 5);
        world.Run(0.6f);
        Assert.Contains(lastWords.text.Text, lastWords.spotLines);
        dying.body.Death();
        // No frame runs after the death, so the last words and the friend's answer must both be
        // set within Death itself.
        Assert.Contains(lastWords.text.Text, lastWords.deathLines);
        Assert.Contains(mourner.text.Text, mourner.allyDeathLines);

        // What has no lines stays silent, and what is gone leaves none behind.
        mourner.ouchLines = [];
        mourner.Dismembered();
        Assert.Contains(mourner.text.Text, mourner.allyDeathLines);
        // Kept in a variable, as the label is looked at after its speaker was removed. The
        // comparison below relies on == taking a removed object for null.
        Label bubble = mourner.text;
        mourner.Remove();
        world.Frame();
        Assert.True(bubble == null);
    }
}
