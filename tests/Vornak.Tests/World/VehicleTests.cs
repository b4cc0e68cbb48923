/*
 * Drives the kart template through simulated frames to check boarding, steering, crashes, damage
 * and leaving. The constructor lays the ground, places the kart and lets it settle for half a
 * second, so each test begins with a kart at rest and empty. Driver seats a body, Move gives the
 * kart a speed at once, and Speed reads it back. Since the physics decides the exact numbers,
 * results are mostly held against ranges.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.Npc;
using Vornak.Tests.Body;
using Vornak.World;

namespace Vornak.Tests.World;

public sealed class VehicleTests
{
    readonly BodyWorld world = new();
    readonly VehicleBase kart;

    public VehicleTests()
    {
        world.Ground();
        kart = Placed.Part<VehicleBase>("GoKart", 0, 0.35f);
        world.Run(0.5f);
    }

    /// <summary>
    /// Negative when the kart goes left. It is read anew at each use, so conditions handed to Until
    /// see the current value.
    /// </summary>
    float Speed => kart.mainPart.rb.Velocity.X;

    BodyScript Driver()
    {
        BodyScript driver = world.StandingBody();
        driver.TryEnterVehicle();
        // Kart and body each keep a reference to the other. Checking both here makes a failed
        // boarding show before the test proper begins.
        Assert.Equal((driver, kart), (kart.occupant, driver.curVehicle));
        return driver;
    }

    void Move(float speed)
    {
        // The parts are separate rigid bodies held by joints; if only one were set, the others
        // would drag on it. The driver's own body is not among them, so several tests set its
        // velocity as well.
        foreach (VehiclePart part in kart.parts) part.rb.Velocity = new(speed, 0);
    }

    [Fact]
    public void Nobody_rides_out_of_the_level_alive()
    {
        // 20 wide around x = 15, the zone spans 5 to 25, the same range in which the driver must
        // be found. Still carried along at 30, he could be beyond it after a second.
        Placed.Part<KillZone>("Triggers/DeathZone", 15, 0, new() { size = new(20, 20) });
        BodyScript driver = Driver();
        Move(30);
        world.Run(1);
        Assert.InRange(driver.Transform.Position.X, 5, 25);
        Assert.False(driver.isAlive);
    }

    [Theory]
    [InlineData(0, 0, true)]
    [InlineData(0, 7.5f, true)]
    [InlineData(0, 8.5f, false)]
    [InlineData(2.4f, 0, false)]
    public void A_body_gets_into_a_slow_vehicle_beside_it(float away, float speed, bool gets)
    {
        BodyScript body = world.StandingBody(away);
        // The speed limit for boarding lies between 7.5, which is let in, and 8.5, which is not.
        Move(speed);
        kart.EnterVehicle(body);
        Assert.Equal(gets, body.inVehicle);
        Assert.Equal(gets, kart.occupant == body);
    }

    [Fact]
    public void Nobody_gets_into_a_wreck_or_a_drowned_one()
    {
        BodyScript body = world.StandingBody();
        kart.health = 0;
        body.TryEnterVehicle();
        (kart.health, kart.engineDisabled) = (100, true);
        body.TryEnterVehicle();
        Assert.False(body.inVehicle);
    }

    [Fact]
    public void The_driver_goes_right_slowly_back_and_brakes()
    {
        BodyScript driver = Driver();
        driver.CurrentState = EntityState.MoveRight;
        world.Run(1.5f);
        Assert.InRange(Speed, 12, 25);
        Assert.Equal(RagdollState.FullControl, driver.controlState);
        // The seated body must follow the seat closely even at full speed.
        Assert.InRange(Vector2.Distance(driver.Transform.Position, kart.seatPos.Position), 0, 0.1f);

        driver.CurrentState = EntityState.MoveLeft;
        // Steering left first brakes: the time until the speed turns negative must be at least
        // half a second, not a sudden reversal.
        float braking = world.Until(() => Speed < 0, 5);
        Assert.InRange(braking, 0.5f, 3);
        world.Run(4);
        // Backwards the kart stays at 10 or below, while forwards it reached at least 12.
        Assert.InRange(Speed, -10, -5);

        // For a seated body the same call means getting out. Both references must be cleared, and
        // the empty kart rolls to a stop.
        driver.TryEnterVehicle();
        Assert.Equal((null, false, null), (driver.curVehicle, driver.inVehicle, kart.occupant));
        world.Run(3);
        Assert.InRange(Speed, -0.1f, 0.1f);
        Assert.Equal((0, true), (driver.Transform.Angle, driver.CanMove()));
    }

    [Fact]
    public void Below_a_low_ceiling_the_driver_gets_out_unhurt()
    {
        BodyScript driver = Driver();
        // The slab has its top at 3 and is 0.5 thick, so its underside is at 2.5. The driver must
        // be set down below it, neither inside it nor on top.
        world.Ground(top: 3, height: 0.5f);
        driver.TryEnterVehicle();
        world.Run(1);
        Assert.Equal((driver.maxHealth, RagdollState.FullControl), (driver.health, driver.controlState));
        Assert.InRange(driver.Transform.Position.Y, 0.8f, 2);
    }

    [Fact]
    public void An_overturned_kart_stands_on_its_wheels_again_when_somebody_gets_in()
    {
        // A copy, since the loop moves the main part too and the other parts must still turn about
        // its old place.
        Vector2 middle = kart.mainPart.rb.Position;
        foreach (VehiclePart part in kart.parts)
        {
            // Mirroring each place through the middle and adding 180 degrees is a half turn of the
            // whole kart, which keeps the joints unstrained. A part at (0.7, -0.2) from the middle
            // goes to (-0.7, 0.2), then everything is lifted by 1 to clear the ground.
            part.rb.Position = 2 * middle - part.rb.Position + Vector2.UnitY;
            part.rb.Rotation += 180;
        }
        world.Run(1);
        // Makes sure that the kart really lies on its back, or the check after boarding would
        // prove nothing.
        Assert.True(kart.mainPart.Transform.Up.Y < 0);
        Driver();
        world.Run(1);
        Assert.InRange(kart.mainPart.Transform.Up.Y, 0.95f, 1);
    }

    [Fact]
    public void Whoever_is_on_guard_drives_off_in_an_empty_kart()
    {
        AIScript guard = world.StandingBody(-8).Brain!;
        guard.Active = true;
        // On duty but not alerted, the guard must leave the kart alone; only the alert below sends
        // him to it.
        world.Run(2);
        Assert.Null(kart.occupant);
        guard.alerted = true;
        world.Until(() => kart.occupant == guard.body, patience: 5);
        world.Run(2);
        Assert.Equal(guard.body, kart.occupant);
        Assert.True(Speed > 10, $"{Speed}");
    }

    [Fact]
    public void Whoever_is_switched_off_at_the_wheel_wakes_in_his_seat()
    {
        BodyScript driver = Driver();
        driver.CurrentState = EntityState.MoveRight;
        world.Run(1);
        // The kart moves on while the driver's object is off, so on waking his body must be
        // brought back to the seat. Doing so may not jerk the kart: its speed may change by no
        // more than 3.
        driver.Owner.Active = false;
        world.Run(3);
        float speed = Speed;
        driver.Owner.Active = true;
        world.Run(0.1f);
        Assert.InRange(Speed - speed, -3, 3);
        Assert.InRange(Vector2.Distance(driver.Transform.Position, kart.seatPos.Position), 0, 0.3f);
    }

    [Fact]
    public void The_driver_brakes_by_going_down()
    {
        BodyScript driver = Driver();
        driver.CurrentState = EntityState.MoveRight;
        world.Run(1.5f);
        driver.CurrentState = EntityState.Idle;
        float start = Speed;
        world.Run(0.5f);
        float rolling = Speed;
        driver.upVector = -1;
        world.Run(0.5f);
        // Merely rolling for half a second may cost less than 3 of speed, while holding down must
        // cost more than 5 in the same time.
        Assert.True(start - rolling < 3 && rolling - Speed > 5, $"{start} {rolling} {Speed}");
    }

    [Theory]
    [InlineData(EntityState.MoveRight, 1)]
    [InlineData(EntityState.MoveLeft, -1)]
    public void In_the_air_the_driver_turns_the_kart(EntityState way, int side)
    {
        BodyScript driver = Driver();
        // Driver and parts are raised by the same offset, so seat and joints keep their distances,
        // and the height leaves a second without ground contact.
        foreach (RigidBody body in (RigidBody[])[driver.rb, .. kart.parts.Select(static part => part.rb)]) body.Position += new Vector2(0, 30);
        driver.CurrentState = way;
        world.Run(1);
        // Rotation is in degrees and grows when steering right. Multiplying by side makes it
        // positive for both directions, so one range serves.
        Assert.InRange(kart.mainPart.rb.Rotation * side, 5, 300);
    }

    [Theory]
    [InlineData(500, 1)]
    [InlineData(125, 0.7f)]
    [InlineData(50, 0.35f)]
    public void A_damaged_engine_is_weaker(float health, float power)
    {
        BodyScript driver = Driver();
        kart.health = health;
        driver.CurrentState = EntityState.MoveRight;
        world.Run(0.5f);
        // The range for full power is 5.6 to 7.9. At health 125 it shrinks by 0.7 to about 3.9 to
        // 5.5, at 50 by 0.35 to about 2 to 2.8.
        Assert.InRange(Speed, 5.6f * power, 7.9f * power);
    }

    /// <summary>Only hard impacts hurt the driver, and the hardest throw the body out.</summary>
    [Theory]
    [InlineData(5, 0, false)]
    [InlineData(15, 0, false)]
    [InlineData(24, 9.6f, false)]
    [InlineData(32, 12.8f, true)]
    public void A_wall_stops_the_kart_but_not_always_its_driver(float speed, float hurts, bool throws)
    {
        world.Ground(x: 6, top: 1, width: 4, height: 4);
        BodyScript driver = Driver();
        // Keeps damage from falling out of the measurement, so that what the driver loses comes
        // from the impact.
        driver.fallDamageCooldown = 99;
        float before = kart.health;
        Move(speed);
        // Without this the driver's body would begin at rest in a moving kart.
        driver.rb.Velocity = new(speed, 0);
        world.Until(() => Speed < 1, 2);
        world.Frame();
        Assert.Equal(throws, kart.occupant == null);
        // Above the threshold the expected loss is 0.4 of the speed: 24 gives 9.6 and 32 gives
        // 12.8, while 15 gives nothing. Each may be off by 1.5.
        Assert.InRange(driver.maxHealth - driver.health - hurts, -1.5f, 1.5f);
        // From speed 15 up the kart must lose at least as much health as its speed, so between 15
        // and 75 there; at speed 5 it may lose nothing.
        Assert.InRange(before - kart.health, speed > 6 ? speed : 0, 5 * speed);
        world.Run(1);
        Assert.Equal(throws, driver.Transform.Position.X > 5);
    }

    /// <summary>Online the driver hears of a crash when the kart already stands again.</summary>
    [Fact]
    public void Whoever_is_thrown_out_of_a_standing_kart_falls_all_the_same()
    {
        BodyScript driver = Driver();
        world.Run(1);
        driver.ExitVehicle();
        // Comes in the same frame as the exit, whose return to standing must not cancel the fall.
        driver.EnterHalfControl();
        Loop.RunFrame(0.1f);
        Assert.Equal(RagdollState.HalfControl, driver.controlState);
        Assert.InRange(world.Until(() => driver.controlState == RagdollState.FullControl, 5), 0.3f, 4);
    }

    /// <summary>Online he may come down on it, and stands still for the host, who has his place from elsewhere.</summary>
    [Fact]
    public void Whoever_gets_off_behind_the_driver_is_not_run_over()
    {
        BodyScript driver = Driver(), passenger = world.StandingBody();
        kart.Board(passenger, drives: false);
        passenger.Transform.Position = kart.SeatOf(passenger);
        Move(25);
        driver.rb.Velocity = new(25, 0);
        passenger.ExitVehicle();
        // One unit ahead of his seat he is in the path of a kart going at 25, just after leaving
        // it.
        passenger.Transform.Position = kart.SeatOf(passenger) + new Vector2(1, 0);
        world.Run(0.5f);
        Assert.Equal((passenger.maxHealth, driver.maxHealth), (passenger.health, driver.health));
    }

    [Theory]
    [InlineData("Glass")]
    [InlineData("ChainlinkFence")]
    public void A_kart_goes_through_what_breaks(string template)
    {
        Driver().CurrentState = EntityState.MoveRight;
        SceneObject obstacle = Placed.Part<SpriteRenderer>(template, 16, 1).Owner;
        float before = 0;
        world.Until(() =>
        {
            // Keeps the highest speed on the way, as the impact may already have slowed the kart
            // when the condition comes true. An obstacle counts as broken when it is gone or has
            // lost its joint.
            before = Math.Max(before, Speed);
            return obstacle == null || obstacle.Get<FixedJoint>() == null;
        }, 3);
        world.Run(0.1f);
        // Breaking through may cost about a fifth of the speed: from 20 at least 15.6 must remain.
        // The upper bound leaves room for the engine still pulling.
        Assert.InRange(Speed / before, 0.78f, 1.05f);
    }

    [Fact]
    public void A_kart_drives_on_over_what_is_left_of_crates()
    {
        foreach (float x in (float[])[3, 4.2f, 5.4f, 6.6f]) Template.Named("Debris/Crate").Create(new Vector2(x, 0.5f));
        world.Run(1);
        Driver().CurrentState = EntityState.MoveRight;
        Assert.InRange(world.Until(() => kart.mainPart.Transform.Position.X > 9, 6), 1, 2);
    }

    [Fact]
    public void A_corpse_before_its_wheels_does_not_hold_a_kart()
    {
        world.StandingBody(1.4f).Death();
        // Lets the corpse settle before the kart starts against it.
        world.Run(2);
        Driver().CurrentState = EntityState.MoveRight;
        Assert.InRange(world.Until(() => kart.mainPart.Transform.Position.X > 9, 6), 1, 2.5f);
    }

    /// <summary>Off the top of a hill into the dip behind it.</summary>
    [Fact]
    public void A_kart_drives_on_after_a_hard_landing_between_two_slopes()
    {
        SceneObject hills = Template.Named("Building/GroundShape").Create(new Vector2(0, 0.001f));
        // Two hills: up to 2 at x = 20 and down to 0 at x = 30, where the landing is, then up to
        // 3, level from 42 to 50, and down again at 62.
        hills.Get<PolygonCollider>()!.Points = [new(9, 0), new(20, 2), new(30, 0), new(42, 3), new(50, 3), new(62, 0), new(62, -3), new(9, -3)];
        Driver().CurrentState = EntityState.MoveRight;
        Assert.InRange(world.Until(() => kart.mainPart.Transform.Position.X > 62, 12), 4, 11);
        // Wheels that the landing tore off or pushed into the frame would fall outside this
        // distance.
        foreach (VehiclePart wheel in kart.wheels) Assert.InRange(Vector2.Distance(wheel.Transform.Position, kart.mainPart.Transform.Position), 0.6f, 1);
    }

    [Fact]
    public void A_kart_runs_others_over_and_spares_its_driver()
    {
        BodyScript driver = Driver(), victim = world.StandingBody(5);
        Move(12);
        driver.rb.Velocity = new(12, 0);
        world.Run(0.5f);
        Assert.Equal((driver.maxHealth, RagdollState.FullControl), (driver.health, driver.controlState));
        Assert.InRange(victim.health, 1, 30);
        // Breath is knocked out before life.
        Assert.Equal(1.2f, (victim.maxHealth - victim.stamina) / (victim.maxHealth - victim.health), 0.1f);
        Assert.Equal(RagdollState.HalfControl, victim.controlState);
        // The victim must be thrown ahead of the kart; one caught on it would stay close to the
        // driver.
        Assert.True(victim.Transform.Position.X > driver.Transform.Position.X + 2, "The victim rides along.");
    }

    [Fact]
    public void A_wreck_puts_its_driver_out_then_smokes_explodes_and_falls_apart()
    {
        BodyScript driver = Driver();
        VehiclePart nose = kart.parts.Single(p => p.Owner.Name == "Nose");
        nose.Damage(310);
        world.Frame();
        Assert.True(nose.Get<FixedJoint>() == null);
        // The torn-off nose leaves the kart at 500. The blows to the main part then add up to 250
        // for light smoke, 500 for fire and the driver's exit, and 601 for the explosion.
        Assert.Equal(500, kart.health);
        kart.mainPart.Damage(250);
        world.Frame();
        Assert.True(kart.miniSmoke.IsPlaying && !kart.fireSmoke.IsPlaying);
        kart.mainPart.Damage(250);
        world.Run(0.1f);
        Assert.True(kart.fireSmoke.IsPlaying && !kart.miniSmoke.IsPlaying && kart.occupant == null);
        // Takes the driver well away from the coming explosion, while the crate at x = 3 stands
        // near enough to be destroyed.
        driver.Transform.Position = new(40, 1);
        CrateScript crate = Template.Named("Building/Crate").Create(new Vector2(3, 0.5f)).Get<CrateScript>()!;
        kart.mainPart.Damage(101);
        world.Run(0.2f);
        Assert.True(kart.exploded && crate == null);
        Assert.Empty(kart.GetAllInChildren<Joint>());
    }

    [Fact]
    public void Whoever_drives_is_teleported_with_the_kart()
    {
        BodyScript driver = Driver();
        Placed.Part<TeleportZone>("Triggers/TeleportZone", 0, 1, new() { id = 3, size = new(4, 3), force = new(40, 1) });
        Activation.Send(3);
        world.Run(1);
        Assert.All(kart.parts.Select(static p => p.Transform).Append(driver.Transform), part => Assert.InRange(part.Position.X, 38.5f, 41.5f));
        // The target is at y = 1, so this low height shows that the kart has come down on its
        // wheels after arriving.
        Assert.InRange(kart.mainPart.Transform.Position.Y, 0, 0.4f);
    }

    [Fact]
    public void The_tail_touches_things_again_three_seconds_after_the_ride()
    {
        BodyScript driver = Driver();
        // Colliders switched off for the ride are found only with includeInactive. The check for
        // an empty array matters because Assert.All passes on nothing.
        Collider[] tail = driver.tails[0].Owner.GetAllInChildren<Collider>(includeInactive: true);
        Assert.NotEmpty(tail);
        driver.TryEnterVehicle();
        // The two checks, at 2.9 and 3.1 s after getting out, enclose the three seconds.
        world.Run(2.9f);
        Assert.All(tail, c => Assert.False(c.Active));
        world.Run(0.2f);
        Assert.All(tail, c => Assert.True(c.Active));
    }
}
