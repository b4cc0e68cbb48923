using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.RegularExpressions;

namespace Vornak.Tools.Levels;

record struct Spot(float x, float y)
{
    public static implicit operator Spot(Vector2 place) => new(place.X, place.Y);
    public static implicit operator Vector2(Spot spot) => new(spot.x, spot.y);
}

/// <summary>A picture that only the mission file can hold: decals, pieces of the place, chains.</summary>
record Decor(string picture, Spot pos, float turn, float size, string tint, float length, bool front);
record Frame(string name, Spot pos);

/// <summary>What a mission needs beside its level.</summary>
record Mission(string scene, string name, string chapter, string place, int progressReq, int progressToSet, int missionIndexToLoad,
    string music, string behind, Spot middle, List<string> notes, List<Frame> frames, List<Decor> decor)
{
    static readonly JsonSerializerOptions form = new() { WriteIndented = true, Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    /// <summary>Indented, but every small record on one line.</summary>
    public void Save(string file) => File.WriteAllText(file, Regex.Replace(JsonSerializer.Serialize(this, form),
        @"\{[^{}]*(\{[^{}]*\}[^{}]*)?\}(?=,?\n)", static m => Regex.Replace(m.Value, @"\s*\n\s*", " ")) + "\n");
}
