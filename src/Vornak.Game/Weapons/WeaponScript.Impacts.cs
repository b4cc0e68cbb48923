namespace Vornak.Weapons;

// What a ray leaves of lamps and on everything else that is not alive.
public sealed partial class WeaponScript
{
    /// <summary>How a surface answers in place of the weapon's own sounds and sparks, which are those of stone.</summary>
    readonly record struct Answer(string[] Sounds, string Spark);

    static readonly Answer
        metal = new(["Sounds/weapons/hitMetal1", "Sounds/weapons/hitMetal2", "Sounds/weapons/hitMetal3"], "Spawnables/HitMetal"),
        wood = new(["Sounds/weapons/hitWood1", "Sounds/weapons/hitWood2", "Sounds/weapons/hitWood3"], "Spawnables/HitWood"),
        snow = new(["Sounds/Footstep/Snow/stepSnow1", "Sounds/Footstep/Snow/stepSnow2", "Sounds/Footstep/Snow/stepSnow3"], "Spawnables/HitSnow"),
        glass = new(["Sounds/weapons/hitGlass1", "Sounds/weapons/hitGlass2", "Sounds/weapons/hitGlass3"], "Spawnables/HitGlass");

    static void BreakLamp(in RayHit hit)
    {
        WeaponHooks.LampShot.Call(hit);
        ShatterLamp(hit.Object, hit.Point);
    }

    internal static void ShatterLamp(SceneObject lamp, Vector2 point)
    {
        // It is there until the frame ends, but the next pellet goes past it.
        lamp.Active = false;
        lamp.Remove();
        Sound.Play(Resources.Load<AudioClip>("Sounds/LightBreak"), point);
        Resources.Load<Template>("Spawnables/LampShards")?.Create(point);
        Resources.Load<Template>("Spawnables/Shock")?.Create(lamp.Transform.Position).Remove(15);
    }

    void HitThing(in RayHit hit)
    {
        hit.Object.Send("Damage", stats.damage);
        ShowHit(stats, hit);
    }

    /// <summary>What is seen and heard of a bullet on a thing.</summary>
    public static void ShowHit(WeaponPreset stats, in RayHit hit)
    {
        Answer? answer = hit.Object.Get<GlassScript>() != null ? glass : hit.Object.Get<SurfaceType>()?.type switch
        {
            SType.Metal or SType.Chainlink => metal,
            SType.Wood => wood,
            SType.Snow => snow,
            _ => null,
        };
        Sound.Play(answer is { } own ? Resources.Load<AudioClip>(Chance.Of(own.Sounds)) : Chance.Of(stats.HitSounds), hit.Point);
        // Glass has its own cracks.
        if (answer != glass && hit.Object.Get<SpriteRenderer>() is { } surface) DrillHole(Front(surface), hit);
        Template? spark = answer is { } other ? Resources.Load<Template>(other.Spark) : stats.hitSpark;
        spark?.Show(hit.Point, 0, 5);
    }

    const float HoleSize = 0.25f;

    static readonly string[] holes = [.. Enumerable.Range(1, 6).Select(static i => $"Bhole/{i}")];

    /// <summary>Walls are drawn in layers; the hole is in the foremost one.</summary>
    static SpriteRenderer Front(SpriteRenderer surface)
    {
        SpriteRenderer front = surface;
        for (int i = 0; i < surface.Transform.ChildCount; i++)
            if (surface.Transform.Child(i).Owner.Get<SpriteRenderer>() is { IsActive: true, Sprite: not null } layer
                && (layer.SortingLayer, layer.Order).CompareTo((front.SortingLayer, front.Order)) > 0) front = layer;
        return front;
    }

    static void DrillHole(SpriteRenderer surface, in RayHit hit)
    {
        Vector2 place = hit.Point + hit.Normal * Chance.Range(-0.25f, -0.03f);
        SpriteRenderer picture = Marks.On(surface.Owner).Leave("BulletHole", place, Angles.Of(hit.Normal), Vector2.One, HoleSize);
        picture.Sprite = Resources.Load<Sprite>(Chance.Of(holes));
        (picture.SortingLayer, picture.Order) = (surface.SortingLayer, surface.Order + 1);
    }
}
