namespace Vornak;

/// <summary>
/// What each species can do, tried out in its body: F1 to F12 take the player into another one. There are a pool, a wall and
/// a ledge high above, and somebody to aim at who comes again after death. N sends a drone.
/// </summary>
sealed class CreatureScene : Component
{
    const float Pause = 4;

    static readonly Vector2 start = new(3, 1), victimPlace = new(10, 0.95f), dronePlace = new(13, 6);

    BodyScript? victim;
    float untilNext;

    public static void Build(Scene _)
    {
        TestScenes.PrepareEffects();
        new SceneObject("Light").Add<GlobalLight>().Color = new(0.5f, 0.53f, 0.6f);
        TestScenes.AddBox("WhiteTileBackground", new(6, 6), new(60, 26));
        TestScenes.AddBox("WhiteTile", new(15, -4), new(34, 8));
        TestScenes.AddBox("Water", new(-10, -3.3f), new(16, 6));
        TestScenes.AddBox("WhiteTile", new(-10, -7.3f), new(16, 2));
        TestScenes.AddBox("WhiteTile", new(-20, 0), new(4, 16));
        TestScenes.AddBox("WhiteTile", new(34, 4), new(4, 24));
        TestScenes.AddBox("WhiteTile", new(1, 8.5f), new(6, 1));
        TestScenes.AddBox("WhiteTile", new(7, 16.5f), new(58, 3));
        foreach (float x in (float[])[-10, 4, 16, 28]) Template.Named("Decor/HangingLamp").Create(new Vector2(x, 15));
        Template.Named("Building/Crate").Create(new Vector2(14, 0.5f));
        Template.Named("Base/Play").Create(start);
        new SceneObject("Creatures").Add<CreatureScene>();
    }

    protected override void Frame()
    {
        for (int i = 0; i < FightScene.Species.Count; i++)
            if (QVInput.GetKeyDown(Key.F1 + i)) Become(FightScene.Species[i].Name);
        if (QVInput.GetKeyDown(Key.N)) Template.Named("Enemies/Drone").Create(dronePlace);
        if (victim is { isAlive: true }) return;
        untilNext -= Time.Delta;
        if (untilNext > 0) return;
        untilNext = Pause;
        victim?.Transform.Parent!.Owner.Remove();
        victim = TestScenes.AddBody(victimPlace);
    }

    /// <summary>Beside what is left of the last one.</summary>
    static void Become(string species)
    {
        float last = PlayerScript.player!.bodyScript.Transform.Position.X;
        BodyScript body = TestScenes.AddBody(start + new Vector2(MathF.Abs(last - start.X) < 2 ? 3 : 0, 0), species);
        body.WakeUp();
        GameManager.main.Switch(body.limbs[BodyScript.Head]);
    }
}
