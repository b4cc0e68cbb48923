/*
 * Checks the camera that follows the player, its shaking and tilting, and the slowing of time, in
 * a scene with nothing but ground and player. Play has to come first in each test: it opens the
 * scene, lets setUp change the game before any frame runs, and then plays 0.2 s. View and Effects
 * read static instances, so they give the ones of the scene now open. Device.IsMobile outlives a
 * scene, which is why Dispose puts it back.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Physics;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Player;
using Vornak.Weapons;

namespace Vornak.Tests.Player;

public sealed class CameraTests : IDisposable
{
    static CameraFollow View => CameraFollow.cam!;
    static ScreenFXManager Effects => ScreenFXManager.main!;

    public void Dispose() => Device.IsMobile = false;

    static void Play(Action<GameManager>? setUp = null)
    {
        SceneList.Open("camera", _ =>
        {
            // Centred at -2 and 4 high, the ground has its surface at 0, and the player is made
            // just above it.
            SceneObject ground = new("Ground") { Layer = Layers.Ground, Transform = { Position = new(0, -2) } };
            ground.Add<BoxCollider>().Size = new(400, 4);
            SceneObject play = Template.Named("Base/Play").Create(new Vector2(0, 0.92f));
            setUp?.Invoke(play.GetInChildren<GameManager>()!);
        });
        Played.Run(0.2f);
    }

    /// <summary>
    /// The corner at 1280, 720 draws the view 5 ahead both ways, and the middle of the left edge -5
    /// and 0. A sight doubles the reach to 10, and on a phone the pointer counts for nothing.
    /// </summary>
    [Theory]
    [InlineData(1280, 720, 5, 5)]
    [InlineData(0, 360, -5, 0)]
    [InlineData(1280, 720, 10, 10, true)]
    [InlineData(1280, 720, 0, 0, false, true)]
    public void It_looks_where_the_pointer_is_but_not_where_a_finger_is(
        float pointerX, float pointerY, float aheadX, float aheadY, bool hasSight = false, bool isPhone = false)
    {
        Play();
        BodyScript me = PlayerScript.player!.bodyScript;
        me.weapon.stats = Resources.Load<Vornak.Weapons.WeaponPreset>(hasSight ? "SniperRifle" : "Pistol")!;
        Device.IsMobile = isPhone;
        ScriptedInput.Point(new(pointerX, pointerY));
        Played.Run(2);
        Vector2 ahead = View.Transform.Position - me.Transform.Position;
        Assert.InRange(Vector2.Distance(ahead, new(aheadX, aheadY)), 0, 0.1f);
    }

    /// <summary>
    /// Hard mode makes a hit four times as strong, or twice with simpleCam at 1.
    /// </summary>
    [Theory]
    [InlineData(false, 0, 1)]
    [InlineData(true, 0, 4)]
    [InlineData(true, 1, 2)]
    public void Hits_push_and_tilt_it_for_a_moment_more_so_in_hard_mode(bool isHard, int simpleCam, float strength)
    {
        // Set before Play, so that the scene starts with it.
        Settings.SetInt("simpleCam", simpleCam);
        Play(game => game.hardMode = isHard);
        View.AddOffset(1, 0);
        View.AddRot(-10);
        Assert.Equal((new(strength, 0), -10 * strength), (View.desiredOffset, View.desiredRot));
        Played.Run(0.2f);
        // The angle runs from 0 to 360, so a tilt to the negative side appears below 360: at
        // strength 4 it lies between 320 and 359.5.
        Assert.InRange(View.Transform.Angle, 360 - 10 * strength, 359.5f);
        Played.Run(6);
        Assert.Equal((0, 0), (View.Transform.Angle, View.desiredRot));
    }

    [Theory]
    [InlineData(6, true)]
    [InlineData(40, false)]
    public void A_near_explosion_shakes_the_view_and_makes_the_ears_ring(float distance, bool isFelt)
    {
        Play();
        // With the pointer in the middle the view comes to rest, and what moves it later is the
        // explosion.
        ScriptedInput.Point(GameWindow.Size / 2);
        Played.Run(2);
        Vector2 rest = View.Transform.Position;
        ExplosionHandler.CreateExplosion(null, new(distance, 3), range: 2, force: 1, damage: 0, fireAmount: 0, sound: null);
        // The greatest distance in ten frames, as a shaking view may be near its place in any
        // single one.
        float most = 0;
        for (int i = 0; i < 10; i++)
        {
            Played.Run(0.02f);
            most = MathF.Max(most, Vector2.Distance(View.Transform.Position, rest));
        }
        Assert.Equal((isFelt, isFelt), (most > 0.05f, PlayerScript.player!.tinnitus.IsPlaying));
        Played.Run(7);
        Assert.InRange(Vector2.Distance(View.Transform.Position, rest), 0, 0.02f);
        Assert.False(PlayerScript.player.tinnitus.IsPlaying);
    }

    [Fact]
    public void Time_slows_for_kills_stands_at_death_and_goes_on_in_another_body()
    {
        Play();
        // A kill right after the start does not slow time, but one five seconds later does.
        Effects.OnKill(onScreen: true);
        Assert.Equal(0, Effects.slowmoTime);
        Played.Run(5);
        Effects.OnKill(onScreen: true);
        Played.Run(0.4f);
        Assert.InRange(Time.Scale, 0.33f, 0.7f);

        Effects.PlayerDeath();
        // Run counts frames of 0.02 s whatever the time scale is, so it ends even while the game's
        // time stands.
        Played.Run(1.5f);
        Assert.InRange(Time.Scale, 0, 0.05f);
        int stuck = View.Transform.ChildCount;
        View.CreateBloodSplat(0, 0, Color.White);
        View.CreateScreenCrack();
        // After death neither blood nor cracks are added to the view. After the swap each adds one
        // child again.
        Assert.Equal(stuck, View.Transform.ChildCount);

        Effects.Swap();
        Played.Run(2);
        Assert.InRange(Time.Scale, 0.95f, 1);
        View.CreateBloodSplat(0, 0, Color.White);
        View.CreateScreenCrack();
        Assert.Equal(stuck + 2, View.Transform.ChildCount);
    }
}
