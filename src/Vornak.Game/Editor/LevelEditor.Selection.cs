namespace Vornak.Editor;

/// <summary>Parts are chosen by clicks and dragged with one of three tools.</summary>
public sealed partial class LevelEditor
{
    const float PickRadius = 0.04f;

    /// <summary>Clicks nearer to each other than this go through all parts that lie there.</summary>
    const float SamePlace = 0.25f;

    const float LeastSize = 0.5f;

    /// <summary>Pixels. A click does not move what it hits, not even to the grid.</summary>
    const float LeastDrag = 3;

    /// <summary>Right, up, left, down.</summary>
    static readonly Vector2[] nudges = [new(0.125f, 0), new(0, 0.125f), new(-0.125f, 0), new(0, -0.125f)];

    /// <summary>Degrees for a unit that the rotating tool is dragged to the left.</summary>
    const float TurnStep = 15;

    public SceneObject? currentlySelected;

    /// <summary>Covers the selected part.</summary>
    public SpriteRenderer selectSprite = null!;

    /// <summary>Around it.</summary>
    public SpriteRenderer selectFrame = null!;

    /// <summary>A part is being dragged: where it is held, in its own space, and what it was before.</summary>
    public bool hasGrabPos;
    public Vector2 origGrabPos, origSize;
    public float origRot;

    Vector2 pressedAt;
    bool hasMoved;

    public Vector2 lastSelectPos;
    public int selectNum;

    /// <summary>The next release of the button selects nothing.</summary>
    public bool limitUpSelect;

    /// <summary>For layers that select several parts at once.</summary>
    public List<Collider> selectedCols = [];
    public List<Vector2> selectedColsOffset = [];

    readonly List<Collider> underCursor = [];

    /// <summary>Signs stand before all else, and small things lie on large ones.</summary>
    void FindParts(Vector2 cursor)
    {
        PhysicsWorld.OverlapCircle(cursor, PickRadius, -1, underCursor);
        underCursor.RemoveAll(c => c.Owner.Tag == BackWall != wallMode);
        underCursor.Sort((a, b) => RankOf(a, cursor).CompareTo(RankOf(b, cursor)));
    }

    static (bool IsBehind, float Area) RankOf(Collider collider, Vector2 cursor)
    {
        bool isSign = collider.Get<SpriteRenderer>() is { Tiled: false, SortingLayer: SortingLayer.Foreground } || SignOf(collider.Owner)?.Bounds.Contains(cursor) == true;
        return (!isSign, collider.Bounds.Size.X * collider.Bounds.Size.Y);
    }

    void ReadClicks()
    {
        bool wentDown = QVInput.GetMouseButtonDown(0), wentUp = QVInput.GetMouseButtonUp(0);
        // In a long frame a click may begin and end.
        bool isClick = wentDown && wentUp && !QVInput.GetMouseButton(0);
        if (wentUp && !isClick) SelectNext();
        if (wentDown && !isOverInterface) PlaceOrSelect();
        if (isClick) SelectNext();
    }

    /// <summary>A click on the spot of the last one goes on to the next part there.</summary>
    void SelectNext()
    {
        if (currentlySelected == null) return;
        bool isSelection = !limitUpSelect && !isOverInterface;
        limitUpSelect = false;
        if (!isSelection) return;
        Vector2 cursor = Cursor;
        FindParts(cursor);
        if (Vector2.Distance(cursor, lastSelectPos) <= SamePlace && underCursor.Count > 0) SelectPart(NextPart());
        lastSelectPos = cursor;
    }

    Collider NextPart()
    {
        selectNum = (selectNum + 1) % underCursor.Count;
        return underCursor[selectNum];
    }

    void PlaceOrSelect()
    {
        if (miniHeldObj.Sprite != null && curSpawnPath.Length > 0) PlaceChosen();
        else GrabOrSelect();
    }

    void GrabOrSelect()
    {
        Vector2 cursor = Cursor;
        (pressedAt, hasMoved) = (QVInput.mousePosition, false);
        FindParts(cursor);
        holdsTarget = !underCursor.Exists(c => c.Owner == currentlySelected) && TryGrabTarget(cursor);
        if (holdsTarget) return;
        Collider? chosen = ChoosePart(cursor);
        lastSelectPos = cursor;
        hasGrabPos = false;
        if (chosen == null) Deselect();
        else if (chosen.Owner == currentlySelected) Grab(chosen.Owner, cursor);
        else SelectPart(chosen);
    }

    Collider? ChoosePart(Vector2 cursor)
    {
        if (underCursor.Count == 0) return null;
        if (currentlySelected != null && underCursor.Find(c => c.Owner == currentlySelected) is { } selected) return selected;
        if (currentlySelected == null && Vector2.Distance(cursor, lastSelectPos) <= SamePlace) return NextPart();
        selectNum = 0;
        limitUpSelect = true;
        return underCursor[0];
    }

