using Vornak.Levels;
using Vornak.Weapons;

namespace Vornak.Tests.Processes;

/// <summary>The host's enemies in everybody's game.</summary>
public sealed class NpcTests
{
    const string BadLine = "--loss 10 --twice 2 --delay 70-130 --seed 1";

    static LevelPart Enemy(float x, string kind = "BaseEnemy") => new(new(x, 1.1f), 0, $"Enemies/{kind}") { id = 1, activId = 1, team = "badguys" };

    static LevelPart Wall(float x) => new(new(x, 3), 0, "Building/WhiteTile") { size = new(1, 6) };

    static readonly string den = new Level
    {
        parts =
        [
            new(new(0, -1), 0, "Building/WhiteTile") { size = new(200, 2) }, new(new(0, 1), 0, "Building/PlayerSpawn"),
            // The first two are shot at, and nobody else. The players who come stand behind a wall of their own, where no fire reaches them.
            // Whoever strolls further than 26 from the players rests.
            Enemy(-21), Wall(-17), Enemy(-12), Wall(-5), Wall(4), Enemy(8), Enemy(11), Enemy(14, "SharkEnemy"), Enemy(17, "RobotEnemy"), Enemy(20, "AvyEnemy")
        ]
    }.Write();

    static (string Name, Player.Npc Npc)[] InOrder(Player player) =>
        [.. player.Sees().Hunt.Npcs.Select(static npc => (npc.Key, npc.Value)).OrderBy(static npc => npc.Value.Places[0])];

    /// <summary>Who sees them alike: the same limbs in the same places, cut off and on fire.</summary>
    static bool IsAlike(Player.Npc a, Player.Npc b) =>
        a.IsShown && b.IsShown && (a.Species, a.IsAlive, a.State, a.Weapon, a.Parts) == (b.Species, b.IsAlive, b.State, b.Weapon, b.Parts) && (!a.IsAlive || MathF.Abs(a.Health - b.Health) < 3)
        && a.Lost.SequenceEqual(b.Lost) && a.Burning.SequenceEqual(b.Burning) && a.Wounds.SequenceEqual(b.Wounds) && a.Places.Zip(b.Places).All(static at => MathF.Abs(at.First - at.Second) < 0.15f);

    static void Agree(Party party, Player[] all, string when) => party.Until($"all see the same enemies {when}", () =>
    {
        Dictionary<string, Player.Npc>[] seen = [.. all.Select(static player => player.Sees().Hunt.Npcs)];
        return seen.All(npcs => npcs.Count == seen[0].Count && npcs.All(npc => seen[0].TryGetValue(npc.Key, out Player.Npc? other) && IsAlike(npc.Value, other)));
    });

    /// <summary>Health that one blow has taken, for the host. One that misses is done again.</summary>
    /// <param name="distance">To the right; the walls are on the other side.</param>
    static float Hurt(Player host, Player who, string weapon, string key, string npc, float distance)
    {
        who.Does($"body hold {weapon}");
        who.Does($"npc aim {npc}");
        float before = 0;
        for (int blow = 0; blow < 5; blow++)
        {
            // Whoever comes near wakes them.
            host.Does("npc calm");
            who.Does(FormattableString.Invariant($"body stand {host.Sees().Hunt.Npcs[npc].Places[0] + distance}"));
            who.Plays(75);
            before = host.Sees().Hunt.Npcs[npc].Health;
            who.Does($"body do {key}");
            // News that gets lost comes later. They slowly get well again.
            for (int i = 0; i < 20; i++)
            {
                Thread.Sleep(100);
                if (before - host.Sees().Hunt.Npcs[npc].Health is > 5 and var lost) return lost;
            }
        }
        return 0;
    }

