/*
 * Plays the phone itself to check how the game adapts to one. The class stands in for the phone's
 * picture picker and screen rate, while static members of Device decide what the game believes
 * about its machine. The tests set those first, then start the mobile part concerned, and lastly
 * open a scene whose camera shows what was decided. Dispose puts the shared state back, since it
 * would otherwise reach the next test.
 */
using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Mobile;

namespace Vornak.Tests.Mobile;

/// <summary>The game on phones that tests make up.</summary>
public sealed class DeviceTests : IDisposable, IPhone
{
    /// <summary>
    /// Taken when xUnit builds the instance, before a test body can replace the function, so
    /// Dispose can put it back.
    /// </summary>
    readonly Func<string, bool> runsShader = Device.RunsShader;
    /// <summary>
    /// Kept from PickImage, so that a test chooses when to answer and can answer twice.
    /// </summary>
    Action<string?>? answer;

    public void Dispose()
    {
        (Device.IsMobile, Device.Phone, Device.RunsShader) = (false, null, runsShader);
        GameWindow.Close();
    }

    float IPhone.RequestHighestRefreshRate() => 119.88f;
    void IPhone.PickImage(string folder, int maxSide, int maxBytes, Action<string?> answer) => this.answer = answer;

    [Theory]
    [InlineData("picture.png", "picture.png")]
    [InlineData("CANCEL", null)]
    [InlineData("ERR:full", null)]
    public void A_phone_lets_the_player_choose_a_picture(string told, string? picked)
    {
        List<string?> answers = [];
        QVAndroidHelper.PickImage("", 1, 1, answers.Add);
        // With no phone set, null is answered at once, within the call.
        Assert.Equal([null], answers);
        Device.Phone = this;
        QVAndroidHelper.PickImage("", 1, 1, answers.Add);
        Assert.True(QVAndroidHelper.PickerBusy);
        answer!(told);
        // A second answer to the same request adds nothing: the list stays at two entries.
        answer(told);
        Assert.Equal([null, picked], answers);
        Assert.False(QVAndroidHelper.PickerBusy);
    }

    [Fact]
    public void The_game_runs_as_fast_as_the_phone_can_show()
    {
        (Device.IsMobile, Device.Phone) = (true, this);
        VornakMobileBootstrap.Configure();
        // The 119.88 that the phone reports becomes a target of 120.
        Assert.Equal((120, false), (FramePacing.TargetRate, FramePacing.VerticalSync));
    }

    static Camera OpenScene()
    {
        SceneList.Open("place", static _ => new SceneObject("Camera").Add<Camera>());
        return Camera.Main!;
    }

    [Fact]
    public void A_phone_whose_graphics_lack_something_does_without()
    {
        (Device.IsMobile, Device.RunsShader) = (true, static shader => shader != "glow.fs");
        QVVornakMobileGraphicsGuard.Install();
        Assert.Equal("[unsupported post: glow.fs] => post=OFF lights=on dof=off", QVVornakMobileGraphicsGuard.Report);
        Camera camera = OpenScene();
        Assert.Equal((false, true), (camera.HasEffects, camera.HasLight));
    }

    /// <summary>Covers the screen with magenta as long as the camera draws what this phone cannot.</summary>
    sealed class BrokenGraphics : Component
    {
        public bool FailsAtLight;

        protected internal override void Created()
        {
            Owner.Add<Canvas>();
            Box.Make("Failure", Transform).Fill().Owner.Add<Image>().Color = new(1, 0, 1);
        }

        /// <summary>
        /// Child 0 is the magenta image made in Created. Camera.Main must exist by then, so a scene
        /// is opened before frames run.
        /// </summary>
        protected internal override void Frame() =>
            Transform.Child(0).Owner.Active = FailsAtLight ? Camera.Main!.HasLight : Camera.Main!.HasEffects;
    }

    [SkippableFact]
    public void A_phone_that_draws_magenta_comes_back_to_a_picture_step_by_step_and_remembers_it()
    {
        Skip.IfNot(Display.Exists, "There is no display.");
        GameWindow.Open("phone", 640, 360);
        Device.IsMobile = true;
        QVVornakMagentaWatchdog.Boot();
        SceneObject phone = new("Phone");
        BrokenGraphics graphics = phone.Add<BrokenGraphics>();
        phone.Keep();
        // The watchdog is booted once and goes on from level to level. Failing effects lead to
        // level 1, which keeps the light; once the light fails too, level 2 drops it.
        foreach ((bool failsAtLight, int level) in ((bool, int)[])[(false, 1), (true, 2)])
        {
            graphics.FailsAtLight = failsAtLight;
            // In the second scene all is well from the first picture on.
            foreach (int frames in (int[])[20, 1])
            {
                Camera camera = OpenScene();
                for (int i = 0; i < frames; i++) GameWindow.RunFrame(0.02f);
                Assert.Equal((level, false, level < 2), (QVVornakMagentaWatchdog.SafeLevel, camera.HasEffects, camera.HasLight));
                Assert.False(Find.Named("Phone/Failure")!.Active);
            }
        }
    }

    [Fact]
    public void A_scene_whose_camera_and_light_are_off_is_seen_all_the_same()
    {
        SceneList.Open("dark", static _ =>
        {
            new SceneObject("Camera").Add<Camera>().Layers = 0;
            new SceneObject("Light").Add<GlobalLight>().Active = false;
            new SceneObject("Thing").Add<SpriteRenderer>();
        });
        // No frame has run since the scene was opened, so opening it already turned the layers
        // from 0 to -1, which has all bits set.
        Assert.Equal(-1, Camera.Main!.Layers);
        Assert.Contains(Find.All<GlobalLight>(), static light => light.IsActive);
    }
}
