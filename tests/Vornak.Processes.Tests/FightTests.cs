/*
 * Leads players through shots, kicks, rockets, deaths and a level's triggers, and compares what
 * each of them reports. Begin fills a lobby and loads a level; Place, Attack and Hurt build on
 * each other to stand players up, strike one blow and check it on both sides. An order takes
 * effect only in the player's later frames, so the tests let frames go by with Plays or wait with
 * Until before they judge. Each test has a Party of its own, and they share nothing but constants
 * and the text of the flat level.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Levels;
using Vornak.Weapons;

namespace Vornak.Tests.Processes;

/// <summary>Players who hurt each other, each in a process of his own.</summary>
public sealed class FightTests
{
    /// <summary>
    /// Packets that are lost, doubled and unevenly late put the word "once" to the test: a wound
    /// may be neither missing nor counted twice.
    /// </summary>
    const string BadLine = "--loss 10 --twice 2 --delay 70-130 --seed 1";

    /// <summary>
    /// The tile is 200 wide about x = 0, so there is ground from -100 to 100. The tests stay on it:
    /// whoever stands apart is at -95, and the last rocket's victim at 94.
    /// </summary>
    static readonly string flatLevel = new Level
    {
        parts = [new(new(0, -1), 0, "Building/WhiteTile") { size = new(200, 2) }, new(new(0, 1), 0, "Building/PlayerSpawn")]
    }.Write();

    /// <summary>The first one is the host.</summary>
    static Player[] Begin(Party party, string rules, params string[] names)
    {
        // Joined in the order of the names, so all[0] is the one who creates the lobby and loads
        // the level.
        Player[] all = [.. names.Select(party.Join)];
        all[0].Does($"create Ring {rules} --max-players {all.Length + 1}");
        foreach (Player guest in all[1..]) guest.Does("join Ring");
        // Names counts the player himself too, hence all.Length and not one less. The level waits
        // for this, so that everybody is a member when it starts.
        party.Until("all are in the lobby", () => all.All(p => p.Sees().Names.Count == all.Length));
        all[0].Does($"level {party.NewFile(flatLevel)}");
        party.Until("all see each other", () => all.All(p => p.Sees().Bodies.Count == all.Length));
        return all;
    }

    static void Place(Party party, params (Player Player, float X)[] places)
    {
        // All places are judged by what the first player listed sees, so the wait ends only when
        // the others' moves have reached him.
        Player seeing = places[0].Player;
        party.Until("they stand there for the others too", () =>
        {
            (Player Player, float X)[] missing = [.. places.Where(p => !seeing.Sees().Bodies.TryGetValue(p.Player.Sees().Id, out Player.Body? seen) || MathF.Abs(seen.X - p.X) > 0.3f)];
            // Whoever has just been thrown down may slip away once more.
            foreach ((Player player, float x) in missing) player.Does($"body stand {x}");
            // Time for the order to arrive and to show. The next look sends it again to whoever is
            // still more than 0.3 off.
            if (missing.Length > 0) Thread.Sleep(400);
            return missing.Length == 0;
        });
    }

    /// <summary>The first one does something to the second, who stands on his right. The third one stands apart, and nothing may happen to him.</summary>
    /// <param name="then">What he holds when it hits.</param>
    static void Attack(Party party, Player[] who, string weapon, string key, float place, float distance, string? then = null)
    {
        // The third one's place never changes, so the blows, from -80 on, fall well to his right.
        Place(party, (who[0], place), (who[1], place + distance), (who[2], -95));
        who[0].Does($"body hold {weapon}");
        who[0].Does($"body aim {who[1].Sees().Id}");
        who[0].Plays(30);
        foreach (Player player in who)
        {
            // What the players have counted so far is wiped just before the blow, after the
            // aiming, so that the numbers read later belong to this blow.
            player.Does("body forget");
            player.Plays(1);
        }
        who[0].Does($"body do {key}");
        if (then == null) return;
        // The weapon changes shortly after the shot, while a rocket is still flying; its damage
        // must not depend on what the shooter holds when it lands.
        who[0].Plays(3);
        who[0].Does($"body hold {then}");
    }

    /// <summary>Health that comes back before anybody has looked, when a frame takes long.</summary>
    const float Regained = 0.5f;

    /// <param name="least">Health that it takes, for each wound if there are some. Packets that get lost come later.</param>
    static Player.Fight Hurt(Party party, Player[] who, string weapon, string key, float place, float distance, float least, string? then = null)
    {
        // Waits until the victim has as many wounds as the attacker made and has lost enough for
        // them. With a least of 20 and three wounds that is 0.99 * 20 * 3 - 0.5 = 58.9; a blow
        // without wounds counts as one, which makes 19.3.
        Attack(party, who, weapon, key, place, distance, then);
        party.Until($"{key} with {weapon} from {who[0].Name} hurts {who[1].Name}", () =>
        {
            int[] made = who[0].Sees().Fight!.MadeWounds;
            Player.Fight now = who[1].Sees().Fight!;
            return now.OwnWounds.Length == made.Length && now.Lost >= 0.99f * least * Math.Max(1, made.Length) - Regained;
        });
        // Whatever comes twice has come by then.
        Thread.Sleep(600);
        // Read anew after the pause, since the values that ended the wait would not show a second
        // arrival.
        Player.Fight hurt = who[1].Sees().Fight!, own = who[0].Sees().Fight!;
        Assert.Equal(who[0].Sees().Id, hurt.HurtBy);
        // Flames of an earlier blast may still take a little.
        Assert.InRange(who[2].Sees().Fight!.Lost + own.Lost, 0, 3);
        // Sorted, because packets may arrive in another order; a wound that is missing, doubled or
        // elsewhere makes the two lists differ.
        Assert.Equal(own.MadeWounds.Order(), hurt.OwnWounds.Order());
        return hurt;
    }

    [Fact]
    public void Over_a_bad_line_everybody_hurts_everybody_once_and_where_he_is_hit()
    {
        using Party party = new(BadLine);
        // Ten times the health leaves a victim room for a whole row of weapons, one after the
        // other.
        Player[] all = Begin(party, "--pvp --health-factor 10", "Ann", "Bob", "Eve");
        (Player ann, Player bob, Player eve) = (all[0], all[1], all[2]);
        // Each round moves 55 to the right, to ground without cracks: -80, -25, 30, and 85 for the
        // last rocket.
        float place = -80;
        // Host against guest, guest against host, and guest against guest, with the remaining one
        // standing apart.
        foreach (Player[] who in (Player[][])[[ann, bob, eve], [bob, ann, eve], [bob, eve, ann]])
        {
            foreach (string weapon in (string[])["Pistol", "Garand", "Shotgun"])
            {
                WeaponPreset gun = Strengths.Gun(weapon);
                // The weakest and the strongest single hit. With damage 20, range 4, falloff 0.5
                // and critDamage 1, least is 20 - 4 - 3 = 13 and most is 24 * 2 = 48, so two hits
                // may take up to 96.96.
                float least = gun.damage - gun.damageRange - 6 * gun.falloff, most = (gun.damage + gun.damageRange) * (1 + gun.critDamage);
                Player.Fight hurt = Hurt(party, who, weapon, "Fire", place, 5, least);
                int hits = hurt.OwnWounds.Length;
                // One bullet must hit, and there can be no more wounds than the gun has bullets,
                // even if packets come twice.
                Assert.InRange(hits, 1, gun.bulletAmount);
                Assert.InRange(hurt.Lost, 0, 1.01f * hits * most);
            }
            // The last argument is the tolerance, as the victim may have regained that much before
            // the look.
            Assert.Equal(Strengths.Kick, Hurt(party, who, "None", "Kick", place, 1, Strengths.Kick).Lost, Regained);
            // In a lobby rockets are twice as strong. The host's victims burn a little, too.
            Assert.InRange(Hurt(party, who, "None;None;Rocket launcher", "Fire", place + 20, 9, 2 * Strengths.Rocket, then: "Pistol").Lost, 0, 3.5f * Strengths.Rocket);
            // The shooter's own list is the measure; the others must have the same cracks in the
            // same order.
            string[] cracks = who[0].Sees().Fight!.Cracks;
            Assert.NotEmpty(cracks);
            party.Until("all see the same cracks", () => all.All(player => player.Sees().Fight!.Cracks.SequenceEqual(cracks)));
            place += 55;
        }
        Attack(party, [bob, eve, ann], "None;None;Rocket launcher", "Fire", place, 9);
        // Three frames put the rocket on its way before Bob restarts, which counts as his one
        // death.
        bob.Plays(3);
        bob.Does("body do Restart");
        party.Until("a rocket hurts although its shooter has died meanwhile", () => eve.Sees().Fight!.Lost >= Strengths.Rocket && bob.Sees().Fight!.Deaths == 1);
        Assert.All(all, static player => Assert.Equal(0, player.Sees().Errors));
    }

    [Fact]
    public void Friends_do_not_hurt_each_other()
    {
        using Party party = new(BadLine);
        // No "--pvp" among the rules: that alone makes these three friends.
        Player[] all = Begin(party, "", "Ann", "Bob", "Eve");
        foreach (Player[] who in (Player[][])[[all[0], all[1], all[2]], [all[1], all[2], all[0]]])
            foreach ((string weapon, string key, float distance) in ((string, string, float)[])[("Garand", "Fire", 5), ("None", "Kick", 1), ("None;None;Rocket launcher", "Fire", 9)])
            {
                Attack(party, who, weapon, key, 0, distance);
                // Until cannot wait for something that must not happen. Without this pause the
                // check would pass before a blow had time to arrive.
                Thread.Sleep(1200);
                // MadeWounds is checked too: the attacker must not believe that he has hit,
                // either.
                Assert.All(who, static player => Assert.Equal((0, 0, 0), (player.Sees().Fight!.Lost, player.Sees().Fight!.OwnWounds.Length, player.Sees().Fight!.MadeWounds.Length)));
            }

        // Who shoots while he stands on somebody's head does not land there with each shot.
        all[1].Does($"body stand {all[2].Sees().Bodies[all[2].Sees().Id].X.ToString(System.Globalization.CultureInfo.InvariantCulture)} 3");
        all[1].Does("body hold Machine gun");
        all[1].Plays(75);
        // Only after 75 frames, so that his landing on the head is not counted; the 500 frames of
        // fire that follow must add none.
        foreach (Player player in all) player.Does("body forget");
        all[1].Does("hold Mouse0");
        all[1].Plays(500);
        all[1].Does("release Mouse0");
        Assert.All(all, static player => Assert.Equal((0, 0), (player.Sees().Fight!.Lost, player.Sees().Fight!.Landings)));
    }

    [Fact]
    public void The_dead_come_back_until_their_lives_are_used_up_and_then_watch()
    {
        using Party party = new(BadLine);
        Player[] all = Begin(party, "--pvp --lives 2 --respawn-seconds 1 --respawn-weapon Garand", "Ann", "Bob", "Eve");
        (Player ann, Player bob, Player eve) = (all[0], all[1], all[2]);
        // Two rounds for two lives: after the first death he must come back, after the second he
        // must not.
        for (int life = 1; life <= 2; life++)
        {
            party.Until("Bob can be hurt", () => bob.Sees().Fight!.IsAlive);
            bob.Plays(100);
            Place(party, (eve, 0), (bob, 5), (ann, -20));
            eve.Does("body hold Shotgun");
            eve.Does($"body aim {bob.Sees().Id}");
            eve.Plays(25);
            // Wipes Deaths and Kills as well, which is why both rounds wait for 1 and the second
            // not for 2.
            foreach (Player player in all) player.Does("body forget");
            party.Until("Eve kills Bob", () =>
            {
                // Fires anew at every look, since one shot may miss or not be enough.
                eve.Does("body do Fire");
                return bob.Sees().Fight!.Deaths == 1;
            });
            // Eve learns of the kill over the bad line, so her count may come later than Bob's
            // death.
            party.Until("she sees it", () => eve.Sees().Fight!.Kills == 1);
            if (life == 1) party.Until("he comes back with what the lobby gives him", () => bob.Sees().Fight is { IsAlive: true, Weapons: ["Garand", "", ""] } back && back.Health == back.MaxHealth);
        }
        party.Until("all see his gun on the ground", () => all.All(static player => Array.Exists(player.Sees().Place.Weapons, static lying => lying.StartsWith("Garand", StringComparison.Ordinal))));
        ushort anns = ann.Sees().Id, eves = eve.Sees().Id;
        party.Until("he watches Ann", () => bob.Sees().Fight!.Watches == anns);
        bob.Does("hold D");
        bob.Does("release D");
        party.Until("then Eve", () => bob.Sees().Fight!.Watches == eves);
        // Gives a wrong return time to show before the check that he is still dead.
        bob.Plays(100);
        Assert.False(bob.Sees().Fight!.IsAlive);
        ann.Does("restart");
        // The third scene is the restarted level, after the menu and the first run; Watches is 0
        // again when he watches nobody.
        party.Until("a new beginning gives him his lives back", () => bob.Sees() is { Scenes.Count: 3, Fight: { IsAlive: true, Watches: 0 } });
    }

    [Fact]
    public void What_a_level_does_to_players_it_does_to_all_of_them()
    {
        // The ids that the triggers below get and that "activate" names, so each can be set off by
        // itself.
        const int leap = 1, stun = 2, death = 3;
        using Party party = new(BadLine);
        Player[] all = Begin(party, "", "Ann", "Bob", "Eve");
        (Player ann, Player bob, Player eve) = (all[0], all[1], all[2]);
        ann.Does($"level {party.NewFile(new Level
        {
            parts =
            [
                .. Level.Read(flatLevel).parts,
                new(new(30, 2), 0, "Building/Triggers/TeleportZone") { id = leap, size = new(6, 4), force = new(60, 1.1f) },
                new(new(0, 9), 0, "Building/Triggers/Special") { id = stun, activId = 2, force = new(3, 0), team = BodyScript.PlayersTeam },
                new(new(0, 9), 0, "Building/Triggers/Special") { id = death, activId = 1, team = BodyScript.PlayersTeam }
            ]
        }.Write())}");
        // Three scenes are the menu, the flat level and this one; the count keeps the wait from
        // ending while a player is still in the flat level.
        party.Until("all are in the level", () => all.All(static p => p.Sees() is { Scenes.Count: 3, Bodies.Count: 3 }));
        // The zone is 6 wide about x = 30, from 27 to 33, so Bob alone stands in it.
        Place(party, (ann, 0), (bob, 30), (eve, -30));
        ann.Does($"activate {leap}");
        party.Until("Bob is where the zone leads, and nobody else", () =>
            all.All(p => p.Sees().Bodies is { } seen && MathF.Abs(seen[bob.Sees().Id].X - 60) < 2 && MathF.Abs(seen[eve.Sees().Id].X + 30) < 2));
        // Falls and deaths count from here on, without what the leap may have caused.
        foreach (Player player in all) player.Does("body forget");
        ann.Does($"activate {stun}");
        party.Until("all fall", () => all.All(static p => p.Sees().Fight!.Falls > 0));
        party.Until("and get up", () => all.All(static p => !p.Sees().Fight!.Lies));
        ann.Does($"activate {death}");
        party.Until("all die", () => all.All(static p => p.Sees().Fight!.Deaths == 1));
    }

    [Fact]
    public void Forged_words_change_nothing()
    {
        using Party party = new();
        Player[] all = Begin(party, "--pvp --can-grab", "Ann", "Bob", "Eve");
        Place(party, (all[0], -20), (all[1], 0), (all[2], 20));
        // Each player's account of himself before the forgeries; it must be the same text
        // afterwards.
        string[] before = [.. all.Select(static p => p.Sees().Fight!.Self)];
        // Bob is a guest, and his victims are the host and another guest, so both ways are tried.
        foreach (Player victim in (Player[])[all[0], all[2]]) all[1].Does($"body forge {victim.Sees().Id}");
        Thread.Sleep(2000);
        Assert.Equal(before, all.Select(static p => p.Sees().Fight!.Self));
        Assert.All(all, player => Assert.Equal((0, 0), (player.Sees().Errors, player.Sees().Fight!.Deaths)));
        // Eve was put at 20, give or take 0.3, and must not have been dragged away.
        Assert.InRange(all[2].Sees().Bodies[all[2].Sees().Id].X, 19, 21);
    }

    [Fact]
    public void Who_leaves_a_lobby_is_as_before()
    {
        using Party party = new();
        Player[] all = [party.Join("Ann"), party.Join("Bob")];
        // "alone" loads a level, so the menu must have finished loading first.
        party.Until("both are in the menu", () => all.All(static p => p.Sees() is { Scenes.Count: 1, IsLoading: false }));
        foreach (Player player in all) player.Does($"alone {party.NewFile(flatLevel)}");
        party.Until("each stands in a level", () => all.All(static p => p.Sees().Fight != null));
        foreach (Player player in all) player.Plays(50);
        // Taken before there is any lobby, and alike for both, so one text serves to check host
        // and guest at the end.
        string before = all[0].Sees().Fight!.Self;
        Assert.Equal(before, all[1].Sees().Fight!.Self);
        all[0].Does("create Ring --pvp --lives 1 --health-factor 3 --regen-factor 5 --initial-scale 1.5");
        all[1].Does("join Ring");
        // That Self differs proves that the rules have taken hold; otherwise the return to the old
        // text would prove nothing.
        party.Until("the lobby's rules hold", () => all.All(p => p.Sees() is { IsInLobby: true, Fight.Self: var now, Bodies.Count: 2 } && now != before));
        all[0].Does("update --health-factor 6");
        // The factor 6 makes 600 from a basis of 100. Whoever was full at 300 under the factor 3
        // must be full again, not left at half.
        party.Until("whoever was well is well with more health, too", () => all.All(static p => p.Sees().Fight is { MaxHealth: 600, Health: 600, Lies: false }));
        foreach (Player player in all) player.Plays(25);
        all[1].Does("leave");
        // Fight may be null on the way out of the lobby; that is unequal to the old text, so the
        // wait simply goes on.
        party.Until("all is as before for the guest", () => all[1].Sees().Fight?.Self == before);
        all[0].Does("close");
        party.Until("and for the host", () => all[0].Sees().Fight!.Self == before);
    }
}
