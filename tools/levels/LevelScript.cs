/*
 * Turns a level's text file into a Level and a Mission. Read makes one script for the file and
 * gives it the lines in order: ReadSetting takes what concerns the mission, and ReadThing turns
 * the rest into parts or decor. Order matters, because the mission line must come before whatever
 * uses the mission, and places count from the room read last. After the last line come the steps
 * that need the whole level: the death zone, the camera tour and the lamp cables.
 */
using System.Text.RegularExpressions;
using Vornak.Engine.Graphics;

namespace Vornak.Tools.Levels;

/// <summary>
/// Reads the written form of a level: one thing a line, first its word, then its places, then what is special about it. All
/// words stand in parts.txt.
/// </summary>
sealed partial class LevelScript
{
    /// <summary>These come after the campaign.</summary>
    const int SecretMissions = 17;

    readonly Level level = new() { hasBackground = true };
    /// <summary>
    /// Grows while the lines are read; the level gets its copy only at the end of Read.
    /// </summary>
    readonly List<LevelPart> parts = [];
    /// <summary>
    /// One number for each name in the whole file, whichever line names it first. The 68th name
    /// gets 68 and the next one 70.
    /// </summary>
    readonly Dictionary<string, int> ids = [];
    Mission? mission;

    /// <summary>Of the room; its places count from here.</summary>
    Vector2 origin;

    public static (Level, Mission) Read(string file)
    {
        LevelScript script = new();
        int number = 0;
        foreach (string line in File.ReadLines(file))
        {
            number++;
            // A word that starts with # ends the line as a comment, unless it is a colour: #ffcc00
            // stays, while "# lamp" and what follows are dropped.
            string[] words = [.. Words().Matches(line).Select(static m => m.Value).TakeWhile(static w => w[0] != '#' || Colour().IsMatch(w))];
            if (words.Length == 0) continue;
            try
            {
                // A word that is no setting falls through to the things, where an unknown one
                // throws.
                if (!script.ReadSetting(words[0], words[1..])) script.ReadThing(words[0], new(words[1..]));
            }
            catch (Exception e) when (e is not IOException) { throw new FormatException($"{file}:{number}: {line.Trim()}: {e.Message}"); }
        }
        if (script.mission == null) throw new FormatException($"{file}: The first line must be: mission SCENE");
        // The scene loads the level by its own name.
        if (Path.GetFileNameWithoutExtension(file) != script.mission.Scene) throw new FormatException($"{file}: The file must be called like its scene: {script.mission.Scene}.level");
        // Both steps add to the script's parts, so they must run before the copy below. HangLamps
        // reads the level's own parts, so it must run after it.
        script.CatchFalls();
        script.PlanTour();
        script.level.parts = [.. script.parts];
        script.HangLamps();
        return (script.level, script.mission);
    }

    // ---- Lines ----

    /// <summary>What is no thing in the level: its place, its light, its rooms, the way through it.</summary>
    bool ReadSetting(string word, string[] rest)
    {
        switch (word)
        {
            case "mission": Begin(rest); break;
            case "light":
                // It replaces what Begin took from the place. Without a second word the place's
                // colour stays.
                level.lightIntensity = Kinds.Number(rest[0]);
                if (rest.Length > 1) level.lightColor = Shade(rest[1]);
                break;
            case "behind": mission = mission! with { Behind = rest[0] }; break;
            case "music": mission = mission! with { Music = [.. rest.Select(Text)] }; break;
            case "note": mission!.Notes.Add(Text(rest[0])); break;
            case "room":
                // "room hall 100 20" sets the origin to 100,20 and looks at 111.4,22 until a frame
                // line says otherwise.
                origin = new(Kinds.Number(rest[1]), Kinds.Number(rest[2]));
                mission!.Frames.Add(new(rest[0], origin + new Vector2(11.4f, 2)));
                break;
            // Moves the frame of the latest room, so a room must come first; the new place counts
            // from that room's origin.
            case "frame": mission!.Frames[^1] = mission.Frames[^1] with { Pos = At(Kinds.Number(rest[0]), Kinds.Number(rest[1])) }; break;
            case "way": mission!.Way.AddRange(rest.Select(StepOf)); break;
            default: return false;
        }
        return true;
    }

    /// <summary>A level outside the campaign has a title, borrows the place of a mission and leads nowhere.</summary>
    void Begin(string[] rest)
    {
        // The place's scene is the last word. With one word it is also the mission's own scene;
        // with more, the first is the scene and the second the title.
        int index = Kinds.Places.FindIndex(p => p.Scene == rest[^1]);
        Place place = index < 0 ? throw new("no such place") : Kinds.Places[index];
        (level.lightIntensity, level.lightColor) = (place.Light, Shade(place.Colour));
        // A titled level gets 0. The others count from 1: index 16 gives 17, but index 17 gives
        // 21, so three numbers are left out between them.
        int progress = rest.Length > 1 ? 0 : index < SecretMissions ? index + 1 : index + 4;
        mission = new(rest[0], rest.Length > 1 ? Text(rest[1]) : place.Name, place, progress, [], White, [], [], [], []);
    }

