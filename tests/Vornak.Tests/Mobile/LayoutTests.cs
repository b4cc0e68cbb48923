/*
 * Measures in screen pixels whether the touch controls lie over the display, the menu or the
 * editor, at several window sizes. Begin sets the window size and brings the controls, ListOf
 * turns the visible graphics of chosen canvases into named rectangles, and Covered compares these
 * pair by pair. Covered gives an empty text when nothing overlaps, so a failed assertion prints
 * the names of the graphics that collide. The order of a canvas decides which side it belongs to.
 */
using System.Numerics;
using Vornak.Editor;
using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;
using Vornak.Engine.Physics;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Menu;
using Vornak.Player;

namespace Vornak.Tests.Mobile;

public sealed class LayoutTests
{
    /// <summary>
    /// Splits the two sides of each comparison: a canvas of this order or above holds touch
    /// controls, one below it belongs to the game.
    /// </summary>
    const int TouchOrder = 32000;

    public static TheoryData<int, int> Screens => new() { { 1920, 1080 }, { 2400, 1080 }, { 1440, 1080 }, { 1280, 720 }, { 1600, 720 } };

    static void Begin(int width, int height)
    {
        GameWindow.Size = new(width, height);
        Fingers.Bring();
    }

    /// <summary>What can be seen of a graphic, in pixels: of a text only its letters.</summary>
    static Bounds Seen(Graphic graphic)
    {
        Bounds area = graphic.Box.Area;
        if (graphic is TextGraphic text)
        {
            // Free space is shared out by alignment. Letters 100 wide in a box of 300 leave 200,
            // so a horizontal value of 0, 1 or 2 shifts them by 0, 100 or 200. The vertical value
            // is taken from 1, so 0 puts them at the upper end of Y.
            Vector2 size = Vector2.Min(text.PreferredSize, area.Size), free = area.Size - size;
            Vector2 low = area.Min + free * new Vector2((int)text.Horizontal / 2f, 1 - (int)text.Vertical / 2f);
            area = new(low, low + size);
        }
        return area.Transform(graphic.Transform.Matrix);
    }

    static bool IsSeen(Graphic graphic)
    {
        if (!graphic.IsActive || graphic.Color.A * graphic.Tint.A < 0.05f || graphic is TextGraphic { Text: "" }) return false;
        // A box further up can fade all that lies below it, so the graphic's own colour is not
        // enough and the parents are walked to the root.
        for (Transform? t = graphic.Transform; t != null; t = t.Parent)
            if (t.Owner.Get<Box>() is { Alpha: < 0.05f }) return false;
        return true;
    }

    static string PathOf(Transform t) => t.Parent == null ? t.Owner.Name : PathOf(t.Parent) + "/" + t.Owner.Name;

    /// <summary>
    /// Graphics at least half as wide as the window are left out, since a backdrop would count as
    /// covered by whatever lies on it. At 1920 pixels that begins at 960.
    /// </summary>
    static List<(string Name, Bounds Area)> ListOf(Predicate<Canvas> isWanted, Predicate<Graphic> isPart) =>
        [.. from canvas in Find.All<Canvas>() where isWanted(canvas)
            from graphic in canvas.GetAllInChildren<Graphic>() where IsSeen(graphic) && isPart(graphic)
            let area = Seen(graphic) where area.Size.X < GameWindow.Size.X / 2 && area.Size.X > 1 select (PathOf(graphic.Transform), area)];

    static List<(string Name, Bounds Area)> Controls() => ListOf(static canvas => canvas.Order >= TouchOrder, static graphic => graphic.TakesHits);

    /// <summary>Pairs that lie over each other by more than a pixel.</summary>
    static string Covered(List<(string Name, Bounds Area)> controls, List<(string Name, Bounds Area)> others)
    {
        List<string> pairs = [];
        for (int i = 0; i < controls.Count; i++)
            foreach ((string name, Bounds area) in (IEnumerable<(string, Bounds)>)[.. controls.Skip(i + 1), .. others])
            {
                // The size of the common rectangle, negative on an axis where the two lie apart.
                // Spans of 0 to 100 and 90 to 200 share 10. Both axes must pass 1, so touching
                // edges do not count.
                Vector2 common = Vector2.Min(area.Max, controls[i].Area.Max) - Vector2.Max(area.Min, controls[i].Area.Min);
                if (common.X > 1 && common.Y > 1) pairs.Add($"{controls[i].Name} covers {name} by {common}");
            }
        return string.Join("\n", pairs);
    }

    [Theory]
    [MemberData(nameof(Screens))]
    public void Controls_cover_nothing_of_the_display_and_none_another(int width, int height)
    {
        Begin(width, height);
        SceneLoader.Ensure().LoadScene("arena");
        while (SceneLoader.main!.isLoading) Loop.RunFrame(0.02f);
        PlayerScript player = PlayerScript.player!;
        player.bodyScript.Arm(LevelLoader.GetWeaponByName("Assault rifle")!);
        (player.slowmoBar, player.bodyScript.oxygen) = (10, 10);
        Played.Run(2);
        // A local function, not a stored list, because it has to be measured again after the death
        // further down. Crosshair, pointer and aim dot are left out.
        List<(string Name, Bounds Area)> display() =>
            ListOf(static canvas => canvas == PlayerScript.player!.mainCanvas || canvas.GetInParents<MissionManager>() != null,
                static graphic => !PathOf(graphic.Transform).Contains("/Crosshair") && !PathOf(graphic.Transform).Contains("/Pointer") && graphic.Owner.Name != "Aim dot");
        // Two empty lists would also give an empty text, so this makes sure first that there is
        // something to compare.
        Assert.True(Controls().Count >= 10 && display().Count > 25);
        Assert.Equal("", Covered(Controls(), display()));

        GameManager.main.Pause();
        Played.Run(0.5f);
        Assert.Equal("", Covered(Controls(), ListOf(static canvas => canvas.Order < TouchOrder, static graphic => graphic.GetInParents<GameManager>() != null)));
        GameManager.main.UnPause();

        player.bodyScript.Death();
        Played.Run(3);
        Assert.Equal("", Covered(Controls(), display()));
    }

    [Theory]
    [MemberData(nameof(Screens))]
    public void Controls_cover_nothing_of_menu_and_editor(int width, int height)
    {
        Begin(width, height);
        // Measures anew at each call, as each screen shows other graphics.
        string covered() => Covered(Controls(), ListOf(static canvas => canvas.Order < TouchOrder, static graphic => graphic is TextGraphic || graphic.TakesHits));
        SceneList.Load(MainMenuManager.Scene);
        Played.Run(0.1f);
        for (int screen = 0; screen < 5; screen++)
        {
            Find.First<MainMenuManager>()!.currentScreen = screen;
            Played.Run(3);
            Assert.True(covered() == "", $"screen {screen}: {covered()}");
        }
        SceneList.Load("LevelEditor");
        Played.Run(0.1f);
        LevelEditor.main!.CloseWarning();
        LevelEditor.main!.SelectPart(LevelEditor.main!.GetInChildren<Collider>()!);
        Played.Run(0.1f);
        Assert.Equal("", covered());
    }
}
