using System.Text.RegularExpressions;
using Vornak.Engine.Graphics;

namespace Vornak.Tools.Levels;

/// <summary>Reads the written form of a level: one thing a line, first its word, then its places, then what is special about it.</summary>
sealed partial class LevelScript
{
    /// <summary>These come after the campaign.</summary>
    const int SecretMissions = 17;

    readonly Level level = new() { hasBackground = true };
    readonly List<LevelPart> parts = [];
    readonly Dictionary<string, int> ids = [];
    readonly Random dice = new(7);
    Mission? mission;
    Vector2 origin;

    public static (Level, Mission) Read(string file)
    {
        LevelScript script = new();
        int number = 0;
        foreach (string line in File.ReadLines(file))
        {
            number++;
            try { script.Line([.. Words().Matches(line).Select(m => m.Value).TakeWhile(w => w[0] != '#' || Colour().IsMatch(w))]); }
            catch (Exception e) when (e is not IOException) { throw new FormatException($"{file}:{number}: {line.Trim()}: {e.Message}"); }
        }
        if (script.mission == null) throw new FormatException($"{file}: The first line must be: mission SCENE");
        script.CatchFalls();
        script.level.parts = [.. script.parts];
        script.Cables();
        return (script.level, script.mission);
    }

    /// <summary>Whoever is thrown out of the level does not fall for ever.</summary>
    void CatchFalls()
    {
        const float depth = 15, margin = 100;
        List<Box> boxes = [.. parts.Where(static p => p.Kind.Is is "solid" or "point").Select(static p => p.Box)];
        float left = boxes.Min(static b => b.Left) - margin, right = boxes.Max(static b => b.Right) + margin, top = boxes.Min(static b => b.Bottom) - depth;
        parts.Add(new(new((left + right) / 2, top - 2), 0, "Building/Triggers/DeathZone") { size = new(right - left, 4) });
    }

    void Line(List<string> words)
    {
        if (words.Count == 0) return;
        var (word, rest) = (words[0], words[1..]);
        switch (word)
        {
            case "mission":
                // A level outside the campaign borrows the place of a mission and leads nowhere.
                int index = Kinds.Places.FindIndex(p => p.Scene == rest[^1]);
                Place place = index < 0 ? throw new("no such place") : Kinds.Places[index];
                (level.lightIntensity, level.lightColor) = (place.Light, Shade(place.Colour));
                mission = rest.Count > 1 ? new(rest[0], Text(rest[1]), place, 0, "", "#ffffff", [], [], [], [])
                    : new(rest[0], place.Name, place, index < SecretMissions ? index + 1 : index + 4, "", "#ffffff", [], [], [], []);
                return;
            case "light":
                level.lightIntensity = Kinds.Number(rest[0]);
                if (rest.Count > 1) level.lightColor = Shade(rest[1]);
                return;
            case "behind": mission = mission! with { Behind = rest[0] }; return;
            case "music": mission = mission! with { Music = Text(rest[0]) }; return;
            case "note": mission!.Notes.Add(Text(rest[0])); return;
            case "room":
                origin = new(Kinds.Number(rest[1]), Kinds.Number(rest[2]));
                mission!.Frames.Add(new(rest[0], new(origin.X + 11.4f, origin.Y + 2)));
                return;
            case "way":
                mission!.Way.AddRange(rest.Select(StepOf));
                return;
            case "frame": mission!.Frames[^1] = mission.Frames[^1] with { Pos = At(rest[0], rest[1]) }; return;
        }
        var places = rest.Where(w => char.IsDigit(w[0]) || w[0] is '-' or '.').ToList();
        var extras = rest.Except(places).ToList();
        if (word is "picture" or "hang") Hang(word, extras, places);
        else if (word == "pipe") Pipe([.. places.Select(Pair).Select(p => At(p.X, p.Y))], extras);
        else if (word == "shape") Shape(places, extras);
        else if (word == "tufts") Tufts(places);
        else
            foreach (var x in places[0].Split(','))
                Add(Kinds.ByWord.GetValueOrDefault(word) ?? throw new("no such part"), x, places[1], extras);
    }

