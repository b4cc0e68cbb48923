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
        ["empty"] = static _ => { },
        ["effects"] = EffectsScene.Build,
        ["graphics"] = GraphicsScene.Build,
        ["interface"] = ShowInterface,
        ["music"] = MusicScene.Build,
        ["physics"] = PhysicsScene.Build,
        ["props"] = PropsScene.Build,
        ["range"] = RangeScene.Build,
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

    public static IEnumerable<string> Names => builders.Keys.Concat(SceneList.Names);

    public static bool TryOpen(string name)
    {
        if (builders.TryGetValue(name, out Action<Scene>? build)) SceneList.Open(name, build);
        else if (SceneList.Exists(name)) SceneList.Load(name);
        else return false;
        return true;
    }
}
