using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics;

/// <summary>
/// How renderers look beyond their picture and colour. All users of a material see its changes; a copy serves one of them.
/// An asset: a file with the name of its look.
/// </summary>
public sealed class Material
{
    static Material() => Resources.AddKind("materials", ".material", static (path, file) => Read(path, File.ReadAllText(file)));

    internal Material(string name, Look look)
    {
        Name = name;
        Look = look;
    }

    public string Name { get; }
    public Look Look { get; }

    /// <summary>White cover of a body, 0 to 1.</summary>
    public float SnowIntensity { get; set; }

    internal const float MostBurn = 1.15f;

    /// <summary>Char on a body, 0 to 1.15.</summary>
    public float BurnIntensity { get; set; }

    static Material Read(string path, string look) =>
        Enum.TryParse(look, out Look known) ? new(Path.GetFileName(path), known) : throw new FormatException($"No look \"{look.Trim()}\".");

    public Material Copy() => new(Name, Look) { SnowIntensity = SnowIntensity, BurnIntensity = BurnIntensity };
}

public enum Look
{
    /// <summary>Picture × colour × light.</summary>
    Lit,

    /// <summary>As Lit, with snow and char; gets only part of the light of a flash.</summary>
    Body,

    /// <summary>Picture × colour, in full brightness in the dark.</summary>
    Unlit,

    /// <summary>Unlit, but lit like other things in the <see cref="Darkness"/>: far views, eyes, fog.</summary>
    Pale,

    /// <summary>Unlit, and added to what is behind it.</summary>
    Added,

    /// <summary>The picture's shape in one colour.</summary>
    Silhouette,

    /// <summary>As Lit, but everything in tones of rose.</summary>
    Rose,

    /// <summary>Darkens the lit things of the layer Background below the picture; shadows that overlap get no darker.</summary>
    WallShadow,
}
