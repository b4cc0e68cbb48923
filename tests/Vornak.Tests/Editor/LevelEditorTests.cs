/*
 * Uses the level editor as a player does, with mouse, keys and panel, and checks the level that
 * comes out. Open loads the editor's scene with given parts, the input helpers run frames between
 * their steps so that the editor sees each one, and Parts reads the result back from the level's
 * code. Several tests leave for a playtest or the menu and return, where the editor has to restore
 * its level, view or song. Hooks belong to the program and not to a test, so a test that attaches
 * one detaches it again.
 */
using System.Numerics;
using Vornak.Editor;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Physics;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;

namespace Vornak.Tests.Editor;

/// <summary>The editor's own scene, used by mouse and keys.</summary>
public sealed class LevelEditorTests
{
    /// <summary>
    /// Looked up each time, because loading the scene again makes a new editor and a kept reference
    /// would be to the old one.
    /// </summary>
    static LevelEditor Editor => LevelEditor.main!;

    /// <summary>With nothing but these parts.</summary>
    static void Open(params LevelPart[] parts)
    {
        // The scene reads its level from the loader as it starts, so the text has to be there
        // before the load.
        SceneLoader.Ensure().levelEditString = new Level { lightIntensity = 1, lightColor = Color.White, parts = parts }.Write();
        SceneList.Load("LevelEditor");
        Played.Run(0.1f);
        Editor.CloseWarning();
    }

    /// <summary>
    /// Uses the camera as it is at this moment, so it must be called again once the view has moved
    /// or zoomed.
    /// </summary>
    static Vector2 OnScreen(float x, float y) => Camera.Main!.WorldToScreen(new(x, y));

    static void Click(Vector2 place)
    {
        // The frames between pressing and releasing matter: within a single frame the editor could
        // miss the press.
        ScriptedInput.Point(place);
        ScriptedInput.Hold(Key.Mouse0);
        Played.Run(0.04f);
        ScriptedInput.Release(Key.Mouse0);
        Played.Run(0.04f);
    }

    /// <summary>
    /// Aims at the middle of the control's area, as its own position may lie at an edge.
    /// </summary>
    static void Click(SceneObject control) => Click(control.Transform.PointToWorld(control.Get<Box>()!.Area.Centre));
    static void Click(string control) => Click(Find.Named("Screen/" + control)!);

    static void Drag(Vector2 from, Vector2 to)
    {
        ScriptedInput.Point(from);
        ScriptedInput.Hold(Key.Mouse0);
        // The editor has to take hold of the part at the start before the pointer jumps to the
        // end.
        Played.Run(0.04f);
        ScriptedInput.Point(to);
        Played.Run(0.04f);
        ScriptedInput.Release(Key.Mouse0);
        Played.Run(0.04f);
    }

    static void Press(Key key)
    {
        ScriptedInput.Tap(key);
        Played.Run(0.04f);
    }

    /// <summary>
    /// Built from the written code at each call, so changing a returned part does nothing to the
    /// scene. It also means that a change only counts here if it would be saved.
    /// </summary>
    static LevelPart[] Parts => Level.Read(Editor.GetLevelCode(false)).parts;

