namespace Vornak.World;

/// <summary>Puts a new thing on its place every so often, if the place is free. Works only while its picture shows.</summary>
public sealed class MiniCrateSpawner : Component, IFromLevel
{
    const float FreeRadius = 0.5f;

    static readonly List<Collider> onPlace = [];

    /// <summary>Seconds between two of them; 0 is never.</summary>
    public float spawnCool;
    public float curSpawnCool;
    public Template? spawnPrefab;

    public void TakeFrom(LevelPart part) => spawnCool = part.force.X;

    protected override void Frame()
    {
        CrateSpawnerCall call = new() { Spawner = this };
        CrateHooks.SpawnerFrame.Run(ref call, static (ref c) => c.Spawner.SpawnInTime());
    }

    void SpawnInTime()
    {
        curSpawnCool -= Time.Delta;
        if (curSpawnCool >= 0 || spawnCool == 0) return;
        curSpawnCool = spawnCool;
        if (IsFree() && Get<SpriteRenderer>() is { Active: true }) spawnPrefab?.Create(Transform.Position, Transform.Angle);
    }

    bool IsFree()
    {
        PhysicsWorld.OverlapCircle(Transform.Position, FreeRadius, Layers.Mask(Layers.Ground), onPlace);
        return onPlace.TrueForAll(ground => ground.Owner == Owner);
    }
}
