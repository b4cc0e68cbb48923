/*
 * Builds lobby controls in a panel and works them with scripted mouse and keys. xUnit makes a new
 * instance for each test, so the constructor gives each one a fresh scene and its own 1000 by 800
 * panel. A test adds controls or a long list to that panel, feeds ScriptedInput, runs frames and
 * then looks at the result.
 */
using System.Numerics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Online;

namespace Vornak.Tests.Interface;

/// <summary>What lobby windows are put together from, used by mouse and keys.</summary>
public sealed class LobbyKitTests
{
    readonly Transform window;

    public LobbyKitTests()
    {
        GameWindow.Size = new(1920, 1080);
        SceneList.Open("window", static _ => { });
        window = LobbyKit.CreatePanel(new SceneObject("Canvas").Add<Canvas>().Transform, 0, 0, 1000, 800).Transform;
    }

    /// <summary>
    /// Takes an offset from the middle of the window, the same way the controls are placed, so a
    /// button made at (0, 300) is hit by Click(0, 300).
    /// </summary>
    static void Click(float x, float y)
    {
        ScriptedInput.Click(GameWindow.Size / 2 + new Vector2(x, y));
        Loop.RunFrame(0.01f);
    }

    [Fact]
    public void Controls_answer_wherever_they_are_clicked()
    {
        int clicked = 0;
        LobbyKit.CreateButton(window, "Join", 0, 300, 200, 40).Clicked.Add(() => clicked++);
        LobbyKit.CreateIconButton(window, "copy", 0, 200, 40, 40).Clicked.Add(() => clicked++);
        Toggle toggle = LobbyKit.CreateToggle(LobbyKit.CreateRow(LobbyKit.CreateScrollArea(window, 0, 0, 600, 200)).Transform, "Players hurt each other", isOn: false);
        InputField field = LobbyKit.CreateInput(window, "", 0, -200, 300, 40, limit: 3, hint: "Name");
        Loop.RunFrame(0.01f);
        Click(0, 300);
        Click(0, 200);
        // Position counts from the window's corner, so half the window is taken off here because
        // Click adds it again.
        Vector2 knob = toggle.OffLook!.Transform.Position - GameWindow.Size / 2;
        Click(knob.X, knob.Y);
        Click(0, -200);
        ScriptedInput.Type("Anna");
        Loop.RunFrame(0.01f);
        // Both buttons raise one counter, hence 2, and the limit of 3 cuts "Anna" to "Ann".
        Assert.Equal((2, true, "Ann"), (clicked, toggle.IsOn, field.Text));
    }

    [Fact]
    public void Of_a_long_list_only_the_rows_in_view_exist()
    {
        RowsInView list = LobbyKit.CreateLongList(window, 0, 0, 600, 400);
        Show(5000);
        // Rows of 46 with gaps of 6 take 52 each, and 400 / 52 is about 7.7, so an eighth row is
        // partly in view.
        Assert.Equal(["0", "1", "2", "3", "4", "5", "6", "7"], Rows());
        list.GetInParents<ScrollView>()!.Position = 0;
        // Position 0 is the end of the list.
        Assert.Equal(("4999", 8), (Rows()[^1], Rows().Length));
        Show(3);
        Assert.Equal(["0", "1", "2"], Rows());

        void Show(int count) => list.Show(count, 46, 6, static (i, parent) =>
        {
            Box row = LobbyKit.CreateRow(parent);
            LobbyKit.CreateText(row.Transform, $"{i}", 0, 0, 200, 40, 16);
            return row;
        });

        string[] Rows()
        {
            Loop.RunFrame(0.01f);
            Loop.RunFrame(0.01f);
            return [.. list.GetAllInChildren<Label>().Select(static l => l.Text).OrderBy(int.Parse)];
        }
    }

    [Fact]
    public void Whoever_scrolls_away_what_he_writes_can_change_the_list_by_it()
    {
        using Complaints errors = new(LogKind.Error);
        List<int> order = [.. Enumerable.Range(0, 50)];
        RowsInView list = LobbyKit.CreateLongList(window, 0, 0, 600, 400);
        Show();
        Find.All<InputField>().Single(static field => field.Text == "0").Focus();
        ScriptedInput.Point(GameWindow.Size / 2);
        Loop.RunFrame(0.01f);
        ScriptedInput.TurnWheel(-50);
        Loop.RunFrame(0.01f);
        Loop.RunFrame(0.01f);
        // Removing the row ends the editing of "0", which moves it behind 49 while the list is
        // still scrolling. The last eight of 1 to 49 and 0 are then 43 to 49 and 0.
        Assert.Equal(["43", "44", "45", "46", "47", "48", "49", "0"], Find.All<InputField>().OrderByDescending(static field => field.Transform.Position.Y).Select(static field => field.Text));
        Assert.Empty(errors);

        void Show() => list.Show(order.Count, 46, 6, (i, parent) =>
        {
            Box row = LobbyKit.CreateRow(parent);
            LobbyKit.CreateInput(row.Transform, $"{order[i]}", 0, 0, 200, 40, 9).Ended.Add(_ =>
            {
                // Adding comes before removing, since after RemoveAt the index i would mean the
                // next entry, or none for the last one.
                order.Add(order[i]);
                order.RemoveAt(i);
                Show();
            });
            return row;
        });
    }
}
