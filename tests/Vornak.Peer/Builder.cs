/*
 * Works the level editor by commands and reports what has become of the shared level. Obey carries
 * out one command, through the editor itself or through its replication. A part is found by its
 * place in the shared document, which gives its id, and by that id in the scene, so such commands
 * need a shared document. A part that is being pulled is remembered between commands and moved by
 * Pull, which must be called in each frame.
 */
using System.Globalization;
using System.Numerics;
using Vornak.Editor;
using Vornak.Engine.Scenes;
using Vornak.Levels;
using Vornak.Online;

namespace Vornak.Peer;

/// <summary>Builds in the level editor. Parts are named by their place in the order in which they were made.</summary>
sealed class Builder
{
    const float PullRadius = 2;

    /// <summary>A part that he moves around this place, in each frame.</summary>
    (Guid Part, Vector2 Centre)? pulled;

    static LevelEditor Editor => LevelEditor.main!;
    /// <summary>
    /// The decimal sign is a point, whatever the language of the machine.
    /// </summary>
    static float Number(string word) => float.Parse(word, CultureInfo.InvariantCulture);

    static SceneObject Place(string path, float x, float y, float angle) => Editor.Place(LevelParts.InEditor(path)!, New(path, new(x, y), angle));

    /// <summary>As the palette makes it.</summary>
    static LevelPart New(string path, Vector2 place, float angle)
    {
        // Ids, team, size and force come from the part on the editor's template, as the
        // constructor is given only place, angle and path.
        LevelPart record = LevelParts.InEditor(path)!.Get<LevelPartGame>()!.part;
        return new(place, angle, path) { id = record.id, activId = record.activId, team = record.team, size = record.size, force = record.force };
    }

    /// <summary>
    /// The verb is words[1] and its arguments follow; words[0] isn't looked at. An unknown verb
    /// throws.
    /// </summary>
    public void Obey(string[] words)
    {
        switch (words[1])
        {
            case "place": Place(words[2], Number(words[3]), Number(words[4]), words.Length > 5 ? Number(words[5]) : 0); break;
            case "move": Part(words[2])!.Transform.Position = new(Number(words[3]), Number(words[4])); break;
            case "turn": Part(words[2])!.Transform.Angle = Number(words[3]); break;
            case "delete": Editor.RemovePart(Part(words[2])!); break;
            // The id is taken once and kept, because a part's place in the order shifts when an
            // earlier one goes.
            case "pull": pulled = (Id(words[2]), new(Number(words[3]), Number(words[4]))); break;
            case "rest": pulled = null; break;
            // "all" means those who are in the session at this moment; otherwise the peers are
            // listed from the third word on.
            case "allow": LevelEditorReplication.Instance!.SetAllowedEditors(words[2] == "all" ? MultiplayerSession.PeerIds() : [.. words[2..].Select(ushort.Parse)]); break;
            case "deny": LevelEditorReplication.Instance!.SetAllowedEditors([]); break;
            case "palette":
                float x = -60;
                // x grows while the arguments are worked out, so height and angle already use the
                // new one: the first part is at -56.67, -6.97.
                foreach (Template template in Resources.LoadAll<Template>("Editor"))
                    if (template.Get<LevelEditType>() != null) Place(template.Get<LevelPartGame>()!.part.path, x += 3.3337f, x * 0.123f, x * 7.77f);
                break;
            case "props":
                float at = -60;
                foreach (CustomPropDefinition definition in CustomPropRegistry.All)
                {
                    // The prop's own data travel as text in the team field, and the path only says
                    // that the part is a foreign one.
                    LevelPart part = new(new(at += 3.3337f, 8 + at * 0.123f), at * 7.77f, LevelParts.Foreign) { size = new(2), team = new CustomPropInstance(definition).Write() };
                    Editor.Get<CustomPropEditorController>()!.ApplyReplicatedPart(null, part);
                }
                break;
            case "town":
                // Rows of a hundred tiles, two units apart: tile 250 is at 100, 4.
                for (int i = 0; i < Number(words[2]); i++) Place("Building/WhiteTile", i % 100 * 2, i / 100 * 2, 0);
                break;
            case "load":
                // LoadLevel takes no argument, so the text has to be in loadString first.
                Editor.loadString = File.ReadAllText(words[2]);
                Editor.LoadLevel();
                break;
            case "test": Editor.PlayTest(); break;
            case "menu": Editor.BackToMenu(); break;
            default: throw new ArgumentException($"Nobody builds by \"{words[1]}\".");
        }
    }

    /// <summary>
    /// Counted from 0; a place beyond the last part throws.
    /// </summary>
    static Guid Id(string place) => LevelEditorReplication.SharedDocument!.Objects.Keys.ElementAt(int.Parse(place, CultureInfo.InvariantCulture));
    static SceneObject? Part(string place) => LevelEditorReplication.Instance!.Find(Id(place));

    /// <summary>Each frame.</summary>
    public void Pull()
    {
        // The part is looked up anew in each frame. While it can't be found the hold remains, and
        // the pulling goes on once it is there again.
        if (pulled is not { } hold || LevelEditorReplication.SharedDocument == null || LevelEditorReplication.Instance!.Find(hold.Part) is not { } part) return;
        // At 90 degrees a second a round takes four seconds.
        part.Transform.Position = hold.Centre + Angles.Direction((float)(Time.UnscaledNow * 90 % 360)) * PullRadius;
    }

    /// <summary>
    /// Null as long as no level is shared. Revision and checksum let two players' levels be
    /// compared as a whole, while the places of the first twenty parts show where they differ.
    /// </summary>
    public static object? Report() => LevelEditorReplication.SharedDocument is not { } level ? null : new
    {
        level.Revision,
        Sum = level.Checksum(),
        Parts = level.Objects.Count,
        LevelEditorReplication.CanEdit,
        LevelEditorReplication.IsConfirmed,
        First = level.Objects.Values.Take(20).Select(static known => string.Create(CultureInfo.InvariantCulture, $"{known.Part!.Position.X:0.##} {known.Part.Position.Y:0.##} {known.Part.Rotation:0}")).ToArray(),
        Said = Editor.infoText.Text
    };
}
