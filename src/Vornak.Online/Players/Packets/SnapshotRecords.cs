using Vornak.Engine.Graphics;

namespace Vornak.Online;

// Parts of the packets that show a player to the others.

/// <summary>A colour in four bytes.</summary>
public readonly record struct Color32(byte R, byte G, byte B, byte A)
{
    public static implicit operator Color32(Color color) => new(Byte(color.R), Byte(color.G), Byte(color.B), Byte(color.A));
    public static implicit operator Color(Color32 color) => new(color.R / 255f, color.G / 255f, color.B / 255f, color.A / 255f);

    static byte Byte(float share) => (byte)MathF.Round(Maths.Clamp01(share) * 255);
}

/// <param name="Rotation">Degrees.</param>
public readonly record struct PlayerSnapshotPose(float X, float Y, float Rotation)
{
    public Vector2 Position => new(X, Y);
    public bool IsFinite => float.IsFinite(X) && float.IsFinite(Y) && float.IsFinite(Rotation);
}

public readonly record struct PlayerSnapshotLimbState(PlayerSnapshotPose Body, bool Dismembered = false, bool Burning = false);

/// <param name="OffsetX">Both offsets are the world's, from the place of the body.</param>
/// <param name="Rotation">From that of the body, -180 to 180 degrees.</param>
/// <param name="Flipped">Its first picture stands on its head.</param>
/// <param name="Colors">One for each picture.</param>
public readonly record struct PlayerSnapshotTailState(float OffsetX, float OffsetY, float Rotation, bool Flipped, Color32[] Colors);

public readonly record struct PlayerSnapshotLineState(
    bool Visible, bool UsesWorldSpace, Color32 StartColor, Color32 EndColor, float StartWidth, float EndWidth, Vector3[] Points)
{
    public static readonly PlayerSnapshotLineState Hidden = new(false, false, default, default, 0, 0, []);
}

public readonly record struct PlayerSnapshotScarfState(bool Visible, Color32 StartColor, Color32 EndColor);

public readonly record struct PlayerSnapshotRendererState(string Path, bool Visible, bool FlipX, bool FlipY, Color32 Color);

public readonly record struct PlayerSnapshotLightState(string Path, bool Visible, float Intensity, Color32 Color);

/// <param name="FacialExpressions">A code for each face that the body has.</param>
public readonly record struct PlayerSnapshotVisualState(
    PlayerSnapshotRendererState[] Renderers, PlayerSnapshotLightState[] Lights, byte[] FacialExpressions);
