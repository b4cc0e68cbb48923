/*
 * Drives the level editor as a user would, with a scripted mouse and keyboard, and checks its
 * panel and the level code it writes. Open loads a level into the editor scene; Click, ClickLevel
 * and Type then act on it, each running a few frames so that the input is taken in. Shown reads
 * the panel and Parts reads the written code back, so a test can compare what is displayed with
 * what would be saved. The panel belongs to the selected part, so a part has to be selected before
 * anything is typed.
 */
using System.Numerics;
using Vornak.Editor;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Online;
using static Vornak.Tests.CustomProps.PropLevels;

namespace Vornak.Tests.CustomProps;

/// <summary>Props in the level editor, by mouse and keys.</summary>
public sealed class PropEditorTests
{
    /// <summary>
    /// Names of the row objects that Shown looks at; other rows of the panel are left out.
    /// </summary>
    static readonly string[] rows = ["Size", "ID", "Target", "Force", "Team"];

    static LevelEditor Editor => LevelEditor.main!;

    /// <summary>
    /// Parsed from freshly written code at each use, so it shows what a saved level would hold.
    /// </summary>
    static LevelPart[] Parts => Level.Read(Editor.GetLevelCode(false)).parts;

    static void Open(params LevelPart[] parts)
    {
        // The scene takes its level from this string, so it has to be set before the load.
        SceneLoader.Ensure().levelEditString = new Level { lightIntensity = 1, lightColor = Color.White, parts = parts }.Write();
        SceneList.Load("LevelEditor");
        Played.Run(0.1f);
        Editor.CloseWarning();
    }

    static void Click(Vector2 place)
    {
        // Press and release each get frames of their own; within one frame the button would never
        // be seen as held.
        ScriptedInput.Point(place);
        ScriptedInput.Hold(Key.Mouse0);
        Played.Run(0.04f);
        ScriptedInput.Release(Key.Mouse0);
        Played.Run(0.04f);
    }

    static void Click(SceneObject control) => Click(control.Transform.PointToWorld(control.Get<Box>()!.Area.Centre));
    static void ClickLevel(float x, float y) => Click(Camera.Main!.WorldToScreen(new(x, y)));

    /// <summary>
    /// The click gives the field the focus, and Return hands the text over to the part.
    /// </summary>
    static void Type(InputField field, string text)
    {
        Click(field.Owner);
        ScriptedInput.Type(text);
        Played.Run(0.04f);
        ScriptedInput.Tap(Key.Return);
        Played.Run(0.04f);
    }

    static Transform Row(string name) => Editor.objMenu.Transform.Find(name)!;

    /// <summary>What stands in the panel below the rotation: each row with its name and values.</summary>
    static string[] Shown() =>
    [
        .. Enumerable.Range(0, Editor.objMenu.Transform.ChildCount).Select(i => Editor.objMenu.Transform.Child(i).Owner).Where(row => row.Active && rows.Contains(row.Name))
            .Select(static row => $"{row.Transform.Find("Name")!.Owner.Get<Label>()!.Text}: {string.Join(" | ", row.GetAllInChildren<InputField>().Select(static f => f.Text))}")
    ];

    [Fact]
    public void A_gate_is_placed_typed_into_copied_played_and_still_there()
    {
        Open(new LevelPart(new(0, -1), 0, "Building/WhiteTile") { size = new(20, 2) });
        Click(Find.Named("Screen/Palette/Tabs/Trigger")!);
        // The palette is longer than the window.
        Editor.SelectObj("MP/Logic/AND");
        ClickLevel(3.05f, 2.1f);
        Assert.Equal(["Input A: -1", "Input B: -1", "Output: -1"], Shown());
        // A prop borrows the ordinary fields of the panel: on this gate the ID field holds Input
        // A, the target field Input B and the team field the Output.
        Type(Editor.idField, "4");
        Type(Editor.tarIdField, "five");
        Type(Editor.teamField, "-7");
        // Only the 4 was taken. Neither a word nor -7 is accepted as a number here, and the rows
        // go back to -1.
        Assert.Equal(["Input A: 4", "Input B: -1", "Output: -1"], Shown());
        Editor.DuplicateObject();
        // The copy is the selected part now, so the original must keep its -1.
        Type(Editor.tarIdField, "6");
        // Hits the floor tile, which reaches from x = -10 to 10. An ordinary part brings the usual
        // names of the rows back.
        ClickLevel(-5, -1);
        Assert.Equal(["Size: 20 | 2", "ID: --", "Target ID: --", "Force: -- | --", "Team: --"], Shown());

        CustomPropInstance[] props = [.. Parts.Select(CustomPropInstance.Read).OfType<CustomPropInstance>()];
        Assert.Equal([(4, -1, -1), (4, 6, -1)], props.Select(static p => (BinaryLogicGateData)p.Data).Select(static d => (d.inputA, d.inputB, d.output)));
        // A copy needs an identity of its own, though all its other values are taken over.
        Assert.NotEqual(props[0].Uid, props[1].Uid);
        string built = Editor.GetLevelCode(false);
        Editor.PlayTest();
        Played.Run(2);
        Assert.Equal(2, Find.All<AndGateRuntime>().Length);
        GameManager.main.BackToEditor();
        Played.Run(1);
        Assert.Equal(built, Editor.GetLevelCode(false));
    }