    /// <summary>
    /// A word without a known key is read as a place, so a misspelt one ends in Pair's error.
    /// Places count from the room that is current on this line.
    /// </summary>
    Step StepOf(string word) => word.Split('=') switch
    {
        ["press"] => new(Presses: true),
        ["wait", var seconds] => new(Pause: Kinds.Number(seconds)),
        ["shoot", var target] => new(Target: At(Pair(target))),
        _ => new(At(Pair(word))),
    };

    void ReadThing(string word, Details details)
    {
        switch (word)
        {
            case "picture": Hang("", details); break;
            case "hang": Hang("hanging/", details); break;
            case "pipe": LayPipe([.. details.Places.Select(Pair).Select(At)], details.Of("tint", White)); break;
            // The name must be the first extra, before any step=, because its number is what
            // groups the points into one outline.
            case "shape": DrawGround([.. details.Places.Select(Pair).Select(At)], IdOf(details.Extras[0]), Kinds.Number(details.Of("step", "0.5"))); break;
            case "tufts": Plant(Range(details.Places[0]), Kinds.Number(details.Places[1])); break;
            default:
                Kind kind = Kinds.ByWord.GetValueOrDefault(word) ?? throw new("no such part");
                // A list of x builds one part for each, all with the same y and extras: "3,7,12 0"
                // gives three parts at height 0.
                foreach (string x in details.Places[0].Split(',')) Add(kind, x, details.Places[1], details.Extras);
                break;
        }
    }

    /// <summary>What follows the word of a thing.</summary>
    sealed class Details(string[] words)
    {
        /// <summary>
        /// The first character decides, so places and extras may be mixed: -3,7 is a place and
        /// turn=90 an extra. A name must therefore not start with a digit.
        /// </summary>
        public readonly string[] Places = [.. words.Where(IsPlace)], Extras = [.. words.Where(static w => !IsPlace(w))];

        static bool IsPlace(string word) => char.IsDigit(word[0]) || word[0] is '-' or '.';
        public string Of(string key, string other) => Extras.FirstOrDefault(e => e.StartsWith(key + "="))?[(key.Length + 1)..] ?? other;
    }

    // ---- Parts ----

    /// <summary>After the mission the camera goes from room to room, unless the level names other places.</summary>
    void PlanTour()
    {
        const string place = "Building/CamFinishPoint";
        // One part for each frame, in the order of the rooms. It waits for the last line, since a
        // frame line may still move a frame.
        if (!parts.Exists(static part => part.path == place)) parts.AddRange(mission!.Frames.Select(static frame => new LevelPart(frame.Pos, 0, place)));
    }

    void Add(Kind kind, string x, string y, string[] extras)
    {
        // The kind's defaults come first, so that the extras below can overwrite them.
        LevelPart part = new(default, 0, kind.Path) { id = kind.Id, activId = kind.Activ, team = kind.Team, force = kind.Force };
        if (x.Contains(".."))
        {
            if (!kind.IsArea) throw new("this is no area, it has one x and one y");
            ((float left, float right), (float bottom, float top)) = (Range(x), HeightOf(kind, y));
            // A part is placed by its middle: 0..4 and 1..2 in a room at 0,0 give the position
            // 2,1.5 and the size 4,1.
            part.pos = At((left + right) / 2, (bottom + top) / 2);
            part.size = Rounded(new(right - left, top - bottom));
        }
        else
        {
            // For what stands, y is the floor under it, so half its height is added to reach the
            // middle.
            part.pos = At(Kinds.Number(x), Kinds.Number(y) + (kind.Stands ? kind.Height / 2 : 0));
            if (kind.IsArea) part.size = new(kind.Width, kind.Height);
        }
        parts.Add(part);
        bool isCharacter = kind.Path.StartsWith("Enemies/") && kind.Is == "body";
        // On a character Mark has the first say: "unarmed" becomes a marker there, but on any
        // other part Set makes it id 0.
        foreach (string extra in extras)
            if (!isCharacter || !Mark(part, extra)) Set(part, extra);
        // Without a name it would have the number of the first one that has, and act with it.
        if (kind.NeedsName && !extras.Any(extra => ids.ContainsKey(extra))) throw new("it needs the name of what it acts with, such as: gate");
    }

    /// <summary>Of a platform the upper side is enough.</summary>
    static (float, float) HeightOf(Kind kind, string y) =>
        kind.Is == "platform" && !y.Contains("..") ? (Kinds.Number(y) - kind.Height, Kinds.Number(y)) : Range(y);

    /// <summary>Some of what is special about a character is told by markers on its place.</summary>
    bool Mark(LevelPart character, string extra)
    {
        LevelPart? marker = extra switch
        {
            ['"', ..] => new(character.pos, 0, "Enemies/Armer") { id = 1, team = Text(extra) },
            "unarmed" => new(character.pos, 0, "Enemies/Armer"),
            "left" => new(character.pos, 0, "Enemies/TurnAround"),
            "ally" => new(character.pos, 0, "Enemies/AllyMarker"),
            _ => null,
        };
        // The extra then goes on to Set.
        if (marker == null) return false;
        // LevelView.Enemies leaves out this team.
        if (extra == "ally") character.team = "goodguys";
        parts.Add(marker);
        return true;
    }

