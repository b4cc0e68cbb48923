/*
 * Checks what a camera sees, and how it turns places on the screen into places in the world and
 * back. Witness counts how often its object is told that it will be drawn, which shows whether the
 * object was found in view. The default view reaches 6.4 up and down and, at 1280 by 720, about
 * 11.38 to either side; the distances in the tests rest on this.
 */
using System.Numerics;
using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Tests.Graphics;

public class ViewTests
{
    sealed class Witness : Component
    {
        public int TimesDrawn;
        protected internal override void WillBeDrawn() => TimesDrawn++;
    }

    readonly Camera camera;

    public ViewTests()
    {
        SceneList.Open("test", static _ => { });
        camera = new SceneObject("camera").Add<Camera>();
    }

    static (SceneObject Object, Witness Witness) Crate(float x)
    {
        SceneObject crate = new("crate") { Transform = { Position = new(x, 0) } };
        crate.Add<SpriteRenderer>().Sprite = Resources.Load<Sprite>("world/crate");
        return (crate, crate.Add<Witness>());
    }

    /// <summary>
    /// The crate at 11.5 has its centre just outside the view and reaches into it with its edge;
    /// the one at 12.5 does not.
    /// </summary>
    [Fact]
    public void Only_what_a_camera_sees_is_told_and_once_a_frame()
    {
        (SceneObject near, Witness seen) = Crate(11.5f);
        (_, Witness unseen) = Crate(12.5f);
        // A second picture and a second camera must not lead to a second call in the same frame.
        near.Add<SpriteRenderer>().Sprite = Resources.Load<Sprite>("world/crate");
        new SceneObject("second camera").Add<Camera>();

        Loop.RunFrame(0.01f);
        Assert.Equal((1, 0), (seen.TimesDrawn, unseen.TimesDrawn));

        // Both pictures have to be off, since one visible renderer is enough for the object to be
        // told.
        near.Get<SpriteRenderer>()!.Active = false;
        near.Components.OfType<SpriteRenderer>().Last().Active = false;
        Loop.RunFrame(0.01f);
        Assert.Equal(1, seen.TimesDrawn);
    }

    [Fact]
    public void A_tilted_camera_turns_places_between_screen_and_world()
    {
        camera.Transform.SetPose(new(3, 2), 90);
        // The screen's far corner lies (11.38, 6.4) from the centre. Turned by 90 degrees, that
        // becomes (-6.4, 11.38), added to the camera's place (3, 2).
        Vector2 corner = camera.ScreenToWorld(new(1280, 720));
        Assert.Equal(3 - 6.4f, corner.X, 3);
        Assert.Equal(2 + 6.4f * 1280 / 720, corner.Y, 3);
        Vector2 back = camera.WorldToView(corner);
        Assert.Equal(1, back.X, 3);
        Assert.Equal(1, back.Y, 3);
    }

    /// <summary>What has stood still for long is found where it stands, and noticed as soon as anything about it changes.</summary>
    [Theory]
    [InlineData("the object")]
    [InlineData("what it hangs on")]
    [InlineData("the body")]
    [InlineData("the camera")]
    [InlineData("its size")]
    public void What_stood_still_for_long_comes_into_view_when_something_changes(string changes)
    {
        SceneObject shelf = new("shelf") { Transform = { Position = new(30, 0) } }, crate = new("crate", shelf.Transform);
        // The rim takes its size from the picture, so it has to be noticed too when only the
        // picture's size changes.
        SpriteRenderer picture = crate.Add<SpriteRenderer>(), rim = crate.Add<SpriteRenderer>();
        (picture.Sprite, picture.Tiled, rim.Sprite, rim.Tiled, rim.SizeOf) = (Resources.Load<Sprite>("world/crate"), true, Resources.Load<Sprite>("world/crate"), true, picture);
        RigidBody? body = changes == "the body" ? shelf.Add<RigidBody>() : null;
        // Without gravity the body rests, so the shelf stays at 30 until the test moves it.
        body?.GravityScale = 0;
        Witness witness = crate.Add<Witness>();
        // Two seconds of standing still, out of view, before anything changes.
        for (int i = 0; i < 100; i++) Loop.RunFrame(0.02f);
        Assert.Equal(0, witness.TimesDrawn);

        switch (changes)
        {
            case "the object": crate.Transform.Position = Vector2.Zero; break;
            case "what it hangs on": shelf.Transform.Position = Vector2.Zero; break;
            case "the body": body!.Position = Vector2.Zero; break;
            case "the camera": camera.Transform.Position = new(30, 0); break;
            // At 60 wide and centred on 30, the picture reaches back to 0, into the view, without
            // having moved.
            case "its size": picture.Size = new(60, 1); break;
        }
        Loop.RunFrame(0.02f);
        Assert.Equal(1, witness.TimesDrawn);
        // Once in view it must be told in every further frame, though it stands still again: 1 +
        // 100 = 101.
        for (int i = 0; i < 100; i++) Loop.RunFrame(0.02f);
        Assert.Equal(101, witness.TimesDrawn);
    }
}
