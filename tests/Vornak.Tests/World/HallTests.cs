/*
 * Loads the hall scene and checks that the player stands on its floor, that the lamps swing, that
 * the far windows move along with the camera, and that the wall button works the lamps. The
 * constructor loads the scene and runs it for a second before each test, so that things have
 * settled when the first values are read.
 */
using System.Numerics;
using Vornak.Engine.Graphics;
using Vornak.Engine.Scenes;
using Vornak.Player;
using Vornak.World;

namespace Vornak.Tests.World;

public sealed class HallTests
{
    public HallTests()
    {
        SceneList.Load("hall");
        Played.Run(1);
    }

    [Fact]
    public void The_player_stands_in_the_hall_while_lamps_swing_and_the_far_windows_go_with_the_view()
    {
        Transform lamp = Find.Named("Lamp 2/Lamp")!.Transform, windows = Find.Named("Windows")!.Transform;
        Vector2 lampBefore = lamp.Position, windowsBefore = windows.Position;
        // Otherwise the camera would go back to the player and the shift of 10 would be lost.
        Camera.Main!.Get<CameraFollow>()!.Active = false;
        Camera.Main.Transform.Position += new Vector2(10, 0);
        Played.Run(0.5f);

        Assert.InRange(PlayerScript.player!.bodyScript!.Transform.Position.Y, 0.5f, 1.5f);
        Assert.InRange(Vector2.Distance(lamp.Position, lampBefore), 0.005f, 1);
        // The windows make nearly the whole way of the view, 9.7 of 10, and so seem far off.
        Assert.Equal(9.7f, windows.Position.X - windowsBefore.X, 0.3f);
    }

    [Fact]
    public void The_button_on_the_wall_switches_the_lamps_off_and_on()
    {
        SceneObject lamp = Find.Named("Lamp 1/Lamp")!;
        SpriteRenderer bulb = lamp.Transform.Find("Bulb")!.Owner.Get<SpriteRenderer>()!, cone = lamp.Transform.Find("Glow/Cone")!.Owner.Get<SpriteRenderer>()!;
        (Color litBulb, Color litCone) = (bulb.Color, cone.Color);

        ButtonScript button = Find.Named("Light button")!.Get<ButtonScript>()!;
        button.Activated();
        Played.Run(0.1f);
        Assert.True(bulb.Color.R < 0.1f && cone.Color.A == 0);
        button.Activated();
        Played.Run(0.1f);
        Assert.Equal((litBulb, litCone), (bulb.Color, cone.Color));
    }
}
