namespace Vornak;

/// <summary>A level's music without the level, in the way that the settings say: 6 seconds of calm, then a fight. N skips.</summary>
sealed class MusicScene : Component
{
    public static void Build(Scene scene)
    {
        // What the music looks at. Switched off, it does nothing by itself.
        SceneObject world = new("World") { Active = false };
        BodyScript body = world.Add<BodyScript>();
        (body.health, body.maxHealth, body.stamina, body.isAlive) = (100, 100, 100, true);
        PlayerScript.player = world.Add<PlayerScript>();
        PlayerScript.player.bodyScript = body;
        PlayerScript.player.keys["SkipSong"] = Key.N;
        GameManager.main = world.Add<GameManager>();
        ResourceManager.main = world.Add<ResourceManager>();

        Template.Named("Base/Music").Create(Vector2.Zero);
        new SceneObject("Enemy").Add<MusicScene>();
    }

    protected override void Frame()
    {
        if (Time.SinceSceneLoaded < 6) return;
        MusicManager.main!.intensity = 6;
        NewMusicManager.main!.intensity = 1;
    }
}
