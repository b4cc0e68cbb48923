/*
 * Chooses which benches run. Without arguments it prints the table head, runs the promises in
 * their order and lists the names of the others. With arguments it runs the benches of both lists
 * that are named, in list order and not in that of the arguments; unknown names are passed over.
 */
using Vornak.Bench;
using Vornak.Engine.Platform;

// What the game promises, each beside its reference. The other benches, and these too, run when they are named.
(string Name, Action Run)[] promises =
[
    ("graphics", GraphicsBench.Run), ("start", StartBench.Run), ("physics", PhysicsBench.Run), ("crowd", CrowdBench.Run), ("sound", SoundBench.Run),
    ("garbage", GarbageBench.Run), ("editor", EditorBench.Run), ("players", PlayersBench.Run),
    ("touch", TouchBench.Run), ("machines", MachineBench.Run),
];
(string Name, Action Run)[] others =
[
    ("scenes", SceneBench.Run), ("levels", LevelBench.Run), ("animation", AnimationBench.Run), ("body", BodyBench.Run),
    ("interface", InterfaceBench.Run), ("weapons", WeaponBench.Run), ("range", RangeBench.Run), ("world", WorldBench.Run), ("blasts", BlastBench.Run),
    ("fights", FightBench.Run), ("headlamps", HeadlampBench.Run), ("creatures", CreatureBench.Run), ("npcs", NpcBench.Run), ("relay", RelayBench.Run),
];

Log.Output = TextWriter.Null;
if (args.Length == 0)
{
    Table.Begin();
    foreach ((_, Action run) in promises) run();
    Console.WriteLine($"\nMore by name: {string.Join(", ", others.Select(static bench => bench.Name))}");
    return;
}
// Here the process is the child that StartBench launches. No bench bears this name, so the loop
// below then runs nothing.
if (args[0] == StartBench.Launch) StartBench.TakeTimes();
foreach ((string name, Action run) in promises.Concat(others))
    if (args.Contains(name)) run();
