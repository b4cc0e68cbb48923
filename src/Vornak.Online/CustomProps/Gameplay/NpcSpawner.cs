using Vornak.Npc;

namespace Vornak.Online;

public sealed class NpcSpawnerData
{
    /// <summary>"Random", or a name of a species or template; and "None", "Random" or a weapon's name.</summary>
    public string species = "Random", weapon = "Random";

    /// <summary>Seconds.</summary>
    public float interval = 5;

    /// <summary>Of those that the timer makes, dead ones included; 0 for no end.</summary>
    public int aliveLimit;
    public int activationId, mode;
    public string team = "badguys";
}

/// <summary>Sends NPCs into the level: from time to time, or one each time it is activated.</summary>
public sealed class NpcSpawnerRuntime : CustomPropRuntime<NpcSpawnerData>
{
    const int TimerOn = 1, OnActivation = 2;
    const float ShortestInterval = 0.1f;

    static readonly string[] blockedTemplates = ["Abomination", "BigEnemy", "MadnessEnemy", "TestEnemy"];

    bool runs;
    double nextSpawn;
    int spawned;

    /// <summary>Activations that wait. Nobody is made within a physics step: others would bump into a body that has not woken up.</summary>
    int asked;

    private protected override int[] ListInputs() => [data.activationId];

    private protected override void Begin(Vector2 size) => (runs, nextSpawn) = (data.mode == TimerOn, Time.Now + data.interval);

    private protected override void Activated(int input)
    {
        if (!IsDecidedHere) return;
        if (data.mode == OnActivation) asked++;
        else (runs, nextSpawn) = (!runs, Time.Now);
    }

    protected override void Frame()
    {
        if (asked > 0)
        {
            asked--;
            Spawn();
        }
        if (!runs || Time.Now < nextSpawn || !IsDecidedHere || data.aliveLimit > 0 && spawned >= data.aliveLimit) return;
        nextSpawn = Time.Now + Math.Max(ShortestInterval, data.interval);
        if (Spawn()) spawned++;
    }

    bool Spawn()
    {
        string team = string.IsNullOrWhiteSpace(data.team) ? "badguys" : data.team.Trim();
        if (SelectNpcTemplate(data.species.Trim(), team) is not { } template) return false;
        Corpses.MakeRoom();
        BodyScript body = template.Create(Transform.Position, Transform.Angle).GetInChildren<BodyScript>(includeInactive: true)!;
        body.team = team;
        StartRoutine(Arm(body));
        return true;
    }

    static Template? SelectNpcTemplate(string species, string team)
    {
        Template[] choices =
        [
            .. Resources.LoadAll<Template>("Enemies").Where(template =>
                // A blank is in the names of variants.
                !template.Name.Contains(' ') && !blockedTemplates.Contains(template.Name)
                && template.GetInChildren<AIScript>() != null && template.GetInChildren<BodyScript>() is { } body && IsMeant(species, template, body))
        ];
        if (choices.Length == 0) return null;
        Template chosen = Chance.Of(choices);
        // The player's own kind looks different on the other side.
        return team == BodyScript.PlayersTeam ? chosen : Resources.Load<Template>($"Enemies/{chosen.Name} Hostile") ?? chosen;
    }

    static bool IsMeant(string species, Template template, BodyScript body) =>
        species.Length == 0 || new[] { "Random", template.Name, body.speciesName }.Contains(species, StringComparer.OrdinalIgnoreCase);

    /// <summary>When it has its own weapon.</summary>
    IEnumerator<Wait> Arm(BodyScript body)
    {
        yield return Wait.Frame;
        if (body == null) yield break;
        WeaponPreset? weapon = SelectWeapon(data.weapon.Trim());
        for (int i = 0; i < body.weapons.Count; i++) (body.weapons[i], body.weaponAmmos[i]) = (null, 0);
        if (weapon == null || weapon == GameManager.main.unarmedWep) body.ChangeToUnarmed();
        else body.Arm(weapon);
    }

    static WeaponPreset? SelectWeapon(string name) => name.ToLowerInvariant() switch
    {
        "" or "none" or "unarmed" => null,
        "random" => Chance.Of(Resources.LoadAll<WeaponPreset>("Weapons")),
        _ => Levels.LevelLoader.GetWeaponByName(name),
    };
}
