using System.Text.Json;

namespace Vornak.Levels;

/// <summary>
/// A level as players build, play and share it. Its text is JSON with the fields of this class and of its parts, each under
/// its own name and in their order, and is the same on every device.
/// </summary>
public sealed class Level
{
    static Level() => Resources.AddKind("levels", ".json", static (_, file) => Read(File.ReadAllText(file)));

    public float lightIntensity;
    public Color lightColor;

    /// <summary>Whether the far view lies behind it.</summary>
    public bool hasBackground;

    /// <summary>Their order matters to some of them.</summary>
    public LevelPart[] parts = [];

    /// <summary>What shows where there is nothing.</summary>
    public Color EmptyColor => lightColor * new Color(0.3f * lightIntensity, 0.3f * lightIntensity, 0.3f * lightIntensity, 0.3f * lightIntensity);

    /// <summary>Fails with a <see cref="FormatException"/> when the text is no level.</summary>
    public static Level Read(string json)
    {
        try
        {
            using JsonDocument document = JsonDocument.Parse(json);
            return LevelJson.Read(document.RootElement);
        }
        catch (Exception error) when (error is JsonException or InvalidOperationException)
        {
            throw new FormatException($"This text is no level: {error.Message}", error);
        }
    }

    public string Write(bool indented = false) => LevelJson.Write(this, indented);

    /// <summary>For another thread, while this one goes on changing.</summary>
    public Level Copy() => new()
    {
        lightIntensity = lightIntensity,
        lightColor = lightColor,
        hasBackground = hasBackground,
        parts = Array.ConvertAll(parts, static part => part.Copy()),
    };
}

/// <summary>A thing in a level. What the numbers and the text mean is up to the thing.</summary>
public sealed class LevelPart(Vector2 pos, float rot, string path)
{
    public LevelPart() : this(Vector2.Zero, 0, "") { }

    public Vector2 pos = pos;

    /// <summary>Degrees.</summary>
    public float rot = rot;

    /// <summary>Its template in play, such as "Building/WhiteTile". The editor shows the one below "Editor/".</summary>
    public string path = path;
    public int id;
    public int activId;
    public string team = "";
    public Vector2 size;
    public Vector2 force;

    public LevelPart Copy() => (LevelPart)MemberwiseClone();

    /// <summary>
    /// What play makes of it. A stranger's level may ask for a belt around the earth or a push out of the world: beyond
    /// what anybody builds, numbers are cut off, and texts that no sign can show.
    /// </summary>
    public LevelPart WithinReason()
    {
        const float farthest = 100_000, largest = 200_000, strongest = 100_000;
        const int longest = 10_000;
        return new(Vector2.Clamp(pos, new(-farthest), new(farthest)), rot % 360, path)
        {
            id = id,
            activId = activId,
            team = team.Length > longest ? team[..longest] : team,
            size = Vector2.Clamp(size, Vector2.Zero, new(largest)),
            force = Vector2.Clamp(force, new(-strongest), new(strongest)),
        };
    }
}
