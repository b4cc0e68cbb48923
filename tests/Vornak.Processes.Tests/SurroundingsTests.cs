/*
 * Checks that a level's doors, buttons, lamps, weather and weapons are in the same state in each
 * player's game, also for one who comes late, and that a player who leaves changes only his own.
 * Guests act through Stand and Press, which wait until the host sees them in place. Look turns a
 * player's surroundings into text, and the local functions Agree and Lie wait until the games
 * match. The steps of each test build on the state left by those before, so their order matters.
 */
using System.Text.Json;
using Vornak.Levels;

namespace Vornak.Tests.Processes;

/// <summary>A place with doors, buttons, lamps and weather, in everybody's game.</summary>
public sealed class SurroundingsTests
{
    const string BadLine = "--loss 10 --delay 70-130 --seed 1";

    /// <summary>
    /// The first three are values for activId, and what they mean depends on the part that carries
    /// them; KeyDoor is an id.
    /// </summary>
    const int Once = 1, RainChanger = 0, FinishMission = 3, KeyDoor = 69;

    /// <summary>
    /// Parts work together by a shared id: button 1 moves the door at 10, button 2 the door at -10
    /// and the weather, zone 3 sets the gravity, button 4 ends the mission, and the timer names
    /// door 5 in its activId. Doors are reported in the order in which they stand here, so moving
    /// one in this list changes the indices used below.
    /// </summary>
    static readonly string house = new Level
    {
        parts =
        [
            new(new(0, -1), 0, "Building/WhiteTile") { size = new(200, 2) }, new(new(0, 1), 0, "Building/PlayerSpawn"),
            Door(10, 1), new(new(5, 1.2f), 0, "Building/Button") { id = 1 },
            Door(-10, 2), new(new(-5, 1.2f), 0, "Building/Button") { id = 2, activId = Once }, new(new(0, 9), 0, "Building/Triggers/Weather") { id = 2, activId = RainChanger, force = new(0.75f, 0) },
            new(new(20, 1.5f), 0, "Building/Triggers/ActivateZone") { id = 3, size = new(3, 3) }, new(new(0, 9), 0, "Building/Triggers/Gravity") { id = 3, force = new(0, -20) },
            new(new(40, 2), 0, "Building/KeyDoor") { id = KeyDoor, activId = 10, size = new(1, 4), force = new(40, 7) },
            // Open from the beginning on.
            Door(-50, 5), new(new(0, 9), 0, "Building/Triggers/Timer") { activId = 5, force = new(9999, 0) },
            new(new(-20, 3), 0, "Building/Lamp"), new(new(-30, 3), 0, "Building/Lamp"),
            new(new(-40, 1.2f), 0, "Building/Button") { id = 4 }, new(new(0, 9), 0, "Building/Triggers/Special") { id = 4, activId = FinishMission }
        ]
    }.Write();

    /// <summary>It opens upwards.</summary>
    static LevelPart Door(float x, int id) => new(new(x, 2), 0, "Building/Door") { id = id, activId = 10, size = new(1, 4), force = new(x, 7) };

    /// <summary>The host does what players ask of him where he sees them.</summary>
    static void Stand(Party party, Player player, Player host, float x)
    {
        // The wait looks at the host's picture, which lags behind the player's own. For x = 5 the
        // host has to show him between 4 and 6; a body the host does not have yet counts as not
        // there.
        player.Does($"body stand {x}");
        ushort id = player.Sees().Id;
        party.Until($"{player.Name} stands at {x}", () => host.Sees().Bodies.TryGetValue(id, out Player.Body? seen) && MathF.Abs(seen.X - x) < 1);
    }

    /// <summary>
    /// Host is whoever decides for the player: the lobby's host, the host himself for his own
    /// presses, or the player once he has left.
    /// </summary>
    static void Press(Party party, Player player, Player host, float x)
    {
        Stand(party, player, host, x);
        player.Plays(25);
        player.Does("body do Use");
    }

    /// <summary>
    /// Text is compared because arrays inside a record are equal only when they are the same
    /// object. Shatters is set to 0 since it counts what a player has witnessed, which differs for
    /// one who came later.
    /// </summary>
    static string Look(Player player) => JsonSerializer.Serialize(player.Sees().Place with { Shatters = 0 });

