/*
 * Proves that tuned body values sent as text reach live bodies and can be taken back. The test
 * notes the player's and a shark's own values, sends host settings through MultiplayerSession, and
 * compares after short runs that let them take effect.
 */
using Vornak.Body;
using Vornak.Engine.Scenes;
using Vornak.Levels;
using Vornak.Online;
using Vornak.Tests.Players;

namespace Vornak.Tests.Modes;

public sealed class TunerTests : MirrorGame
{
    const string Base = "Enemies/BaseEnemy", Shark = "Enemies/SharkEnemy";

    /// <summary>
    /// Builds one "key=value" line for each of the numbers 0, 3 and 5; Able reads the matching
    /// fields in the same order, so the two must change together.
    /// </summary>
    static string Text(string species, float health, float speed, float aim) =>
        string.Join('\n', new[] { (0, health), (3, speed), (5, aim) }.Select(tuned => $"{VornTunerValues.Key(species, tuned.Item1)}={tuned.Item2}"));

    static (float, float, float) Able(BodyScript body) => (body.maxHealth, body.maxSpeed, body.aimSpeedMult);

    [Fact]
    public void Tuned_species_change_at_once_and_back()
    {
        parts = [new TunedNpcs()];
        Begin(new LevelPart(new(8, 1.1f), 0, Shark) { id = 1, activId = 1, team = "badguys" });
        Run(0.2f);
        BodyScript shark = Find.All<BodyScript>(includeInactive: true).Single(static body => !body.isPlayer);
        shark.Transform.Root.Owner.Active = true;
        shark.Brain!.Active = false;
        Run(0.2f);
        (float, float, float) own = Able(Own), other = Able(shark);

        (rules.VornTuner, rules.VornTunerNpcs) = (Text(Base, 500, 20, 3) + "\n" + Text(Shark, 700, 21, 4), true);
        Assert.True(MultiplayerSession.UpdateHostSettings(rules, rules.Parse(8)));
        Run(0.1f);
        Assert.Equal(((500, 20, 3), (700, 21, 4)), (Able(Own), Able(shark)));

        // With this off the shark returns to its noted values while the player's body stays tuned.
        rules.VornTunerNpcs = false;
        MultiplayerSession.UpdateHostSettings(rules, rules.Parse(8));
        Run(0.1f);
        Assert.Equal(((500, 20, 3), other), (Able(Own), Able(shark)));

        MultiplayerSession.Shutdown();
        Run(0.1f);
        Assert.Equal((own, other), (Able(Own), Able(shark)));
        Assert.True(Own.health <= Own.maxHealth);
        // The next host has changed less, and is heard all the same.
        VornTuner.Receive(1, Text(Shark, 700, 21, 4), true, false);
        // Three lines give three values; the six sent earlier must not linger.
        Assert.Equal(3, VornTuner.Values.Count);
    }
}
