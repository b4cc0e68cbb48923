using Vornak.Tools.Levels;

// Makes the level and the mission file beside each written level in the content folder, or only beside those that are
// named, and says what is wrong with them.
bool isFine = true;
foreach (string file in args is [var folder] && Directory.Exists(folder) ? Directory.GetFiles(Path.Combine(folder, "levels"), "*.level") : args)
{
    try
    {
        (Level level, Mission mission) = LevelScript.Read(file);
        // One part a line, so that changes can be read.
        File.WriteAllText(Path.ChangeExtension(file, ".json"), level.Write().Replace("""{"pos":""", "\n" + """{"pos":""") + "\n");
        mission.Save(Path.ChangeExtension(file, ".mission.json"));
        (string report, bool hasNoFaults) = new Check(level, mission).Report();
        Console.WriteLine($"{mission.scene}\n{report}");
        isFine &= hasNoFaults;
    }
    catch (FormatException fault)
    {
        Console.Error.WriteLine(fault.Message);
        isFine = false;
    }
}
return isFine ? 0 : 1;