    [Fact]
    public void A_house_is_the_same_for_all_who_are_in_it_whoever_changes_it()
    {
        using Party party = new(BadLine);
        Player ann = party.Join("Ann"), bob = party.Join("Bob");
        ann.Does("create House --max-players 4");
        bob.Does("join House");
        party.Until("both are in the lobby", () => ann.Sees().Names.Count == 2 && bob.Sees().Names.Count == 2);
        ann.Does($"level {party.NewFile(house)}");
        party.Until("they see each other", () => ann.Sees().Bodies.Count == 2 && bob.Sees().Bodies.Count == 2);

        Press(party, bob, ann, 5);
        // The host does nothing for those who have gone on.
        party.Until("the first door opens", () => ann.Sees().Place.Doors[0] == "10.0 7.0");
        // This one button opens the second door and starts the rain, as both carry id 2.
        Press(party, ann, ann, -5);
        Stand(party, bob, ann, 20);
        bob.Does("hold Q");
        ann.Does("light 60 0.3");
        ann.Does("light 62 0.3");
        // Q is let go only after the host shows both effects.
        party.Until("things are light, and the lock is open", () => ann.Sees().Place is { Gravity: -20, Locks: 0 });
        bob.Does("release Q");
        Stand(party, bob, ann, -24);
        bob.Does("body hold Pistol");
        bob.Does("body point -20 3");
        // The host hears of a hit with delay, so Bob may fire again after the lamp is already
        // broken.
        party.Until("he hits the lamp", () =>
        {
            bob.Plays(50);
            bob.Does("body do Fire");
            return ann.Sees().Place.Lamps.Length == 1;
        });
        // Both halves must hold in the same try: each game has what is asked for, and all games
        // are alike in everything else that Look shows.
        void Agree(Player[] all, string what, Func<Player.Surroundings, bool> isSo) =>
            party.Until($"{what}, for all:\n{string.Join('\n', all.Select(Look))}", () => all.All(p => isSo(p.Sees().Place)) && all.Select(Look).Distinct().Count() == 1);

        Agree([ann, bob], "two doors and the locked one are open, it rains, things are light, a lamp is gone, two fires burn", static place =>
            place is { Doors: ["10.0 7.0", "-10.0 7.0", "40.0 7.0", "-50.0 7.0"], UsedButtons: 1, Locks: 0, Lamps: ["-30.0 3.0 True"], Fires.Length: 2, Gravity: -20, Rain: 0.75f });
        Assert.Equal((1, 1), (ann.Sees().Place.Shatters, bob.Sees().Place.Shatters));

        // Who comes now finds it so, and hears nothing break.
        Player eve = party.Join("Eve");
        eve.Does("join House");
        party.Until("Eve is there", () => eve.Sees().Bodies.Count == 3);
        // Gravity and fires are not named here, but Agree still compares them, so Eve must have
        // them as Ann and Bob do.
        Agree([ann, bob, eve], "Eve finds all as it is", static place => place is { Doors: ["10.0 7.0", "-10.0 7.0", "40.0 7.0", "-50.0 7.0"], UsedButtons: 1, Locks: 0, Lamps.Length: 1, Rain: 0.75f });
        Assert.Equal(0, eve.Sees().Place.Shatters);

        // A button that works once works again in company. Whoever leaves has the house for himself.
        Press(party, eve, ann, -5);
        // Ann has used this button and Eve has not. Her press moves the door from 7 back to 2, and
        // Ann's next one up to 7 again.
        Agree([ann, bob, eve], "the second door is closed again", static place => place.Doors[1] == "-10.0 2.0");
        Press(party, ann, ann, -5);
        Agree([ann, bob, eve], "and open, by her who had opened it first", static place => place.Doors[1] == "-10.0 7.0");
        bob.Does("leave");
        // Bob is now his own host, so the wait in Press looks at his own game. His press closes
        // the door for him alone.
        Press(party, bob, bob, 5);
        party.Until("Bob's own door closes, and nothing else begins anew", () => bob.Sees().Place.Doors is ["10.0 2.0", _, _, "-50.0 7.0"]);
        Assert.Equal(("10.0 7.0", "10.0 7.0"), (ann.Sees().Place.Doors[0], eve.Sees().Place.Doors[0]));
        Press(party, eve, ann, -40);
        party.Until("the mission is over for those who are together", () => ann.Sees().Place.IsFinished && eve.Sees().Place.IsFinished);
        Assert.False(bob.Sees().Place.IsFinished);
        Assert.All([ann, bob, eve], static player => Assert.Equal(0, player.Sees().Errors));
    }

