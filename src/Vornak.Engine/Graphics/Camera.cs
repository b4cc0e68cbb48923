using System.Numerics;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics;

/// <summary>Shows the world around its object's place. Screen places are pixels from the lower left corner.</summary>
public sealed class Camera : Component
{
    /// <summary>The one that the player looks through, or null.</summary>
    public static Camera? Main
    {
        get
        {
            foreach (Component c in Find.ListOf(typeof(Camera)).Items)
                if (!c.IsRemoved && c.IsActive) return (Camera)c;
            return null;
        }
    }

    /// <summary>All limbs have their pose for this picture, in which <see cref="Physics.RigidBody.ShowThere"/> may still move them.</summary>
    public static event Action? WillDraw;

    internal static void TellWillDraw()
    {
        try { WillDraw?.Invoke(); }
        catch (Exception error) { Log.Exception(error); }
    }

    /// <summary>The interface hides all that it would show, so that nothing need be drawn.</summary>
    public static bool IsCovered { get; set; }

    /// <summary>Half of what is seen from bottom to top, in world units.</summary>
    public float ViewHeight { get; set; } = 6.4f;
    public Color Background { get; set; } = Color.Black;

    /// <summary>Objects of these layers are shown, one bit each.</summary>
    public int Layers { get; set; } = -1;

    /// <summary>Without effects the picture comes to the window as it is: the way for devices that cannot draw them.</summary>
    public bool HasEffects { get; set; } = true;

    /// <summary>Without light everything shows as in daylight.</summary>
    public bool HasLight { get; set; } = true;

    /// <summary>Width of the picture through its height.</summary>
    public float Aspect => GameWindow.Size.X / Math.Max(1, GameWindow.Size.Y);

    /// <summary>What can be seen, in the world; larger than the picture when the camera is tilted.</summary>
    public Bounds View => new Bounds(new(-ViewHeight * Aspect, -ViewHeight), new(ViewHeight * Aspect, ViewHeight))
        .Transform(Matrix3x2.CreateRotation(Transform.Angle * Angles.ToRadians) * Matrix3x2.CreateTranslation(Transform.Position));

    public Vector2 ScreenToWorld(Vector2 screen) =>
        Transform.Position + Angles.Turn((screen - GameWindow.Size / 2) * (2 * ViewHeight / GameWindow.Size.Y), Transform.Angle);

    public Vector2 WorldToScreen(Vector2 world) =>
        GameWindow.Size / 2 + Angles.Turn(world - Transform.Position, -Transform.Angle) * (GameWindow.Size.Y / (2 * ViewHeight));

    /// <summary>Place in the picture: 0,0 is its lower left corner and 1,1 its upper right one.</summary>
    public Vector2 WorldToView(Vector2 world) => WorldToScreen(world) / GameWindow.Size;
}
