/*
 * Checks how the player gets on with things standing in the level: vehicles, signs and fences.
 * Play builds a level from a floor, a spawn point and the given parts, lets it settle and returns
 * the player. The tests then move the body or the thing to a chosen place, run frames, and look at
 * icons, colours and the state of control.
 */
using System.Numerics;
using Vornak.Audio;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Physics;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Player;
using Vornak.Weapons;
using Vornak.World;

namespace Vornak.Tests.Player;

public sealed class SurroundingsTests
{
    static PlayerScript Play(params LevelPart[] parts)
    {
        // The floor is centred at -1 and 2 high, so its surface lies at y = 0.
        Played.Begin(new Level
        {
            parts = [new(new(0, -1), 0, "Building/WhiteTile") { size = new(100, 2) }, new(new(0, 1), 0, "Building/PlayerSpawn") { id = 1 }, .. parts],
        }.Write());
        Played.Run(0.5f);
        return PlayerScript.player!;
    }

    /// <summary>
    /// With the prompts off the icon must stay hidden, but the key has to work all the same.
    /// </summary>
    [Theory]
    [InlineData(1)]
    [InlineData(0)]
    public void A_key_over_a_vehicle_gets_the_player_into_it_and_out(int keyPrompts)
    {
        Settings.SetInt("keyPrompts", keyPrompts);
        PlayerScript player = Play(new LevelPart(new(6, 0.35f), 0, "Building/GoKart"));
        // It touches the wheels from there, but the seat is out of reach.
        player.bodyScript.Transform.Position = new(3.6f, 1);
        Played.Run(0.4f);
        Assert.False(player.vehicleKeyIcon.IsActive);
        // The kart stands at 6. From 3.6 it is 2.4 away and must not offer itself; from 4.8 it is
        // 1.2 away and must.
        player.bodyScript.Transform.Position = new(4.8f, 1);
        Played.Run(0.4f);
        Assert.Equal(keyPrompts > 0, player.vehicleKeyIcon.IsActive);
        Assert.InRange(player.vehicleKeyIcon.Transform.Position.Y, 2, 2.5f);

        ScriptedInput.Tap(Key.G);
        Played.Run(0.4f);
        Assert.True(player.bodyScript.inVehicle && !player.vehicleKeyIcon.IsActive);
        // Who drives fast sees no less of what is ahead.
        ScriptedInput.Point(GameWindow.Size / 2);
        // The pointer rests in the middle of the window, so the lead of the camera comes from the
        // drive and not from aiming.
        ScriptedInput.Hold(Key.D);
        Played.Run(2);
        Assert.InRange(Camera.Main!.Transform.Position.X - player.bodyScript.Transform.Position.X, 0, 5);
        ScriptedInput.Tap(Key.G);
        Played.Run(0.1f);
        Assert.False(player.bodyScript.inVehicle);
    }

    [Fact]
    public void No_key_shines_through_the_pause_menu()
    {
        PlayerScript player = Play(new LevelPart(new(1.5f, 0.35f), 0, "Building/GoKart"));
        SpriteRenderer[] keys = [player.vehicleKeyIcon, player.buttonKeyIcon, Find.First<BodyWepPickup>()!.pickupSprite!];
        Assert.True(player.vehicleKeyIcon.IsActive);
        GameManager.main.Pause();
        Played.Run(0.1f);
        // Transparency is compared and not activity, since the icons are only made invisible
        // during the pause.
        Assert.All(keys, static key => Assert.Equal(0, key.Color.A));
        GameManager.main.UnPause();
        Played.Run(0.1f);
        Assert.All(keys, static key => Assert.Equal(1, key.Color.A));
    }

    [Fact]
    public void A_sign_can_be_read_wherever_the_display_does_not_lie_over_it()
    {
        Play(new LevelPart(new(0, 3), 0, "Building/Text") { team = "Sign", size = new(2, 1) });
        // Each case below gives the touch setting, the sign's place as shares of the window, and
        // whether it can be read. The point (0.1, 0.82) is free without touch and covered with it.
        WorldText sign = Find.First<WorldText>()!;
        // By touch the health stands in the upper left corner, too.
        foreach ((int touch, float x, float y, bool isRead) in ((int, float, float, bool)[])
            [(0, 0.5f, 0.6f, true), (0, 0.4f, 0.1f, false), (0, 0.1f, 0.95f, false), (0, 0.7f, 0.9f, true), (0, 0.1f, 0.82f, true), (1, 0.1f, 0.82f, false)])
        {
            Settings.SetInt("vornak_force_mobile_ui", touch);
            // The camera looks where the player aims, and a finger points elsewhere.
            Played.Run(1);
            // Placed only after the camera has come to rest, or the sign would drift away from the
            // chosen point of the screen.
            sign.Transform.Position = Camera.Main!.ScreenToWorld(new Vector2(x, y) * GameWindow.Size);
            Played.Run(0.5f);
            // The case stands on both sides so that a failure tells which one it was.
            Assert.Equal((touch, x, y, isRead), (touch, x, y, sign.Color.A == 1));
        }
        Settings.SetInt("vornak_force_mobile_ui", 0);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Whoever_hangs_over_a_fence_gets_off_it(bool isFence)
    {
        BodyScript body = Play().bodyScript;
        // So long a shock keeps the body from getting up by itself during the test.
        body.shockTime = 99;
        body.EnterHalfControl();
        Played.Run(2);
        SceneObject thing = new("Thing") { Layer = Layers.Ground };
        // A quarter of the way from foot to head, so it sits under the legs.
        thing.Transform.Position = Vector2.Lerp(body.limbs[BodyScript.NearFoot].Transform.Position, body.limbs[BodyScript.Head].Transform.Position, 0.25f);
        // It pushes nobody away and buries nobody.
        CircleCollider round = thing.Add<CircleCollider>();
        (round.IsTrigger, round.Radius) = (true, 0.15f);
        // This component is the only difference between the two cases, and so it is what makes the
        // thing count as a fence.
        if (isFence) thing.Add<SoundOnJointBreak>();
        Played.Run(2.1f);
        Assert.Equal(isFence, body.controlState == RagdollState.FullControl);
    }
}