    /// <summary>
    /// Add has already set the position, which "by" needs. The split is at the first = only, and a
    /// quoted text stays whole.
    /// </summary>
    void Set(LevelPart part, string extra)
    {
        (string key, string value) = extra[0] != '"' && extra.Split('=', 2) is [var k, var v] ? (k, v) : (extra, "");
        switch (key)
        {
            // Only kinds with a default team in the table take a text, which then replaces it.
            case ['"', ..]: part.team = part.Kind.Team != "" ? Text(extra) : throw new($"it has no use for {extra}"); break;
            case "turn": part.rot = Kinds.Number(value); break;
            case "once" or "fixed": part.activId = 1; break;
            case "stays": part.activId = 0; break;
            case "unbreakable" or "behead": part.id = 1; break;
            case "unarmed" or "untouchable": part.id = 0; break;
            // "to" counts from the room and "by" from the part. With the room at 100,0 and the
            // part at 105,0, to=3,0 gives 103,0 and by=3,0 gives 108,0.
            case "to": part.force = At(Pair(value)); break;
            case "by": part.force = Rounded(part.pos + Pair(value)); break;
            case "push" or "gravity": part.force = Pair(value); break;
            case "seconds" or "power" or "amount": part.force = new(Kinds.Number(value), 0); break;
            case "speed": part.activId = (int)Kinds.Number(value); break;
            // The receiver bears the same name and so gets the same number, whichever of the two
            // is read first.
            case "sends" or "door": part.activId = IdOf(value); break;
            case "rounds" or "damage" or "blend": part.id = (int)Kinds.Number(value); break;
            case "team" or "colour": part.team = value; break;
            // A bare word that no case knows is taken as the part's name; with a value it is an
            // error.
            default: part.id = value == "" ? IdOf(key) : throw new($"no such word: {key}"); break;
        }
    }

    /// <summary>Numbers from 1 up; 69 belongs to the key door.</summary>
    int IdOf(string name) => ids.TryGetValue(name, out int id) ? id : ids[name] = ids.Count < 68 ? ids.Count + 1 : ids.Count + 2;

    /// <summary>Whoever is thrown out of the level does not fall for ever.</summary>
    void CatchFalls()
    {
        const float depth = 15, margin = 100, height = 4;
        // At least one solid or ground point must exist, as Min throws on an empty list.
        Box[] boxes = [.. parts.Where(static p => p.Kind.Is is "solid" or "point").Select(static p => p.Box)];
        // With ground from x 0 to 200 and its lowest side at -5, the zone goes from -100 to 300
        // and its top lies at -20.
        float left = boxes.Min(static b => b.Left) - margin, right = boxes.Max(static b => b.Right) + margin, top = boxes.Min(static b => b.Bottom) - depth;
        // The boxes already hold world places, so the room's origin must not be added again.
        parts.Add(new(new((left + right) / 2, top - height / 2), 0, "Building/Triggers/DeathZone") { size = new(right - left, height) });
    }

    // ---- Words ----

    const string White = "#ffffff";

    static Color Shade(string text) => Color.TryParse(text, out Color color) ? color : throw new($"no colour: {text}");

    /// <summary>Keys stand in brackets and are read at a glance: they have a colour of their own.</summary>
    static string Text(string text) => Keys().Replace(text.Trim('"').Replace("\\n", "\n"), "<color=#FFC14D>$1</color>");
    /// <summary>
    /// Both ends are needed: -2..3 is a range, a single 5 throws. The order of the ends is not
    /// checked.
    /// </summary>
    static (float From, float To) Range(string text) => text.Split("..") is [var a, var b] ? (Kinds.Number(a), Kinds.Number(b)) : throw new($"not a range: {text}");
    static Vector2 Pair(string text) => text.Split(',') is [var a, var b] ? new(Kinds.Number(a), Kinds.Number(b)) : throw new($"not a pair: {text}");
    static Vector2 Rounded(Vector2 v) => new(MathF.Round(v.X, 3), MathF.Round(v.Y, 3));
    /// <summary>
    /// Takes the origin as it is at the call, so a later room line does not move what was placed
    /// before.
    /// </summary>
    Vector2 At(Vector2 place) => Rounded(origin + place);
    Vector2 At(float x, float y) => At(new Vector2(x, y));

    /// <summary>
    /// The quoted forms come before the plain run, which would otherwise break a text at its first
    /// blank.
    /// </summary>
    [GeneratedRegex("""[^\s"=]+="[^"]*"|"[^"]*"|\S+""")]
    private static partial Regex Words();
    /// <summary>
    /// The shortest match, so that "[E] or [F]" gives two keys and not one long one.
    /// </summary>
    [GeneratedRegex(@"\[(.+?)\]")]
    private static partial Regex Keys();
    [GeneratedRegex("^#[0-9A-Fa-f]{6}$")]
    private static partial Regex Colour();
}
