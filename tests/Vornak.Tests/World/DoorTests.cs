/*
 * Moves doors, lifts, a press and a belt, and checks where they end up and what happens to the
 * bodies and crates on or under them. A door is placed with an id, a speed and a second position,
 * and Activation.Send with that id sets it going or turns it round. Most tests send, run the world
 * long enough for the journey and compare positions. The last one plays a small level through key
 * presses instead.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Player;
using Vornak.Tests.Body;
using Vornak.World;

namespace Vornak.Tests.World;

public sealed class DoorTests
{
    /// <summary>
    /// No ground is laid for all tests alike. Those that need it lay it themselves, so that it does
    /// not get in the way of a lift.
    /// </summary>
    readonly BodyWorld world = new();

    /// <summary>
    /// The speed travels in activId and the second position in force. That position is a place in
    /// the world and not an offset, so a door at x 9 that only rises needs (9, 4).
    /// </summary>
    static DoorScript Door(float x, float y, Vector2 opensTo, int speed = 5, int id = 1) =>
        Placed.Part<DoorScript>("Door", x, y, new() { id = id, activId = speed, size = new(3, 0.5f), force = opensTo });

    [Fact]
    public void A_door_travels_between_its_places_and_turns_back_on_the_way()
    {
        DoorScript door = Door(0, 0, new(0, 4), speed: 10), other = Door(9, 0, new(9, 4), id: 2);
        world.Run(0.1f);
        Activation.Send(1);
        world.Run(0.2f);
        // At a speed of 10 the door has covered about 2 of its 4 units after 0.2 s. Turned back
        // for 0.1 s, it should be near 1.
        Assert.InRange(door.rb.Position.Y, 1.6f, 2.4f);
        Activation.Send(1);
        world.Run(0.1f);
        Assert.InRange(door.rb.Position.Y, 0.6f, 1.4f);
        // A third signal sends it up again. The 3 units left take 0.3 s, so one second is ample.
        Activation.Send(1);
        world.Run(1);
        Assert.Equal((new Vector2(0, 4), true), (door.rb.Position, door.hasStopped));
        // This door has id 2, which was never sent, so it must not have moved.
        Assert.Equal(Vector2.Zero, other.rb.Position - new Vector2(9, 0));
    }

    [Fact]
    public void A_door_mover_sends_its_doors_elsewhere()
    {
        DoorScript door = Door(0, 0, new(0, 4), id: 7), other = Door(9, 0, new(9, 4), id: 8);
        Placed.Part<DoorPosChanger>("Triggers/DoorMover", 0, 0, new() { id = 1, activId = 7, force = new(-5, 2) });
        // The order matters: the mover, id 1, has to change the goal of door 7 before that door is
        // sent off. Door 8 is not named by the mover and goes to its own goal.
        foreach (int id in (int[])[1, 7, 8]) Activation.Send(id);
        world.Run(2);
        Assert.Equal((new Vector2(-5, 2), new Vector2(9, 4)), (door.rb.Position, other.rb.Position));
    }

    [Theory]
    [InlineData(0, 6)]
    [InlineData(8, 0)]
    public void A_door_carries_its_passenger(float across, float up)
    {
        // The lift is 0.5 thick, so a middle at -0.25 puts its top at 0, where the body stands.
        // The longer trip, 8 units at a speed of 3, takes about 2.7 s of the 4 s run.
        DoorScript lift = Door(0, -0.25f, new(across, up - 0.25f), speed: 3);
        BodyScript body = world.StandingBody();
        float beside = body.Transform.Position.X;
        Activation.Send(1);
        world.Run(4);
        Assert.True(lift.hasStopped);
        Assert.Equal(RagdollState.FullControl, body.controlState);
        // With the journey taken away, the passenger may have slid by 0.7 at most and must stand
        // as high above the lift as before.
        Assert.InRange(body.Transform.Position.X - across - beside, -0.7f, 0.7f);
        Assert.InRange(body.Transform.Position.Y - up, 0.8f, 1);
    }

    [Fact]
    public void Whoever_lies_on_a_fast_lift_stays_on_top_of_it()
    {
        // The ground ends at x -3, just where the lift, 6 wide around 0, begins, so the two do not
        // overlap.
        world.Ground(x: -103, width: 200);
        DoorScript lift = Placed.Part<DoorScript>("Door", 0, -2.5f, new() { id = 1, activId = 18, size = new(6, 5), force = new(0, 0.5f) });
        BodyScript body = world.StandingBody(x: -1.5f);
        body.EnterHalfControl();
        // Longer than the test lasts, so that the body does not get up before the lift has
        // stopped.
        body.shockTime = 9;
        world.Run(2);
        Activation.Send(1);
        float deepest = 0;
        // Half a second in steps of 0.02 s, while the lift rises 3 units in about 0.17 s. Looking
        // at each step catches a body that sinks in and is pushed out again before the end.
        for (int i = 0; i < 25; i++)
        {
            world.Run(0.02f);
            // The lift is 5 high, so 2.5 above its middle is its top. A positive result is how far
            // the middle of the torso lies beneath it.
            deepest = Math.Max(deepest, lift.rb.Position.Y + 2.5f - body.mainTorso.Position.Y);
        }
        Assert.True(lift.hasStopped);
        Assert.InRange(deepest, 0, 0.2f);
    }

    [Fact]
    public void A_press_breaks_what_it_closes_on()
    {
        world.Ground();
        // The lower side of the press comes down from 4 to 0.1, which leaves no room for a crate.
        // It reaches 1.5 to either side, so the crate at 4 stays clear.
        Placed.Part<DoorScript>("Door", 0, 5.5f, new() { id = 1, activId = 14, size = new(3, 3), force = new(0, 1.6f) });
        SceneObject under = Template.Named("Building/MetalCrate").Create(new Vector2(0, 0.6f)), beside = Template.Named("Building/Crate").Create(new Vector2(4, 0.5f));
        world.Run(0.5f);
        Activation.Send(1);
        world.Run(1);
        Assert.Equal((true, false), (under == null, beside == null));
    }

    [Fact]
    public void A_belt_carries_things_and_stays_itself()
    {
        MovingBelt belt = Placed.Part<MovingBelt>("Belt", 0, 0, new() { size = new(12, 0.5f), force = new(3, 0) });
        belt.Get<SpriteRenderer>()!.Size = new(12, 0.5f);
        RigidBody crate = Template.Named("Building/Crate").Create(new Vector2(-5, 0.8f)).Get<RigidBody>()!;
        BodyScript body = world.Body(-3, 0.25f);
        world.Run(2);
        // Two seconds at a speed of 3 carry a thing 6 units at most, from -5 to 1 for the crate
        // and from -3 to 3 for the body. The ranges allow for a slower start.
        Assert.InRange(crate.Position.X, -0.5f, 1.1f);
        Assert.InRange(body.Transform.Position.X, 1, 3.2f);
        Assert.Equal(Vector2.Zero, belt.Transform.Position);
    }

    [Fact]
    public void The_player_presses_buttons_and_opens_the_locked_door()
    {
        // The goal in force has the same x as the part itself, so a door built with this goes
        // straight up.
        LevelPart Part(string path, float x, int id, int activId = 0) => new(new(x, 0.9f), 0, path) { id = id, activId = activId, size = new(1, 2), force = new(x, 5) };
        Played.Begin(new Level
        {
            parts =
            [
                new(new(0, -1), 0, "Building/WhiteTile") { size = new(100, 2) }, Part("Building/PlayerSpawn", 0, 1),
                Part("Building/Button", 0.5f, 1, activId: 1), Part("Building/Button", 6, 2),
                Part("Building/Door", 10, 1), Part("Building/Door", 12, 1), Part("Building/KeyDoor", 14, 69, 5),
            ],
        }.Write());
        // The indexes below count on Find.All giving the doors in the order of the parts, which
        // makes the last one the key door.
        DoorScript[] doors = [.. Find.All<DoorScript>()];
        PlayerScript player = PlayerScript.player!;
        Played.Run(0.5f);
        Assert.True(player.buttonOutline.Active);

        ScriptedInput.Tap(Key.E);
        Played.Run(0.1f);
        Assert.Equal([false, false, true], doors.Select(d => d.followingFirstPoint));
        Assert.False(player.buttonOutline.Active);
        // The button that was pressed is used up and only the one at 6 is left, so the next press
        // of E must change nothing.
        Assert.Single(Find.All<ButtonScript>());
        ScriptedInput.Tap(Key.E);
        Played.Run(0.1f);
        Assert.False(doors[0].followingFirstPoint);

        // The pause menu stops time, and nobody opens anything.
        GameManager.main.paused = true;
        Played.Run(2);
        ScriptedInput.Tap(Key.Q);
        Played.Run(0.1f);
        GameManager.main.paused = false;
        Played.Run(0.5f);
        // The press of Q during the pause must not be kept and acted on once time runs again.
        Assert.True(doors[2].followingFirstPoint);

        // The values are not used; the loop just presses Q twice. The first press opens the door
        // and the second must not shut it.
        foreach (bool _ in (bool[])[true, false])
        {
            ScriptedInput.Tap(Key.Q);
            Played.Run(0.1f);
            Assert.False(doors[2].followingFirstPoint);
        }
    }
}
