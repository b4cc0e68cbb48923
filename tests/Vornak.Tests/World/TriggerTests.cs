/*
 * Checks what the trigger parts of a level do to bodies, crates and listeners. The constructor
 * lays the ground; a test then places a trigger with a record whose id, activId, team, size and
 * force the trigger reads in its own way. It is set off by Activation.Send or by a body inside it,
 * and the world must run before effects that need frames can be checked. A Bell counts the calls
 * that carry its number.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Tests.Body;
using Vornak.World;

namespace Vornak.Tests.World;

public sealed class TriggerTests
{
    readonly BodyWorld world = new();

    public TriggerTests() => world.Ground();

    [Fact]
    public void A_timer_rings_at_once_then_every_cycle_and_can_be_halted()
    {
        Bell bell = Placed.Bell(5);
        Placed.Part<TimedTrigger>("Triggers/Timer", 0, 0, new() { id = 1, activId = 5, force = new(2, 0) });
        world.Frame();
        Assert.Equal(1, bell.Rings);
        // With force.X = 2 as the cycle, rings fall at about 0, 2 and 4 s, which makes three by
        // 4.1 s.
        world.Run(4.1f);
        Assert.Equal(3, bell.Rings);
        Activation.Send(1);
        world.Run(9);
        Assert.Equal(3, bell.Rings);
        // The same id that halted the timer starts it again, but without a ring at once: nothing
        // comes within 1.8 s, the fourth ring by 2 s.
        Activation.Send(1);
        world.Run(1.8f);
        Assert.Equal(3, bell.Rings);
        world.Run(0.2f);
        Assert.Equal(4, bell.Rings);
    }

    [Fact]
    public void A_delay_passes_on_once_after_the_last_call()
    {
        Bell bell = Placed.Bell(5);
        Placed.Part<DelayedTrigger>("Triggers/Delay", 0, 0, new() { id = 1, activId = 5, force = new(1, 0) });
        Activation.Send(1);
        world.Run(0.7f);
        // The second call, at 0.7 s, starts the wait of 1 s afresh. Without that the bell would
        // have rung at 1.0 s, before the check at 1.4 s; now it is due at 1.7 s.
        Activation.Send(1);
        world.Run(0.7f);
        Assert.Equal(0, bell.Rings);
        world.Run(3);
        Assert.Equal(1, bell.Rings);
    }

    /// <summary>A standing body counts as one, a lying one as its limbs.</summary>
    [Theory]
    [InlineData("goodguys", true, false, 0)]
    [InlineData("badguys", true, false, 1)]
    [InlineData("", true, true, 1)]
    [InlineData("goodguys", true, true, 0)]
    [InlineData("", false, false, 1)]
    [InlineData("", false, true, 0)]
    public void A_zone_notices_who_comes_in(string team, bool once, bool isLying, int rings)
    {
        Bell bell = Placed.Bell(5);
        ActivateZoneScript zone = Placed.Part<ActivateZoneScript>("Triggers/ActivateZone", 0, 1.5f, new() { id = 5, team = team, size = new(2, 3) });
        // Set after Placed.Part, whose TakeFrom has already run and cannot overwrite it.
        zone.activateOnce = once;
        BodyScript body = world.StandingBody(5);
        if (isLying)
        {
            body.shockTime = 9;
            body.EnterHalfControl();
        }
        // The body spends a frame at x = 5, outside the zone, so that it comes in instead of
        // beginning there.
        world.Frame();
        body.Transform.Position = new(0, 1);
        world.Run(0.2f);
        Assert.Equal(rings, bell.Rings);
        // The variable still holds its reference, so it equals null only by the component's own
        // comparison, once the zone has been removed. That happens after a ring with activateOnce
        // set, and not otherwise.
        Assert.Equal(once && rings > 0, zone == null);
    }

    [Fact]
    public void A_teleport_zone_moves_whomever_stands_in_it()
    {
        Placed.Part<TeleportZone>("Triggers/TeleportZone", 0, 1, new() { id = 3, size = new(4, 3), force = new(20, 1) });
        BodyScript standing = world.StandingBody(-1), lying = world.StandingBody(1), outside = world.StandingBody(6);
        lying.shockTime = 9;
        lying.EnterHalfControl();
        // Halfway between the zone and its target at x = 20: bodies that were swept there instead
        // of set there would push this crate.
        RigidBody onTheWay = Template.Named("Building/Crate").Create(new Vector2(10, 0.5f)).Get<RigidBody>()!;
        world.Run(0.1f);
        // No zone has id 4, so the standing body must stay near x = -1.
        Activation.Send(4);
        world.Run(0.1f);
        Assert.InRange(standing.Transform.Position.X, -2, 0);
        Activation.Send(3);
        world.Run(0.1f);
        Assert.All([standing, lying], body => Assert.InRange(body.Transform.Position.X, 19, 21));
        // Limbs and tails have transforms of their own and must arrive together with the body.
        Assert.All(lying.limbs.Select(static l => l.Transform).Concat(standing.tails).Concat(lying.tails), part => Assert.InRange(part.Position.X, 18, 22));
        Assert.InRange(onTheWay.Position.X, 9.99f, 10.01f);
        Assert.InRange(outside.Transform.Position.X, 5, 7);
    }

    [Fact]
    public void A_draught_lifts_bodies_and_things()
    {
        BodyScript body = world.StandingBody(-1);
        RigidBody crate = Template.Named("Building/SmallCrate").Create(new Vector2(1, 0.3f)).Get<RigidBody>()!;
        crate.Mass = 1;
        // 20 high around y = 10, the zone reaches from the ground to 20, the upper bound of both
        // checks below.
        Placed.Part<PushZoneScript>("Triggers/PushZone", 0, 10, new() { size = new(6, 20), force = new(0, 28) });
        world.Run(1);
        Assert.InRange(body.Transform.Position.Y, 4, 20);
        Assert.InRange(crate.Position.Y, 1, 20);
    }

    [Fact]
    public void Bad_air_takes_the_breath_and_a_little_more_afterwards()
    {
        SceneObject area = Template.Named("Building/Triggers/NoOxygen").Create(new Vector2(0, 2));
        area.Transform.LocalScale = new(4, 4);
        BodyScript inside = world.StandingBody(), outside = world.StandingBody(9);
        world.Run(3);
        Assert.InRange(inside.oxygen, 0, BodyScript.FullOxygen - 2);
        Assert.Equal(BodyScript.FullOxygen, outside.oxygen);
        inside.Transform.Position = new(9, 1);
        world.Run(0.1f);
        // Leaving the area does not end the loss: some of it must still be pending in
        // forcedOxyLoss.
        Assert.InRange(inside.forcedOxyLoss, 1, 29);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void A_kill_zone_kills_but_not_through_a_limb_that_is_off(int beheads)
    {
        Placed.Part<KillZone>("Triggers/DeathZone", 0, 1, new() { id = beheads, size = new(2, 2) });
        BodyScript victim = world.StandingBody(5), maimed = world.StandingBody(9);
        victim.Transform.Position = new(0, 1);
        LimbScript hand = maimed.limbs[BodyScript.FarHand];
        // Only the severed hand is put into the zone, while its body stays at x = 9 and must live.
        hand.dismembered = true;
        maimed.EnterHalfControl();
        hand.Transform.Position = new(0, 1);
        world.Run(0.1f);
        Assert.Equal((false, true), (victim.isAlive, maimed.isAlive));
        Assert.Equal(beheads > 0, victim.deHeaded);
    }

    [Theory]
    [InlineData(1, "badguys", new[] { 2, 0, 0 })]
    [InlineData(1, "nobody", new[] { 0, 0, 0 })]
    [InlineData(2, "badguys", new[] { 1, 0, 0 })]
    [InlineData(2, "", new[] { 1, 1, 0 })]
    public void A_trigger_decides_about_a_team(int action, string team, int[] states)
    {
        Placed.Part<SpecialTrigger>("Triggers/Special", 0, 0, new() { id = 1, activId = action, team = team, force = new(3, 0) });
        BodyScript[] bodies = [world.StandingBody(0), world.StandingBody(3, team: "others"), world.StandingBody(6, team: "seated")];
        // Flagged as riding, the third body must keep state 0 in all four cases.
        bodies[2].inVehicle = true;
        Activation.Send(1);
        Assert.Equal(states, bodies.Select(b => (int)b.controlState));
        // The record's force.X = 3 becomes the shockTime of those who go into half control, and
        // nobody else may have it.
        Assert.All(bodies, b => Assert.Equal(b.controlState == RagdollState.HalfControl, b.shockTime == 3));
    }

    [Fact]
    public void A_marker_turns_whoever_stands_on_it_round()
    {
        BodyScript on = world.StandingBody(), beside = world.StandingBody(2);
        SceneObject marker = Template.Named("Enemies/TurnAround").Create(on.Transform.Position);
        world.Frame();
        Assert.Equal((false, true, true), (on.isRight, beside.isRight, marker == null));
    }

    [Fact]
    public void Weight_changes_for_everything()
    {
        Placed.Part<GravityTrigger>("Triggers/Gravity", 0, 0, new() { id = 1, force = new(0, 6) });
        RigidBody crate = Template.Named("Building/Crate").Create(new Vector2(0, 0.5f)).Get<RigidBody>()!;
        // The crate comes to rest first, so the change must also reach things that lie still.
        world.Run(2);
        Activation.Send(1);
        world.Run(1);
        // force.Y = 6 is the new pull, upwards: from 0.5 the crate rises by 6 / 2 * 1 * 1 = 3 in a
        // second, to about 3.5.
        Assert.InRange(crate.Position.Y, 3, 4);
    }
}
