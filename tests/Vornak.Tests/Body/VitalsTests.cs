/*
 * Runs a body in a small simulated world and checks how its health, breath, stamina, voice and
 * grip react. The test framework builds a new instance for each test, so the constructor gives
 * each one its own ground and standing body. A test then sets fields on that body, lets the world
 * run and reads the fields back. Sounds, breath noises and dropped weapons are searched for in the
 * whole scene, not on the body.
 */
using Vornak.Body;
using Vornak.Engine.Audio;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Weapons;

namespace Vornak.Tests.Body;

public class VitalsTests
{
    readonly BodyWorld world = new();
    readonly BodyScript body;

    public VitalsTests()
    {
        world.Ground();
        body = world.StandingBody();
    }

    [Fact]
    public void Rest_heals_the_more_the_longer_it_lasts_and_breath_comes_back()
    {
        (body.maxHealth, body.health, body.oxygen) = (1000, 500, 5);
        // Comes before the starting health is read, so whatever this call does to health stays out
        // of the comparison.
        body.Damaged(false);
        float start = body.health;
        world.Run(4);
        float soon = body.health;
        world.Run(8);
        // The second stretch is twice as long, so healing at a steady rate would only double the
        // gain. If the first 4 seconds heal 10, the next 8 must heal more than 40.
        Assert.True(soon > start && body.health - soon > 4 * (soon - start), $"{start} {soon} {body.health}");
        Assert.InRange(body.oxygen, 17, 25);
    }

    [Fact]
    public void The_hurt_and_the_dying_cry()
    {
        GameManager.main.whinesEnabled = true;
        bool Cries(List<AudioClip> voice) => Find.All<AudioSource>().Any(source => source.IsPlaying && voice.Contains(source.Clip!));
        body.DoFallDamage(body.minFallSpeedDamage + 1, null);
        Assert.Equal((true, false), (Cries(body.painNoises), Cries(body.deathNoises)));
        body.Death();
        Assert.True(Cries(body.deathNoises));
    }

    [Fact]
    public void Whoever_is_out_of_breath_is_heard_and_robots_never_tire()
    {
        bool isHeard = false;
        world.Run(4, () =>
        {
            // Set again in each frame, because a resting body would get its breath back within the
            // 4 seconds.
            body.oxygen = 10;
            isHeard |= Find.All<AudioSource>().Any(static source => ResourceManager.main.breathNoises.Contains(source.Clip!));
        });
        Assert.True(isHeard);
        (body.isRobot, body.stamina) = (true, 5);
        world.Frame();
        Assert.Equal(body.health, body.stamina);
    }

    [Fact]
    public void Whoever_is_knocked_out_lets_go_of_the_weapon()
    {
        body.Arm(Resources.Load<WeaponPreset>("Pistol")!);
        body.stamina = -1;
        world.Frame();
        Assert.Equal((true, RagdollState.HalfControl), (body.unarmed, body.controlState));
        Assert.Equal("Pistol", Assert.Single(Find.All<DroppedWeapon>()).stats!.name);
    }

    [Fact]
    public void Enemies_who_see_a_corpse_are_alarmed()
    {
        BodyScript witness = world.StandingBody(6), behindWall = world.StandingBody(-6);
        // The wall reaches from x -3.5 to -2.5 and from the ground up to 5, between the corpse and
        // the body at -6.
        world.Ground(x: -3, top: 5, width: 1, height: 5);
        body.Death();
        world.Run(1);
        Assert.Equal((true, false), (witness.Brain!.alerted, behindWall.Brain!.alerted));
    }
}
