namespace Vornak.Player;

/// <summary>A layer of the far view, which goes with the camera by a part of its way.</summary>
public sealed class Parallax : Component
{
    /// <summary>0 stands in the world, 1 goes with the camera.</summary>
    public float OriginToCameraAmount;
    public Vector2 offset;
    public Transform? camToFollow;

    protected override void Started() => camToFollow = Camera.Main?.Transform;

    protected override void AfterFrame()
    {
        if (camToFollow != null) Transform.Position = camToFollow.Position * Maths.Clamp01(OriginToCameraAmount) + offset;
    }
}
