namespace Vornak.Editor;

/// <summary>The level as a text: where it comes from and where it goes.</summary>
public sealed partial class LevelEditor
{
    /// <summary>Under this name the settings keep the code of the last level that was built here.</summary>
    const string LastLevel = "editorLevel";

    public Level level = new();

    /// <summary>What was loaded last, or is to be.</summary>
    public string loadString = "";

    /// <summary>
    /// The player's own level, which is there again the next time. One that he has played, or builds with others, never takes its place.
    /// </summary>
    public bool isOwn;

    /// <summary>What a level that is not his own was like when it was opened.</summary>
    string foreignText = "";

    /// <summary>The level with which the editor was left for a test: the view goes back there with it.</summary>
    static string testedText = "";

    /// <summary>For whoever has never built one.</summary>
    public Level? firstLevel;

    /// <summary>What <see cref="loadString"/> was when a load last succeeded.</summary>
    string loadedString = "";

    /// <summary>The one that comes from play, or else the last one that was built, or else the first one.</summary>
    void OpenLevel()
    {
        TryDecompress(Settings.GetText(LastLevel), out string last);
        string chosen = "";
        foreach (string text in (string[])[SceneLoader.main!.levelEditString, last, firstLevel?.Write() ?? ""])
        {
            if (text.Length == 0 || loadedString.Length > 0) continue;
            loadString = text;
            LoadLevel();
            if (loadedString.Length > 0) chosen = text;
        }
        isOwn = chosen.Length == 0 || chosen == last || chosen != SceneLoader.main.levelEditString;
        if (!isOwn) foreignText = GetLevelCode(false);
        if (chosen == last || chosen == testedText) ShowLastView();
    }

    // ---- Writing ----

    public string GetLevelCode(bool prettyFormat)
    {
        Collect();
        return level.Write(prettyFormat);
    }

    /// <summary>Brings <see cref="level"/> up to what stands there.</summary>
    void Collect()
    {
        EditorCall call = new() { Editor = this, Operation = nameof(Collect), Path = "" };
        EditorHooks.Collect.Run(ref call, static (ref c) => c.Editor.CollectParts());
    }

    void CollectParts()
    {
        level.parts = new LevelPart[Transform.ChildCount];
        for (int i = 0; i < level.parts.Length; i++)
        {
            SceneObject placed = Transform.Child(i).Owner;
            LevelPart part = level.parts[i] = placed.Get<LevelPartGame>()!.part;
            (part.pos, part.rot) = (placed.Transform.Position, placed.Transform.Angle);
            if (placed.Get<SpriteRenderer>() is { Tiled: true } picture) part.size = picture.Size;
        }
    }

    public void SaveLevel()
    {
        Clipboard.Text = Compression.Compress(GetLevelCode(false));
        SetInfoText("Level copied to clipboard.");
    }

    // ---- Loading ----

    public void LoadFromClipboard() => Change(nameof(LoadFromClipboard), static (ref c) => c.Editor.LoadCode(Clipboard.Text));

    void LoadCode(string code)
    {
        // Files hold the text itself.
        if (!TryDecompress(code, out string text) && (text = code.Trim()) is not ['{', ..])
        {
            SetInfoText("No level in clipboard.");
            return;
        }
        loadString = text;
        LoadLevel();
    }

    static bool TryDecompress(string code, out string text)
    {
        try { text = Compression.Decompress(code); }
        catch (Exception error) when (error is FormatException or InvalidDataException) { text = ""; }
        return text.Length > 0;
    }

    public void LoadLevel() => Change(nameof(LoadLevel), static (ref c) => EditorHooks.Load.Run(ref c, static (ref c) => c.HasFailed = !c.Editor.Load()));

