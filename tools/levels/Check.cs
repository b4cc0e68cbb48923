/*
 * Examines a level together with its mission and gathers what is wrong as sentences in one shared
 * list. Report comes first and runs the rest: unknown part paths stop it early, otherwise the
 * checks of content, ids, looks and places add their faults, and Walk plays the mission last. The
 * list is never cleared, so a second Report on the same object would begin with the faults of the
 * first.
 */
namespace Vornak.Tools.Levels;

/// <summary>Everything that can be wrong with a level before anybody plays it.</summary>
sealed class Check(Level level, Mission mission)
{
    readonly List<string> faults = [];

    /// <summary>All faults, one a line, then what the level is like.</summary>
    public (string Text, bool IsFine) Report()
    {
        // Each unknown path is named once, however many parts use it. The checks below rely on the
        // kinds of parts and run only when all paths are known.
        foreach (string path in level.parts.Select(static p => p.path).Distinct().Where(static p => !Kinds.ByPath.ContainsKey(p)))
            faults.Add($"no such part: {path}");
        string summary = "";
        if (faults.Count == 0)
        {
            Content();
            Ids();
            Signs();
            Places();
            Shores();
            // Walk runs while this text is built and may still add faults, so the list is read
            // only afterwards, in the return.
            summary = $"{level.parts.Length} parts, {level.Enemies.Count()} enemies, {level.At("Building/Button").Count()} buttons.{Walk()}";
        }
        return (string.Concat(faults.Select(static f => $"- {f}\n")) + summary, faults.Count == 0);
    }

    static string At(Vector2 p) => $"({p.X:0.##}, {p.Y:0.##})";
    static string Name(LevelPart part) => $"{part.Kind.Word} at {At(part.pos)}";
    IEnumerable<LevelPart> Triggers(string name) => level.At("Building/Triggers/" + name);

    void Content()
    {
        if (level.At("Building/PlayerSpawn").Count() != 1) faults.Add("there must be one player spawn");
        if (!level.Enemies.Any()) faults.Add("there must be an enemy");
        // A mission that sets no progress needs no exit.
        if (Exit == null && mission.ProgressToSet != 0) faults.Add("nothing finishes the mission: a finish and a zone or button with its id are needed");
        // The weapon's name is kept in the part's team. An Armer is looked at only when its id is
        // above 0.
        foreach (LevelPart part in level.parts)
            if ((part.path == "Building/Weapon" || part is { path: "Enemies/Armer", id: > 0 }) && LevelLoader.GetWeaponByName(part.team) == null)
                faults.Add($"no such weapon: {part.team} at {At(part.pos)}");
    }

    // ---- Ids ----

    /// <summary>What ends the mission when the player touches or presses it.</summary>
    LevelPart? Exit => Triggers("ActivateZone").Concat(level.At("Building/Button"))
        .FirstOrDefault(sender => Triggers("Special").Any(s => s.activId is 3 or 4 && Links(sender.id).Contains(s.id)));

    /// <summary>What an id sets off: itself and what delays and timers pass on.</summary>
    HashSet<int> Links(int id)
    {
        // Grows until a pass adds nothing. With a delay from 1 to 2 and a timer from 2 to 3,
        // Links(1) gives 1, 2 and 3. Add is true only for new ids, so triggers that call each
        // other in a circle end the loop too.
        HashSet<int> all = [id];
        while (Triggers("Delay").Concat(Triggers("Timer")).Where(t => all.Contains(t.id)).Count(t => all.Add(t.activId)) > 0) { }
        return all;
    }

    void Ids()
    {
        // Buttons and zones send their own id; timers and delays send their activId.
        HashSet<int> sent = [
            .. level.At("Building/Button").Concat(Triggers("ActivateZone")).Select(static p => p.id),
            .. Triggers("Timer").Concat(Triggers("Delay")).Select(static p => p.activId)];
        // The key door opens by its key.
        LevelPart[] receivers = [
            .. level.Of("door").Where(static d => d.path != "Building/KeyDoor"),
            .. ((string[])["TeleportZone", "Delay", "Special", "Gravity", "DoorMover", "Weather"]).SelectMany(Triggers)];
        // Timers count as receivers only here: an id sent to one arrives, but a timer runs without
        // being called, so it is not reported as waiting.
        foreach (int id in sent.Except(receivers.Concat(Triggers("Timer")).Select(static r => r.id))) faults.Add($"id {id} is sent, but nothing receives it");
        foreach (LevelPart part in receivers.Where(r => !sent.Contains(r.id))) faults.Add($"{Name(part)} waits for id {part.id}, which nobody sends");
        foreach (LevelPart mover in Triggers("DoorMover").Where(m => level.Of("door").All(d => d.id != m.activId))) faults.Add($"{Name(mover)} has no door");
    }

