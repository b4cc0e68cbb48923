/*
 * Measures how hard a fight is by letting a simulated beginner play each setup twenty times and
 * holding the number of victories within bounds. Victories begins a new level for every round,
 * arms the player and hands the enemies to a Newcomer made by the given function. The round number
 * seeds both the game and the Newcomer, so all setups are tried with the same seeds.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Scenes;
using Vornak.Levels;
using Vornak.Npc;
using Vornak.Player;
using Vornak.Weapons;

namespace Vornak.Tests.Npc;

/// <summary>What somebody new to the game is up to, with a pistol against others with pistols.</summary>
public sealed class NewcomerTests
{
    const int Fights = 20;

    static readonly LevelPart one = Enemy(-9), cover = new(new(-1, 0.625f), 0, "Building/WhiteTile") { size = new(0.6f, 1.25f) };
    static readonly LevelPart[] three = [one, Enemy(-10), Enemy(-11)];

    static LevelPart Enemy(float x) => new(new(x, 0.95f), 0, "Enemies/BaseEnemy") { activId = 1, team = "badguys" };

    /// <summary>
    /// At least 17 of 20.
    /// </summary>
    [Fact]
    public void One_is_easy() => Assert.InRange(Victories(static seed => new(seed), [one]), 0.85f * Fights, Fights);

    [Fact]
    public void Three_are_too_many_in_the_open_but_not_from_behind_cover_or_beside_a_barrel()
    {
        int open = Victories(static seed => new(seed), three);
        int covered = Victories(static seed => new(seed, ducks: true), [.. three, cover]);
        Vector2 barrel = new(-8, 0.5f);
        int blown = Victories(static seed => new(seed), [.. three, new(barrel, 0, "Building/ExplodingBarrel")], barrel);
        // Of 20 fights, at most 8 may be won in the open, but at least 9 from cover and 12 beside
        // the barrel.
        Assert.True(open <= 0.4f * Fights && covered >= 0.45f * Fights && blown >= 0.6f * Fights, $"{open}, {covered}, {blown} of {Fights}");
    }

    static int Victories(Func<int, Newcomer> player, LevelPart[] parts, Vector2? barrel = null)
    {
        int won = 0;
        for (int seed = 0; seed < Fights; seed++)
        {
            // Seeded before the level begins, so that chance during its start repeats too.
            Chance.Seed(seed);
            Played.BeginOnFloor(parts);
            BodyScript me = PlayerScript.player!.bodyScript;
            me.Arm(Resources.Load<WeaponPreset>("Weapons/Pistol")!);
            me.ammoAmount[0] = 999;
            List<BodyScript> enemies = [.. Find.All<AIScript>().Where(static brain => !brain.body.isPlayer).Select(static brain => brain.body)];
            if (player(seed).Beats(enemies, barrel)) won++;
        }
        return won;
    }
}
