namespace Vornak.Editor;

/// <summary>Some parts name a place in the world, such as where a door opens to. A pale copy of the part stands there and can be dragged.</summary>
public sealed partial class LevelEditor
{
    public SpriteRenderer targetSprite = null!;

    bool holdsTarget;

    /// <summary>From the pointer to the place.</summary>
    Vector2 targetGrabPos;

    /// <summary>A new part leads to just above itself.</summary>
    static void SetTarget(SceneObject placed)
    {
        LevelPartGame part = placed.Get<LevelPartGame>()!;
        if (part.forceIsPlace) part.part.force = placed.Transform.Position + new Vector2(0, placed.Get<SpriteRenderer>()!.Size.Y);
    }

    void ShowTarget(SpriteRenderer selected)
    {
        LevelPartGame part = selected.Get<LevelPartGame>()!;
        targetSprite.Owner.Active = part.forceIsPlace;
        if (!part.forceIsPlace) return;
        ShowLike(targetSprite, selected);
        targetSprite.Transform.SetPose(part.part.force, selected.Transform.Angle);
    }

    bool TryGrabTarget(Vector2 cursor)
    {
        targetGrabPos = targetSprite.Transform.Position - cursor;
        return currentlySelected != null && targetSprite.IsActive && targetSprite.Bounds.Contains(cursor);
    }

    void DragTarget()
    {
        LevelPart part = currentlySelected!.Get<LevelPartGame>()!.part;
        Vector2 place = alignToGrid(Cursor + targetGrabPos);
        if (part.force == place) return;
        part.force = place;
        FinishDrag();
    }
}