    // ---- Looks ----

    /// <summary>Writing can be read when nothing runs into it and a wall is behind it.</summary>
    void Signs()
    {
        foreach (LevelPart sign in level.Of("sign"))
        {
            Box box = sign.Box;
            string text = $"the sign \"{sign.team.ReplaceLineEndings(" ")}\"";
            // Two signs that overlap are reported twice, once for each.
            foreach (LevelPart part in level.Of("solid", "platform", "door", "prop", "thing", "body", "sign"))
                if (part != sign && part.Box.Meets(box)) faults.Add($"{Name(part)} runs into {text}");
            // The lamp's box is centred 0.2 above its position, so it reaches from 0.25 below to
            // 0.65 above.
            foreach (LevelPart lamp in level.Lamps)
                if (Box.Around(lamp.pos + new Vector2(0, 0.2f), 1, 0.9f).Meets(box)) faults.Add($"{Name(lamp)} runs into {text}");
            if (!HasWall(box.Left, box.Middle.Y) || !HasWall(box.Right, box.Middle.Y)) faults.Add($"{text} has no wall behind it");
        }
    }

    bool HasWall(float x, float y) => level.Of("wall").Any(wall => wall.Box.Meets(Box.Around(new(x, y), 0.1f, 0.1f)));

    /// <summary>Nothing begins inside something else.</summary>
    void Places()
    {
        List<List<Vector2>> outlines = Ground.Outlines(level);
        // Neighbouring points of an outline may be at most 2 apart.
        foreach (List<Vector2> outline in outlines.Where(static o => Ground.LongestSide(o) > 2))
            faults.Add($"the ground shape at {At(outline[0])} jumps across: set its points closer");
        foreach (LevelPart part in level.parts.Where(static p => p.Kind.Stands).Concat(level.Lamps))
        {
            // The core is 0.05 smaller on each side, so a part that merely touches the ground it
            // stands on is not reported.
            Box box = part.Box, core = Box.Around(box.Middle, box.Width - 0.1f, box.Height - 0.1f);
            // A door may hide a button until it moves.
            IEnumerable<LevelPart> solid = part.path == "Building/Button" ? level.Of("solid") : level.Of("solid", "door");
            // Turned solids are left out of the box test, and ground shapes are tested with the
            // part's position alone.
            if (solid.Any(s => !s.IsTurned && s.Box.Meets(core)) || outlines.Any(o => Ground.Holds(o, part.pos.X, part.pos.Y)))
                faults.Add($"{Name(part)} is inside solid ground");
        }
        foreach (LevelPart body in level.Of("body").Where(static b => b.path != "Building/PlayerSpawn"))
            if (level.Of("platform").Any(p => p.Box.Meets(Box.Around(body.pos, 1, 1.7f)))) faults.Add($"{Name(body)} stands inside a platform");
        // Comparing X reports a close pair once, for the left lamp: of lamps at 1 and 3 on one
        // height, the one at 1.
        foreach (LevelPart lamp in level.Lamps)
            if (level.Lamps.Any(l => l != lamp && l.pos.X >= lamp.pos.X && Vector2.Distance(l.pos, lamp.pos) < 3)) faults.Add($"{Name(lamp)} has another one beside it");
    }

    /// <summary>Whoever swims to the shore in acid must not be held under it.</summary>
    void Shores()
    {
        foreach (LevelPart acid in level.At("Building/Acid"))
            foreach (LevelPart shore in level.Of("solid").Where(s => !s.IsTurned && s.Box.Meets(acid.Box) && s.Box.Bottom > acid.Box.Bottom))
                faults.Add($"{Name(acid)} reaches below {Name(shore)}");
    }

    // ---- The way through ----

    /// <summary>Plays it from the start to the exit.</summary>
    string Walk()
    {
        // Without a way nothing is played, which is a fault only if the mission sets progress.
        if (mission.Way.Count == 0)
        {
            if (mission.ProgressToSet != 0) faults.Add("nobody has walked it: its way is missing");
            return "";
        }
        Journey journey = new();
        // Walk returns the reason it stopped, or null when it got through. HasFinished is static
        // and is read only after that.
        if (journey.Walk(mission) is { } stop) faults.Add(stop);
        else if (Exit != null && !Journey.HasFinished) faults.Add("its way does not end the mission");
        // Fights and signs take their time, and nobody finds every way at once.
        float time = journey.Seconds * 1.5f + level.Enemies.Count() * 7 + level.Of("sign").Count() * 2;
        // 60 s walked with 10 enemies and 5 signs gives 90 + 70 + 10 = 170 s. After a walk that
        // stopped early, the figures cover only the part walked.
        return $" Walked in {journey.Seconds:0} s, as a mission about {time:0} s.";
    }
}