    bool Load()
    {
        try
        {
            // All that can fail comes first, so that a bad text leaves the open level as it is.
            Level read = Level.Read(loadString);
            (Template Template, LevelPart Part)[] parts = [.. FindTemplates(read)];
            RemoveParts();
            level = read;
            foreach ((Template template, LevelPart part) in parts) Place(template, part);
            loadedString = loadString;
        }
        catch (FormatException error)
        {
            Log.Warning($"The level stays as it is: {error.Message}");
            loadString = loadedString;
            SetInfoText("Load <color=\"red\">failed.");
            return false;
        }
        UpdateLighting();
        UpdateBackground();
        UpdateSliders();
        SetInfoText("Level loaded.");
        return true;
    }

    static IEnumerable<(Template, LevelPart)> FindTemplates(Level read)
    {
        foreach (LevelPart part in read.parts)
            if (LevelParts.InEditor(part.path) is { } template) yield return (template, part);
    }

    public SceneObject Place(Template template, LevelPart part)
    {
        SceneObject placed = template.Create(part.WithinReason().pos, 0, Transform);
        Show(placed, part);
        return placed;
    }

    public void Show(SceneObject placed, LevelPart part)
    {
        LevelPart visible = part.WithinReason();
        placed.Transform.SetPose(visible.pos, visible.rot);
        if (placed.Get<SpriteRenderer>() is { Tiled: true } picture) picture.Size = visible.size;
        placed.Get<LevelPartGame>()!.part = part;
        ShowLook(placed);
    }

    // ---- Clearing ----

    public void ClearAll() => Change(nameof(ClearAll), static (ref c) => c.Editor.RemoveParts());

    void RemoveParts()
    {
        Deselect();
        for (int i = Transform.ChildCount - 1; i >= 0; i--) Discard(Transform.Child(i).Owner);
    }

    /// <summary>It goes at the end of the frame, but belongs to the level no more.</summary>
    static void Discard(SceneObject part)
    {
        part.Active = false;
        part.Transform.Parent = null;
        part.Remove();
    }

    // ---- Leaving ----

    public void PlayTest()
    {
        EditorCall call = new() { Editor = this, Operation = nameof(PlayTest), Path = "" };
        EditorHooks.PlayTest.Run(ref call, static (ref c) => c.Editor.LeaveTo(LevelLoader.Scene));
    }

    public void BackToMenu()
    {
        EditorCall call = new() { Editor = this, Operation = nameof(BackToMenu), Path = "" };
        EditorHooks.BackToMenu.Run(ref call, static (ref c) => c.Editor.LeaveTo(MainMenuManager.Scene));
    }

    void LeaveTo(string scene)
    {
        string text = KeepLevel();
        // After a mere look at a level of somebody else the own one opens again.
        SceneLoader.main!.levelEditString = scene == MainMenuManager.Scene && text == foreignText ? "" : text;
        if (!SceneLoader.main.LoadScene(scene)) return;
        fadingOut = true;
        testedText = text;
        RememberView();
        RememberSong();
    }

    /// <summary>Whatever happens to this scene, the player's own level can be built on. Returns what is open.</summary>
    public string KeepLevel()
    {
        string text = GetLevelCode(false);
        copy = null;
        if (isOwn) Keep(Compression.Compress(text));
        return text;
    }

    static void Keep(string code)
    {
        Settings.SetText(LastLevel, code);
        RememberView();
    }

    protected override void Quitting() => KeepLevel();

    // ---- Meanwhile ----

    /// <summary>A game that dies costs hardly more work than this: the settings follow within seconds.</summary>
    const double SecondsBetweenCopies = 10;

    /// <summary>The code of what stood there a moment ago. To write it takes longer than a frame where the level is large.</summary>
    Task<string>? copy;
    double nextCopy;

    void KeepNowAndThen()
    {
        if (copy is { IsCompleted: true } written)
        {
            copy = null;
            CopyCall call = new() { Editor = this, Code = written.Result };
            EditorHooks.Copied.Run(ref call, static (ref c) =>
            {
                if (c.Editor.isOwn) Keep(c.Code);
            });
        }
        if (copy != null || Time.UnscaledNow < nextCopy) return;
        nextCopy = Time.UnscaledNow + SecondsBetweenCopies;
        Collect();
        Level built = level.Copy();
        copy = Task.Run(() => Compression.Compress(built.Write()));
    }
}