    void Grab(SceneObject part, Vector2 cursor)
    {
        hasGrabPos = true;
        origGrabPos = part.Transform.PointToLocal(cursor);
        origRot = part.Transform.Angle;
        origSize = part.Get<SpriteRenderer>()!.Size;
    }

    public void SelectPart(Collider col)
    {
        SelectCall call = new() { Editor = this, Part = col };
        EditorHooks.Select.Run(ref call, static (ref c) => c.Editor.Select(c.Part.Owner));
    }

    void Select(SceneObject part)
    {
        hasGrabPos = holdsTarget = false;
        currentlySelected = part;
        objMenu.Active = true;
        ShowPart();
    }

    void Deselect()
    {
        currentlySelected = null;
        objMenu.Active = false;
    }

    // ---- Dragging ----

    void Drag()
    {
        if (currentlySelected is not { } part || isOverInterface || !QVInput.GetMouseButton(0)) return;
        hasMoved |= Vector2.Distance(QVInput.mousePosition, pressedAt) >= LeastDrag;
        if (!hasMoved) return;
        if (holdsTarget) DragTarget();
        else if (hasGrabPos) DragPart(part);
    }

    void DragPart(SceneObject part)
    {
        Vector2 way = Cursor - part.Transform.PointToWorld(origGrabPos);
        if (mode == 0) MoveTo(alignToGrid(part.Transform.Position + way));
        else if (mode == 1) Rotate(part.Transform);
        else if (part.Get<SpriteRenderer>() is { Tiled: true } picture) Resize(picture, part.Transform.DirectionToLocal(way));
    }

    void MoveTo(Vector2 place)
    {
        SceneObject part = currentlySelected!;
        if (part.Transform.Position == place) return;
        Place(part, place);
        FinishDrag();
    }

    static void Place(SceneObject part, Vector2 place)
    {
        LevelPartGame record = part.Get<LevelPartGame>()!;
        if (record.forceFollows) record.part.force += place - part.Transform.Position;
        part.Transform.Position = place;
    }

    void Rotate(Transform part)
    {
        // The held point turns with the part, so the way counts from where the button went down.
        float way = lastSelectPos.X - Cursor.X;
        float before = part.Angle;
        part.Angle = origRot + TurnStep * (gridDisable ? way : MathF.Round(way));
        if (part.Angle != before) FinishDrag();
    }

    void Resize(SpriteRenderer picture, Vector2 way)
    {
        Vector2 size = Vector2.Max(alignToGridAlt(origSize + way), new(LeastSize));
        if (picture.Get<LevelPartGame>()!.fixedYSize) size.Y = origSize.Y;
        if (picture.Size == size) return;
        picture.Size = size;
        FinishDrag();
    }

    /// <summary>What was dragged stays selected, even if the pointer hardly moved.</summary>
    void FinishDrag()
    {
        limitUpSelect = true;
        ShowLook(currentlySelected!);
        ShowPlace();
    }

    /// <summary>A little to one of the four sides, off the grid.</summary>
    public void Nudge(int side)
    {
        if (currentlySelected == null) return;
        Place(currentlySelected, currentlySelected.Transform.Position + nudges[side]);
        ShowPlace();
    }

    void ShowSelection()
    {
        SpriteRenderer? picture = currentlySelected?.Get<SpriteRenderer>();
        selectSprite.Owner.Active = picture != null;
        if (picture == null)
        {
            targetSprite.Owner.Active = false;
            return;
        }
        ShowTarget(picture);
        ShowLike(selectSprite, picture);
        selectSprite.Transform.SetPose(picture.Transform.Position, picture.Transform.Angle);
        selectFrame.Size = picture.Size;
        selectFrame.Transform.LocalPosition = picture.Tiled ? Vector2.Zero : picture.Sprite?.Bounds.Centre ?? Vector2.Zero;
    }

    static void ShowLike(SpriteRenderer copy, SpriteRenderer picture)
    {
        copy.Sprite = picture.Sprite;
        copy.Tiled = picture.Tiled;
        copy.Size = picture.Size;
    }

    // ---- Copies and removal ----

    public void DeleteObject() => Change(nameof(DeleteObject), static (ref c) => c.Editor.Delete());

    void Delete()
    {
        if (currentlySelected != null) RemovePart(currentlySelected);
    }

    public void RemovePart(SceneObject part)
    {
        if (part == currentlySelected) Deselect();
        Discard(part);
    }

    public void DuplicateObject() =>
        Change(nameof(DuplicateObject), static (ref c) => EditorHooks.Duplicate.Run(ref c, static (ref c) => c.Editor.Duplicate()));

    void Duplicate()
    {
        if (currentlySelected == null) return;
        SceneObject copy = currentlySelected.Copy(Transform);
        Place(copy, copy.Transform.Position + new Vector2(0, 0.25f));
        SelectPart(copy.Get<Collider>()!);
    }
}
