using Vornak.Bench;

// All of them, or those that are named.
(string Name, Action Run)[] benches =
[
    ("physics", PhysicsBench.Run), ("scenes", SceneBench.Run), ("levels", LevelBench.Run), ("sound", SoundBench.Run), ("graphics", GraphicsBench.Run),
    ("animation", AnimationBench.Run), ("body", BodyBench.Run), ("interface", InterfaceBench.Run),
    ("weapons", WeaponBench.Run), ("world", WorldBench.Run), ("blasts", BlastBench.Run),
];
foreach ((string name, Action run) in benches)
    if (args.Length == 0 || args.Contains(name)) run();