    void Add(Kind kind, string x, string y, List<string> extras)
    {
        Vector2 pos, size = kind.IsArea ? new(kind.Width, kind.Height) : default;
        if (x.Contains(".."))
        {
            var (x1, x2) = Range(x);
            var (y1, y2) = kind.Is == "platform" && !y.Contains("..") ? (Kinds.Number(y) - 0.5f, Kinds.Number(y)) : Range(y);
            (pos, size) = (At((x1 + x2) / 2, (y1 + y2) / 2), new(MathF.Round(x2 - x1, 3), MathF.Round(y2 - y1, 3)));
        }
        else pos = At(Kinds.Number(x), Kinds.Number(y) + (kind.Stands ? kind.Height / 2 : 0));
        var turn = Kinds.Number(extras.FirstOrDefault(e => e.StartsWith("turn="))?[5..] ?? "0");
        var part = new LevelPart(pos, turn, kind.Path) { id = kind.Id, activId = kind.Activ, team = kind.Team, size = size, force = kind.Force };
        parts.Add(part);
        var isEnemy = kind.Path.StartsWith("Enemies/") && kind.Is == "body";
        foreach (var extra in extras)
        {
            var (key, value) = extra.Split('=', 2) is [var k, var v] && extra[0] != '"' ? (k, v) : (extra, "");
            if (extra[0] == '"')
                if (isEnemy) parts.Add(new(pos, 0, "Enemies/Armer") { id = 1, team = Text(extra) });
                else part.team = Text(extra);
            else if (isEnemy && key == "unarmed") parts.Add(new(pos, 0, "Enemies/Armer"));
            else if (key == "left") parts.Add(new(pos, 0, "Enemies/TurnAround"));
            else if (key == "ally") { part.team = "goodguys"; parts.Add(new(pos, 0, "Enemies/AllyMarker")); }
            else if (!Set(part, key, value)) part.id = IdOf(key);
        }
    }

    bool Set(LevelPart part, string key, string value)
    {
        switch (key)
        {
            case "turn": break;
            case "once" or "fixed": part.activId = 1; break;
            case "stays": part.activId = 0; break;
            case "unbreakable" or "behead": part.id = 1; break;
            case "unarmed" or "untouchable": part.id = 0; break;
            case "to": part.force = Pair(value) is var p ? At(p.X, p.Y) : default; break;
            case "by": part.force = Pair(value) is var d ? new(MathF.Round(part.pos.X + d.X, 3), MathF.Round(part.pos.Y + d.Y, 3)) : default; break;
            case "push" or "gravity": part.force = Pair(value); break;
            case "seconds" or "power" or "amount": part.force = new(Kinds.Number(value), 0); break;
            case "speed": part.activId = (int)Kinds.Number(value); break;
            case "sends" or "door": part.activId = IdOf(value); break;
            case "rounds" or "damage" or "blend": part.id = (int)Kinds.Number(value); break;
            case "team" or "colour": part.team = value; break;
            default: return value != "" ? throw new($"no such word: {key}") : false;
        }
        return true;
    }

    /// <summary>Numbers from 1 up; 69 belongs to the key door.</summary>
    int IdOf(string name) => ids.TryGetValue(name, out var id) ? id : ids[name] = ids.Count < 68 ? ids.Count + 1 : ids.Count + 2;

    void Hang(string word, List<string> extras, List<string> places)
    {
        string Extra(string key, string other) => extras.FirstOrDefault(e => e.StartsWith(key + "="))?[(key.Length + 1)..] ?? other;
        foreach (var x in places[0].Split(','))
            mission!.Decor.Add(new((word == "hang" ? "hanging/" : "") + extras[0], At(Kinds.Number(x), Kinds.Number(places[1])), Kinds.Number(Extra("turn", "0")),
                Kinds.Number(Extra("size", "1")), Extra("tint", "#ffffff"), Kinds.Number(Extra("length", "0")), extras.Contains("front")));
    }

    /// <summary>Every lamp hangs from what is above it; its own picture reaches up half a unit.</summary>
    void Cables()
    {
        foreach (var lamp in level.Lamps)
        {
            var above = level.Of("solid", "platform").Select(p => p.Box).Where(b => b.Left <= lamp.pos.X && b.Right >= lamp.pos.X && b.Bottom > lamp.pos.Y);
            var top = above.Select(b => b.Bottom).DefaultIfEmpty(lamp.pos.Y + 12).Min();
            if (top > lamp.pos.Y + 0.6f) mission!.Decor.Add(new("hanging/cable", new(lamp.pos.X, top), 0, 1, "#ffffff", MathF.Round(top - lamp.pos.Y - 0.5f, 3), false));
        }
    }