    [Fact]
    public void A_part_from_the_palette_is_placed_on_the_grid_and_can_be_tested_and_built_on()
    {
        Open(new LevelPart(new(0, -1), 0, "Building/WhiteTile") { size = new(20, 2) }, new(new(0, 1), 0, "Building/PlayerSpawn") { id = 1 });
        Click("Palette/Tabs/Obstacle");
        Click(Editor.obstacleMenu.GetAllInChildren<SpawnIcon>().First(static icon => icon.spawnString == "Editor/Building/Door").Owner);
        Assert.Equal("Slides to its open position when its ID is activated.", Editor.hoverText.Text);
        // Slightly off on purpose: 3.05 and 2.1 are expected to snap to 3 and 2.
        Click(OnScreen(3.05f, 2.1f));
        Click(OnScreen(3, 4.9f));
        // The third part, after the two the level opened with. That there are just three shows
        // that the second click, where the pale copy stands, placed nothing.
        LevelPart door = Parts[2];
        Assert.Equal((3, new Vector2(3, 2), "Building/Door", 1, 5, new Vector2(1, 4)), (Parts.Length, door.pos, door.path, door.id, door.activId, door.size));

        // It opens upwards, unless its pale copy is dragged elsewhere.
        Assert.Equal(new(3, 6), door.force);
        // Moves only the pale copy, by -1.5 and 0.5: the open position goes from (3, 6) to (1.5,
        // 6.5) while the door stays.
        Drag(OnScreen(3, 5), OnScreen(1.5f, 5.5f));
        Assert.Equal((new Vector2(1.5f, 6.5f), new Vector2(3, 2), "6.5"), (Parts[2].force, Parts[2].pos, Editor.forceYField.Text));
        // Moves the door itself, by 1 and -0.5, and the open position goes with it, from (1.5,
        // 6.5) to (2.5, 6). The distance between the two is kept.
        Drag(OnScreen(3, 1), OnScreen(4, 0.5f));
        Assert.Equal((new Vector2(2.5f, 6), new Vector2(4, 1.5f), "6"), (Parts[2].force, Parts[2].pos, Editor.forceYField.Text));

        // Kept for comparison after the playtest. The wheel and the right button then change the
        // view, so that coming back to the default view would be noticed.
        string built = Editor.GetLevelCode(false);
        ScriptedInput.Point(OnScreen(0, 4));
        ScriptedInput.TurnWheel(-2);
        ScriptedInput.Hold(Key.Mouse1);
        Played.Run(0.04f);
        ScriptedInput.Point(GameWindow.Size / 2);
        Played.Run(0.04f);
        ScriptedInput.Release(Key.Mouse1);
        (Vector2, float) view = (Camera.Main!.Transform.Position, Camera.Main.ViewHeight);
        Click("Playtest");
        Played.Run(2);
        Assert.Equal("LevelLoader", SceneList.Current.Name);
        GameManager.main.BackToEditor();
        Played.Run(1);
        Assert.Equal((built, view), (Editor.GetLevelCode(false), (Camera.Main!.Transform.Position, Camera.Main.ViewHeight)));
    }

    [Theory]
    [InlineData("")]
    [InlineData("no level")]
    public void What_is_being_built_outlives_the_way_to_the_menu_and_the_run(string carried)
    {
        OpenOwn();
        Editor.PlayTest();
        Played.Run(1);
        // The menu empties what the loader carries.
        SceneLoader.main!.levelEditString = carried;
        SceneList.Load("LevelEditor");
        Played.Run(0.1f);
        // The own level returns both when the loader carries nothing and when it carries text that
        // is no level.
        Assert.Equal(new(1, 2), Assert.Single(Parts).pos);
    }

    /// <summary>The player has built one crate.</summary>
    static void OpenOwn()
    {
        // Starts from an empty level and then loads the crate as the player's own work. LoadLevel
        // takes its text from loadString, so both fields must be set before it is called.
        Open();
        (Editor.isOwn, Editor.loadString) = (true, new Level { parts = [new(new(1, 2), 0, "Building/Crate")] }.Write());
        Editor.LoadLevel();
    }

