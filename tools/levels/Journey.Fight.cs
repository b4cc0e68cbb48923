using Vornak.Body;
using Vornak.Engine.Scenes;
using Vornak.Npc;
using Vornak.World;

namespace Vornak.Tools.Levels;

// The same way among living enemies. It stops for whoever it sees, shoots as well as most players, and goes on after each death:
// so one walk shows all places where somebody would die, how many shoot at once and who never comes to a fight.
sealed partial class Journey
{
    /// <summary>It shoots at nobody farther away, and at each for so many seconds at most.</summary>
    const float Range = 13, Patience = 5;

    /// <summary>The aim is off by so much, and it fires in bursts of so many seconds.</summary>
    const float Miss = 0.35f, Burst = 0.3f;

    /// <summary>With less health it counts as dead.</summary>
    const float Dying = 10;

    readonly Dictionary<BodyScript, float> foughtFor = [];
    readonly List<string> deaths = [];
    readonly HashSet<AIScript> met = [];
    int most;
    Vector2 mostAt;

    /// <summary>With enemies awake and a weapon in hand.</summary>
    public bool Fights { get; init; }

    /// <summary>It has one life and the weapons that it finds, like any player.</summary>
    public bool IsMortal { get; init; }

    public string FightReport =>
        $" Fought: {MissionManager.main!.killAmount} of {MissionManager.main.totalEnemyCount} killed, {met.Count} came to a fight,"
        + $" {most} at once at {mostAt.X:0}, {mostAt.Y:0}; {deaths.Count} deaths{string.Concat(deaths.Take(6).Select(static d => "\n    " + d))}";

    void Arm()
    {
        BodyScript me = Me;
        me.weapons[0] = LevelLoader.GetWeaponByName("Assault rifle")!;
        me.ChangeWeapon(0);
        foreach (DismemberManager part in me.GetAllInChildren<DismemberManager>(includeInactive: true)) part.damageReq = float.MaxValue;
    }

    /// <summary>Whether it has somebody to shoot at: then it does not walk.</summary>
    bool Shoots()
    {
        if (!Fights || Me.unarmed) return false;
        Hands.Hold("Fire", false);
        BodyScript me = Me;
        BodyScript? enemy = Find.All<BodyScript>().Where(b => b.isAlive && b.team != me.team && Vector2.Distance(b.Transform.Position, me.Transform.Position) < Range
                && foughtFor.GetValueOrDefault(b) < Patience && IsClear(me.Transform.Position, b.Transform.Position))
            .MinBy(b => Vector2.DistanceSquared(b.Transform.Position, me.Transform.Position));
        if (enemy == null) return false;
        foughtFor[enemy] = foughtFor.GetValueOrDefault(enemy) + FrameLength;
        Hands.Aim(enemy.Transform.Position + new Vector2(Chance.Range(-Miss, Miss), Chance.Range(-Miss, Miss)));
        Hands.Hold("Fire", Seconds % (2 * Burst) < Burst);
        return true;
    }

    /// <summary>The floor under it will go in a moment: no player stops to shoot there.</summary>
    static bool StandsOnTrap() =>
        Me.standingRb?.Get<DoorScript>() is { } floor && Find.All<DelayedTrigger>().Any(delay => delay.counting && delay.targetId == floor.id);

    static bool IsClear(Vector2 from, Vector2 to) => !Meets(from, Maths.Normal(to - from), Vector2.Distance(from, to));

    void Survive()
    {
        BodyScript me = Me;
        if (!IsMortal) me.weapon.ammo = 20;
        AIScript[] shooting = [.. Find.All<AIScript>().Where(b => b.body.isAlive && b.alerted && b.lineOfSight && b.targetBody == me && !b.body.unarmed)];
        met.UnionWith(shooting);
        if (shooting.Length > most) (most, mostAt) = (shooting.Length, Feet);
        if (IsMortal || !me.isAlive || me.health > Dying) return;
        deaths.Add($"{Seconds:0} s at {Feet.X:0}, {Feet.Y:0}, seen by {shooting.Length}: {string.Join(", ", shooting.Select(b => $"{b.body.Transform.Position.X:0},{b.body.Transform.Position.Y:0}"))}");
        me.health = me.maxHealth;
    }
}
