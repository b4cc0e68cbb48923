/*
 * Describes camera and screen work as calls that pass through operations. CameraFollow fills a
 * struct and hands it by reference to Run, along with its default work. That work reads its
 * arguments back from the struct, so a value changed there beforehand is the one used.
 */
namespace Vornak.Player;

public struct CameraCall
{
    public CameraFollow Camera;
}

public struct CameraPushCall
{
    public CameraFollow Camera;
    /// <summary>
    /// Before camEffectMult is applied: with a factor of 4, 0.5 adds 2 to desiredOffset.
    /// </summary>
    public Vector2 Offset;
}

public struct CameraTiltCall
{
    public CameraFollow Camera;
    public float Degrees;
}

public struct CameraBloodCall
{
    public CameraFollow Camera;
    public Vector2 Place;
    public Color Color;
}

public struct ScreenCall
{
    public ScreenFXManager Effects;
}

public struct ScreenKillCall
{
    public ScreenFXManager Effects;
    public bool IsOnscreen;
}

/// <summary>Where other layers step into the work of the camera and into the colours and pace of what it shows.</summary>
public static class CameraHooks
{
    public static readonly Operation<CameraCall> Frame = new(), AfterFrame = new(), CreateScreenCrack = new();
    public static readonly Operation<CameraPushCall> AddOffset = new();
    public static readonly Operation<CameraTiltCall> AddRot = new();
    public static readonly Operation<CameraBloodCall> CreateBloodSplat = new();
    public static readonly Operation<ScreenCall> ScreenFrame = new();
    public static readonly Operation<ScreenKillCall> ScreenKill = new();
}