    [Fact]
    public void Everybody_fights_the_same_enemies()
    {
        using Party party = new(BadLine);
        Player ann = party.Join("Ann"), bob = party.Join("Bob");
        ann.Does("create Den --max-players 4 --health-factor 20");
        bob.Does("join Den");
        party.Until("both are in the lobby", () => ann.Sees().Names.Count == 2 && bob.Sees().Names.Count == 2);
        ann.Does($"level {party.NewFile(den)}");
        party.Until("they see each other", () => ann.Sees().Bodies.Count == 2 && bob.Sees().Bodies.Count == 2);
        ann.Does("npc calm");
        Agree(party, [ann, bob], "at first");
        string[] enemies = [.. InOrder(ann).Select(static npc => npc.Name)];
        Assert.Equal(7, enemies.Length);
        Assert.All(bob.Sees().Hunt.Npcs.Values, static npc => Assert.False(npc.IsThinking));

        // A client's blow takes what the host's takes.
        WeaponPreset pistol = Strengths.Gun("Pistol");
        foreach ((Player who, string npc, int side) in ((Player, string, int)[])[(ann, enemies[0], -1), (bob, enemies[1], 1)])
        {
            Assert.InRange(Hurt(ann, who, "Pistol", "Fire", npc, 3 * side), pistol.damage - pistol.damageRange - 6 * pistol.falloff - 1, (pistol.damage + pistol.damageRange) * (1 + pistol.critDamage));
            Assert.Equal(Strengths.Kick, Hurt(ann, who, "None", "Kick", npc, side), 2f);
        }

        // Bob kills one, and goes on shooting at it where it lies.
        foreach (Player player in (Player[])[ann, bob]) player.Does("body forget");
        party.Until("Bob kills an enemy", () =>
        {
            Hurt(ann, bob, "Shotgun", "Fire", enemies[1], 3);
            return !ann.Sees().Hunt.Npcs[enemies[1]].IsAlive;
        });
        party.Until("it counts once", () => new[] { ann, bob }.All(static player => player.Sees().Place.Kills.Contains("6/7")));
        party.Until("Bob sees its weapon", () => bob.Sees().Hunt.WeaponsOnGround > 0);
        party.Until("the kill is his", () => bob.Sees().Fight!.Kills > 0);
        Assert.Equal((1, 1, 0, 1), (ann.Sees().Hunt.WeaponsOnGround, bob.Sees().Hunt.WeaponsOnGround, ann.Sees().Fight!.Kills, bob.Sees().Fight!.Kills));
        Assert.Contains(ann.Sees().Hunt.Npcs[enemies[1]].Wounds, static holes => holes > 0);
        // Enemies far from all players rest. The last one may have strolled 3 units away before they were calmed.
        ann.Does("body stand 2");
        party.Until("the others are awake again", () => ann.Sees().Hunt.Npcs.Values.All(static npc => npc.IsShown));
        ann.Does($"npc burn {enemies[2]}");
        ann.Does($"npc cut {enemies[3]}");
        party.Until("one burns, one has lost an arm", () => bob.Sees().Hunt.Npcs is var npcs && npcs[enemies[2]].Burning.Length > 0 && npcs[enemies[3]].Lost.Length > 0);

        // Who comes now sees old wounds.
        Player eve = party.Join("Eve");
        eve.Does("join Den");
        party.Until("Eve is there", () => eve.Sees().Bodies.Count == 3);
        Agree(party, [ann, bob, eve], "when Eve has come");
        Assert.Equal(0, eve.Sees().Hunt.Bleeding);

        // They hunt clients too.
        ann.Does("body stand -90");
        eve.Does("body stand -80");
        bob.Does("body stand 18");
        bob.Does("body forget");
        ann.Does("npc wake");
        party.Until("they hurt Bob", () => bob.Sees().Fight!.Lost > 10);
        Assert.Equal(0, ann.Sees().Fight!.Lost);

        eve.Does("leave");
        party.Until("Eve's live on by themselves", () => eve.Sees().Hunt.Npcs.Values.All(static npc => npc.IsThinking));
        Assert.All([ann, bob, eve], static player => Assert.Equal(0, player.Sees().Errors));
    }
}
