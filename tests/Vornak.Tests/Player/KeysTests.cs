/*
 * Presses keys and moves the pointer on a plain floor and checks how the player's body answers:
 * walking, jumping, crouching, kicking, aiming, falling, and standing up again. Input goes through
 * ScriptedInput, Played runs the frames, and the results are read from the body. Two tests hook
 * into the player's frame with PlayerHooks under the number 0, and Dispose removes that hook after
 * each test so that it cannot act in the next one.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Input;
using Vornak.Player;
using Vornak.Weapons;
using Vornak.World;

namespace Vornak.Tests.Player;

public sealed class KeysTests : IDisposable
{
    /// <summary>
    /// Looked up on each use, because a restart of the level makes a new player.
    /// </summary>
    static PlayerScript Me => PlayerScript.player!;

    public KeysTests() => Played.BeginOnFloor();

    public void Dispose() => PlayerHooks.Frame.Detach(0);

    [Fact]
    public void Both_ways_at_once_is_right_and_nobody_moves_whose_keys_are_taken_away()
    {
        ScriptedInput.Hold(Key.A);
        Played.Run(0.1f);
        Assert.Equal(EntityState.MoveLeft, Me.bodyScript.CurrentState);
        // A is still held here, so both directions are pressed and right has to win.
        ScriptedInput.Hold(Key.D);
        Played.Run(0.1f);
        Assert.Equal(EntityState.MoveRight, Me.bodyScript.CurrentState);

        // Returning false keeps the frame from reading the keys, which stay held; without that the
        // body would go on to the right.
        PlayerHooks.Frame.Attach(0, start: static (ref call, _, ref _) =>
        {
            call.Player.bodyScript.CurrentState = EntityState.Idle;
            return false;
        });
        Played.Run(1);
        Assert.InRange(Me.bodyScript.actualVelocity(), -0.2f, 0.2f);
    }

    [Fact]
    public void A_body_that_is_freed_at_the_beginning_of_a_frame_jumps_in_it()
    {
        BodyScript body = Me.bodyScript;
        Played.Run(0.5f);
        (body.shockTime, body.jumpCool) = (1, 1);
        body.EnterHalfControl();
        // The hook runs before the player's own handling of the frame and returns true to let it
        // go on. The press that frees the body is therefore still fresh when the jump is decided.
        // If the order were reversed, the press would meet a body that has no control yet.
        PlayerHooks.Frame.Attach(0, start: static (ref call, _, ref _) =>
        {
            if (QVInput.GetKeyDown(Key.Space)) call.Player.bodyScript.EnterFullControl();
            return true;
        });
        ScriptedInput.Tap(Key.Space);
        Played.Run(0.06f);
        // Only a few frames have passed, so the speed is still close to that of the take-off.
        Assert.InRange(body.rb.Velocity.Y, 8, 12);
    }

    [Fact]
    public void Keys_make_the_body_crouch_kick_empty_its_hands_and_fall()
    {
        BodyScript body = Me.bodyScript;
        ScriptedInput.Hold(Key.S);
        Played.Run(0.5f);
        Assert.Equal(1, body.crouchAmount, 0.05f);
        ScriptedInput.Release(Key.S);
        Played.Run(0.5f);
        Assert.Equal(0, body.crouchAmount, 0.05f);

        // Near enough in front of the feet for a kick to reach it.
        CrateScript crate = Template.Named("Building/SmallCrate").Create(body.Transform.Position + new Vector2(0.75f, -0.6f)).Get<CrateScript>()!;
        Point(new(1, -0.5f));
        Played.Run(0.2f);
        float health = crate.health;
        ScriptedInput.Tap(Key.F);
        Played.Run(0.1f);
        Assert.True(crate.health < health);

        // Given a weapon first, so that H has something to take out of the hands.
        body.Arm(Resources.Load<WeaponPreset>("Pistol")!);
        ScriptedInput.Tap(Key.H);
        Played.Run(0.1f);
        Assert.True(body.unarmed);

        ScriptedInput.Hold(Key.X);
        Played.Run(3);
        Assert.Equal(RagdollState.HalfControl, body.controlState);
        // Nothing but the release is needed: the body must get up by itself within three seconds.
        ScriptedInput.Release(Key.X);
        Played.Run(3);
        Assert.Equal(RagdollState.FullControl, body.controlState);
    }

    [Fact]
    public void The_body_obeys_no_key_while_the_pause_menu_has_stopped_time()
    {
        BodyScript body = Me.bodyScript;
        CrateScript crate = Template.Named("Building/SmallCrate").Create(body.Transform.Position + new Vector2(0.75f, -0.6f)).Get<CrateScript>()!;
        Point(new(1, -0.5f));
        // Charged, so that an empty bar cannot be the reason why slow motion does not start.
        Me.slowmoBar = 5;
        Played.Run(0.2f);
        (float health, Vector2 place) = (crate.health, body.Transform.Position);
        GameManager.main.paused = true;
        Played.Run(2);
        // As when a key was held until then.
        body.CurrentState = EntityState.MoveLeft;
        Played.Run(0.1f);
        // The leftover walking state must be cleared during the pause, or the body would walk on
        // without a key.
        Assert.Equal(EntityState.Idle, body.CurrentState);
        foreach (Key key in new[] { Key.F, Key.Space, Key.Q })
        {
            ScriptedInput.Tap(key);
            Played.Run(0.1f);
        }
        GameManager.main.paused = false;
        // Time to show whether a key tapped during the pause takes effect late. A kick would cost
        // the crate health, slow motion would drain the bar from 5, and a jump would change the
        // height.
        Played.Run(0.3f);
        Assert.Equal((health, 5, false), (crate.health, Me.slowmoBar, Me.inSlowmo));
        Assert.Equal(place.Y, body.Transform.Position.Y, 0.05f);

        // The same kick now works, which proves that the crate was in reach during the pause.
        ScriptedInput.Tap(Key.F);
        Played.Run(0.1f);
        Assert.True(crate.health < health);
    }

    [Theory]
    [InlineData(6, 0)]
    [InlineData(4, 4)]
    [InlineData(-4, 4)]
    [InlineData(-6, -1)]
    public void The_weapon_points_where_the_pointer_is(float x, float y)
    {
        BodyScript body = Me.bodyScript;
        body.Arm(Resources.Load<WeaponPreset>("AssaultRifle")!);
        // The pointer is set anew on each pass because the camera follows the aim and shifts the
        // screen point.
        for (int i = 0; i < 100; i++)
        {
            Point(new(x, y));
            Played.Run(0.02f);
        }
        // Facing turns the direction round for a body that looks left, so one formula serves the
        // cases on both sides.
        Vector2 barrel = body.gunTransform.Right * body.Facing, way = Camera.Main!.ScreenToWorld(QVInput.mousePosition) - body.gunTransform.Position;
        Assert.Equal(0, Angles.Between(barrel, way), 6f);
    }

    /// <summary>
    /// The offset is from the body and holds only for the camera's place at the moment of the call.
    /// </summary>
    static void Point(Vector2 fromBody) => ScriptedInput.Point(Camera.Main!.WorldToScreen(Me.bodyScript.Transform.Position + fromBody));

    [Fact]
    public void The_display_hides_and_the_level_restarts_but_not_before_the_observer()
    {
        PlayerScript first = Me;
        Me.observed = true;
        // While the player is observed, neither key may act: the display stays, and so does the
        // player object.
        Press();
        Assert.True(Me.mainCanvas.IsActive);
        Assert.Same(first, Me);
        Me.observed = false;
        ScriptedInput.Tap(Key.F2);
        Played.Run(0.1f);
        Assert.False(first.mainCanvas.IsActive);
        Press();
        // A different player object is the sign that the level was loaded again.
        Assert.NotSame(first, Me);

        static void Press()
        {
            ScriptedInput.Tap(Key.F2);
            ScriptedInput.Tap(Key.Alpha0);
            Played.Run(1);
        }
    }

    /// <summary>Wherever the player points: no body balances on its bent legs.</summary>
    [Theory]
    [InlineData(1, 0)]
    [InlineData(-1, 0.1f)]
    [InlineData(1, -0.4f)]
    [InlineData(1, 1)]
    public void Who_falls_over_comes_to_lie(float x, float y)
    {
        BodyScript body = Me.bodyScript;
        // The lowest limb of the standing body gives the height of the floor.
        float floor = body.limbs.Min(static limb => limb.Transform.Position.Y);
        foreach (bool isArmed in (bool[])[false, true])
        {
            if (isArmed) body.Arm(Resources.Load<WeaponPreset>("Pistol")!);
            else ScriptedInput.Tap(Key.H);
            Point(new(x, y));
            Played.Run(1);
            ScriptedInput.Hold(Key.X);
            Played.Run(1.5f);
            // The head must come down to within 0.6 of the floor, which a body propped up on its
            // knees would not reach.
            Assert.InRange(body.limbs[BodyScript.Head].Transform.Position.Y - floor, -0.5f, 0.6f);
            ScriptedInput.Release(Key.X);
            // The body gets up again before the second round, which repeats the fall with a pistol
            // in hand.
            Played.Run(3);
        }
    }
}
