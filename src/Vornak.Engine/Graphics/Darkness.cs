namespace Vornak.Engine.Graphics;

/// <summary>
/// Takes the light from a scene, whatever its lamps and its sky say. Nothing of them is changed, so when it ends everything looks as if it
/// had never been. Fires, flashes, beams and signs are seen as ever.
/// </summary>
public static class Darkness
{
    const float Left = 0.005f;

    public static bool IsOn { get; set; }

    /// <summary>Lamps of the scene shine on.</summary>
    public static bool SparesLamps { get; set; }

    /// <summary>The light that still comes from everywhere.</summary>
    internal static readonly Color Everywhere = new(Left, Left, Left);

    internal static Color Of(Color sky) => IsOn ? sky * Left : sky;

    internal static bool Takes(LightSource source) => IsOn && (source == LightSource.Gleam || source == LightSource.Lamp && !SparesLamps);
}

/// <summary>What becomes of a light in the <see cref="Darkness"/>.</summary>
public enum LightSource
{
    /// <summary>Fires, flashes, and what somebody carries to see by: they shine on.</summary>
    Flame,
    Lamp,

    /// <summary>Of eyes and buttons: it goes out.</summary>
    Gleam
}
