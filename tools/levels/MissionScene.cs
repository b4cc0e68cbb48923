using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;
using Vornak.Engine.Graphics;
using Vornak.Engine.Scenes;

namespace Vornak.Tools.Levels;

/// <summary>The scene in which a level is played as a mission: what lies far behind, what hangs on its walls, its music.</summary>
sealed class MissionScene(Level level, Mission mission)
{
    /// <summary>In the menu's list, where each mission leads to the next one.</summary>
    const int LastMission = 18;

    const int FarLayers = -100, OnWalls = 10, Hanging = -8, InFront = 900;

    /// <summary>How far the anchor of a chain or rope reaches down; a cable has none.</summary>
    static readonly Dictionary<string, float> anchorHeights = new() { ["chain"] = 0.24f, ["rope"] = 0.3f };

    /// <summary>What says nothing is left out.</summary>
    static readonly JsonSerializerOptions form = new(JsonSerializerOptions.Web)
    {
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingDefault,
    };

    readonly Place place = mission.Place;
    readonly List<string> far = [], decor = [];

    /// <summary>One object a line, so that changes can be read.</summary>
    public string Write()
    {
        foreach (FarLayer layer in place.Layers) AddFar(layer);
        foreach (Decor piece in mission.Decor)
            if (piece.Picture.StartsWith("hanging/")) Hang(piece, piece.Picture["hanging/".Length..]);
            else Put(piece);
        string notes = string.Concat(mission.Notes.Select(static note => $"// {note}\n"));
        return $$"""
            // {{mission.Name}}. Made of levels/{{mission.Scene}}.level.
            {{notes}}{
              "extends": "LevelLoader",
              "children": [
                { "name": "Play", "children": [
                  { "name": "GameManager", "components": [{ "type": "GameManager"{{Weather()}} }] },
                  { "name": "Main Camera", "components": [{ "type": "Camera", "background": "{{Behind(place.Sky)}}" }] }
                ] },
                { "name": "Level", "components": [{ "type": "LevelLoader", "own": "{{mission.Scene}}", "material": "{{place.Material}}", "lampColor": "{{place.Lamps}}" }] },
                { "name": "Mission", "components": [{ "type": "MissionManager", "progressToSet": {{mission.ProgressToSet}}, "missionIndexToLoad": {{Math.Min(mission.ProgressToSet, LastMission)}} }] },
                { "name": "Music", "components": [{{Music()}}] },
                { "name": "Far", "children": [{{List(far)}}] },
                { "name": "Decor", "children": [{{List(decor)}}] }
              ]
            }

            """;
    }

    static string List(List<string> objects) => objects.Count == 0 ? "" : "\n      " + string.Join(",\n      ", objects) + "\n    ";

    string Weather() => Amount("rain", place.Rain) + Amount("snow", place.Snow) + Amount("fog", place.Fog);
    static string Amount(string weather, float amount) => amount > 0 ? FormattableString.Invariant($", \"{weather}Intensity\": {amount}") : "";

    /// <summary>
    /// The level's own pieces, each in its mood; the others have those of the game. Players hear whole songs or layers, as
    /// they choose: the layered fight 2 is heard as the song fight 2.
    /// </summary>
    string Music()
    {
        string[] calm = Named("ambient"), layered = Named("combat", "scary"), fights = Named("fight");
        if (fights.Length == 0) fights = [.. layered.Where(static piece => piece.StartsWith("combat")).Select(static piece => piece.Replace("combat", "fight"))];
        object songs = new { type = "MusicManager", ambientClips = NullIfEmpty(calm), fightClips = NullIfEmpty(fights) };
        object layers = new { type = "NewMusicManager", combatTracks = layered };
        return string.Join(", ", new[] { calm.Length + fights.Length > 0 ? songs : null, layered.Length > 0 ? layers : null }
            .Where(static manager => manager != null).Select(static manager => JsonSerializer.Serialize(manager, form)));

        string[] Named(params string[] moods) => [.. mission.Music.Where(piece => moods.Any(piece.StartsWith))];
        static string[]? NullIfEmpty(string[] pieces) => pieces.Length > 0 ? pieces : null;
    }

