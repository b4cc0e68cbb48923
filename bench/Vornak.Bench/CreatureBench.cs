/*
 * Prints two Markdown tables with a row for each species in FightScene.Species. For the first
 * table each quantity is measured in a scene of its own: Begin sets a body on an empty floor, Step
 * runs the game at a fixed frame length, and the method reads what became of the body. The second
 * table comes from Fight, which plays a hundred seeded duels for each species.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Creatures;
using Vornak.Engine.Graphics;
using Vornak.Engine.Scenes;
using Vornak.Npc;
using Vornak.Weapons;
using Vornak.World;

namespace Vornak.Bench;

/// <summary>How each species plays, as one's own body and as an enemy: writes docs/creatures.md.</summary>
public static class CreatureBench
{
    const float FrameLength = 1 / 60f;
    const int Fights = 100;

    /// <summary>
    /// The columns must keep the order in which DescribeOwnBody writes its values. The text ends
    /// without a line break, so WriteLine sets the first row directly below the header.
    /// </summary>
    const string OwnBody = """
        # How the species differ

        Measured by the game itself: `dotnet run --project bench/Vornak.Bench -c Release creatures > docs/creatures.md`.

        ## As one's own body

        - **health**: half of what the player gets. **run**: units per second, rested and exhausted. **up**: how far from the ground jumps, wings or tongue carry, below a ceiling.
        - **swims**: units per second. **breath**: seconds under water. **falls**: damage after a fall of 8 units. **burns**: damage of 5 seconds beside a fire.
        - **eats**: health from 3 seconds of crouching beside a corpse. **slows**: for how many seconds a second of shooting with the pistol slows somebody.
        - **seen**: seconds until a guard is sure of somebody who has stood still 8 units before him.

        | species | health | run | up | swims | breath | falls | burns | eats | slows | seen |
        |---|---|---|---|---|---|---|---|---|---|---|
        """;

    /// <summary>
    /// Begins with an empty line, which ends the table above it.
    /// </summary>
    const string Enemy = """

        ## As an enemy

        A hundred fights against a Base, each with the own weapon. **time**, **distance**: seconds until the Base was dead, and how far away it was then, on average.

        | species | weapon | victories | time | distance |
        |---|---|---|---|---|
        """;

    public static void Run()
    {
        Console.WriteLine(OwnBody);
        foreach (Template species in FightScene.Species) DescribeOwnBody(species.Name);
        Console.WriteLine(Enemy);
        foreach (Template species in FightScene.Species) DescribeEnemy(species.Name);
    }

    static void DescribeOwnBody(string species)
    {
        BodyScript body = Begin(species);
        (float swims, float breath) = Swim(species);
        // A breath of 60 means that the body was still conscious when Swim stopped counting, hence
        // "any". The measurements called in this line each open another scene, so of the first
        // body only fields are read here.
        Console.WriteLine($"| {body.speciesName} | {body.health:0}{(body.fullHealthOnSwap ? ", always full" : "")} | {TopSpeed(species, isTired: false):0.0}, {TopSpeed(species, isTired: true):0.0} | {Height(species):0.0} "
            + $"| {swims:0.0} | {(breath < 60 ? $"{breath:0}" : "any")} | {Fall(species):0} | {Burn(species):0} | {Eat(species):0} | {Slow(species):0.0} | {Noticed(species):0.0} |");
    }

    static void DescribeEnemy(string species)
    {
        (int wins, float time, float distance) = Fight(species);
        // Name and weapon are read from the template itself, without creating an enemy.
        BodyScript body = Template.Named("Enemies/" + species).GetInChildren<BodyScript>()!;
        Console.WriteLine($"| {body.speciesName} | {body.desiredStartWep!.name} | {wins} | {time:0.0} | {distance:0.0} |");
    }

    /// <summary>Alone on a wide floor.</summary>
    static BodyScript Begin(string species, bool isFlooded = false)
    {
        SceneList.Open("Bench", _ =>
        {
            TestScenes.AddManagers();
            new SceneObject("Camera").Add<Camera>().ViewHeight = 100;
            // Boxes are placed by their middle: the floor, 10 high around -5, has its top at 0,
            // and the water, 20 high around 10, fills the space from 0 to 20 above it.
            TestScenes.AddBox("WhiteTile", new(0, -5), new(400, 10));
            if (isFlooded) TestScenes.AddBox("Water", new(0, 10), new(390, 20));
        });
        BodyScript body = TestScenes.AddBody(new(0, 0.95f), species);
        body.WakeUp();
        Step(0.5f);
        return body;
    }

    /// <summary>
    /// The action runs before each frame, so it sees what the previous frame left and can set
    /// values that the coming one uses. What the last frame brings about is seen only by code after
    /// Step.
    /// </summary>
    static void Step(float seconds, Action? everyFrame = null)
    {
        for (float passed = 0; passed < seconds; passed += FrameLength)
        {
            everyFrame?.Invoke();
            Loop.RunFrame(FrameLength);
        }
    }

    static float TopSpeed(string species, bool isTired)
    {
        BodyScript body = Begin(species);
        float top = 0;
        body.CurrentState = EntityState.MoveRight;
        Step(3, () =>
        {
            // Stamina is put back to 5 before each frame, so that neither rest nor effort moves it
            // during the run. Robots are left out, so both of their speeds are measured alike.
            if (isTired && !body.isRobot) body.stamina = 5;
            top = Math.Max(top, body.actualVelocity());
        });
        return top;
    }

    static float Height(string species)
    {
        BodyScript body = Begin(species);
        // A ceiling 2 high around 14 has its underside at 13, which bounds the climb of anything
        // that could otherwise rise for the whole four seconds.
        TestScenes.AddBox("WhiteTile", new(0, 14), new(40, 2));
        body.targetLookPos = new(0.1f, 50);
        // Zero lets the first frame try at once; after that a try follows every 0.35 seconds,
        // about 21 frames. Bodies with an AvyScript may jump in the air as well, others only from
        // the ground.
        float highest = 0, untilJump = 0;
        Step(4, () =>
        {
            highest = Math.Max(highest, body.Transform.Position.Y);
            untilJump -= FrameLength;
            if (untilJump > 0) return;
            untilJump = 0.35f;
            if (body.grounded || body.Get<AvyScript>() != null) body.Jump();
            body.Get<CrystalTongue>()?.Tongue();
        });
        // Position.Y is not measured from the ground: a body whose highest position was 0.9 gets a
        // height of 0.
        return highest - 0.9f;
    }

    static (float Speed, float Breath) Swim(string species)
    {
        BodyScript body = Begin(species, isFlooded: true);
        body.CurrentState = EntityState.MoveRight;
        Step(1);
        // The first second is for getting up to speed. Only the way covered in the next three
        // counts, divided by 3.
        float start = body.Transform.Position.X;
        Step(3);
        float speed = (body.Transform.Position.X - start) / 3, breath = 0;
        // Refilled because the body has already been under water for more than four seconds, which
        // must not shorten its breath.
        body.oxygen = BodyScript.FullOxygen;
        // Or it would come up for air.
        body.upVector = -1;
        // Counts in whole seconds: who faints during the 13th gets 13. The limit of 60 ends the
        // loop for those who never do.
        for (; breath < 60 && body.IsConsc(); breath += 1) Step(1);
        return (speed, breath);
    }

    static float Fall(string species)
    {
        BodyScript body = Begin(species);
        float health = body.health;
        body.Transform.Position = new(0, 8.9f);
        Step(3);
        // A body that gains more health in the three seconds than the fall costs counts as
        // undamaged, not as negative damage.
        return Math.Max(0, health - body.health);
    }

    static float Burn(string species)
    {
        BodyScript body = Begin(species);
        float health = body.health;
        body.fireImmunityTime = 0;
        FireScript fire = Template.Named("Spawnables/FireParticle").Create(new Vector2(0.5f, 0.3f)).Get<FireScript>()!;
        fire.fuel = 5;
        Step(5);
        return health - body.health;
    }

    static float Eat(string species)
    {
        BodyScript body = Begin(species);
        TestScenes.AddBody(new(0.8f, 0.95f), "BaseEnemy").Death();
        Step(2);
        // Health starts low at 20 and the maximum is raised to 200, so that a gain is not cut off
        // at the limit of the species.
        float health = body.health = body.stamina = 20;
        body.maxHealth = 200;
        body.isCrouching = true;
        Step(3);
        return body.health - health;
    }

    static float Slow(string species)
    {
        BodyScript body = Begin(species), victim = TestScenes.AddBody(new(4, 0.95f), "BaseEnemy");
        body.team = BodyScript.PlayersTeam;
        body.Arm(Resources.Load<WeaponPreset>("Weapons/Pistol")!);
        body.targetLookPos = new(4, 1.2f);
        Step(1);
        float longest = 0;
        // The trigger is pulled in every frame for a second, and the largest slowdown seen on the
        // victim is kept, since the value may already be falling again when the second is over.
        Step(1, () =>
        {
            body.weapon.Shoot();
            body.Get<VelvetScript>()?.Shoot();
            longest = Math.Max(longest, victim.temporarySlowdown);
        });
        return longest;
    }

    static float Noticed(string species)
    {
        BodyScript body = Begin(species);
        body.team = BodyScript.PlayersTeam;
        Step(4);
        // The guard comes only after the body has stood still for four seconds. He is kept from
        // wandering, so that the distance stays 8, and one who notices nothing yields about 30.
        AIScript guard = FightScene.Place("BaseEnemy", null, "badguys", new(-8, 0.95f)).GetInParents<AIScript>()!;
        guard.moveIdle = false;
        float passed = 0;
        for (; passed < 30 && !guard.alerted; passed += FrameLength) Loop.RunFrame(FrameLength);
        return passed;
    }

    static (int Wins, float Time, float Distance) Fight(string species)
    {
        int wins = 0;
        float time = 0, distance = 0;
        for (int i = 0; i < Fights; i++)
        {
            // The number of the fight is its seed, so every species meets the same hundred seeds
            // and a run can be repeated.
            Chance.Seed(i);
            FightScene.OpenRing();
            BodyScript fighter = FightScene.Place(species, null, "left", new(-8, 0.95f)), other = FightScene.Place("BaseEnemy", null, "right", new(8, 0.95f));
            float passed = 0;
            for (; passed < 60 && fighter.isAlive && other.isAlive; passed += FrameLength) Loop.RunFrame(FrameLength);
            // Only the death of the Base counts, within 60 seconds. Time and distance are summed
            // after this check, so they are averages over the victories alone.
            if (other.isAlive) continue;
            wins++;
            time += passed;
            distance += Vector2.Distance(fighter.Transform.Position, other.Transform.Position);
        }
        return (wins, time / wins, distance / wins);
    }
}
