using System.Numerics;
using Vornak.Engine.Graphics;

namespace Vornak.Engine.Audio;

/// <summary>The ears: what they hear of everything, and where they are.</summary>
public static class AudioListener
{
    static volatile float heard = 1;
    static volatile bool isPaused;

    /// <summary>0 to 1, for all sounds.</summary>
    public static float Volume
    {
        get => heard;
        set => heard = float.IsFinite(value) ? Math.Clamp(value, 0, 1) : 0;
    }

    /// <summary>All sounds stand where they are, except those that play on regardless.</summary>
    public static bool IsPaused
    {
        get => isPaused;
        set => isPaused = value;
    }

    /// <summary>Where the view is centred, how deep it stands, and how far it reaches to each side.</summary>
    internal static (Vector2 Centre, float Z, float HalfWidth) View { get; private set; } = WithoutCamera;

    static (Vector2, float, float) WithoutCamera => (Vector2.Zero, -4, 11);

    internal static void FollowCamera() => View = Camera.Main is { } camera
        ? (camera.Transform.Position, camera.Transform.Z, camera.ViewHeight * camera.Aspect)
        : WithoutCamera;
}