    /// <summary>A pipe along a wall from corner to corner, with a bend at each; every leg is one picture that repeats.</summary>
    void Pipe(List<Vector2> corners, List<string> extras)
    {
        const float bend = 0.33f;
        var tint = extras.FirstOrDefault(e => e.StartsWith("tint="))?[5..] ?? "#ffffff";
        static (float X, float Y) Way(Vector2 a, Vector2 b) => (Math.Sign(b.X - a.X), Math.Sign(b.Y - a.Y));
        for (var i = 0; i + 1 < corners.Count; i++)
        {
            var (a, b, way) = (corners[i], corners[i + 1], Way(corners[i], corners[i + 1]));
            var (from, to) = (i > 0 ? bend : 0, i + 2 < corners.Count ? bend : 0);
            mission!.Decor.Add(new("pipe", new(a.X + way.X * from, a.Y + way.Y * from), MathF.Atan2(way.Y, way.X) * 180 / MathF.PI, 1, tint, MathF.Round(Vector2.Distance(a, b) - from - to, 3), false));
            if (to == 0) continue;
            // Unturned, the bend joins what comes from the left and from below.
            var ends = new[] { Way(b, a), Way(b, corners[i + 2]) };
            var turn = Array.FindIndex([((-1, 0), (0, -1)), ((0, -1), (1, 0)), ((1, 0), (0, 1)), ((0, 1), (-1, 0))], (((float, float) One, (float, float) Other) t) => ends.Contains(t.One) && ends.Contains(t.Other));
            mission.Decor.Add(new("pipe-bend", b, turn * 90, 1, tint, 0, false));
        }
    }

    /// <summary>An outline of ground points, set close together so that each finds its neighbour.</summary>
    void Shape(List<string> corners, List<string> extras)
    {
        var points = corners.Select(Pair).Select(p => At(p.X, p.Y)).ToList();
        var step = extras.FirstOrDefault(e => e.StartsWith("step=")) is { } s ? Kinds.Number(s[5..]) : 0.5f;
        for (var i = 0; i < points.Count; i++)
        {
            var (a, b) = (points[i], points[(i + 1) % points.Count]);
            var count = Math.Max(1, (int)MathF.Round(MathF.Sqrt((b.X - a.X) * (b.X - a.X) + (b.Y - a.Y) * (b.Y - a.Y)) / step));
            for (var k = 0; k < count; k++)
                parts.Add(new(new(a.X + (b.X - a.X) * k / count, a.Y + (b.Y - a.Y) * k / count), 0, "Building/GroundPoint") { id = IdOf(extras[0]) });
        }
    }

    void Tufts(List<string> places)
    {
        var (from, to) = Range(places[0]);
        for (var x = from; x < to; x += 0.35f + dice.NextSingle() * 0.5f)
            parts.Add(new(At(MathF.Round(x, 2), Kinds.Number(places[1])), 0, "Building/Grass"));
    }

    Step StepOf(string word) =>
        word == "press" ? new(Presses: true) : word.StartsWith("wait=") ? new(Pause: Kinds.Number(word[5..])) : new(At(Pair(word).X, Pair(word).Y));

    static Color Shade(string text) => Color.TryParse(text, out Color color) ? color : throw new($"no colour: {text}");
    Vector2 At(string x, string y) => At(Kinds.Number(x), Kinds.Number(y));
    Vector2 At(float x, float y) => new(MathF.Round(origin.X + x, 3), MathF.Round(origin.Y + y, 3));
    static string Text(string text) => text.Trim('"').Replace("\\n", "\n");
    static (float, float) Range(string text) => text.Split("..") is [var a, var b] ? (Kinds.Number(a), Kinds.Number(b)) : throw new($"not a range: {text}");
    static Vector2 Pair(string text) => text.Split(',') is [var a, var b] ? new(Kinds.Number(a), Kinds.Number(b)) : throw new($"not a pair: {text}");

    [GeneratedRegex("""[^\s"=]+="[^"]*"|"[^"]*"|\S+""")]
    private static partial Regex Words();
    [GeneratedRegex("^#[0-9A-Fa-f]{6}$")]
    private static partial Regex Colour();
}
