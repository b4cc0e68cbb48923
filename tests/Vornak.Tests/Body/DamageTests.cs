/*
 * Checks how a body loses health, falls down, dies and comes back, by running short physics scenes
 * and reading the body's health and controlState afterwards. xUnit builds a new instance for every
 * case, so no case shares its BodyWorld with another. A test lays ground, places bodies, sets
 * their state by hand, then steps the world or calls the damage method directly. The order
 * matters: a change that only shows up in simulated time needs a Run or Until before the
 * assertion.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Physics;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;

namespace Vornak.Tests.Body;

public class DamageTests
{
    readonly BodyWorld world = new();

    [Theory]
    [InlineData(4, 0, 1, false)]
    [InlineData(6, 9, 20, true)]
    [InlineData(8, 24, 36, true)]
    [InlineData(20, 80, 120, true)]
    public void Deep_falls_hurt_and_knock_down(float height, float least, float most, bool falls)
    {
        // With 200 health in place of the usual 50, even the 120 that the highest fall may cost
        // leaves the body alive, so the state read at the end comes from the knock-down and not
        // from death.
        world.Ground();
        BodyScript body = world.Body(feet: height);
        body.health = body.maxHealth = body.stamina = 200;
        // Waits first for a fall faster than 5, so that the next wait, which also accepts slow
        // speeds, cannot end before the fall has begun.
        world.Until(() => body.rb.Velocity.Y < -5, 2);
        world.Until(() => body.grounded && body.rb.Velocity.Y > -5, 3);
        world.Run(0.1f);
        Assert.InRange(200 - body.health, least, most);
        Assert.Equal(falls ? RagdollState.HalfControl : RagdollState.FullControl, body.controlState);
    }

    [Fact]
    public void Whoever_lands_crouched_rolls_on_instead_of_falling()
    {
        world.Ground();
        BodyScript body = world.Body(feet: 6);
        body.isCrouching = true;
        world.Until(() => body.rollTime > 0, 3);
        world.Run(0.1f);
        Assert.InRange(body.actualVelocity(), 5, 9);
        Assert.Equal(RagdollState.FullControl, body.controlState);
    }

    /// <summary>
    /// The threshold lies between 14.9 and 15.5 health: just above it the body keeps full control,
    /// just below it goes to HalfControl, and at zero Damaged itself kills.
    /// </summary>
    [Theory]
    [InlineData(15.5f, true, RagdollState.FullControl)]
    [InlineData(14.9f, true, RagdollState.HalfControl)]
    [InlineData(0, false, RagdollState.NoControl)]
    public void Damage_knocks_down_below_the_threshold_and_kills_at_zero(float health, bool lives, RagdollState state)
    {
        world.Ground();
        BodyScript body = world.StandingBody();
        int deaths = 0;
        // Counts deaths across both calls below. With health left, Damaged kills nobody and Death
        // adds the one; at zero Damaged has already killed, and Death must not add a second.
        body.OnDeath.Add(() => deaths++);
        body.health = health;
        body.Damaged(false);
        body.Death();
        if (lives) Assert.Equal(1, deaths);
        else Assert.Equal((1, RagdollState.NoControl), (deaths, body.controlState));

        // A second body, 5 units off, goes through Damaged alone, because the first has been
        // through Death and no longer shows what Damaged did.
        BodyScript other = world.StandingBody(5);
        other.health = health;
        other.Damaged(false);
        Assert.Equal((lives, state), (other.isAlive, other.controlState));
    }

    [Fact]
    public void Who_is_brought_back_stands_up_with_the_weapon_in_hand()
    {
        world.Ground();
        BodyScript body = world.StandingBody();
        body.Death();
        Assert.False(body.gunTransform.Owner.Active);
        // Revival is done by hand: life and health come back before EnterFullControl is called,
        // and the second of running gives the body time to rise.
        body.isAlive = true;
        body.health = body.stamina = 50;
        body.EnterFullControl();
        world.Run(1);
        Assert.True(body.gunTransform.Owner.Active);
        Assert.Equal(RagdollState.FullControl, body.controlState);
        Assert.InRange(body.Transform.Position.Y, 0.85f, 1);

        HingeJoint tail = body.tailBases[0].Get<HingeJoint>()!;
        float limit = tail.UpperAngle;
        // Repeats the change to show that the wider tail limit does not build up: it is 4 times
        // the first value in each round, where multiplying again would give 16 times in the
        // second.
        for (int i = 0; i < 3; i++)
        {
            body.EnterNoControl();
            world.Run(0.1f);
            Assert.Equal(4 * limit, tail.UpperAngle);
            body.controlState = RagdollState.HalfControl;
            world.Run(0.1f);
        }
        Assert.Equal(limit, tail.UpperAngle);

        // Without legs, the request for full control leaves the body in HalfControl.
        body.noLegs = true;
        body.EnterHalfControl();
        body.EnterFullControl();
        Assert.Equal(RagdollState.HalfControl, body.controlState);
    }

    [Fact]
    public void Of_two_impacts_at_once_only_the_first_hurts()
    {
        world.Ground();
        BodyScript body = world.StandingBody();
        // An impact at exactly the minimum speed costs nothing and does not shield against the
        // next one. One unit faster costs 6, so 50 becomes 44, and the same blow again with no
        // time in between costs nothing more.
        body.DoFallDamage(body.minFallSpeedDamage, null);
        Assert.Equal(50, body.health);
        body.DoFallDamage(body.minFallSpeedDamage + 1, null);
        body.DoFallDamage(body.minFallSpeedDamage + 1, null);
        Assert.Equal(44, body.health, 2);
    }

    [Theory]
    [InlineData("goodguys", "badguys", true)]
    [InlineData("badguys", "badguys", false)]
    public void Landing_on_an_enemy_crushes_it(string above, string below, bool hurts)
    {
        world.Ground();
        BodyScript victim = world.StandingBody(team: below);
        BodyScript jumper = world.Body(0.1f, feet: 4, above);
        world.Run(1);
        Assert.True(jumper.isAlive);
        // Crushing must take more than 15 of the 50 health; between team mates the victim keeps
        // its footing as well.
        Assert.Equal(hurts, victim.health < 35);
        Assert.Equal(hurts, victim.controlState == RagdollState.HalfControl);
    }

    [Fact]
    public void Who_is_dying_bleeds_out_unless_it_is_the_player()
    {
        world.Ground();
        BodyScript npc = world.StandingBody(), player = world.StandingBody(5);
        player.isPlayer = true;
        npc.health = player.health = 5;
        world.Run(3);
        // The NPC loses about 1 health per second, so 5 becomes 2 after 3 seconds and is used up
        // before 7. The player starts equally low but gains health instead.
        Assert.InRange(npc.health, 1.8f, 2.2f);
        Assert.InRange(player.health, 8, 10);
        Assert.All([npc, player], static b => Assert.Equal(RagdollState.HalfControl, b.controlState));
        world.Run(4);
        Assert.Equal((false, true), (npc.isAlive, player.isAlive));
    }

    [Fact]
    public void Solid_ground_around_a_body_tears_it_apart_but_a_platform_does_not()
    {
        world.Ground();
        BodyScript buried = world.StandingBody(), onPlatform = world.StandingBody(60);
        // Laid only once the bodies stand there, this block reaches from 20 above to 20 below and
        // encloses the first body. The next one does the same to the second body, and only its tag
        // differs.
        world.Ground(x: 0, top: 20, width: 40, height: 40);
        world.Ground(x: 60, top: 20, width: 40, height: 40, tag: "Platform");
        world.Run(0.3f);
        Assert.All(buried.limbs, static l => Assert.True(l.dismembered || l.index is not (BodyScript.Head or BodyScript.NearThigh)));
        Assert.Equal((false, true), (buried.isAlive, onPlatform.isAlive));
    }

    [Theory]
    [InlineData("badguys", 1)]
    [InlineData("goodguys", 0)]
    public void A_mission_counts_fallen_enemies_once(string team, int counted)
    {
        Played.BeginOnFloor(new LevelPart(new(3, 0.9f), 0, "Enemies/BaseEnemy") { team = team });
        MissionManager mission = MissionManager.main!;
        // The stored count may not start at zero, so the test compares the difference.
        int before = Settings.GetInt("kills");
        BodyScript body = Find.All<BodyScript>().Single(static b => !b.isPlayer);
        body.Death();
        body.Death();
        Assert.Equal((counted, counted), (mission.killAmount, Settings.GetInt("kills") - before));
    }
}
