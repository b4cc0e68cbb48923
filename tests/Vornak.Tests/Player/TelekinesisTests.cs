/*
 * Checks how the player lifts, carries and throws things with the pointer, what this does to the
 * player's own body, and the slow motion that shares the same scene. The constructor opens flat
 * ground with the player at x = 0, and the helpers add blocks and crates. Grab aims and then holds
 * the right mouse button, which stays down until a test releases it. Run keeps the pointer on a
 * point of the world while frames pass, and the tests read player.levit and the bodies.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Input;
using Vornak.Player;

namespace Vornak.Tests.Player;

/// <summary>The player holds the key and moves the pointer, in a level with flat ground.</summary>
public sealed class TelekinesisTests
{
    readonly PlayerScript player;

    public TelekinesisTests()
    {
        SceneList.Open("telekinesis", static _ =>
        {
            Block(0, -2, new(400, 4));
            Template.Named("Base/Play").Create(new Vector2(0, 0.92f));
        });
        player = PlayerScript.player!;
        // Lets the body land and the camera settle before anything is measured.
        Run(1, new(3, 1));
    }

    /// <summary>
    /// Fixed as it is; with a RigidBody added it becomes a crate.
    /// </summary>
    static SceneObject Block(float x, float y, Vector2 size)
    {
        SceneObject block = new("Block") { Layer = Layers.Ground, Transform = { Position = new(x, y) } };
        block.Add<BoxCollider>().Size = size;
        return block;
    }

    static RigidBody Crate(float x)
    {
        SceneObject crate = Block(x, 0.5f, Vector2.One);
        RigidBody body = crate.Add<RigidBody>();
        // The force test multiplies by this mass, so it is set here and not left to a default.
        body.Mass = 4;
        return body;
    }

    static void Run(float seconds, Vector2 pointer)
    {
        for (float t = 0; t < seconds; t += 1 / 60f)
        {
            // Worked out on each frame, because the camera moves and the same world point wanders
            // over the screen.
            ScriptedInput.Point(Camera.Main!.WorldToScreen(pointer));
            Loop.RunFrame(1 / 60f);
        }
    }

    void Grab(Vector2 at)
    {
        // The pointer rests on the target before the button goes down, since the grab depends on
        // what lies there at that moment.
        Run(0.5f, at);
        ScriptedInput.Hold(Key.Mouse1);
        Run(0.05f, at);
    }

    [Fact]
    public void A_crate_is_carried_to_the_pointer_and_thrown()
    {
        RigidBody crate = Crate(4);
        Grab(new(4, 0.5f));
        Assert.Same(crate, player.levit.currentlyLevitating);
        Assert.True(player.levitLine.Owner.Active);
        Vector2 middle = default;
        Run(2, new(3, 2));
        // Run makes at least one frame even for 0.01 s, so this averages 120 frames, each adding a
        // 120th. That evens out the swinging of the crate.
        for (int i = 0; i < 120; i++)
        {
            Run(0.01f, new(3, 2));
            middle += crate.Position / 120;
        }
        // The crate hangs lower than the pointer: it is aimed at height 2 and expected around
        // height 1.
        Assert.InRange(Vector2.Distance(middle, new(3, 1)), 0, 0.8f);
        Assert.True(player.levit.levitSource.Volume > 0.03f);

        // The pointer jumps far away for a moment, and the crate must keep the speed it gained
        // when it is let go.
        Run(0.3f, new(12, 4));
        ScriptedInput.Release(Key.Mouse1);
        Run(0.05f, new(12, 4));
        Assert.Null(player.levit.currentlyLevitating);
        Assert.Equal(0, player.levit.levitSource.Volume);
        Assert.True(crate.Velocity.X > 5);
    }

    [Theory]
    [InlineData("ExplodingBarrel")]
    [InlineData("SmallCrate")]
    [InlineData("SteelBarrel")]
    public void What_is_lifted_comes_to_rest_at_the_pointer_and_leaves_its_holder_standing(string thing)
    {
        RigidBody lifted = Template.Named("Building/" + thing).Create(new Vector2(4, 0.5f)).Get<RigidBody>()!;
        Run(0.5f, new(4, 0.5f));
        Grab(new(4, 0.5f));
        // The pointer is ahead of it by a little all the way, or the pull would be a throw.
        for (float way = 0; way < 2; way += 0.1f) Run(0.03f, new(4 - way / 2, 0.5f + way));
        // Starts above any distance expected here, so the first frame replaces it.
        float nearest = 9;
        for (int i = 0; i < 120; i++)
        {
            Run(0.01f, new(3, 2.5f));
            nearest = Math.Min(nearest, lifted.Position.X - player.bodyScript.Transform.Position.X);
        }
        // The load must not come closer than one unit to its holder on any frame.
        Assert.True(nearest > 1);
        Assert.InRange(lifted.Velocity.Length(), 0, 0.5f);
        Assert.Equal((RagdollState.FullControl, 100f), (player.bodyScript.controlState, player.bodyScript.health));
    }

    /// <summary>The pointer stays where it is on the screen, and so goes along with the body.</summary>
    [Theory]
    [InlineData(1.5f)]
    [InlineData(4)]
    public void Whoever_loses_his_feet_over_a_long_pull_is_not_dragged_away_by_it(float crate)
    {
        Crate(crate);
        Grab(new(crate, 0.5f));
        // Kept as a screen point six units beyond the crate. If the body were dragged along, the
        // camera and the pointer's goal would follow, and the pull would never end.
        Vector2 pointer = Camera.Main!.WorldToScreen(new(crate + 6, 1.5f));
        bool fell = false;
        for (int i = 0; i < 150; i++)
        {
            ScriptedInput.Point(pointer);
            Loop.RunFrame(1 / 60f);
            // Remembers a fall even if the body is up again by the last frame.
            fell |= player.bodyScript.controlState == RagdollState.HalfControl;
            // Checked on each frame, so a drag that is later undone fails as well.
            Assert.InRange(player.bodyScript.mainTorso.Position.X, -1.5f, 1.5f);
        }
        Assert.True(fell);
    }

    [Fact]
    public void What_spins_is_steadied()
    {
        RigidBody crate = Crate(4);
        Grab(new(4, 0.5f));
        Run(1, new(3, 2.5f));
        // Set only once the crate hangs quietly, so the later spin is what is left of this one.
        crate.AngularVelocity = 600;
        Run(2, new(3, 2.5f));
        Assert.InRange(MathF.Abs(crate.AngularVelocity), 0, 60);
    }

    [Fact]
    public void Whoever_is_held_against_a_wall_does_not_stand_up_in_the_air()
    {
        // The wall's near face is at 5.5, and the pointer goes to 5.6, so the body is pressed
        // against it.
        Block(6, 5, new(1, 10));
        BodyScript held = Template.Named("Enemies/BaseEnemy").Create(new Vector2(4, 0.92f)).GetInChildren<BodyScript>()!;
        held.WakeUp();
        held.ChangeToUnarmed();
        held.GetInParents<Vornak.Npc.AIScript>()!.Active = false;
        Grab(new(4, 1));
        // The shock is over long before the six seconds of the loop end, so after that only being
        // held can keep the body down.
        held.shockTime = 1;
        held.EnterHalfControl();
        for (int i = 0; i < 60; i++)
        {
            Run(0.1f, new(5.6f, 4));
            Assert.Equal((RagdollState.HalfControl, true), (held.controlState, player.levit.currentlyLevitating != null));
        }
        // Shows that the body really was up in the air.
        Assert.True(held.mainTorso.Position.Y > 2);
    }

    [Fact]
    public void Walls_are_in_the_way_areas_and_own_limbs_are_not()
    {
        RigidBody crate = Crate(5);
        SceneObject area = Block(3, 1.5f, new(0.3f, 3));
        // A trigger in this layer stands between player and crate, but must not block the grab.
        area.Layer = Layers.Zone;
        area.Get<BoxCollider>()!.IsTrigger = true;
        Grab(new(5, 0.5f));
        Assert.Same(crate, player.levit.currentlyLevitating);

        // The same shape again, this time solid and on the ground layer.
        Block(3, 1.5f, new(0.3f, 3));
        int steps = 0;
        // Counts the steps in which the crate is still held. The hook returns true so that each
        // step goes on as usual.
        PlayerHooks.LevitatorStep.Attach(0, start: (ref call, _, ref _) => { if (call.Levitator.currentlyLevitating != null) steps++; return true; });
        Run(0.3f, new(5, 0.5f));
        PlayerHooks.LevitatorStep.Detach(0);
        // The hold outlasts the new wall by four steps before it breaks; the hook is already
        // removed, so a failure here leaves none behind.
        Assert.Equal(4, steps);
        ScriptedInput.Release(Key.Mouse1);
        Run(0.1f, new(5, 0.5f));
        Grab(new(5, 0.5f));
        Assert.Null(player.levit.currentlyLevitating);
        // A blocked grab still draws the line, in its own colours, but takes hold of nothing.
        Assert.True(player.levitLine.Owner.Active);
        Assert.Same(player.levitBlockedGradient, player.levitLine.Gradient);
    }

    /// <summary>
    /// The force is 100 for each unit of distance, up to five: 1.5 gives 150, and both 5 and 10
    /// give 500.
    /// </summary>
    [Theory]
    [InlineData(1.5f, 150, RagdollState.FullControl)]
    [InlineData(5, 500, RagdollState.HalfControl)]
    [InlineData(10, 500, RagdollState.HalfControl)]
    public void The_pull_grows_up_to_five_units_and_from_two_on_it_throws_the_body(float distance, float force, RagdollState state)
    {
        RigidBody crate = Crate(4);
        // Without gravity the pull alone changes the speed.
        crate.GravityScale = 0;
        crate.Position = new(4, 1.2f);
        Grab(new(4, 1.2f));
        Run(0.2f, crate.Position);
        crate.Velocity = default;
        // The first frames of the pull are left out, and the speed is compared only from here on.
        Run(0.02f, crate.Position + new Vector2(distance, 0));
        float before = crate.Velocity.X;
        Run(0.04f, crate.Position + new Vector2(distance, 0));
        // Force is the gain in speed divided by time, times mass. For 500 the result may lie
        // between 300 and 550, which still tells it apart from 150.
        Assert.InRange((crate.Velocity.X - before) / 0.04f * crate.Mass, 0.6f * force, 1.1f * force);
        Assert.Equal(state, player.bodyScript.controlState);
    }

    [Fact]
    public void Slow_motion_costs_a_second_drops_what_is_held_and_has_to_rest()
    {
        Crate(4);
        Grab(new(4, 0.5f));
        // Clears any waiting time, so that the refusal below can only come from the low bar.
        player.powerSwitchCooldown = -1;
        player.slowmoBar = 1;
        Press();
        Assert.False(player.inSlowmo);
        player.slowmoBar = 3;
        Press();
        Assert.True(player.inSlowmo);
        // Of the 3 in the bar, one is taken at the start, and the few frames since have used a
        // little more.
        Assert.InRange(player.slowmoBar, 1.9f, 2);
        Run(0.1f, new(4, 0.5f));
        Assert.Null(player.levit.currentlyLevitating);
        Assert.InRange(Time.Scale, 0.3f, 0.4f);

        // The pause menu takes nothing of it.
        GameManager.main.paused = true;
        Run(5, new(4, 0.5f));
        GameManager.main.paused = false;
        // Five seconds of pause would have emptied the bar if it still ran; only what was used
        // before the pause is missing.
        Assert.InRange(player.slowmoBar, 1.7f, 2);
        Run(2, new(4, 0.5f));
        Assert.False(player.inSlowmo);
        // A full bar is not enough: slow motion has just ended, and it starts again only after the
        // rest of four seconds.
        player.slowmoBar = 5;
        Press();
        Assert.False(player.inSlowmo);
        Run(4, new(4, 0.5f));
        Press();
        Assert.True(player.inSlowmo);
        // Lost stamina ends slow motion at once, though the bar is not empty.
        player.bodyScript.stamina = -1;
        Run(0.05f, new(4, 0.5f));
        Assert.False(player.inSlowmo);

        void Press()
        {
            // The key is looked up in the player's own bindings, so the test holds whatever key is
            // set.
            ScriptedInput.Tap(player.keys["Slowmo"]);
            Run(0.03f, new(4, 0.5f));
        }
    }
}
