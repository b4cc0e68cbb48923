using System.Globalization;
using System.Text.Json;

namespace Vornak.Tools.Levels;

/// <summary>What the tool knows of a part: its word in the written form, how it is placed, its defaults.</summary>
record Kind(string Word, string Is, float Width, float Height, int Id, int Activ, string Team, Vector2 Force, string Path)
{
    public bool IsArea => Is is "solid" or "platform" or "wall" or "water" or "door" or "zone" or "sign";
    public bool Stands => Is is "prop" or "thing" or "body";

    /// <summary>Senders and receivers find each other by it.</summary>
    public bool NeedsName => Id == 1 && (Path is "Building/Door" or "Building/Button" || Path.StartsWith("Building/Triggers/"));
}

/// <summary>
/// Where a level takes place: its light is that of the place unless the level has its own, and its walls are of the place's
/// material. Rain, snow and fog go from 0 to 1.
/// </summary>
record Place(string Scene, string Name, string Sky, float Light, string Colour, string Lamps, FarLayer[] Layers,
    string Material = "", float Rain = 0, float Snow = 0, float Fog = 0);

/// <summary>A picture far behind the level. It goes with the camera by a part of its way, from the level's middle on.</summary>
record FarLayer(string Picture, float Parallax, float[] Offset, string Tint, float[] Repeat, float Scale = 1, bool FlipY = false);

static class Kinds
{
    public static readonly Dictionary<string, Kind> ByWord = Lines("parts.txt", 10)
        .Select(f => new Kind(f[0], f[1], Number(f[2]), Number(f[3]), int.Parse(f[4]), int.Parse(f[5]), f[6] == "-" ? "" : f[6], new(Number(f[7]), Number(f[8])), f[9]))
        .ToDictionary(k => k.Word);

    /// <summary>Several words may stand for one path; the first speaks for it.</summary>
    public static readonly Dictionary<string, Kind> ByPath = ByWord.Values.GroupBy(k => k.Path).ToDictionary(g => g.Key, g => g.First());

    /// <summary>In the order of the missions; the last one is for levels of players.</summary>
    public static readonly List<Place> Places = JsonSerializer.Deserialize<List<Place>>(Table("places.json"), JsonSerializerOptions.Web)!;

    public static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);

    static Stream Table(string name) => typeof(Kinds).Assembly.GetManifestResourceStream(name)!;

    static IEnumerable<string[]> Lines(string table, int columns)
    {
        using StreamReader text = new(Table(table));
        while (text.ReadLine() is { } line)
            if (line.Length > 0 && line[0] != '#')
                yield return line.Split(' ', columns, StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
    }
}

record struct Box(float Left, float Bottom, float Right, float Top)
{
    public readonly float Width => Right - Left;
    public readonly float Height => Top - Bottom;
    public readonly Vector2 Middle => new((Left + Right) / 2, (Bottom + Top) / 2);
    public static Box Around(Vector2 p, float w, float h) => new(p.X - w / 2, p.Y - h / 2, p.X + w / 2, p.Y + h / 2);

    /// <summary>Boxes that only touch do not meet.</summary>
    public readonly bool Meets(Box b) => Left < b.Right && b.Left < Right && Bottom < b.Top && b.Bottom < Top;
}

static class LevelView
{
    extension(LevelPart part)
    {
        public Kind Kind => Kinds.ByPath[part.path];
        public bool IsTurned => Math.Abs(part.rot % 90) > 0.1f;

        /// <summary>A part that lies on its side swaps its sides.</summary>
        public Box Box
        {
            get
            {
                Vector2 size = part.Kind.IsArea ? part.size : new(part.Kind.Width, part.Kind.Height);
                return Math.Abs(part.rot % 180) is > 45 and < 135 ? Box.Around(part.pos, size.Y, size.X) : Box.Around(part.pos, size.X, size.Y);
            }
        }
    }

    extension(Level level)
    {
        /// <summary>All that is built.</summary>
        public Box Whole
        {
            get
            {
                List<Box> boxes = [.. level.Of("solid", "wall", "point").Select(static p => p.Box)];
                return new(boxes.Min(static b => b.Left), boxes.Min(static b => b.Bottom), boxes.Max(static b => b.Right), boxes.Max(static b => b.Top));
            }
        }

        public IEnumerable<LevelPart> Of(params string[] kinds) => level.parts.Where(p => kinds.Contains(p.Kind.Is));
        public IEnumerable<LevelPart> At(string path) => level.parts.Where(p => p.path == path);
        public IEnumerable<LevelPart> Lamps => level.At("Building/Lamp").Concat(level.At("Building/ColorLamp"));
        public IEnumerable<LevelPart> Enemies => level.Of("body").Where(p => p.path.StartsWith("Enemies/") && p.team != "goodguys");
    }
}
