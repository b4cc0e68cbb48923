/*
 * Checks in two other scenes that far windows keep up with the camera and that hanging lamps move.
 * Both tests let the scene run for a second, note a position, run on for half a second and
 * compare.
 */
using System.Numerics;
using Vornak.Engine.Graphics;
using Vornak.Engine.Scenes;
using Vornak.Player;
using Vornak.World;

namespace Vornak.Tests.World;

public sealed class PlaceTests
{
    [Fact]
    public void Far_windows_go_with_the_view()
    {
        SceneList.Load("tutorial1");
        Played.Run(1);
        Transform windows = Find.Named("far-windows")!.Transform;
        float before = windows.Position.X;
        // Without this the camera would return to the player and undo the shift.
        Camera.Main!.Get<CameraFollow>()!.Active = false;
        Camera.Main.Transform.Position += new Vector2(10, 0);
        Played.Run(0.5f);
        Assert.Equal(9.7f, windows.Position.X - before, 0.3f);
    }

    [Fact]
    public void Lamps_on_cables_swing_a_little()
    {
        TestScenes.TryOpen("fight");
        Played.Run(1);
        Transform lamp = Find.All<Swing>()[0].Transform.Find("Lamp")!;
        Vector2 before = lamp.Position;
        Played.Run(0.5f);
        // The lower bound proves that the lamp moves at all, the upper one that it stays on its
        // cable's small arc.
        Assert.InRange(Vector2.Distance(lamp.Position, before), 0.005f, 1);
    }
}
