/*
 * Turns a level into JSON text and a parsed JSON element back into a level. Write puts the members
 * out one by one in a fixed order, and Read looks the same names up again, so a name changed on
 * one side must change on the other. Reading goes through Member, on which the helpers for
 * numbers, texts and points rest. Errors are left to the caller: Level.Read turns those of wrong
 * JSON kinds into a FormatException.
 */
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;

namespace Vornak.Levels;

/// <summary>The text of a level. Numbers read back exactly as they were written.</summary>
static class LevelJson
{
    public static string Write(Level level, bool indented)
    {
        using MemoryStream text = new();
        // Texts of all languages stay readable.
        using (Utf8JsonWriter json = new(text, new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping, Indented = indented }))
        {
            json.WriteStartObject();
            // The writer throws an ArgumentException for NaN or infinity, here and for all numbers
            // below.
            json.WriteNumber("lightIntensity", level.lightIntensity);
            json.WriteStartObject("lightColor");
            json.WriteNumber("r", level.lightColor.R);
            json.WriteNumber("g", level.lightColor.G);
            json.WriteNumber("b", level.lightColor.B);
            json.WriteNumber("a", level.lightColor.A);
            json.WriteEndObject();
            json.WriteBoolean("hasBackground", level.hasBackground);
            json.WriteStartArray("parts");
            foreach (LevelPart part in level.parts) Write(json, part);
            json.WriteEndArray();
            json.WriteEndObject();
        }
        // The writer must be disposed before this, as that flushes its last bytes into the stream.
        // The buffer may be longer than the text, so only Length bytes count.
        return Encoding.UTF8.GetString(text.GetBuffer(), 0, (int)text.Length);
    }

    static void Write(Utf8JsonWriter json, LevelPart part)
    {
        json.WriteStartObject();
        Write(json, "pos", part.pos);
        json.WriteNumber("rot", part.rot);
        json.WriteString("path", part.path);
        json.WriteNumber("id", part.id);
        json.WriteNumber("activId", part.activId);
        json.WriteString("team", part.team);
        Write(json, "size", part.size);
        Write(json, "force", part.force);
        json.WriteEndObject();
    }

    static void Write(Utf8JsonWriter json, string name, Vector2 value)
    {
        json.WriteStartObject(name);
        json.WriteNumber("x", value.X);
        json.WriteNumber("y", value.Y);
        json.WriteEndObject();
    }

    /// <summary>What is not in the text keeps its default.</summary>
    public static Level Read(JsonElement json) => new()
    {
        lightIntensity = Number(json, "lightIntensity"),
        lightColor = Member(json, "lightColor") is { } color
            ? new(Number(color, "r"), Number(color, "g"), Number(color, "b"), Number(color, "a")) : default,
        hasBackground = Member(json, "hasBackground")?.GetBoolean() ?? false,
        parts = Member(json, "parts") is { } parts ? [.. parts.EnumerateArray().Select(ReadPart)] : [],
    };

    static LevelPart ReadPart(JsonElement json) => new(Point(json, "pos"), Number(json, "rot"), Text(json, "path"))
    {
        id = Whole(json, "id"),
        activId = Whole(json, "activId"),
        team = Text(json, "team"),
        size = Point(json, "size"),
        force = Point(json, "force"),
    };

    /// <summary>
    /// A JSON null counts as missing. A value of another wrong kind is passed on, and the getter of
    /// the caller then throws an InvalidOperationException.
    /// </summary>
    static JsonElement? Member(JsonElement json, string name) =>
        json.TryGetProperty(name, out JsonElement value) && value.ValueKind != JsonValueKind.Null ? value : null;

    static string Text(JsonElement json, string name) => Member(json, name)?.GetString() ?? "";
    /// <summary>
    /// A missing axis is 0: {"x": 2} gives (2, 0).
    /// </summary>
    static Vector2 Point(JsonElement json, string name) => Member(json, name) is { } point ? new(Number(point, "x"), Number(point, "y")) : default;

    /// <summary>Levels come from strangers, and a number without end would spread through the whole simulation.</summary>
    static float Number(JsonElement json, string name)
    {
        // GetSingle gives infinity for a number beyond the range of a float, such as 1e39, instead
        // of failing.
        float number = Member(json, name)?.GetSingle() ?? 0;
        return float.IsFinite(number) ? number : throw new FormatException($"This text is no level: '{name}' is too large.");
    }

    /// <summary>Other writers may put 3 as 3.0.</summary>
    static int Whole(JsonElement json, string name) => (int)(Member(json, name)?.GetDouble() ?? 0);
}
