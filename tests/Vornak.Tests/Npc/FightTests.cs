/*
 * Lets characters act under their own AI in small scenes and checks the outcome: who wins, where
 * they go, whether they shoot and what they carry. The first test leaves whole duels to
 * FightScene. The others build a BodyWorld with its ground, set up a brain and then advance frames
 * through Run, Until or Frame. Until gives the seconds that passed, so a result below its patience
 * means that the condition came true.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Npc;
using Vornak.Tests.Body;
using Vornak.Weapons;
using Vornak.World;

namespace Vornak.Tests.Npc;

public sealed class FightTests
{
    /// <summary>Rockets and grenades may kill both.</summary>
    [Fact]
    public void Fights_of_all_species_end_with_a_winner_and_nobody_runs_against_a_wall()
    {
        int species = FightScene.Species.Count, won = 0;
        for (int i = 0; i < 3 * species; i++)
        {
            // The opponent moves one further after each full round: at i = 0 species 0 meets 1,
            // and at i = species it meets 2. The modulo wraps the last ones round to the first.
            string left = FightScene.Species[i % species].Name, right = FightScene.Species[(i + 1 + i / species) % species].Name;
            FightScene.Outcome outcome = FightScene.Fight(left, right, seed: i);
            if (outcome.Winner != null) won++;
            Assert.True(outcome.AgainstWall < 5, $"{left} or {right} ran against a wall for {outcome.AgainstWall} s");
        }
        // One fight in twenty may end without a winner.
        Assert.True(won >= 0.95f * 3 * species, $"{won}");
    }

    [Fact]
    public void Who_lost_sight_of_a_target_goes_to_where_it_was_and_climbs_over_what_is_in_the_way()
    {
        BodyWorld world = new();
        world.Ground();
        // The block stands between the hunter at 0 and the hunted at 12, so passing 10 means
        // getting over it.
        world.Ground(x: 6, top: 1.2f, width: 2, height: 1.2f);
        BodyScript hunted = world.StandingBody(12, team: BodyScript.PlayersTeam);
        AIScript hunter = world.StandingBody().Brain!;
        hunter.Active = true;
        world.Until(() => hunter.isFighting, patience: 5);
        // Moved 50 down, the target is out of sight, and only the place where it was last seen is
        // left to go to.
        hunted.Transform.Position = new(12, -50);
        world.Run(1);
        Assert.False(hunter.seesPlayer);
        Assert.True(world.Until(() => hunter.body.Transform.Position.X > 10, patience: 15) < 15, $"{hunter.body.Transform.Position}");
    }

    [Fact]
    public void Nobody_stays_in_a_fire()
    {
        BodyWorld world = new();
        world.Ground();
        AIScript guard = world.StandingBody().Brain!;
        guard.Active = true;
        guard.body.fireImmunityTime = 0;
        Template.Named("Spawnables/FireParticle").Create(new Vector2(0, 0.3f)).Get<FireScript>()!.fuel = 60;
        world.Run(3);
        Assert.True(MathF.Abs(guard.body.Transform.Position.X) > 1 && guard.body.health > 40, $"{guard.body.Transform.Position} {guard.body.health}");
    }

    /// <summary>Under a ceiling that nobody can shoot over.</summary>
    [Theory]
    [InlineData(8, false, true)]
    [InlineData(8, true, false)]
    [InlineData(25, false, false)]
    public void Nobody_shoots_at_friends_or_from_outside_the_picture(float distance, bool hasFriendBetween, bool shoots)
    {
        BodyWorld world = new();
        world.Ground();
        // Top 4 less height 2 puts the underside at 2.
        world.Ground(top: 4, height: 2);
        AIScript shooter = world.StandingBody().Brain!;
        shooter.Active = true;
        shooter.body.Arm(Resources.Load<WeaponPreset>("Weapons/Pistol")!);
        BodyScript target = world.StandingBody(distance, team: BodyScript.PlayersTeam);
        if (hasFriendBetween) world.StandingBody(2);
        // The result is ignored, because at 25 a fight need not begin.
        world.Until(() => shooter.isFighting, patience: 5);
        int loaded = shooter.weapon.ammo;
        for (int i = 0; i < 150; i++)
        {
            // Putting the shooter back and healing the target in each frame keeps the distance as
            // given and the target alive through all 150 frames.
            shooter.body.Transform.Position = shooter.body.Transform.Position with { X = 0 };
            target.health = target.maxHealth;
            world.Frame();
        }
        Assert.Equal(shoots, shooter.weapon.ammo < loaded);
    }

    [Theory]
    [InlineData(0, 0, true)]
    [InlineData(8, 9, false)]
    public void A_random_weapon_is_one_of_that_power_or_none(int minPower, int maxPower, bool isArmed)
    {
        BodyWorld world = new();
        world.Ground();
        GameManager.main.allWeapons.AddRange(Resources.LoadAll<WeaponPreset>("Weapons"));
        SceneObject made = Template.Named("Enemies/BaseEnemy").Create(new Vector2(0, 0.95f));
        // These must be set before the first frame runs, since the weapon is picked at the start.
        AIScript brain = made.Get<AIScript>()!;
        (brain.randomizeWeaponOnStart, brain.minPower, brain.maxPower) = (true, minPower, maxPower);
        world.Run(0.1f);
        Assert.Equal(isArmed, !brain.body.unarmed);
        if (isArmed) Assert.Equal((minPower, brain.body.weapon.stats.magSize), (brain.body.weapon.stats.powerLevel, brain.body.weapon.ammo));
    }
}
