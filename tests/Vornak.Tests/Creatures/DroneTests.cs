/*
 * Checks how a drone hunts, hovers, collides and breaks, in a world that is new for each test.
 * Bodies of the players' team are its prey and those of the default team are left alone. Tests
 * place a drone through its template, push it by setting its velocity or health, run the world and
 * look at the drone and at whoever it met.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Creatures;
using Vornak.Engine.Audio;
using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.Tests.Body;

namespace Vornak.Tests.Creatures;

public sealed class DroneTests
{
    readonly BodyWorld world = new();

    static DroneScript Drone(float x, float y) => Template.Named("Enemies/Drone").Create(new Vector2(x, y)).Get<DroneScript>()!;

    [Fact]
    public void It_hunts_enemies_in_sight_and_rams_them_to_the_ground_again_and_again()
    {
        world.Ground();
        BodyScript friend = world.StandingBody(40), enemy = world.StandingBody(team: BodyScript.PlayersTeam);
        DroneScript drone = Drone(9, 5);
        int falls = 0;
        bool lay = false;
        world.Run(20, () =>
        {
            bool lies = enemy.controlState != RagdollState.FullControl;
            // Counts only the frame in which the body goes down. To be counted twice it has to
            // stand up in between, which is what shows that the drone comes back.
            if (lies && !lay) falls++;
            lay = lies;
            Assert.InRange(drone.Transform.Position.Y, 0.2f, 10);
        });
        Assert.Same(enemy, drone.target);
        Assert.InRange(falls, 2, 10);
        Assert.Equal(50, friend.health);
    }

    [Fact]
    public void It_hangs_in_the_air_while_there_is_nobody_to_hunt()
    {
        world.Ground();
        world.StandingBody();
        DroneScript drone = Drone(6, 4);
        world.Run(5);
        Assert.Null(drone.target);
        Assert.True(Vector2.Distance(drone.Transform.Position, new(6, 4)) < 0.2f, $"{drone.Transform.Position}");
    }

    [Fact]
    public void A_wall_hurts_it_but_only_damage_breaks_it_and_then_it_falls_dead()
    {
        world.Ground();
        // The wall's left face is at 19, 2 units from the drone, which flies at it with a speed of
        // 10.
        world.Ground(x: 20, top: 40, width: 2, height: 60);
        DroneScript drone = Drone(17, 5);
        // Kept because the script goes when the drone breaks, while its object stays behind as a
        // wreck.
        SceneObject thing = drone.Owner;
        drone.rb.Velocity = new(10, 0);
        world.Run(1);
        Assert.InRange(drone.health, 51, 53);
        // Health below zero does nothing by itself; the drone breaks when it is next sent damage.
        // Three hits in a row must still leave just one particle light.
        drone.health = -5;
        world.Run(0.5f);
        Assert.True(drone != null);
        for (int pellet = 0; pellet < 3; pellet++) thing.Send("Damage", 1f);
        world.Run(2);
        // The variable is never reassigned, so this holds only because the component's own ==
        // treats a removed one as null. Assert.Null would compare the reference and fail.
        Assert.True(drone == null);
        Assert.Single(thing.GetAllInChildren<ParticleLight>());
        Assert.InRange(thing.Transform.Position.Y, 0.2f, 0.5f);
        Assert.False(thing.Get<AudioSource>()!.IsPlaying);
        Assert.DoesNotContain(thing.GetAllInChildren<RotorLook>(), static rotor => rotor.IsActive);
    }

    [Fact]
    public void Whoever_lies_neither_hurts_it_nor_is_rammed()
    {
        world.Ground();
        BodyScript fallen = world.StandingBody();
        fallen.Death();
        // Lets the corpse come to rest, so that the drone can be placed right above where the
        // torso ends up.
        world.Run(3);
        DroneScript drone = Drone(fallen.mainTorso.Transform.Position.X, 3);
        // At 12 units a second it covers the 3 units to the ground well within the half second.
        drone.rb.Velocity = new(0, -12);
        float health = fallen.health;
        world.Run(0.5f);
        Assert.Equal(60, drone.health);
        // The dead go on bleeding.
        Assert.InRange(fallen.health, health - 1, health);
    }
}
