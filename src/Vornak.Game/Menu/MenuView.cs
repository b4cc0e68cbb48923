namespace Vornak.Menu;

/// <summary>
/// The camera of the scene behind the menu: it always shows the floor and the whole group. A wider window shows more on both
/// sides, a higher one more above.
/// </summary>
public sealed class MenuView : Component
{
    /// <summary>Half of what must be seen, and the lowest of it, in world units.</summary>
    const float Width = 4, Height = 2.25f, Bottom = -0.525f;

    protected override void Frame()
    {
        Camera camera = Get<Camera>()!;
        camera.ViewHeight = Math.Max(Height, Width / camera.Aspect);
        Transform.Position = new(0, Bottom + camera.ViewHeight);
    }
}