    [Fact]
    public void What_is_being_built_outlives_a_game_that_dies()
    {
        OpenOwn();
        // Moves the crate directly instead of through an edit, so the change has to be found by
        // the saving itself.
        Editor.Transform.Child(0).Position = new(3, 2);
        // Runs one simulated second at a time, for at most 10 real seconds, until the stored level
        // shows the crate at 3. The stored text is compressed, and an empty one means that nothing
        // has been saved yet.
        Assert.True(SpinWait.SpinUntil(static () =>
        {
            Played.Run(1);
            return Settings.GetText("editorLevel") is { Length: > 0 } code && Level.Read(Compression.Decompress(code)).parts is [{ pos: { X: 3 } }];
        }, 10_000));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_look_at_a_level_of_somebody_else_leaves_the_own_one_alone(bool changesIt)
    {
        OpenOwn();
        Editor.BackToMenu();
        Played.Run(2);
        Played.BeginOnFloor();
        GameManager.main.BackToEditor();
        Played.Run(1);
        // Two parts, not the single crate: the editor now shows the level that was played.
        Assert.Equal(2, Parts.Length);
        if (changesIt) Editor.ClearAll();
        Editor.BackToMenu();
        Played.Run(2);
        // What he has made of it goes on in this run.
        SceneList.Load("LevelEditor");
        Played.Run(0.1f);
        // A foreign level that was changed is carried on with, here cleared to 0 parts. One that
        // was only looked at gives way to the own level with its 1 crate.
        Assert.Equal(changesIt ? 0 : 1, Parts.Length);
        // With nothing left to carry, the own level comes back in both cases, so clearing the
        // other one has not touched it.
        SceneLoader.main!.levelEditString = "";
        SceneList.Load("LevelEditor");
        Played.Run(0.1f);
        Assert.Equal(new(1, 2), Assert.Single(Parts).pos);
    }

    [Fact]
    public void After_a_test_the_song_goes_on_and_nobody_is_welcomed_again()
    {
        Open();
        while (Editor.lastClip == 0) Editor.PlayAnotherSong();
        // Not 0, so that a number merely left at its default after the playtest could not pass as
        // the same song.
        int song = Editor.lastClip;
        Played.Run(5);
        float time = Editor.musicSource.Time;
        Assert.Equal(0.35f * Settings.GetFloat("musicVol"), Editor.musicSource.Volume);
        Assert.Equal(5, time, 0.1f);
        Editor.PlayTest();
        Played.Run(2);
        GameManager.main.BackToEditor();
        Played.Run(1);
        Assert.Equal((song, false), (Editor.lastClip, Editor.editorWarning.Active));
        // The song goes on from about where it was. Starting over would give a time below the
        // first value, and playing on through the test and the wait one above the second.
        Assert.InRange(Editor.musicSource.Time, time, time + 2);
    }

    [Fact]
    public void Every_part_comes_back_from_its_code_as_it_was()
    {
        // Takes each template of the editor and cuts off the leading folders, which leaves the
        // path as a level stores it.
        string[] paths = [.. Resources.PathsOf<Template>("Editor").Select(static path => path["templates/Editor/".Length..])];
        // Gives each part values of its own, derived from its index. Number 2 gets position (0.6,
        // -0.286), angle 30, ids 2 and -2 and height 4. Sevenths test that no digits are lost, and
        // the quotes and Korean letters in the team that text is escaped properly.
        Open([.. paths.Select(static (path, i) =>
            new LevelPart(new(i * 0.3f, -i / 7f), i * 15 % 360, path) { id = i, activId = -i, team = $"team \"{i}\" 팀", size = new(1.1f, 2 + i), force = new(i, 0.1f) })]);
        string before = Editor.GetLevelCode(false);
        // Puts the code on the clipboard, from which it is loaded again after the level has been
        // cleared.
        Editor.SaveLevel();
        // The first click only asks.
        Click("Level/Clear");
        Assert.Equal(before, Editor.GetLevelCode(false));
        Click("Level/Clear");
        Assert.Empty(Parts);
        Editor.LoadFromClipboard();
        Assert.Equal((paths.Length, before), (Parts.Length, Editor.GetLevelCode(false)));
        Assert.Equal("Level loaded.", Editor.infoText.Text);
    }

    [Theory]
    [InlineData("", "No level in clipboard.")]
    [InlineData("Have a look at this!", "No level in clipboard.")]
    [InlineData("AAAA", "No level in clipboard.")]
    [InlineData("{ \"parts\": 12 }", "Load <color=\"red\">failed.")]
    [InlineData("{ \"parts\": [{ \"path\": \"Building/Crate\" }, { \"path\": \"Building/Crate\", \"rot\": 1e99 }] }", "Load <color=\"red\">failed.")]
    public void A_bad_code_leaves_the_level_as_it_is(string text, string message)
    {
        // The level that must survive. In the last case the first part is good and only the second
        // is not, as 1e99 is beyond the range of a float, so loading must check everything before
        // it replaces anything.
        Open(new LevelPart(new(1, 2), 0, "Building/Crate"));
        string before = Editor.GetLevelCode(false);
        bool hasFailed = false;
        // Notes how the latest load ended, including those started by the button.
        EditorHooks.Load.Attach(1, end: (ref call, _, ref _) => hasFailed = call.HasFailed);
        Clipboard.Text = text;
        // As with clearing, the first click only asks for confirmation and the second acts.
        Click("Level/Load");
        Assert.Equal(before, Editor.GetLevelCode(false));
        Click("Level/Load");
        // Only the messages that begin with "Load" go with a failed load. Text that isn't
        // recognised as a level is turned away without one.
        Assert.Equal((message, before, message.StartsWith("Load")), (Editor.infoText.Text, Editor.GetLevelCode(false), hasFailed));
        // The editor's own text was not overwritten by the bad one, so loading it again still
        // works and gives the same level.
        Editor.LoadLevel();
        Assert.Equal((before, false), (Editor.GetLevelCode(false), hasFailed));
        EditorHooks.Load.Detach(1);
    }

    [Fact]
    public void Clicks_on_one_spot_go_through_all_parts_there_and_begin_anew_elsewhere()
    {
        Open(new(new(0, 2), 0, "Building/WhiteTile") { size = new(6, 4) }, new(new(0, 2), 0, "Building/Crate"), new(new(0, 2), 0, "Building/Water") { size = new(3, 3) });
        List<string> selected = [];
        // Four clicks at 0 go through crate, water and ground and back to the crate. The one at
        // 1.2 starts a new round, with the water on top there.
        foreach (float x in (float[])[0, 0, 0, 0, 1.2f, 0])
        {
            Click(OnScreen(x, 2));
            selected.Add(Editor.currentlySelected!.Get<LevelPartGame>()!.fullName);
        }
        // The water is still selected when it is clicked, and so held.
        Assert.Equal(["Crate", "Water", "Ground", "Crate", "Water", "Water"], selected);
        // A click on an empty place ends the selection and hides the panel.
        Click(OnScreen(-5, 5));
        Assert.True(Editor.currentlySelected == null && !Editor.objMenu.Active);
    }

    [Fact]
    public void A_look_at_a_part_off_the_grid_moves_nothing()
    {
        Vector2 place = new(0.44444442f, 2.1f);
        // The sign is larger than the button, but stands before it.
        Open(new(place, 0, "Building/Button"), new(place, 0, "Building/Weapon"));
        Click(OnScreen(place.X, place.Y));
        Assert.Equal("Weapon", Editor.curSelectText.Text);
        Click(OnScreen(place.X, place.Y));
        Assert.Equal("0.444", Editor.posXField.Text);
        // The field shows only 0.444 of 0.44444442. Confirming it without a change must neither
        // write the shortened number back nor pull the part onto the grid.
        Click(Editor.posXField.Owner);
        Press(Key.Return);
        Assert.All(Parts, part => Assert.Equal(place, part.pos));
    }

    [Fact]
    public void An_area_is_caught_by_its_sign_and_a_part_on_its_way_can_be_put_away()
    {
        Open(new(new(0, 2), 0, "Building/Platform") { size = new(2, 0.5f) }, new(new(0, 2), 0, "Building/Triggers/TeleportZone") { size = new(4, 4) });
        Click(OnScreen(0, 2));
        Assert.Equal("Teleport Zone", Editor.curSelectText.Text);
        // Within both the platform, which ends at 1, and the zone, which ends at 2, but away from
        // the zone's sign.
        Click(OnScreen(0.9f, 2));
        Editor.SelectObj("Editor/Building/Crate");
        // Drops the crate that hangs on the pointer. Otherwise the click that follows would place
        // it as a third part.
        Press(Key.Escape);
        Click(OnScreen(-5, 5));
        Assert.Equal(2, Parts.Length);
    }

    [Theory]
    [InlineData(0, 1.1f, 0.6f, false, 1, 2.5f, 0, 4, 2)]
    [InlineData(0, 1.1f, 0.6f, true, 1.1f, 2.6f, 0, 4, 2)]
    [InlineData(1, -1.4f, 0, false, 0, 2, 15, 4, 2)]
    [InlineData(1, -1.6f, 0, false, 0, 2, 30, 4, 2)]
    [InlineData(1, -1.5f, 0, true, 0, 2, 22.5f, 4, 2)]
    [InlineData(2, 1.1f, 0.6f, false, 0, 2, 0, 5, 2.5f)]
    [InlineData(2, -3.9f, -1.9f, false, 0, 2, 0, 0.5f, 0.5f)]
    public void A_drag_moves_turns_or_resizes(int tool, float x, float y, bool free, float toX, float toY, float angle, float width, float height)
    {
        // Moving snaps to halves: 1.1 and 0.6 become 1 and 0.5. Turning gives 15 degrees a unit
        // and snaps to 15: a drag of -1.4 makes 21, so 15, and -1.6 makes 24, so 30. Resizing adds
        // the drag to the size, 4 + 1.1 giving 5, and stops at 0.5. With Alt held nothing snaps.
        Open(new LevelPart(new(0, 2), 0, "Building/WhiteTile") { size = new(4, 2) });
        Click(OnScreen(0, 2));
        // The key follows from the tool's number: 0 moves, 1 turns and 2 resizes.
        Press(Key.Alpha1 + tool);
        if (free) ScriptedInput.Hold(Key.LeftAlt);
        Drag(OnScreen(0, 2), OnScreen(x, 2 + y));
        LevelPart part = Parts[0];
        // Allows a small difference, since the drag goes through screen positions and back.
        Assert.Equal([toX, toY, angle, width, height], [part.pos.X, part.pos.Y, part.rot, part.size.X, part.size.Y], static (a, b) => Math.Abs(a - b) < 0.02f);
    }

    [Fact]
    public void The_panel_sets_what_the_part_has_and_ignores_what_makes_no_sense()
    {
        Open(new LevelPart(new(0, 2), 0, "Building/Triggers/TeleportZone") { id = 3, size = new(2, 3) });
        Click(OnScreen(0, 2));
        // A value that this kind of part doesn't have shows as two dashes, and the force field is
        // labelled for what it means to this part.
        Assert.Equal(("ID", "3", "Target position", "--"), (Editor.idName.Text, Editor.idField.Text, Editor.forceName.Text, Editor.teamField.Text));
        // Enters a value as a user would: click, type, confirm. Delete is pressed in between to
        // show that it doesn't remove the part while a field has the keyboard.
        void Type(InputField field, string text)
        {
            Click(field.Owner);
            ScriptedInput.Type(text);
            Played.Run(0.04f);
            // Keys belong to the field.
            Press(Key.Delete);
            Press(Key.Return);
        }
        Type(Editor.posXField, "1.5");
        Type(Editor.rotField, "-45");
        Type(Editor.sizeXField, "0");
        Type(Editor.forceYField, "-7");
        Type(Editor.idField, "-");
        Type(Editor.tarIdField, "9");
        LevelPart part = Assert.Single(Parts);
        // The angle -45 is stored as 315. A width of 0 and an id of "-" are ignored, so 2 and 3
        // stay. The 9 is ignored too, because this part has no target id.
        Assert.Equal((new Vector2(1.5f, 2), 315, new Vector2(2, 3), new Vector2(0, -7), 3, 0), (part.pos, part.rot, part.size, part.force, part.id, part.activId));
    }

    [Fact]
    public void Tab_leads_through_the_values_that_the_part_has()
    {
        Open(new LevelPart(new(0, 2), 0, "Building/WhiteTile") { size = new(2, 2) });
        Click(OnScreen(0, 2));
        Click(Editor.posXField.Owner);
        // The order is x, y, angle, width and height. Fields that a wall doesn't have are skipped,
        // so the fifth Tab leads back to x.
        foreach (string text in (string[])["1", "3", "90", "4", "5"])
        {
            // In a long frame both come at once.
            ScriptedInput.Type(text);
            Press(Key.Tab);
        }
        Assert.True(Editor.posXField.IsFocused);
        LevelPart part = Assert.Single(Parts);
        Assert.Equal((new Vector2(1, 3), 90, new Vector2(4, 5)), (part.pos, part.rot, part.size));
    }

    [Fact]
    public void The_panel_leaves_alone_what_another_layer_shows_in_it()
    {
        Open();
        SceneObject marker = new("marker", Editor.Transform);
        // Its layer may not know what it looks like.
        marker.Add<SpriteRenderer>();
        marker.Add<CircleCollider>().Radius = 0.7f;
        LevelPartGame shown = marker.Add<LevelPartGame>();
        // The path marks the part as belonging to another layer, whose own values may stand in the
        // panel's fields.
        shown.part = new(Vector2.Zero, 0, LevelParts.Foreign) { team = "{}" };
        shown.showId = shown.showTeam = true;
        Editor.SelectPart(marker.Get<Collider>()!);
        Played.Run(0.04f);
        string heard = "";
        // The field normally holds a number; letting it take text allows the other layer to use it
        // for a name.
        Editor.idField.Accepts = InputKind.Text;
        Editor.idField.Ended.Add(_ => heard = Editor.idField.Text);
        Editor.teamField.SetQuietly("guards");
        Click(Editor.idField.Owner);
        ScriptedInput.Type("Shark");
        Played.Run(0.04f);
        Press(Key.Return);
        // Moves the marker by one small step and refreshes its position, which is still the
        // editor's business. The id and team fields must keep what the other layer put there.
        Editor.Nudge(0);
        Played.Run(0.04f);
        Assert.Equal(("Shark", "guards", "0.125"), (heard, Editor.teamField.Text, Editor.posXField.Text));
    }

    [Fact]
    public void A_copy_has_a_record_of_its_own()
    {
        Open(new LevelPart(new(0, 2), 0, "Building/Button") { id = 4 });
        Click(OnScreen(0, 2));
        Click("Part/Commands/Duplicate");
        Editor.idField.SetQuietly("5");
        // Setting a field quietly doesn't apply it, so the update is called by hand; 7 stands for
        // the id field, as 0 does for x.
        Editor.UpdatePart(7);
        // The copy appears 0.25 higher and is the selected one, so only it gets the new id. If
        // both shared one record, the first would show 5 as well.
        Assert.Equal([(4, 2), (5, 2.25f)], Parts.Select(static p => (p.id, p.pos.Y)));
        Click("Part/Commands/Delete");
        Assert.Equal(4, Assert.Single(Parts).id);
    }

    [Fact]
    public void Back_walls_are_edited_by_themselves()
    {
        Open(new(new(0, 2), 0, "Building/Crate"), new(new(0, 2), 0, "Building/WhiteTileBackground") { size = new(4, 4) });
        // At first the back wall is faint and a click passes it by. After B it is solid and is the
        // one that gets selected, though the crate is at the same place.
        foreach ((float opacity, string found) in (ReadOnlySpan<(float, string)>)[(0.3f, "Crate"), (1, "Back Wall")])
        {
            Click(OnScreen(0, 2));
            Assert.Equal((opacity, found), (Find.WithTag("Backwall")!.Get<SpriteRenderer>()!.Color.A, Editor.curSelectText.Text));
            // Clears the selection, so that the next round starts with a fresh click.
            Click(OnScreen(-5, 5));
            Press(Key.B);
        }
    }

    [Fact]
    public void Another_layer_can_refuse_every_change_and_rewrite_the_text()
    {
        Open(new LevelPart(new(0, 2), 0, "Building/Crate"));
        Click(OnScreen(0, 2));
        string before = Editor.GetLevelCode(false);
        List<string> asked = [];
        // Returning false refuses the change. The name is noted first, which shows that each
        // operation asks before it acts.
        EditorHooks.Change.Attach(1, (ref call, _, ref _) =>
        {
            asked.Add(call.Operation);
            return false;
        });
        // Adds an empty part while the level is being collected. It appears in the written code
        // but not in the scene.
        EditorHooks.Collect.Attach(1, end: static (ref call, _, ref _) => call.Editor.level.parts = [.. call.Editor.level.parts, new()]);
        try
        {
            Editor.posXField.SetQuietly("9");
            Editor.UpdatePart(0);
            Editor.DuplicateObject();
            Editor.DeleteObject();
            Editor.ClearAll();
            Editor.LoadLevel();
            Editor.LoadFromClipboard();
            Editor.SliderUpdated();
            Editor.SelectObj("Editor/Building/Door");
            Editor.TestSpawnTile();
            Editor.TestSpawnLamp();
            Assert.Equal(
                ["UpdatePart", "DuplicateObject", "DeleteObject", "ClearAll", "LoadLevel", "LoadFromClipboard", "SliderUpdated", "SelectObj", "TestSpawnTile", "TestSpawnLamp"],
                asked);
            Assert.Equal(["Building/Crate", ""], Parts.Select(static part => part.path));
        }
        finally
        {
            // In a finally block because the hooks are shared: left attached after a failure, they
            // would block edits in other tests.
            EditorHooks.Change.Detach(1);
            EditorHooks.Collect.Detach(1);
        }
        // Shows both that none of the refused operations changed the crate and that the added part
        // was gone with its hook.
        Assert.Equal(before, Editor.GetLevelCode(false));
    }
}