    /// <summary>The mission may darken or tint all that lies far behind.</summary>
    string Behind(string colour) => "#" + Convert.ToHexString([.. Parts(colour).Zip(Parts(mission.Behind), static (a, b) => (byte)(a * b / 255))]);
    static IEnumerable<byte> Parts(string colour) => Convert.FromHexString(colour[1..].PadRight(8, 'f'));

    void AddFar(FarLayer layer)
    {
        // The layers were put together around the middle of all that is built.
        Vector2 offset = level.Whole.Middle * (1 - layer.Parallax) + new Vector2(layer.Offset[0], layer.Offset[1]);
        far.Add(JsonSerializer.Serialize(new
        {
            name = layer.Picture,
            scale = Scale(layer.Scale),
            components = new object[]
            {
                new
                {
                    type = "SpriteRenderer", sprite = "places/" + layer.Picture, material = "PaleMat", color = Behind(layer.Tint),
                    repeat = layer.Repeat, flipY = layer.FlipY, sortingLayer = "Background", order = FarLayers + far.Count,
                },
                new { type = "Parallax", OriginToCameraAmount = layer.Parallax, offset = Pair(offset) },
            },
        }, form));
    }

    void Put(Decor piece)
    {
        Sprite sprite = ((string[])["world/decals/", "places/", "world/"])
            .Select(folder => Resources.Load<Sprite>(folder + piece.Picture)).FirstOrDefault(static s => s != null)
            ?? throw new FormatException($"no such picture: {piece.Picture}");
        Add(piece, sprite, piece.Pos, piece.Length, along: Vector2.UnitX, piece.Front ? "Normal" : "Background", piece.Front ? InFront : OnWalls);
    }

    /// <summary>From the ceiling down: the anchor, then the middle that repeats, then the end.</summary>
    void Hang(Decor piece, string what)
    {
        float top = anchorHeights.GetValueOrDefault(what), length = piece.Length - top;
        if (top > 0) Add(piece, Picture(what + "-anchor"), piece.Pos, 0, default, "Default", Hanging);
        if ((what == "chain" ? "chain-hook" : what == "rope" ? "rope-end" : null) is { } end)
        {
            length += Picture(end).Bounds.Min.Y;
            Add(piece, Picture(end), piece.Pos - new Vector2(0, top + length), 0, default, "Default", Hanging);
        }
        Add(piece, Picture(what), piece.Pos - new Vector2(0, top), length, -Vector2.UnitY, "Default", Hanging);
    }

    static Sprite Picture(string name) => Resources.Load<Sprite>("world/" + name) ?? throw new FormatException($"no such picture: {name}");

    /// <param name="along">Where it repeats to, if it has a length.</param>
    void Add(Decor piece, Sprite sprite, Vector2 pos, float length, Vector2 along, string layer, int order)
    {
        bool isTiled = length > 0;
        Vector2 across = new(MathF.Abs(along.Y), MathF.Abs(along.X));
        // An area lies around its object's place, a single picture around its own middle.
        Vector2 middle = isTiled ? along * (length / 2) + across * (sprite.Bounds.Min + sprite.Bounds.Max) / 2 : default;
        decor.Add(JsonSerializer.Serialize(new
        {
            name = Path.GetFileName(sprite.Name),
            position = Pair(pos + Angles.Turn(middle * piece.Size, piece.Turn)),
            angle = piece.Turn,
            scale = Scale(piece.Size),
            components = new object[]
            {
                new
                {
                    type = "SpriteRenderer", sprite = sprite.Name, color = piece.Tint == "#ffffff" ? null : piece.Tint, tiled = isTiled,
                    size = isTiled ? Pair(Vector2.Abs(along) * length + across * sprite.Size) : null, sortingLayer = layer, order,
                },
            },
        }, form));
    }

    static float[]? Scale(float size) => size == 1 ? null : [size, size];
    static float[] Pair(Vector2 value) => [MathF.Round(value.X, 3), MathF.Round(value.Y, 3)];
}
