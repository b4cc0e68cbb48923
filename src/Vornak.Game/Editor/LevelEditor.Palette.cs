using Vornak.Engine.Interface;

namespace Vornak.Editor;

/// <summary>All parts there are, by category. One that was clicked hangs on the pointer until it is placed.</summary>
public sealed partial class LevelEditor
{
    /// <summary>Two rows of buttons fill up from the left.</summary>
    const float ButtonStep = 121, RowStep = 102;

    const float PictureSize = 64, LongNameSize = 15;

    /// <summary>Longer texts go on in the next line.</summary>
    const float WidestHover = 880;

    public Template spawnButtonPrefab = null!;
    public Box basicMenu = null!, obstacleMenu = null!, enemyMenu = null!, decorMenu = null!, miscMenu = null!, triggerMenu = null!;

    /// <summary>Shows one of the menus at a time. Its tabs stand in the order of the categories.</summary>
    public ScrollView palette = null!;
    public Box[] tabs = [];

    /// <summary>Template of the part that the next click places.</summary>
    public string curSpawnPath = "";

    /// <summary>That part at the pointer.</summary>
    public SpriteRenderer miniHeldObj = null!;

    /// <summary>What the part under the pointer is for.</summary>
    public Label hoverText = null!;
    public int hoverTextAmt;

    /// <summary>The card that the text stands on.</summary>
    public Box hoverCard = null!;

    /// <summary>What other layers have added, by the names that they gave: a copy of it is placed.</summary>
    readonly Dictionary<string, SceneObject> offered = [];

    Box[] Menus => [basicMenu, obstacleMenu, enemyMenu, decorMenu, miscMenu, triggerMenu];

    void FillPalette()
    {
        foreach (Template template in Resources.LoadAll<Template>("Editor"))
            if (template.Get<LevelEditType>() is { } type)
                AddButton(Menus[(int)type.category], LevelParts.EditorFolder + template.Get<LevelPartGame>()!.part.path, template.Model);
        ShowMenu(0);
    }

    /// <summary>Adds a part that has no template. The model stays out of sight.</summary>
    public void Offer(LevelEditType.Category category, string path, SceneObject model)
    {
        offered[path] = model;
        AddButton(Menus[(int)category], path, model);
    }

    SceneObject ModelOf(string path) => offered.GetValueOrDefault(path) ?? Template.Named(path).Model;

    void AddButton(Box menu, string path, SceneObject model)
    {
        LevelPartGame part = model.Get<LevelPartGame>()!;
        SpriteRenderer picture = model.Get<SpriteRenderer>()!;
        int place = menu.Transform.ChildCount;
        SceneObject button = spawnButtonPrefab.Create(menu.Transform);
        button.Get<Box>()!.AnchoredPosition = new(place / 2 * ButtonStep, place % 2 * -RowStep);
        Label name = button.GetInChildren<Label>(includeInactive: true)!;
        name.Text = part.fullName;
        // Three lines would cover the picture.
        if (name.HeightAt(name.Box.Area.Size.X) > name.Box.Area.Size.Y) name.FontSize = LongNameSize;
        SpawnIcon icon = button.Get<SpawnIcon>()!;
        icon.spawnString = path;
        icon.descrption = part.description;
        Image image = button.Transform.Child(1).Owner.Get<Image>()!;
        image.Sprite = picture.Sprite;
        image.Color = picture.Color;
        Vector2 size = picture.Sprite!.PixelSize;
        image.Box.Size = PictureSize * (size.X < size.Y ? new Vector2(size.X / size.Y, 1) : new(1, size.Y / size.X));
        ShowSign(image.Transform.Child(0).Owner, model);
    }

    /// <summary>Areas look alike but for the sign in their middle.</summary>
    static SpriteRenderer? SignOf(SceneObject part) => part.GetAllInChildren<SpriteRenderer>(includeInactive: true).FirstOrDefault(static p => p.Owner.Name == "Sign");

    static void ShowSign(SceneObject sign, SceneObject model)
    {
        SpriteRenderer? picture = SignOf(model);
        sign.Active = picture != null;
        sign.Get<Image>()!.Sprite = picture?.Sprite;
    }

    /// <summary>The one of a category.</summary>
    public void ShowMenu(int category)
    {
        Box[] menus = Menus;
        for (int i = 0; i < menus.Length; i++)
        {
            menus[i].Owner.Active = i == category;
            tabs[i].Alpha = i == category ? 1 : Dimmed;
        }
        Box shown = menus[category];
        shown.Size = shown.Size with { X = (shown.Transform.ChildCount + 1) / 2 * ButtonStep };
        palette.Content = shown;
    }

    // ---- Placing ----

    public void SelectObj(string path) => Change(nameof(SelectObj), static (ref c) => c.Editor.Choose(c.Path), path: path);

    void Choose(string path)
    {
        SpriteRenderer picture = ModelOf(path).Get<SpriteRenderer>()!;
        curSpawnPath = path;
        ShowLike(miniHeldObj, picture);
        miniHeldObj.Color = picture.Color;
    }

    void MovePreview() => miniHeldObj.Transform.Position = alignToGrid(Cursor);

    void PlaceChosen()
    {
        SceneObject placed = ModelOf(curSpawnPath).Copy(Transform);
        placed.Transform.SetPose(alignToGrid(Cursor), 0);
        miniHeldObj.Sprite = null;
        SetTarget(placed);
        ShowLook(placed);
        UpdateLighting();
        SelectPart(placed.Get<Collider>()!);
        // The release of this click is no choice.
        limitUpSelect = true;
    }

    public void TestSpawnTile() => Change(nameof(TestSpawnTile), static (ref c) => c.Editor.PlaceAtOrigin("Building/WhiteTile"));
    public void TestSpawnLamp() => Change(nameof(TestSpawnLamp), static (ref c) => c.Editor.PlaceAtOrigin("Building/Lamp"));

    void PlaceAtOrigin(string path) => Template.Named(LevelParts.EditorFolder + path).Create(Transform);

    // ---- Hover text ----

    /// <summary>Above the pointer, but never beyond the edge of the window.</summary>
    void PlaceHoverText()
    {
        hoverCard.Owner.Active = hoverText.Text.Length > 0;
        float width = hoverCard.Area.Size.X * hoverCard.Transform.WorldScale.X;
        Vector2 pointer = QVInput.mousePosition;
        hoverCard.Transform.Position = pointer with { X = Math.Max(0, Math.Min(pointer.X, GameWindow.Size.X - width)) };
    }

    /// <summary>Each call is followed by one of <see cref="EndHover"/>.</summary>
    public void ShowHover(string description)
    {
        hoverTextAmt++;
        hoverText.Text = description;
        hoverText.Wrap = hoverText.PreferredSize.X > WidestHover;
        if (hoverText.Wrap) hoverText.Box.Size = hoverText.Box.Size with { X = WidestHover };
    }

    public void EndHover()
    {
        if (--hoverTextAmt == 0) hoverText.Text = "";
    }
}
