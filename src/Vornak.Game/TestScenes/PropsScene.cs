/*
 * Frame runs a clock of 6 seconds: MakeAll clears away the last set, creates a new one and resets
 * the clock, and 1.5 seconds later BreakAll sends damage to what stands there. The list made links
 * the two, and isBroken limits the damage to once a round.
 */
namespace Vornak;

/// <summary>Things break, burst and burn, again and again: each is made anew and then takes more damage than it can bear.</summary>
sealed class PropsScene : Component
{
    /// <summary>
    /// The set stands whole for 1.5 seconds, which leaves 4.5 to watch what becomes of it.
    /// </summary>
    const float Every = 6, BreaksAt = 1.5f;

    /// <summary>What breaks, and where it stands.</summary>
    static readonly (string Template, Vector2 Place)[] things =
    [
        ("Building/Crate", new(-9.5f, 0.5f)), ("Building/SmallCrate", new(-8, 0.3f)), ("Building/LabCrate Variant", new(-6.7f, 0.5f)),
        ("Building/MilitaryCrate", new(-5, 0.4f)), ("Building/MetalCrate", new(-3.2f, 0.6f)), ("Building/SteelBarrel", new(-1.9f, 0.5f)),
        ("Building/Pallet", new(-0.3f, 2)), ("Building/WheelPallet", new(1.8f, 0.25f)), ("Building/Glass", new(3.2f, 1)),
        ("Building/ExplodingBarrel", new(6, 0.5f)),
    ];

    readonly List<SceneObject> made = [];
    /// <summary>
    /// Starts at the full period, so that the first frame makes a set at once.
    /// </summary>
    float time = Every;
    bool isBroken;

    public static void Build(Scene _)
    {
        TestScenes.AddManagers();
        new SceneObject("camera") { Transform = { Position = new(0, 2), LocalZ = -4 } }.Add<Camera>().Owner.Add<PostEffects>();
        Lay("Building/WhiteTileBackground", new(0, 2), new(26, 10));
        Lay("Building/WhiteTile", new(0, -2), new(26, 4));
        new SceneObject("light").Add<GlobalLight>();
        new SceneObject("things").Add<PropsScene>();
    }

    static void Lay(string template, Vector2 place, Vector2 size) =>
        Template.Named(template).Create(place).Get<SpriteRenderer>()!.Size = size;

    protected override void Frame()
    {
        time += Time.Delta;
        if (time >= Every) MakeAll();
        else if (time >= BreaksAt && !isBroken) BreakAll();
    }

    void MakeAll()
    {
        time = 0;
        isBroken = false;
        // Only the objects created here are removed; whatever they spawn while breaking is not in
        // the list.
        foreach (SceneObject old in made) old?.Remove();
        made.Clear();
        foreach ((string template, Vector2 place) in things) made.Add(Template.Named(template).Create(place));
    }

    void BreakAll()
    {
        // Without the flag the damage would be sent again in each frame until the next round.
        isBroken = true;
        foreach (SceneObject thing in made) thing.Send("Damage", 1000f);
    }
}
