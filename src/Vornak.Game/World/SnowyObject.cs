namespace Vornak.World;

/// <summary>Gets a cap of snow where it snows and no roof is above.</summary>
public sealed class SnowyObject : Component
{
    const float LeastSnow = 0.1f, HighestRoof = 60;

    static readonly List<RayHit> above = [];

    public Sprite? snowSprite;

    protected override void Started()
    {
        if (GameManager.main is { Snowfall: > LeastSnow }) DoSnow();
        else Remove();
    }

    public void DoSnow()
    {
        if (IsRoofed())
        {
            Remove();
            return;
        }
        SpriteRenderer covered = Get<SpriteRenderer>()!;
        SpriteRenderer snow = EngineCalls.NewObject.Call("Snow", typeof(SpriteRenderer)).Get<SpriteRenderer>()!;
        snow.Transform.SetParent(Transform, keepWorld: false);
        snow.Sprite = snowSprite;
        (snow.FlipX, snow.FlipY) = (covered.FlipX, covered.FlipY);
        (snow.SortingLayer, snow.Order) = (covered.SortingLayer, covered.Order + 1);
        snow.Material = Resources.Load<Material>("BaseSpriteMaterial");
        if (covered.Tiled) LayAlongTop(snow, covered.Size);
    }

    static void LayAlongTop(SpriteRenderer snow, Vector2 size)
    {
        if (snow.Sprite is not { } cap) return;
        snow.Tiled = true;
        snow.Size = new(size.X, cap.Size.Y);
        snow.Transform.LocalPosition = new(0, size.Y / 2 + cap.Bounds.Centre.Y);
    }

    /// <summary>Only what stays where it is keeps the snow off, and water above it, but nothing through which things pass.</summary>
    bool IsRoofed()
    {
        PhysicsWorld.RaycastAll(Transform.Position, Vector2.UnitY, HighestRoof, Layers.Mask(Layers.Ground, Layers.Water), above);
        return above.Exists(hit => !IsOwn(hit.Object) && hit.Collider.Passes == 0 && hit.Body is null or { Type: not BodyType.Dynamic });
    }

    /// <summary>The picture may lie below the thing that it shows.</summary>
    bool IsOwn(SceneObject hit) => hit == Owner || hit.Transform == Transform.Parent;
}