    static readonly string armoury = new Level
    {
        parts =
        [
            new(new(0, -1), 0, "Building/WhiteTile") { size = new(200, 2) }, new(new(0, 1), 0, "Building/PlayerSpawn"),
            new(new(20, 0.3f), 0, "Building/Weapon") { team = "Garand", id = 0 }, new(new(40, 0.3f), 0, "Building/Weapon") { team = "Shotgun", id = 0 }
        ]
    }.Write();

    [Fact]
    public void A_weapon_is_on_the_ground_for_all_or_in_one_hand()
    {
        using Party party = new(BadLine);
        Player[] all = [.. new[] { "Ann", "Bob", "Eve" }.Select(party.Join)];
        all[0].Does("create Armoury --max-players 4");
        foreach (Player guest in all[1..]) guest.Does("join Armoury");
        party.Until("all are in the lobby", () => all.All(p => p.Sees().Names.Count == all.Length));
        all[0].Does($"level {party.NewFile(armoury)}");
        party.Until("all see each other", () => all.All(p => p.Sees().Bodies.Count == all.Length));
        foreach (Player player in all) player.Does("body hold None");

        // The first word of each entry is the weapon's name. Order counts as well as number, so
        // names must be given as the level lists them.
        void Lie(params string[] names) => party.Until($"there lies {string.Join(", ", names)} and no more:\n{string.Join('\n', all.Select(Look))}", () =>
            all.All(p => p.Sees().Place.Weapons.Select(static w => w.Split(' ')[0]).SequenceEqual(names)));
        int Have(string name) => all.Sum(p => p.Sees().Fight!.Weapons.Count(w => w == name));
        int[] Lying(string name) => [.. all.Select(p => p.Sees().Place.Weapons.Count(w => w.StartsWith(name, StringComparison.Ordinal)))];

        Lie("Garand", "Shotgun");
        Player bob = all[1];
        bob.Does("body stand 20");
        bob.Plays(40);
        bob.Does("body do PickUp");
        Lie("Shotgun");
        party.Until("Bob has it", () => bob.Sees().Fight!.Weapons.Contains("Garand"));

        // Two see it and take it. One was first; Bob either leaves the other weapon for it or keeps that.
        foreach (Player player in all[1..]) player.Does("body stand 40");
        // Separate loops let both arrive and wait before either reaches for the weapon; in a
        // single loop Bob would be done before Eve had set out.
        foreach (Player player in all[1..]) player.Plays(40);
        foreach (Player player in all[1..]) player.Does("body do PickUp");
        // Until is content with the first moment that fits, so conflicting claims get time to be
        // settled before it looks.
        Thread.Sleep(2500);
        // If Bob leaves the Garand, nobody has it and one lies in each game (1 - 0); if he keeps
        // it, none may lie there (1 - 1). Two in hand would ask for -1 and can never pass.
        party.Until("one of them has it", () =>
            Have("Shotgun") == 1 && Array.TrueForAll(Lying("Shotgun"), static count => count == 0) && Array.TrueForAll(Lying("Garand"), count => count == 1 - Have("Garand")));

        // He lets go, and it lies there for everybody.
        Player owner = all.Single(static p => p.Sees().Fight!.Weapons.Contains("Shotgun"));
        // The same PickUp lets go while LeftControl is held, so the key goes down some frames
        // before and up some frames after.
        owner.Does("hold LeftControl");
        owner.Plays(3);
        owner.Does("body do PickUp");
        owner.Plays(3);
        owner.Does("release LeftControl");
        party.Until("the shotgun lies there once", () => Have("Shotgun") == 0 && Lying("Shotgun").All(static count => count == 1));
        Assert.All(all, static player => Assert.Equal(0, player.Sees().Errors));
    }
}
