namespace Vornak.Tools.Levels;

/// <summary>Everything that can be wrong with a level before anybody plays it.</summary>
sealed class Check(Level level, Mission mission)
{
    static readonly string[] Weapons = ["Derringer", "Pistol", "Laser pistol", "Heavy revolver", "Vitya", "Garand", "Assault rifle", "Shotgun",
        "Machine gun", "Sniper rifle", "Hand cannon", "Grenade", "Rocket launcher"];
    readonly List<string> faults = [];

    static string At(Vector2 p) => $"({p.X:0.##}, {p.Y:0.##})";
    IEnumerable<LevelPart> Triggers(string name) => level.At("Building/Triggers/" + name);
    IEnumerable<LevelPart> Exits => Triggers("Special").Where(s => s.activId is 3 or 4);
    LevelPart? Exit => level.At("Building/Triggers/ActivateZone").Concat(level.At("Building/Button")).FirstOrDefault(s => Exits.Any(e => e.id == s.id || Links(s.id).Contains(e.id)));

    /// <summary>What an id sets off: itself and what delays and timers pass on.</summary>
    HashSet<int> Links(int id)
    {
        HashSet<int> all = [id];
        while (Triggers("Delay").Concat(Triggers("Timer")).Where(t => all.Contains(t.id)).Count(t => all.Add(t.activId)) > 0) { }
        return all;
    }

    /// <summary>A button is pressed from within 1 of the body's middle, a zone by touching it.</summary>
    static Box Around(LevelPart sender) => sender.path == "Building/Button" ? Box.Around(sender.pos, 2, 2) : sender.Box;

    /// <summary>All faults, one a line, then what the level is like.</summary>
    public (string Text, bool IsFine) Report()
    {
        foreach (string path in level.parts.Select(p => p.path).Distinct().Where(p => !Kinds.ByPath.ContainsKey(p))) faults.Add($"no such part: {path}");
        string summary = "";
        if (faults.Count == 0)
        {
            Content();
            Ids();
            Looks();
            summary = $"{level.parts.Length} parts, {level.Enemies.Count()} enemies, {level.At("Building/Button").Count()} buttons." + Walk();
        }
        return (string.Concat(faults.Select(f => $"- {f}\n")) + summary, faults.Count == 0);
    }

    void Content()
    {
        if (level.At("Building/PlayerSpawn").Count() != 1) faults.Add("there must be one player spawn");
        if (!level.Enemies.Any()) faults.Add("there must be an enemy");
        if (Exit == null && mission.ProgressToSet != 0) faults.Add("nothing finishes the mission: a finish and a zone or button with its id are needed");
        foreach (var part in level.parts.Where(p => p.path is "Building/Weapon" or "Enemies/Armer" && p.id > 0 && !Weapons.Contains(p.team, StringComparer.OrdinalIgnoreCase)))
            faults.Add($"no such weapon: {part.team} at {At(part.pos)}");
        foreach (var outline in Ground.Outlines(level).Where(o => Ground.LongestSide(o) > 2)) faults.Add($"the ground shape at {At(outline[0])} jumps across: set its points closer");
        foreach (var part in level.parts.Where(p => p.Kind.Stands || p.path is "Building/Lamp" or "Building/ColorLamp"))
        {
            var box = part.path == "Building/PlayerSpawn" ? Box.Around(part.pos, 0.5f, 2.9f) : part.Box;
            var core = new Box(box.Left + 0.05f, box.Bottom + 0.05f, box.Right - 0.05f, box.Top - 0.05f);
            if (level.Of("solid", "door").FirstOrDefault(s => !s.IsTurned && s.Box.Meets(core)) is { } solid || Ground.Outlines(level).Any(o => Ground.Holds(o, part.pos.X, part.pos.Y)))
                faults.Add($"{part.Kind.Word} at {At(part.pos)} is inside solid ground");
        }
    }

    void Ids()
    {
        var senders = level.At("Building/Button").Concat(Triggers("ActivateZone")).Select(p => p.id).Concat(Triggers("Timer").Concat(Triggers("Delay")).Select(p => p.activId)).ToHashSet();
        var receivers = level.Of("door").Where(d => d.path != "Building/KeyDoor").Concat(new[] { "TeleportZone", "Delay", "Special", "Gravity", "DoorMover", "Weather" }.SelectMany(Triggers)).ToList();
        foreach (var id in senders.Except(receivers.Concat(Triggers("Timer")).Select(r => r.id))) faults.Add($"id {id} is sent, but nothing receives it");
        foreach (var part in receivers.Where(r => !senders.Contains(r.id))) faults.Add($"{part.Kind.Word} at {At(part.pos)} waits for id {part.id}, which nobody sends");
        foreach (var part in Triggers("DoorMover").Where(m => level.Of("door").All(d => d.id != m.activId))) faults.Add($"the door mover at {At(part.pos)} has no door");
    }

    /// <summary>A picture reads when nothing runs into the writing and nobody stands inside a platform.</summary>
    void Looks()
    {
        foreach (var sign in level.Of("sign"))
        {
            var box = sign.Box;
            foreach (var part in level.parts.Where(p => p != sign && p.Kind.Is is "solid" or "platform" or "door" or "prop" or "thing" or "body" or "sign"))
                if (part != sign && part.Box.Meets(box)) faults.Add($"{part.Kind.Word} at {At(part.pos)} runs into the sign \"{sign.team.ReplaceLineEndings(" ")}\"");
            foreach (var lamp in level.Lamps.Where(l => Box.Around(new(l.pos.X, l.pos.Y + 0.2f), 1, 0.9f).Meets(box))) faults.Add($"the lamp at {At(lamp.pos)} runs into the sign \"{sign.team.ReplaceLineEndings(" ")}\"");
            if (!new[] { box.Left, box.Right }.All(x => level.Of("wall").Any(w => w.Box.Meets(Box.Around(new(x, box.Middle.Y), 0.1f, 0.1f))))) faults.Add($"the sign \"{sign.team.ReplaceLineEndings(" ")}\" has no wall behind it");
        }
        foreach (var body in level.Of("body").Where(b => b.path != "Building/PlayerSpawn"))
            if (level.Of("platform").Any(p => p.Box.Meets(Box.Around(body.pos, 1, 1.7f)))) faults.Add($"{body.Kind.Word} at {At(body.pos)} stands inside a platform");
        foreach (var lamp in level.Lamps)
            if (level.Lamps.Any(l => l != lamp && l.pos.X >= lamp.pos.X && Vector2.Distance(l.pos, lamp.pos) < 3)) faults.Add($"the lamp at {At(lamp.pos)} has another one beside it");
    }

    /// <summary>Plays it from the start to the exit.</summary>
    string Walk()
    {
        if (mission.Way.Count == 0)
        {
            if (mission.ProgressToSet != 0) faults.Add("nobody has walked it: its way is missing");
            return "";
        }
        Journey journey = new();
        if (journey.Walk(mission) is { } stop) faults.Add(stop);
        else if (Exit is { } exit && !Around(exit).Meets(Box.Around(journey.End, 0.5f, 1.8f))) faults.Add($"its way ends at {At(journey.End)}, not at the exit");
        float time = journey.Seconds * 1.5f + level.Enemies.Count() * 7 + level.Of("sign").Count() * 2;
        return $" Walked in {journey.Seconds:0} s, as a mission about {time:0} s.";
    }
}
