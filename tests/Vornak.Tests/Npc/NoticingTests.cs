/*
 * Puts somebody of the player's team near a guard and checks whether and when the guard is alerted
 * or fights. Most tests use a BodyWorld, which is new for each test because xUnit makes a new
 * instance every time. The last one opens a prepared scene and steers the player through it with
 * ScriptedInput. That input is static, so Dispose resets it, or held keys would reach the next
 * test.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Scenes;
using Vornak.Npc;
using Vornak.Player;
using Vornak.Tests.Body;

namespace Vornak.Tests.Npc;

public sealed class NoticingTests : IDisposable
{
    readonly BodyWorld world = new();

    public void Dispose() => ScriptedInput.Reset();

    /// <summary>Stands at 0, looks to the right and stays there.</summary>
    AIScript Guard()
    {
        AIScript guard = world.Body().Brain!;
        guard.Active = true;
        guard.moveIdle = false;
        return guard;
    }

    /// <summary>
    /// Infinity stands for never: 8 behind his back, the full 15 seconds pass and susness must
    /// still be 0.
    /// </summary>
    [Theory]
    [InlineData(8, 1.25f)]
    [InlineData(2.5f, 0.5f)]
    [InlineData(-8, float.PositiveInfinity)]
    public void A_guard_notices_who_stands_before_him_and_sooner_from_near(float x, float seconds)
    {
        world.Ground();
        AIScript guard = Guard();
        world.Body(x, team: BodyScript.PlayersTeam);
        bool barWasShown = false;
        float passed = world.Until(() =>
        {
            // Sampled in each frame of the wait, as susness passes between 0.3 and 1 only on its
            // way to a fight. One frame with a visible bar is enough.
            barWasShown |= guard.susness is > 0.3f and < 1 && Bar(guard).Color.A > 0.1f;
            return guard.isFighting;
        }, patience: 15);
        if (seconds > 15) Assert.True(passed >= 15 && guard.susness == 0);
        else Assert.InRange(passed, seconds - 0.3f, seconds + 0.3f);
        Assert.Equal(seconds < 15, barWasShown);
    }

    static SpriteRenderer Bar(AIScript guard) => guard.Owner.Get<SusnessShow>()!.squareIn;

    [Fact]
    public void Close_behind_him_he_turns_round()
    {
        world.Ground();
        AIScript guard = Guard();
        world.Body(-2.5f, team: BodyScript.PlayersTeam);
        Assert.InRange(world.Until(() => !guard.body.isRight, patience: 5), 0.7f, 1.3f);
        // This wait counts from the turn and allows 0.2 to 0.8 s, the same as for somebody 2.5
        // before him.
        Assert.InRange(world.Until(() => guard.isFighting, patience: 5), 0.2f, 0.8f);
    }

    [Theory]
    [InlineData(true, false)]
    [InlineData(false, true)]
    public void Crouching_hides_behind_cover_only(bool hasCover, bool isSeen)
    {
        world.Ground();
        if (hasCover) world.Ground(x: 7, top: 1.3f, width: 0.5f, height: 1.3f);
        AIScript guard = Guard();
        BodyScript hider = world.Body(8, team: BodyScript.PlayersTeam);
        hider.isCrouching = true;
        // Setting the amount as well spares the way down, on which he might be seen above the
        // cover.
        hider.crouchAmount = 1;
        world.Run(4);
        Assert.Equal(isSeen, guard.alerted);
        // Standing up at the same place must give him away, which shows that the cover hid him and
        // not the distance.
        hider.isCrouching = false;
        world.Run(2);
        Assert.True(guard.alerted);
    }

    [Fact]
    public void A_wound_alarms_him_and_another_full_health_does_not()
    {
        world.Ground();
        AIScript guard = Guard();
        world.Run(0.1f);
        // Health and its maximum change together here, which is no wound, whichever way it goes.
        // The later loss of 12 leaves the maximum alone and must alarm him.
        foreach (float full in (float[])[20, 6000])
        {
            guard.body.health = guard.body.maxHealth = full;
            world.Run(0.1f);
            Assert.False(guard.alerted);
        }
        guard.body.health -= 12;
        world.Run(0.1f);
        Assert.True(guard.alerted);
    }

    [Fact]
    public void The_dead_notice_nothing()
    {
        world.Ground();
        AIScript guard = Guard();
        world.Run(0.1f);
        guard.body.Death();
        // Somebody near and a loss of health would each alert a living guard, so both come after
        // his death.
        world.Body(2.5f, team: BodyScript.PlayersTeam);
        guard.body.health -= 12;
        world.Run(2);
        Assert.Equal((false, null), (guard.alerted, guard.targetBody));
    }

    /// <summary>Over the roof, or straight through the room.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_patient_player_passes_the_guard_unseen(bool overTheRoof)
    {
        Chance.Seed(1);
        TestScenes.TryOpen("fight");
        world.Run(0.5f);
        BodyScript me = PlayerScript.player!.bodyScript;
        AIScript guard = Find.All<AIScript>().Single(static brain => brain.body.team == "badguys");
        float passed = world.Until(() =>
        {
            // The way leads left to -38. The pointer is set anew in each frame, because the camera
            // moves and the same place in the world shifts on the screen.
            ScriptedInput.Point(Camera.Main!.WorldToScreen(me.Transform.Position - new Vector2(5, 0)));
            // On the wall before the roof, the way through the room needs no jump.
            bool isBeforeRoof = me.Transform.Position is { X: > -13 and < -11, Y: > 2 };
            if (overTheRoof && isBeforeRoof && !me.grounded) ScriptedInput.Release(Key.A);
            else ScriptedInput.Hold(Key.A);
            // Hardly any speed means that something blocks the way, so he jumps. Before the roof
            // he jumps whenever he is on the ground, moving or not.
            if (MathF.Abs(me.actualVelocity()) < 0.3f || overTheRoof && isBeforeRoof && me.grounded) ScriptedInput.Tap(Key.Space);
            return me.Transform.Position.X < -38 || guard.isFighting;
        }, patience: 20);
        // The wait ends at the goal or with a fight, so this only rules out that he got stuck.
        Assert.True(passed < 20, $"{me.Transform.Position}");
        Assert.Equal(overTheRoof, !guard.alerted);
    }
}
