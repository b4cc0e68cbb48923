/*
 * Checks for each listed species that a player who has been seen survives the next two seconds,
 * repeated with 20 seeds because a fight depends on chance. Each round opens a new ring.
 */
using Vornak.Body;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Npc;

namespace Vornak.Tests.Creatures;

public sealed class FairnessTests
{
    /// <summary>Rockets and snipers are feared for it.</summary>
    public static TheoryData<string> Species => [.. FightScene.Species.Select(static s => s.Name).Except(["Abomination", "CarverEnemy"])];

    [Theory]
    [MemberData(nameof(Species))]
    public void A_healthy_player_has_two_seconds_to_answer_whoever_has_seen_him_from_eight_units_away(string species)
    {
        for (int seed = 0; seed < 20; seed++)
        {
            Chance.Seed(seed);
            FightScene.OpenRing();
            BodyScript player = TestScenes.AddBody(new(4, 0.95f));
            (player.team, player.isPlayer) = (BodyScript.PlayersTeam, true);
            player.WakeUp();
            GameManager.Strengthen(player);
            AIScript enemy = FightScene.Place(species, null, "badguys", new(-4, 0.95f)).Brain!;
            // Waits in frames of 0.02 for the enemy to start fighting, for at most 10 seconds, so
            // that the two seconds count from being seen.
            float untilSeen = 10;
            for (; untilSeen > 0 && !enemy.isFighting; untilSeen -= 0.02f) Loop.RunFrame(0.02f);
            Played.Run(2);
            Assert.True(player.isAlive, $"seed {seed}");
        }
    }
}
