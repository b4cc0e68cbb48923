namespace Vornak.Game;

/// <summary>What holds for the whole level being played.</summary>
[StartOrder(30)]
public sealed partial class GameManager : Component
{
    /// <summary>How far beyond the picture things still count as on screen.</summary>
    const float ScreenMargin = 5;

    public static GameManager main = null!;

    /// <summary>The back walls of all levels so far. Those of earlier ones are gone.</summary>
    public static readonly List<BoxCollider> wallColls = [];

    public bool hardMode;
    /// <summary>Bodies cry out when hurt.</summary>
    public bool whinesEnabled;
    /// <summary>Enemies that hear a shot from nearer than this go there.</summary>
    public float maxAlertDist = 8;
    /// <summary>0 to 1.</summary>
    public float rainIntensity, snowIntensity, fogIntensity;
    /// <summary>What empty hands count as.</summary>
    public WeaponPreset unarmedWep = null!;

    protected override void Created() => main = this;

    protected override void Started()
    {
        wallColls.RemoveAll(static wall => wall == null);
        List<SceneObject> walls = [];
        Find.AllWithTag("Backwall", walls);
        foreach (SceneObject wall in walls)
            if (wall.Get<BoxCollider>() is { } collider) wallColls.Add(collider);
    }

    /// <summary>Whether a back wall stands behind the point.</summary>
    public static bool HasWallAt(Vector2 point)
    {
        foreach (BoxCollider wall in wallColls)
            if (wall != null && wall.Contains(point)) return true;
        return false;
    }

    /// <summary>Wakes those too that sleep far from the player.</summary>
    public static void EnableAllAis()
    {
        foreach (AIScript brain in Find.All<AIScript>(includeInactive: true)) brain.Owner.Active = true;
    }

    public bool IsOnscreen(float x, float y) => Camera.Main is { } camera && camera.View.Grow(ScreenMargin).Contains(new(x, y));

    public bool IsOnscreen(BodyScript body)
    {
        Vector2 place = body.Transform.Position;
        return body.isPlayer || IsOnscreen(place.X, place.Y);
    }
}
