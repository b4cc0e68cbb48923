using Vornak.Engine.Interface;

namespace Vornak;

/// <summary>
/// To the left a guard below a gallery, who can be passed unseen; to the right a ring, in which any bodies fight each other.
/// N, M and B choose species, weapon and team of the next one, J puts it where the pointer is.
/// </summary>
public static class FightScene
{
    public const float RingWidth = 36;

    /// <summary>One template of each. Those whose name has a second word only look different in some place.</summary>
    public static IReadOnlyList<Template> Species { get; } =
        [.. Resources.LoadAll<Template>("Enemies").Where(static t => t.GetInChildren<BodyScript>() != null && !t.Name.Contains(' '))];

    public static void Build(Scene _)
    {
        TestScenes.PrepareEffects();
        Template.Named("Base/Play").Create(new Vector2(-4, 1));
        new SceneObject("Light").Add<GlobalLight>().Color = new(0.5f, 0.53f, 0.6f);
        AddGallery(new(-24, 0));
        AddRing(new(RingWidth / 2, 0));
        // Who stands behind it can watch the ring unseen.
        TestScenes.AddBox("WhiteTile", new(0, 1.2f), new(1, 2.4f));
        new SceneObject("Referee").Add<Referee>();
    }

    /// <summary>The ring alone, closed on both sides and without a player, for fights that nobody watches.</summary>
    public static void OpenRing() => SceneList.Open("ring", static _ => BuildRing());

    internal static Camera BuildRing()
    {
        TestScenes.AddManagers();
        TestScenes.PrepareEffects();
        AddRing(Vector2.Zero);
        TestScenes.AddBox("WhiteTile", new(1 - RingWidth / 2, 5), new(2, 10));
        Camera camera = new SceneObject("Camera") { Transform = { LocalZ = -4 } }.Add<Camera>();
        camera.ViewHeight = RingWidth;
        return camera;
    }

    /// <summary>Seconds. A fight that lasts longer has no winner.</summary>
    const float Patience = 120;

    /// <summary>Who won, after how many seconds, and how long somebody ran against a wall at most.</summary>
    public readonly record struct Outcome(BodyScript? Winner, float Time, float AgainstWall);

    /// <summary>A fight in the ring, each with the own weapon, until one is dead.</summary>
    public static Outcome Fight(string left, string right, int seed)
    {
        const float frame = 1 / 60f;
        Chance.Seed(seed);
        OpenRing();
        BodyScript[] fighters = [Place(left, null, "left", new(-10, 0.95f)), Place(right, null, "right", new(10, 0.95f))];
        float[] blocked = new float[2];
        float longest = 0, passed = 0;
        for (; passed < Patience && Array.TrueForAll(fighters, static f => f.isAlive); passed += frame)
        {
            Loop.RunFrame(frame);
            for (int i = 0; i < 2; i++)
            {
                bool isBlocked = fighters[i].CurrentState != EntityState.Idle && fighters[i].CanMove() && MathF.Abs(fighters[i].actualVelocity()) < 0.3f;
                blocked[i] = isBlocked ? blocked[i] + frame : 0;
                longest = Math.Max(longest, blocked[i]);
            }
        }
        BodyScript[] living = Array.FindAll(fighters, static f => f.isAlive);
        return new(living.Length == 1 ? living[0] : null, passed, longest);
    }

    /// <summary>A guard between two walls that hide whoever stands behind them, and a roof that leads over him.</summary>
    static void AddGallery(Vector2 middle)
    {
        TestScenes.AddBox("WhiteTileBackground", middle + new Vector2(0, 6), new(48, 16));
        TestScenes.AddBox("WhiteTile", middle + new Vector2(0, -3), new(48, 6));
        TestScenes.AddBox("WhiteTile", middle + new Vector2(-22, 6), new(4, 12));
        TestScenes.AddBox("WhiteTile", middle + new Vector2(0, 3.25f), new(14.8f, 0.5f));
        foreach (int side in (int[])[-1, 1])
        {
            TestScenes.AddBox("WhiteTile", middle + new Vector2(7.2f * side, 2.7f), new(0.4f, 0.6f));
            TestScenes.AddBox("WhiteTile", middle + new Vector2(12 * side, 0.85f), new(1, 1.7f));
        }
        Template.Named("Building/Lamp").Create(middle + new Vector2(0, 2.9f));
        Place("BaseEnemy", null, "badguys", middle + new Vector2(0, 0.95f));
    }

    /// <summary>A hall with walls, two low blocks and a platform, to fight in.</summary>
    static void AddRing(Vector2 middle)
    {
        TestScenes.AddBox("WhiteTileBackground", middle + new Vector2(0, 6), new(RingWidth, 16));
        TestScenes.AddBox("WhiteTile", middle + new Vector2(0, -3), new(RingWidth, 6));
        TestScenes.AddBox("WhiteTile", middle + new Vector2(RingWidth / 2 - 1, 5), new(2, 10));
        TestScenes.AddBox("WhiteTile", middle + new Vector2(0, 12), new(RingWidth, 4));
        foreach (int side in (int[])[-1, 1]) TestScenes.AddBox("WhiteTile", middle + new Vector2(6 * side, 0.5f), new(2, 1));
        Template.Named("Decor/HangingLamp").Create(middle + new Vector2(0, 10));
    }

    /// <summary>Without a weapon it keeps its own.</summary>
    public static BodyScript Place(string species, WeaponPreset? weapon, string team, Vector2 place)
    {
        BodyScript body = Template.Named("Enemies/" + species).Create(place).GetInChildren<BodyScript>()!;
        body.team = team;
        body.WakeUp();
        if (weapon == null) return body;
        for (int slot = 0; slot < body.weapons.Count; slot++) body.EmptySlot(slot);
        body.Arm(weapon);
        return body;
    }

    /// <summary>Puts fighters into the scene.</summary>
    sealed class Referee : Component
    {
        static readonly string[] teams = ["badguys", BodyScript.PlayersTeam, "others"];

        IReadOnlyList<WeaponPreset?> weapons = [];
        int species, weapon, team;
        Label text = null!;

        protected override void Started()
        {
            weapons = [null, .. Resources.LoadAll<WeaponPreset>("Weapons")];
            Owner.Add<Canvas>().Order = 400;
            Box box = Box.Make("Choice", Transform);
            (box.Anchor, box.Pivot, box.Size, box.AnchoredPosition) = (new(0.5f, 1), new(0.5f, 1), new(900, 30), new(0, -20));
            text = box.Owner.Add<Label>();
            (text.FontSize, text.Horizontal, text.TakesHits) = (22, HorizontalAlignment.Center, false);
            Describe();
        }

        void Describe() =>
            text.Text = $"N: {Species[species].Name}   M: {weapons[weapon]?.name ?? "own weapon"}   B: {teams[team]}   J: here";

        protected override void Frame()
        {
            if (QVInput.GetKeyDown(Key.N)) species = (species + 1) % Species.Count;
            else if (QVInput.GetKeyDown(Key.M)) weapon = (weapon + 1) % weapons.Count;
            else if (QVInput.GetKeyDown(Key.B)) team = (team + 1) % teams.Length;
            else if (QVInput.GetKeyDown(Key.J)) Place(Species[species].Name, weapons[weapon], teams[team], Camera.Main!.ScreenToWorld(QVInput.mousePosition));
            else return;
            Describe();
        }
    }
}
