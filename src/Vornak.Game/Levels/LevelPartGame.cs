namespace Vornak.Levels;

/// <summary>
/// The record of a thing that stands in a level. The editor's template of each part holds the record that a new one begins
/// with, and how the panel shows it.
/// </summary>
public sealed class LevelPartGame : Component
{
    public LevelPart part = new();

    /// <summary>In the palette and above the panel.</summary>
    public string fullName = "";
    public string description = "";

    /// <summary>What the panel lets the player change.</summary>
    public bool showSize, showId, showActiveId, showForce, showTeam, fixedYSize;

    /// <summary>What those values are called for this part.</summary>
    public string forceNameOverride = "", idNameOverride = "", targetIdNameOverride = "", teamNameOverride = "";

    /// <summary>The force of this part is a place in the world.</summary>
    public bool forceIsPlace;

    /// <summary>That place moves along with the part, as where a door opens to.</summary>
    public bool forceFollows;
}

/// <summary>The palette of the editor that offers a part.</summary>
public sealed class LevelEditType : Component
{
    public enum Category { Basic, Obstacle, Enemy, Decor, Misc, Trigger }

    public Category category;
}

/// <summary>A component that takes its values from the record of its part, after it was created and before it starts.</summary>
public interface IFromLevel
{
    void TakeFrom(LevelPart part);
}

/// <summary>All things that a level may consist of: those that the editor offers.</summary>
public static class LevelParts
{
    public const string EditorFolder = "Editor/";

    /// <summary>Stands for things that another layer reads and makes. The game passes them over.</summary>
    public const string Foreign = "MP/CustomProp";

    /// <summary>The template that stands for a part in the editor, or null if there is no such part.</summary>
    public static Template? InEditor(string path) =>
        Resources.Load<Template>(EditorFolder + path) is { } template && template.Get<LevelPartGame>() != null ? template : null;

    /// <summary>
    /// The template that stands for a part in play. Levels come from strangers, so nothing but a level part is ever made
    /// from them: a second player, say. Fails with a <see cref="FormatException"/>.
    /// </summary>
    public static Template Play(string path) =>
        InEditor(path) != null && Resources.Load<Template>(path) is { } template
            ? template : throw new FormatException($"There is no level part '{path}'.");
}
