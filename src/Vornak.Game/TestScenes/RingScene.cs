/*
 * Frame watches the two fighters and, once one is dead and the pause is over, removes both and
 * lets Enter place the next pair. The index next moves through FightScene.Species, and one species
 * of each pair returns in the following one.
 */
namespace Vornak;

/// <summary>Somebody else fights: each species against the next one, pair after pair. F1 to F12 choose who begins.</summary>
sealed class RingScene : Component
{
    /// <summary>Seconds from a victory to the next pair.</summary>
    const float Pause = 3;

    readonly List<BodyScript> fighters = [];
    int next;
    /// <summary>
    /// Stands still at Pause while both live, so the count begins with a death. It starts at 0,
    /// which brings the first pair in at once.
    /// </summary>
    float untilNext;

    public static void Build(Scene _)
    {
        Camera camera = FightScene.BuildRing();
        camera.Transform.Position = new(0, 5);
        camera.ViewHeight = 9;
        camera.Owner.Add<PostEffects>();
        new SceneObject("Light").Add<GlobalLight>().Color = new(0.5f, 0.53f, 0.6f);
        new SceneObject("Pairs").Add<RingScene>();
    }

    protected override void Frame()
    {
        // A key sets the wait to 0, which ends even a running fight in this same frame.
        for (int i = 0; i < FightScene.Species.Count; i++)
            if (QVInput.GetKeyDown(Key.F1 + i)) (next, untilNext) = (i, 0);
        if (fighters.Count == 2 && fighters.TrueForAll(static f => f.isAlive) && untilNext > 0) return;
        untilNext -= Time.Delta;
        if (untilNext > 0) return;
        untilNext = Pause;
        foreach (BodyScript fighter in fighters) fighter.Transform.Parent!.Owner.Remove();
        fighters.Clear();
        Enter("left", -8);
        Enter("right", 8);
        // Enter has moved on by two; one step back makes 0 against 1 be followed by 1 against 2.
        next--;
    }

    void Enter(string team, float x)
    {
        // Wraps before the list is read, so the last species meets the first.
        next %= FightScene.Species.Count;
        fighters.Add(FightScene.Place(FightScene.Species[next++].Name, null, team, new(x, 0.95f)));
    }
}
