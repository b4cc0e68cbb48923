/*
 * Names the points at which hooks can join the camera's work, one shared Operation per action.
 * Each call record travels by reference, so what a start hook writes to an offset, angle, place or
 * colour reaches the work that runs after it.
 */
using Vornak.Core;

namespace Vornak.Player;

public record struct CameraPush(CameraFollow camera, Vector2 offset);
public record struct CameraTilt(CameraFollow camera, float degrees);
public record struct CameraBlood(CameraFollow camera, Vector2 place, Color color);
public record struct CameraCall(CameraFollow camera);

/// <summary>Where other layers step into the camera's work.</summary>
public static class CameraHooks
{
    public static readonly Operation<CameraPush> AddOffset = new();
    public static readonly Operation<CameraTilt> AddRot = new();
    public static readonly Operation<CameraBlood> CreateBloodSplat = new();
    public static readonly Operation<CameraCall> CreateScreenCrack = new();
    public static readonly Operation<CameraCall> Frame = new();
    public static readonly Operation<CameraCall> AfterFrame = new();
}
