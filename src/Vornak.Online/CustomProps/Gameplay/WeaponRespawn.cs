using Vornak.Levels;

namespace Vornak.Online;

/// <summary>Puts a weapon of the level back where it lay, some time after somebody has taken it.</summary>
public sealed class WeaponRespawn : Component
{
    /// <summary>In the second number of the part's force: the first one is a time.</summary>
    const float Mark = -987654;

    /// <summary>Seconds between two looks.</summary>
    const double Interval = 0.25;

    const float Near = 1;

    static readonly List<DroppedWeapon> lying = [];

    LevelPart part = null!;
    WeaponPreset weapon = null!;
    DroppedWeapon? present;
    double nextCheck;
    double? missingSince;

    /// <summary>Seconds; -1 for a weapon that does not come back.</summary>
    public static float TimeOf(LevelPart part) => part.force.Y == Mark ? part.force.X : -1;

    public static void SetTime(LevelPart part, float seconds) => part.force = new(Math.Max(-1, seconds), Mark);

    public static bool IsWeapon(LevelPart part) => Resources.Load<Template>(part.path)?.Model.Tag == "WepSpawn";

    /// <param name="parts">As the level's text has them: what play makes of a part has no such mark.</param>
    internal static void CreateAll(LevelPart[] parts)
    {
        foreach (LevelPart part in parts)
        {
            if (TimeOf(part) < 0 || !IsWeapon(part) || LevelLoader.GetWeaponByName(part.team) is not { } weapon) continue;
            WeaponRespawn place = new SceneObject("Weapon Prop Respawn").Add<WeaponRespawn>();
            (place.part, place.weapon) = (part, weapon);
            place.Transform.SetPose(part.WithinReason().pos, part.rot);
        }
    }

    protected override void Frame()
    {
        if (Time.Now < nextCheck || !LogicTickService.CanSimulate) return;
        nextCheck = Time.Now + Interval;
        if (IsPresent())
        {
            missingSince = null;
            return;
        }
        missingSince ??= Time.Now;
        if (Time.Now < missingSince + TimeOf(part)) return;
        present = Template.Named("Spawnables/PickupWeapon").Create(Transform.Position, Transform.Angle).Get<DroppedWeapon>()!;
        present.ChangeWeapon(weapon, part.id);
        // It lies until somebody wants it, not for a minute like what is dropped.
        present.Get<DroppedWeaponLifetime>()?.Remove();
    }

    bool IsPresent()
    {
        if (IsHere(present)) return true;
        lying.Clear();
        Find.All(lying);
        present = lying.Find(IsHere);
        return present != null;
    }

    bool IsHere(DroppedWeapon? found) => found != null && found.stats == weapon && Vector2.Distance(found.Transform.Position, Transform.Position) <= Near;
}
