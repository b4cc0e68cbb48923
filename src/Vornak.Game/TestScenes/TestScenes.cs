namespace Vornak;

/// <summary>
/// Scenes that show one ability each. A person opens one with "--scene NAME", a test steps through it. The builders
/// stand beside this file, each with its ability. Those of the game can be opened in the same way.
/// </summary>
public static partial class TestScenes
{
    static readonly SortedDictionary<string, Action<Scene>> builders = new()
    {
        ["animation"] = AnimationScene.BuildMoves,
        ["blasts"] = static _ => BlastScene.Build(),
        ["body"] = static _ => BodyScene.Build(),
        ["creatures"] = CreatureScene.Build,
        ["empty"] = static _ => { },
        ["effects"] = EffectsScene.Build,
        ["fight"] = FightScene.Build,
        ["graphics"] = GraphicsScene.Build,
        ["interface"] = ShowInterface,
        ["music"] = MusicScene.Build,
        ["physics"] = PhysicsScene.Build,
        ["props"] = PropsScene.Build,
        ["range"] = RangeScene.Build,
        ["ring"] = RingScene.Build,
        ["species"] = SpeciesScene.Build,
        ["sound"] = static _ => new SceneObject("Sounds").Add<SoundParade>(),
        ["weapon-animation"] = AnimationScene.BuildWeapons,
    };

    /// <summary>What bodies ask for in a scene without a player. The game manager answers but manages nothing.</summary>
    public static void AddManagers()
    {
        new SceneObject("ResourceManager").Add<ResourceManager>();
        GameManager game = new SceneObject("GameManager").Add<GameManager>();
        game.unarmedWep = Resources.Load<WeaponPreset>("unarmed")!;
        game.Active = false;
    }

    /// <summary>The first shot must not wait for what it shows and plays.</summary>
    public static void PrepareEffects()
    {
        Resources.LoadAll<AudioClip>("Sounds");
        foreach (Template effect in Resources.LoadAll<Template>("Spawnables")) effect.Prepare();
    }

    /// <summary>A body without a will of its own.</summary>
    public static BodyScript AddBody(Vector2 place, string species = "BaseEnemy")
    {
        SceneObject made = Template.Named("Enemies/" + species).Create(place);
        made.Get<AIScript>()!.Remove();
        return made.GetInChildren<BodyScript>()!;
    }

    /// <summary>One of the level parts that can have any size.</summary>
    internal static void AddBox(string template, Vector2 centre, Vector2 size)
    {
        SceneObject box = Template.Named("Building/" + template).Create(centre);
        box.Get<SpriteRenderer>()!.Size = box.Get<BoxCollider>()!.Size = size;
        if (box.Get<Water>() is { } water) water.SurfaceLevel = size.Y / 2;
    }

    public static IEnumerable<string> Names => builders.Keys.Concat(SceneList.Names);

    public static bool TryOpen(string name)
    {
        if (builders.TryGetValue(name, out Action<Scene>? build)) SceneList.Open(name, build);
        else if (SceneList.Exists(name)) SceneList.Load(name);
        else return false;
        return true;
    }
}
