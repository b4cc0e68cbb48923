using Vornak.Engine.Scenes;

namespace Vornak.Tools.Levels;

// What makes a level a place to look at: pictures, pipes, cables, uneven ground, grass.
sealed partial class LevelScript
{
    readonly Random dice = new(7);

    void Hang(string folder, Details details)
    {
        foreach (string x in details.Places[0].Split(','))
            mission!.Decor.Add(new(
                folder + details.Extras[0], At(Kinds.Number(x), Kinds.Number(details.Places[1])), Kinds.Number(details.Of("turn", "0")),
                Kinds.Number(details.Of("size", "1")), details.Of("tint", White), Kinds.Number(details.Of("length", "0")), details.Extras.Contains("front")));
    }

    /// <summary>Every lamp hangs from what is above it; its own picture reaches up half a unit.</summary>
    void HangLamps()
    {
        const float own = 0.5f, longest = 12;
        foreach (LevelPart lamp in level.Lamps.Concat(level.At("Building/DyingLight")))
        {
            float ceiling = level.Of("solid", "platform").Select(static p => p.Box)
                .Where(b => b.Left <= lamp.pos.X && b.Right >= lamp.pos.X && b.Bottom > lamp.pos.Y)
                .Select(static b => b.Bottom).DefaultIfEmpty(lamp.pos.Y + longest).Min();
            float length = MathF.Round(ceiling - lamp.pos.Y - own, 3);
            if (length > 0.1f) mission!.Decor.Add(new("hanging/cable", new(lamp.pos.X, ceiling), 0, 1, White, length, false));
        }
    }

    /// <summary>A pipe along a wall from corner to corner, with a bend at each; every leg is one picture that repeats.</summary>
    void LayPipe(Vector2[] corners, string tint)
    {
        const float bend = 0.33f;
        for (int i = 0; i + 1 < corners.Length; i++)
        {
            Vector2 from = corners[i], to = corners[i + 1], way = Vector2.Normalize(to - from);
            bool endsInBend = i + 2 < corners.Length;
            if (i > 0) from += way * bend;
            if (endsInBend) to -= way * bend;
            mission!.Decor.Add(new("pipe", Rounded(from), MathF.Round(Angles.Of(way)), 1, tint, MathF.Round(Vector2.Distance(from, to), 3), false));
            if (!endsInBend) continue;
            // Unturned, the bend joins what comes from the left and from below: both ends together point down and left.
            Vector2 ends = Vector2.Normalize(corners[i + 2] - corners[i + 1]) - way;
            mission.Decor.Add(new("pipe-bend", corners[i + 1], MathF.Round(Angles.Wrap360(Angles.Of(ends) + 135)), 1, tint, 0, false));
        }
    }

    /// <summary>An outline of ground points, set close together so that each finds its neighbour.</summary>
    void DrawGround(Vector2[] corners, int id, float step)
    {
        for (int i = 0; i < corners.Length; i++)
        {
            Vector2 from = corners[i], to = corners[(i + 1) % corners.Length];
            int count = Math.Max(1, (int)MathF.Round(Vector2.Distance(from, to) / step));
            for (int k = 0; k < count; k++) parts.Add(new(Vector2.Lerp(from, to, (float)k / count), 0, "Building/GroundPoint") { id = id });
        }
    }

    void Plant((float From, float To) range, float y)
    {
        for (float x = range.From; x < range.To; x += 0.35f + dice.NextSingle() * 0.5f) parts.Add(new(At(x, y), 0, "Building/Grass"));
    }
}
