namespace Vornak.Editor;

public struct EditorCall
{
    public LevelEditor Editor;

    /// <summary>Name of the operation: many share a point.</summary>
    public string Operation;

    /// <summary>Of the panel, where one of its fields was edited.</summary>
    public int Field;

    /// <summary>The path of the template that the palette chose.</summary>
    public string Path;

    /// <summary>The text to load was no level, so the open one stays.</summary>
    public bool HasFailed;
}

public struct SelectCall
{
    public LevelEditor Editor;
    public Collider Part;
}

public struct CopyCall
{
    public LevelEditor Editor;

    /// <summary>The code of the level as it stands there.</summary>
    public string Code;
}

/// <summary>Where other layers step into the level editor.</summary>
public static class EditorHooks
{
    public static readonly Operation<EditorCall> Started = new();

    /// <summary>Everything that can change the level, the work of each frame included.</summary>
    public static readonly Operation<EditorCall> Change = new();

    /// <summary>Inside the change that they are.</summary>
    public static readonly Operation<EditorCall> Load = new(), Duplicate = new();

    public static readonly Operation<EditorCall> PlayTest = new(), BackToMenu = new();
    public static readonly Operation<SelectCall> Select = new();

    /// <summary>The parts of the level come together, to be written.</summary>
    public static readonly Operation<EditorCall> Collect = new();

    /// <summary>Now and then, for whoever keeps what is being built.</summary>
    public static readonly Operation<CopyCall> Copied = new();
}