    [Fact]
    public void Every_prop_shows_its_values_in_order_and_nothing_else()
    {
        // Cuts off the leading "MP/" of the type, which Prop puts in front again.
        Open([.. CustomPropRegistry.All.Select(static d => Prop(d.TypeId[3..]))]);
        foreach (CustomPropMarker marker in Editor.GetAllInChildren<CustomPropMarker>())
        {
            Editor.SelectPart(marker.Get<Engine.Physics.Collider>()!);
            CustomPropDefinition definition = marker.Instance.Definition!;
            // Labels in the order of the definition, without the empty ones. Only props with an
            // area colour have a Size row, and it comes last.
            string expected = string.Join(", ", definition.Fields.Select(static f => f.Label).Where(static l => l.Length > 0)) + (definition.AreaColor == null ? "" : ", Size");
            Assert.Equal((definition.DisplayName, expected), (Editor.curSelectText.Text, string.Join(", ", Shown().Select(static row => row[..row.IndexOf(':')]))));
        }
    }

    [Fact]
    public void Seconds_may_have_a_comma()
    {
        Open(Prop("Logic/CLOCK").At(3, 2));
        ClickLevel(3, 2);
        Type(Editor.tarIdField, "0,5");
        // The comma is read as a decimal point and the value is shown with a point.
        Assert.Contains("Period: 0.5", Shown());
    }

    [Fact]
    public void A_lamp_has_an_angle_and_a_weapon_a_time_to_come_back()
    {
        Open(new(new(0, 2), 0, "Building/Lamp"), new(new(3, 2), 0, "Building/Weapon") { id = 5, team = "Pistol" });
        ClickLevel(0, 2);
        Type(Editor.sizeXField, "500");
        // An angle of 500 is cut to 360 and not wrapped round to 140.
        Assert.Contains("Angle: 360", Shown());
        ClickLevel(3, 2);
        Assert.Contains("Respawn time: -1", Shown());
        Type(Editor.forceXField, "2.5");
        Assert.Equal((360, 2.5f), (Parts[0].size.X, WeaponRespawn.TimeOf(Parts[1])));
        // A click on an empty place drops the selection, so the next one has to fill the field
        // from the part and not from what was typed.
        ClickLevel(-9, 2);
        ClickLevel(3, 2);
        Assert.Contains("Respawn time: 2.5", Shown());
    }

    [Fact]
    public void Whatever_a_level_holds_comes_back_as_it_was()
    {
        // One prop of a type the registry does not know and one whose JSON breaks off; the text of
        // both must survive untouched.
        LevelPart unknown = new(new(1, 2), 30, LevelParts.Foreign) { team = """{"version":1,"uid":"a","type":"MP/Later","data":"{\"a\":1}"}""" };
        LevelPart damaged = new(new(3, 4), 0, LevelParts.Foreign) { team = "{ \"type\": " };
        Open([new(new(0, 5), 0, "Building/Crate"), .. CustomPropRegistry.All.Select(static d => Prop(d.TypeId[3..])), unknown, damaged]);
        string written = Editor.GetLevelCode(false);
        Assert.Equal(SceneLoader.main!.levelEditString, written);
        // Text that is no level must leave the open one as it is, even when loading is asked for
        // twice.
        Editor.loadString = "no level";
        Editor.LoadLevel();
        Editor.LoadLevel();
        Assert.Equal(written, Editor.GetLevelCode(false));
        Editor.SaveLevel();
        // The editor is emptied, so the level can only come back from what SaveLevel put on the
        // clipboard.
        Editor.ClearAll();
        Assert.Empty(Parts);
        Editor.LoadFromClipboard();
        Assert.Equal(written, Editor.GetLevelCode(false));
        // Playing must get past the two unreadable props as well, and must not change them on the
        // way back.
        Editor.PlayTest();
        Played.Run(2);
        GameManager.main.BackToEditor();
        Played.Run(1);
        Assert.Equal(written, Editor.GetLevelCode(false));
    }
}
