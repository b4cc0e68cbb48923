namespace Vornak.World;

/// <summary>Puts a new thing on its place every so often, if the place is free. Works only while its picture shows.</summary>
public sealed class MiniCrateSpawner : Component, IFromLevel
{
    const float FreeRadius = 0.5f;

    const float Height = 1.5f;

    /// <summary>Units and degrees per second.</summary>
    const float MostAside = 2.5f, Spin = 200;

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
        if (IsFree() && Get<SpriteRenderer>() is { Active: true }) Drop();
    }

    /// <summary>What falls from a height tumbles, or a tower would grow up to here.</summary>
    void Drop()
    {
        bool falls = PhysicsWorld.OverlapCircle(Transform.Position - new Vector2(0, Height), FreeRadius, Layers.Mask(Layers.Ground)) == null;
        if (spawnPrefab?.Create(Transform.Position, Transform.Angle) is not { } made) return;
        CrateHooks.Spawned.Call(made);
        if (!falls || made.Get<RigidBody>() is not { } thing) return;
        float side = Chance.Happens(0.5f) ? 1 : -1;
        thing.Velocity = new(side * Chance.Range(1, MostAside), 0);
        thing.AngularVelocity = -side * Spin;
    }

    bool IsFree()
    {
        PhysicsWorld.OverlapCircle(Transform.Position, FreeRadius, Layers.Mask(Layers.Ground), onPlace);
        return onPlace.TrueForAll(ground => ground.Owner == Owner);
    }
}
