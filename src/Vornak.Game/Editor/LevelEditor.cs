using Vornak.Engine.Interface;

namespace Vornak.Editor;

/// <summary>
/// Where players build levels: they take parts from the palette, put them on a grid and set them in a panel. The children of
/// this object are the parts, each with its record, and nothing else; the text of the level is written from them.
/// </summary>
public sealed partial class LevelEditor : Component
{
    public const string Scene = "LevelEditor";

    public static LevelEditor? main;

    /// <summary>0 moves what is dragged, 1 rotates it, 2 resizes it.</summary>
    public int mode;

    /// <summary>Nothing snaps to the grid in this frame.</summary>
    public bool gridDisable;

    /// <summary>Names of the tools; that of the present one is bright.</summary>
    public Label[] texts = [];
    public Box gridSwitch = null!;

    /// <summary>The place in the world that the right button holds.</summary>
    public Vector2 camGrabPos;

    /// <summary>The line that tells what happened, and how much of it still shows.</summary>
    public Label infoText = null!;
    public float textTrans;

    public AudioClip? clickSound;

    /// <summary>Shown at the first visit.</summary>
    public SceneObject editorWarning = null!;

    const float Dimmed = 0.4f;
    const float LeastView = 1, MostView = 50;

    readonly List<Graphic> underPointer = [];
    bool isOverInterface, gridIsOff;

    static Vector2 Cursor => Camera.Main!.ScreenToWorld(QVInput.mousePosition);

    protected override void Created() => main = this;

    protected override void Removed()
    {
        if (ReferenceEquals(main, this)) main = null;
    }

    protected override void Started()
    {
        EditorCall call = new() { Editor = this, Operation = nameof(Started), Path = "" };
        EditorHooks.Started.Run(ref call, static (ref c) => c.Editor.Begin());
    }

    void Begin()
    {
        Time.Scale = 1;
        OpenLevel();
        nextCopy = Time.UnscaledNow + SecondsBetweenCopies;
        ButtonSound.AddBelow(objMenu.GetInParents<Canvas>()!.Owner, clickSound);
        objMenu.Active = false;
        FillPalette();
        StartMusic();
        editorWarning.Active = !SceneLoader.main!.hadEditorWarning;
        SceneLoader.main.hadEditorWarning = true;
    }

    /// <summary>Runs what may change the level, unless another layer refuses.</summary>
    void Change(string operation, Operation<EditorCall>.Work work, int field = 0, string path = "")
    {
        EditorCall call = new() { Editor = this, Operation = operation, Field = field, Path = path };
        EditorHooks.Change.Run(ref call, work);
    }

    protected override void Frame()
    {
        Pointer.FindHits(QVInput.mousePosition, underPointer);
        isOverInterface = underPointer.Count > 0;
        PlaceHoverText();
        KeepMusicPlaying();
        FadeInfo();
        // The level is on its way, and what changes now would be lost.
        if (fadingOut) return;
        KeepNowAndThen();
        ShowTools();
        if (!isOverInterface) Zoom();
        MoveCamera();
        gridDisable = gridIsOff || QVInput.GetKey(Key.LeftAlt);
        MovePreview();
        // Whoever may not change the level looks around in it all the same.
        Change(nameof(Frame), static (ref c) => c.Editor.Build());
        ShowSelection();
    }

    void Build()
    {
        if (!isOverInterface) ReadKeys();
        ReadClicks();
        Drag();
    }

    void ReadKeys()
    {
        bool command = QVInput.GetKey(Key.LeftControl);
        if (QVInput.GetKeyDown(Key.B)) SwitchWallMode();
        if (QVInput.GetKeyDown(Key.L)) ToggleLighting();
        if (QVInput.GetKeyDown(Key.Delete)) DeleteObject();
        if (QVInput.GetKeyDown(Key.Escape)) miniHeldObj.Sprite = null;
        if (command && QVInput.GetKeyDown(Key.S)) SaveLevel();
        if (command && QVInput.GetKeyDown(Key.L)) LoadLevel();
        if (command && QVInput.GetKeyDown(Key.D)) DuplicateObject();
        if (QVInput.GetKeyDown(Key.Alpha1)) SelectMode(0);
        if (QVInput.GetKeyDown(Key.Alpha2)) SelectMode(1);
        if (QVInput.GetKeyDown(Key.Alpha3)) SelectMode(2);
        if (QVInput.GetKeyDown(Key.K)) PlayAnotherSong();
        if (QVInput.GetKeyDown(Key.RightArrow)) Nudge(0);
        if (QVInput.GetKeyDown(Key.UpArrow)) Nudge(1);
        if (QVInput.GetKeyDown(Key.LeftArrow)) Nudge(2);
        if (QVInput.GetKeyDown(Key.DownArrow)) Nudge(3);
    }

    public void SelectMode(int tool) => mode = tool;

    /// <summary>For as long as it is off, as if the key were held.</summary>
    public void ToggleGrid() => gridIsOff = !gridIsOff;

    void ShowTools()
    {
        for (int i = 0; i < texts.Length; i++) texts[i].Box.Alpha = i == mode ? 1 : Dimmed;
        gridSwitch.Alpha = gridIsOff ? Dimmed : 1;
        wallSwitch.Alpha = wallMode ? 1 : Dimmed;
        lightSwitch.Alpha = lightingOff ? Dimmed : 1;
    }

    // ---- Messages ----

    public void CloseWarning() => editorWarning.Active = false;

    public void SetInfoText(string text)
    {
        infoText.Text = text;
        textTrans = 1;
    }

    void FadeInfo()
    {
        textTrans = Maths.Clamp01(textTrans - 0.25f * Time.Delta);
        infoText.Box.Alpha = textTrans;
    }

    // ---- View ----

    static void Zoom()
    {
        Camera camera = Camera.Main!;
        camera.ViewHeight = Math.Clamp(camera.ViewHeight - PlayerHooks.Wheel.Call().Y, LeastView, MostView);
    }

    /// <summary>The place that was grabbed stays under the pointer.</summary>
    void MoveCamera()
    {
        if (QVInput.GetMouseButtonDown(1)) camGrabPos = Cursor;
        if (QVInput.GetMouseButton(1)) Camera.Main!.Transform.Position += camGrabPos - Cursor;
    }

    static void RememberView()
    {
        Camera camera = Camera.Main!;
        Settings.SetFloat("lastEditorX", camera.Transform.Position.X);
        Settings.SetFloat("lastEditorY", camera.Transform.Position.Y);
        Settings.SetFloat("lastEditorZoom", camera.ViewHeight);
    }

    /// <summary>After a test the player goes on where the work is.</summary>
    static void ShowLastView()
    {
        Camera camera = Camera.Main!;
        camera.Transform.Position = new(Settings.GetFloat("lastEditorX"), Settings.GetFloat("lastEditorY"));
        camera.ViewHeight = Math.Clamp(Settings.GetFloat("lastEditorZoom"), LeastView, MostView);
    }

    // ---- Grid ----

    public Vector2 alignToGrid(Vector2 vec) => gridDisable ? vec : Rounded(vec, 4);

    /// <summary>For sizes.</summary>
    public Vector2 alignToGridAlt(Vector2 vec) => gridDisable ? vec : Rounded(vec, 2);

    static Vector2 Rounded(Vector2 vec, float steps) => new(MathF.Round(vec.X * steps) / steps, MathF.Round(vec.Y * steps) / steps);
}
