using Vornak;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Tools.Levels;

// FOLDER or FILE.level ... [--paint FOLDER] [--catalog FOLDER]: makes the level, and the scene in which it is a mission, of each written level in
// the content folder, or only of those that are named, says what is wrong with them and takes pictures of their rooms.
// With --catalog it only makes a catalogue of shared levels of them, with pictures if they are painted as well.
// With --fight it also walks among living enemies and tells where one dies.
bool fights = args.Contains("--fight");
args = [.. args.Where(static a => a != "--fight")];
int paint = Array.IndexOf(args, "--paint"), catalog = Array.IndexOf(args, "--catalog");
string[] named = [.. args.TakeWhile(static a => !a.StartsWith("--", StringComparison.Ordinal))];
bool isFine = true;
List<(Level Level, Mission Mission)> made = [];
foreach (string file in named is [var folder] && Directory.Exists(folder) ? Directory.GetFiles(Path.Combine(folder, "levels"), "*.level") : named)
{
    try
    {
        if (Path.GetRelativePath(Path.Combine(Resources.Folder, "levels"), file) != Path.GetFileName(file))
            throw new FormatException($"{file}: The game finds levels only in content/levels.");
        (Level level, Mission mission) = LevelScript.Read(file);
        // One part a line, so that changes can be read.
        File.WriteAllText(Path.ChangeExtension(file, ".json"), level.Write().Replace("""{"pos":""", "\n" + """{"pos":""") + "\n");
        File.WriteAllText(Path.Combine(Resources.Folder, "scenes", mission.Scene + ".json"), new MissionScene(level, mission).Write());
        made.Add((level, mission));
    }
    catch (Exception fault) when (fault is FormatException or IOException)
    {
        Console.Error.WriteLine(fault.Message);
        isFine = false;
    }
}

Startup.BeforeFirstScene();
foreach ((Level level, Mission mission) in catalog < 0 ? made : [])
{
    (string report, bool hasNoFaults) = new Check(level, mission).Report();
    Console.WriteLine($"{mission.Scene}\n{report}");
    isFine &= hasNoFaults;
    if (!fights || mission.Way.Count == 0) continue;
    Journey fight = new() { Fights = true };
    Console.WriteLine((fight.Walk(mission) ?? $"Done in {fight.Seconds:0} s.") + fight.FightReport);
}
if (paint >= 0 && !Display.Exists)
{
    Console.Error.WriteLine("There is no display to take pictures on.");
    return 1;
}
if (paint >= 0) Painting.Make(made, Directory.CreateDirectory(args[paint + 1]).FullName);
if (catalog >= 0) Catalog.Write(made, Directory.CreateDirectory(args[catalog + 1]).FullName, paint < 0 ? null : args[paint + 1]);
return isFine ? 0 : 1;
