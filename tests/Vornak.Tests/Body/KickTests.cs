/*
 * Checks whom and what a kick reaches, how hard it strikes and what becomes of the kicker. Tests
 * place a kicker and a target, let them settle, aim through targetLookPos and call Kick. A kick
 * from the ground strikes within that call, so its damage can be read without stepping the world.
 * A kick after a jump strikes during later frames, so those tests run on before they look.
 * Distances are chosen close to the limits of reach, so a change to body size or settling time can
 * turn a hit into a miss.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Scenes;
using Vornak.World;

namespace Vornak.Tests.Body;

public class KickTests
{
    readonly BodyWorld world = new();

    [Theory]
    [InlineData(1)]
    [InlineData(-1)]
    public void A_kick_hurts_whoever_stands_in_front_and_sends_them_flying(int side)
    {
        world.Ground();
        BodyScript kicker = world.Body(), victim = world.Body(0.75f * side);
        // A body faces right at first, so for a victim on the left the kicker has to be turned.
        if (side < 0) kicker.SwitchDir(true);
        world.Run(0.5f);
        float place = victim.Transform.Position.X;
        kicker.targetLookPos = victim.Transform.Position;
        kicker.Kick();
        Assert.Equal((50 - 16.65f, 50 - 21.15f), (victim.health, victim.stamina));
        Assert.Equal(RagdollState.HalfControl, victim.controlState);

        // A second kick straight after the first must do nothing, so health stays at 33.35.
        kicker.Kick();
        Assert.Equal(33.35f, victim.health, 2);
        world.Run(0.2f);
        // Multiplying by side makes away from the kicker positive in both cases. The pelvis must
        // lead the foot by more than 0.2, which shows that the struck body bends and does not
        // slide off upright.
        float hipsBeforeFeet = (victim.limbs[BodyScript.Pelvis].Transform.Position.X - victim.limbs[BodyScript.NearFoot].Transform.Position.X) * side;
        Assert.True(hipsBeforeFeet > 0.2f, "it flies off like a statue");
        world.Run(0.8f);
        Assert.InRange((victim.Transform.Position.X - place) * side, 0.9f, 3.5f);
    }

    [Theory]
    [InlineData(1, 0, 0, false)]
    [InlineData(0.7f, 0, 7, false)]
    [InlineData(1.8f, 0, 7, false)]
    [InlineData(0.8f, 0, -4, false)]
    [InlineData(0.8f, 20, 0, false)]
    [InlineData(0.8f, 30, 0, false)]
    [InlineData(0.8f, -30, 0, false)]
    [InlineData(0.8f, 0, 0, true)]
    public void A_kick_at_the_middle_of_somebody_within_reach_meets_them(float distance, float slope, float speed, bool crouching)
    {
        world.Ground(angle: slope);
        // Sets the victim's feet to the height of the slope at its place: at 0.8 and 30 degrees
        // that is 0.46, plus 0.1 of clearance.
        BodyScript kicker = world.Body(feet: 0.1f), victim = world.Body(distance, distance * MathF.Tan(slope * Angles.ToRadians) + 0.1f);
        kicker.isCrouching = crouching;
        world.Run(0.5f);
        // Set after the settling, since half a second of running at this speed would have changed
        // the distance under test.
        kicker.rb.Velocity = new(speed, 0);
        kicker.targetLookPos = victim.Transform.Position;
        kicker.Kick();
        Assert.True(victim.health < 50);
    }

    [Theory]
    [InlineData(0.5f, 0.4f)]
    [InlineData(2, 1.6f)]
    public void Legs_of_all_sizes_reach_as_far_as_they_are_long(float scale, float reach)
    {
        world.Ground();
        // The first round is within reach, the second 0.6 beyond it. At scale 2 the victims stand
        // 1.8 and 2.4 away, and only the first is hurt. The second pair starts at x = 12, clear of
        // the first.
        foreach (float tooFar in (float[])[0, 0.6f])
        {
            BodyScript kicker = world.Body(20 * tooFar, 2);
            kicker.UpdateScale(scale, false);
            world.Run(1);
            BodyScript victim = world.StandingBody(20 * tooFar + reach + tooFar + 0.2f);
            kicker.targetLookPos = victim.Transform.Position;
            kicker.Kick();
            Assert.Equal(tooFar == 0, victim.health < 50);
        }
    }

    /// <summary>
    /// Half a second after the knock-down the body is still going down; after 2.5 seconds it has
    /// had time to lie flat.
    /// </summary>
    [Theory]
    [InlineData(0.5f)]
    [InlineData(2.5f)]
    public void Whoever_squats_or_lies_is_kicked_away(float timeDown)
    {
        world.Ground();
        BodyScript kicker = world.Body(), victim = world.StandingBody(1);
        victim.shockTime = 5;
        victim.EnterHalfControl();
        world.Run(timeDown);
        // Follows the head, because where it ends up depends on how the body fell.
        kicker.Transform.Position = new(victim.limbs[BodyScript.Head].Transform.Position.X - 0.7f, 0.9f);
        world.Run(0.1f);
        kicker.targetLookPos = new(5, 0.9f);
        float place = victim.Transform.Position.X;
        kicker.Kick();
        world.Run(0.5f);
        // The float as third argument is a tolerance, leaving room for health regained in the half
        // second since the kick. An int there would mean decimal places.
        Assert.Equal(33.35f, victim.health, 0.5f);
        Assert.InRange(victim.Transform.Position.X - place, 0.5f, 4);
    }

    [Fact]
    public void A_flying_kick_lands_later_and_harder_and_throws_the_kicker_down()
    {
        world.Ground();
        BodyScript kicker = world.StandingBody(), victim = world.StandingBody(2.2f);
        kicker.CurrentState = EntityState.MoveRight;
        kicker.Jump();
        world.Run(0.4f);
        // Puts the kicker in mid-air 1.1 from the victim, so the flight from here is the same
        // however the jump went.
        kicker.Transform.Position = new(1.1f, 1.7f);
        kicker.Kick();
        // Nothing is lost at the moment of the kick. The blow lands within the next 0.4 seconds
        // and costs 27 to 29, against 16.65 from a standing kick.
        Assert.Equal(50, victim.health);
        world.Run(0.4f);
        Assert.InRange(victim.health, 50 - 29, 50 - 27);
        world.Run(0.6f);
        Assert.Equal(RagdollState.HalfControl, kicker.controlState);
    }

    [Fact]
    public void A_flying_kick_leaves_the_head_below_the_ceiling()
    {
        world.Ground();
        // This block is 4 thick with its top at 7, so its underside is at 3 and the head must stay
        // just below that. The lower bound makes sure the jump really took place.
        world.Ground(top: 7, height: 4);
        BodyScript kicker = world.StandingBody();
        kicker.Jump();
        world.Run(0.1f);
        kicker.Kick();
        float highest = 0;
        world.Run(0.6f, () => highest = Math.Max(highest, kicker.headTransform.Position.Y));
        Assert.InRange(highest, 2.3f, 2.9f);
    }

    [Fact]
    public void Who_has_just_run_off_an_edge_kicks_at_once_and_lands_standing()
    {
        // The upper floor ends at x = 0 and the lower one lies 1 unit below, where the victim
        // waits 1.2 beyond the edge.
        world.Ground(x: -10, width: 20);
        world.Ground(top: -1);
        BodyScript kicker = world.StandingBody(-1), victim = world.StandingBody(1.2f, feet: -1);
        kicker.CurrentState = EntityState.MoveRight;
        world.Until(() => !kicker.grounded, 2);
        kicker.targetLookPos = new(5, 1);
        kicker.Kick();
        // Being off the ground by running and not by a jump, the kicker strikes within the call,
        // as from the ground.
        Assert.True(victim.health < 50);
        world.Run(1, () => Assert.Equal(RagdollState.FullControl, kicker.controlState));
    }

    [Fact]
    public void A_flying_kick_that_has_landed_strikes_nobody()
    {
        world.Ground();
        BodyScript kicker = world.StandingBody(), victim = world.StandingBody(0.8f);
        kicker.Jump();
        // So late in the jump, the kicker touches down before the blow is due. The victim stands
        // near enough for a standing kick, so full health shows that the flying one was dropped.
        world.Run(0.65f);
        kicker.Kick();
        world.Run(0.6f);
        Assert.Equal(50, victim.health);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(-1)]
    public void A_kicked_crate_is_damaged_and_slides_away(int side)
    {
        world.Ground();
        BodyScript kicker = world.Body();
        // Same turn as for a victim on the left; the crate's place and the aim are mirrored by
        // side too.
        if (side < 0) kicker.SwitchDir(true);
        CrateScript crate = Template.Named("Building/Crate").Create(new Vector2(0.85f * side, 0.5f)).Get<CrateScript>()!;
        world.Run(0.5f);
        float health = crate.health;
        kicker.targetLookPos = new(side, 0.3f);
        kicker.Kick();
        Assert.Equal(health - 16.65f, crate.health, 0.01f);
        // The pose of the leg is seen only after a frame, whereas the damage was there at once.
        world.Frame();
        float foot = kicker.limbs[BodyScript.NearFoot].Transform.Position.Y;
        Assert.True(foot < 0.3f, $"the foot is set on the crate, at {foot}");
        world.Run(0.5f);
        Assert.True(crate.Transform.Position.X * side > 1.5f);
    }

    [Theory]
    [InlineData(0.26f, 0)]
    [InlineData(0.97f, 0)]
    [InlineData(0.97f, 6)]
    public void What_the_sole_touches_is_kicked_wherever_one_looks(float gap, float lookHeight)
    {
        world.Ground();
        BodyScript kicker = world.StandingBody();
        // The centre lies half a unit beyond gap, so the values run from a crate almost touching
        // the body to one at the end of its reach. In the last case the look goes steeply upwards,
        // and the crate must move all the same.
        Transform crate = Template.Named("Building/MilitaryCrate").Create(new Vector2(gap + 0.5f, 0.5f)).Transform;
        world.Run(0.2f);
        float place = crate.Position.X;
        kicker.targetLookPos = new(1.5f, lookHeight);
        kicker.Kick();
        world.Run(0.5f);
        Assert.True(crate.Position.X > place + 0.5f);
    }

    [Fact]
    public void A_kicked_kart_rolls_away_unharmed()
    {
        world.Ground();
        VehicleBase kart = Template.Named("Building/GoKart").Create(new Vector2(2.2f, 0.6f)).GetInChildren<VehicleBase>()!;
        world.Run(1);
        // Measures from the leftmost edge of the kart's colliders after it has settled, so the
        // distance holds whatever its shape or final place.
        BodyScript kicker = world.StandingBody(kart.parts.Min(static p => p.col.Bounds.Min.X) - 0.6f);
        (float health, float place) = (kart.health, kart.mainPart.Transform.Position.X);
        kicker.targetLookPos = new(5, 0.5f);
        kicker.Kick();
        world.Run(0.5f);
        Assert.Equal(health, kart.health);
        Assert.True(kart.mainPart.Transform.Position.X > place + 0.3f);
    }

    [Fact]
    public void Glass_bursts_at_the_second_kick_or_the_first_out_of_the_air()
    {
        world.Ground();
        BodyScript kicker = world.StandingBody();
        SceneObject Pane() => Template.Named("Building/Glass").Create(new Vector2(0.8f, 1));
        SceneObject first = Pane();
        world.Run(0.1f);
        kicker.targetLookPos = new(5, 1);
        kicker.Kick();
        // A kick straight after another has no effect, so time must pass before the second.
        world.Run(0.7f);
        Assert.True(first != null);
        kicker.Kick();
        world.Frame();
        // The variable still refers to the pane, so this can hold only because SceneObject's own
        // comparison treats a removed object as null. Assert.Null would look at the reference and
        // fail.
        Assert.True(first == null);

        SceneObject second = Pane();
        world.Run(0.7f);
        kicker.Jump();
        // Leaves the kicker in the air, so this pane meets a flying kick and must burst at the
        // first blow.
        world.Run(0.42f);
        kicker.Kick();
        world.Run(0.4f);
        Assert.True(second == null);
    }

    [Fact]
    public void A_kicked_barrel_lands_before_it_can_kill_the_kicker()
    {
        world.Ground();
        BodyScript kicker = world.Body();
        CrateScript barrel = Template.Named("Building/ExplodingBarrel").Create(new Vector2(0.75f, 0.5f)).Get<CrateScript>()!;
        world.Run(0.5f);
        kicker.targetLookPos = new(3, 0.9f);
        kicker.Kick();
        world.Run(2);
        // After 2 seconds the barrel must have come down between 2 and 6 units away with little
        // health left, but not yet none.
        Assert.InRange(barrel.health, 0.1f, 4);
        Assert.InRange(barrel.Transform.Position.X, 2, 6);
    }
}
