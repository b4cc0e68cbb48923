namespace Vornak;

/// <summary>
/// A crowd that fights for ever between two walls. Nobody dies of it, loses a limb or drops a weapon, and no blood stays on
/// the ground, so that nothing new comes about once the fight has seen its worst moments.
/// </summary>
public static class CrowdScene
{
    /// <summary>World units for each fighter.</summary>
    const float Room = 1.2f;

    /// <summary>More health than anybody loses in one frame. Blows knock down as usual.</summary>
    const float Reserve = 10_000;

    /// <summary>So many sounds one fighter makes at once.</summary>
    const int MostSounds = 4;

    static readonly List<BodyScript> fighters = [];

    public static void Open(int count) => SceneList.Open("crowd", _ =>
    {
        TestScenes.AddManagers();
        ResourceManager.main.bloodCooldown = 1;
        TestScenes.PrepareEffects();
        float width = count * Room;
        new SceneObject("Camera").Add<Camera>().ViewHeight = width;
        AddWall(new(0, -2), new(width + 8, 4));
        foreach (int side in (int[])[-1, 1]) AddWall(new(side * (width / 2 + 2), 20), new(4, 40));
        fighters.Clear();
        for (int i = 0; i < count; i++)
        {
            fighters.Add(Place(i % 2 == 0 ? "left" : "right", (i + 0.5f) * Room - width / 2));
            ShowHit(fighters[i]);
        }
    });

    /// <summary>All at once, which may never come again.</summary>
    static void ShowHit(BodyScript body)
    {
        WeaponPreset weapon = body.weapon.stats;
        body.ShowDamage(default, 0);
        for (int i = 0; i < MostSounds; i++) Sound.Play(weapon.fireSound, default);
        foreach (Template? effect in (Template?[])[weapon.muzzleFlash, weapon.tracerLine, weapon.hitSpark, weapon.bloodSplash]) effect?.Show(default, 0, 1);
    }

    static void AddWall(Vector2 middle, Vector2 size) =>
        new SceneObject("Wall") { Layer = Layers.Ground, Transform = { Position = middle } }.Add<BoxCollider>().Size = size;

    static BodyScript Place(string team, float x)
    {
        BodyScript body = FightScene.Place("BaseEnemy", null, team, new(x, 0.95f));
        body.maxHealth += Reserve;
        body.dyingStateTreshold += Reserve;
        foreach (DismemberManager limb in body.GetAllInChildren<DismemberManager>(includeInactive: true)) limb.damageReq = float.MaxValue;
        return body;
    }

    /// <summary>One frame.</summary>
    public static void Fight()
    {
        foreach (BodyScript body in fighters) body.health = body.stamina = body.maxHealth;
        Loop.RunFrame(1 / 60f);
    }

    /// <summary>Hides the last ones to come.</summary>
    public static void Dismiss(int count)
    {
        foreach (BodyScript body in fighters[^count..]) body.Transform.Root.Owner.Active = false;
        fighters.RemoveRange(fighters.Count - count, count);
    }
}
