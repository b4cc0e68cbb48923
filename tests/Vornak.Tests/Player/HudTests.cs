/*
 * Checks what the player is shown and hears: texts, limb colours, weapon bar, cross, pointer text
 * and the filtering of sound. The constructor opens a bare scene with ground and the player
 * template, and xUnit builds it anew for each case. A test then writes state on the body or the
 * player, runs frames, and reads the interface or the mixer. State that frames may alter by
 * themselves is written again before each frame, through the callback of Run.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Core;
using Vornak.Engine.Audio;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Physics;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Input;
using Vornak.Npc;
using Vornak.Player;
using Vornak.Weapons;

namespace Vornak.Tests.Player;

public sealed class HudTests
{
    readonly PlayerScript player;
    /// <summary>
    /// Read through the player each time, because a switch of bodies changes it; a test that needs
    /// the former body must keep its own reference.
    /// </summary>
    BodyScript Body => player.bodyScript;

    public HudTests()
    {
        SceneList.Open("hud", static _ =>
        {
            // The centre is at -2 and the height is 4, so the surface lies at y = 0 and the player
            // starts 0.92 above it.
            SceneObject ground = new("Ground") { Layer = Layers.Ground, Transform = { Position = new(0, -2) } };
            ground.Add<BoxCollider>().Size = new(400, 4);
            Template.Named("Base/Play").Create(new Vector2(0, 0.92f));
        });
        Run(0.5f);
        player = PlayerScript.player!;
    }

    /// <summary>
    /// The callback runs ahead of each frame, so it sets what that frame will see and reads what
    /// the last one left. Even the shortest positive time runs one frame: 0.001 s still gives one.
    /// </summary>
    static void Run(float seconds, Action? before = null)
    {
        for (float t = 0; t < seconds; t += 1 / 60f)
        {
            before?.Invoke();
            Loop.RunFrame(1 / 60f);
        }
    }

    /// <summary>
    /// A share of 0.504 must read 50%, so whole percents are shown. The last case also has to raise
    /// the status text.
    /// </summary>
    [Theory]
    [InlineData(1, 1, "100%", "100%", "")]
    [InlineData(0.504f, 0.2f, "50%", "20%", "")]
    [InlineData(0.1f, 0.05f, "10%", "5%", "DOWNED")]
    public void Health_and_stamina_are_shares_of_full_health(float health, float stamina, string healthText, string staminaText, string status)
    {
        // Stamina is measured against maxHealth too. Both are written before each frame so that
        // regeneration or loss cannot pile up over the two seconds.
        Run(2, () => (Body.health, Body.stamina) = (health * Body.maxHealth, stamina * Body.maxHealth));
        Assert.Equal((healthText, staminaText, status), (player.healthText.Text, player.staminaText.Text, player.statusText.Text));
    }

    [Fact]
    public void What_is_left_of_each_cartridge_covers_nothing_of_the_magazine_on_a_small_screen()
    {
        Vector2 window = GameWindow.Size;
        try
        {
            // The window size is shared by all tests, hence the finally block that restores it.
            GameWindow.Size = new(800, 450);
            Run(1, player.BodyAmmoChanged);
            Box card = player.ammoTrans, magazine = player.ammoText.Box;
            // Digits are 0.72 as high as their letters' size.
            Vector2 top = magazine.Area.Centre + new Vector2(0, 0.36f * player.ammoText.FontSize);
            // The lower edge of the card must lie above the digits. 0.36 is half of 0.72, so it
            // leads from the centre of the text to the top of the digits: 18 units at a font size
            // of 50. Both points are turned into world space because they belong to different
            // boxes.
            Assert.True(card.Transform.PointToWorld(card.Area.Min).Y > magazine.Transform.PointToWorld(top).Y);
        }
        finally { GameWindow.Size = window; }
    }

    [Fact]
    public void The_condition_does_not_shine_through_what_the_pause_menu_counts()
    {
        Run(2, () => Body.temporarySlowdown = 1);
        Assert.Equal("LEG INJURY", player.statusText.Text);
        // The slowdown is no longer renewed from here on, but a single frame is too short to
        // explain the empty text by healing.
        GameManager.main.Pause();
        Loop.RunFrame(1 / 60f);
        Assert.Equal("", player.statusText.Text);
    }

    [Fact]
    public void Harmed_limbs_show_how_near_they_are_to_being_lost()
    {
        // The same index serves both the damage managers and the limb images.
        DismemberManager leg = player.dismemberMananagers[3]!;
        List<Color> colors = [];
        foreach (float share in (float[])[0.3f, 0.6f, 0.9f])
        {
            leg.currentDamage = share * leg.damageReq;
            // One tiny frame is enough, since the colour follows the damage in steps and does not
            // fade.
            Loop.RunFrame(0.001f);
            colors.Add(player.limbImages[3].Color);
        }
        leg.Remove();
        Run(0.05f);
        colors.Add(player.limbImages[3].Color);
        // A share of 0.3 shows nothing, 0.6 gives yellow, 0.9 red, and the lost limb dark red.
        Assert.Equal([Color.Clear, new(1, 1, 0, 0.5f), new(1, 0, 0, 0.75f), new(0.5f, 0, 0, 0.8f)], colors);
        // Another limb stays clear, so damage to one does not colour the rest.
        Assert.Equal(Color.Clear, player.limbImages[0].Color);
    }

    [Fact]
    public void The_display_sways_with_the_camera_and_comes_to_rest()
    {
        float Sway() => player.moveCanvasRect.Transform.LocalPosition.X;
        Run(2);
        Assert.Equal(0, Sway(), 0.5f);
        // One push must move the display within 0.2 s; afterwards the velocity is forced to zero
        // on each frame, and the display has to swing back to its place.
        Body.rb.Velocity = new(8, 0);
        Run(0.2f);
        Assert.True(Sway() > 1, $"{Sway()}");
        Run(3, () => Body.rb.Velocity = Vector2.Zero);
        Assert.Equal(0, Sway(), 0.5f);
    }

    /// <summary>On the bar and on the back alike.</summary>
    [Theory]
    [InlineData(0, "shotgun", null)]
    [InlineData(1, "pistol", null)]
    [InlineData(2, "pistol", "shotgun")]
    public void The_weapon_in_hand_is_lit_and_the_others_hang_on_the_back(int slot, string? near, string? far)
    {
        (Body.weapons[0], Body.weapons[1]) = (Resources.Load<WeaponPreset>("Pistol"), Resources.Load<WeaponPreset>("Shotgun"));
        // The first two slots are already filled. The third gets its weapon first, and then both
        // others must hang on the back.
        if (slot < 2) Body.ChangeWeapon(slot);
        else
        {
            Body.weapons[2] = Resources.Load<WeaponPreset>("SniperRifle");
            Body.ChangeWeapon(2);
        }
        WeaponBackShow back = Body.Get<WeaponBackShow>()!;
        Assert.Equal((near, far), (Name(back.sprite1), Name(back.sprite2)));
        Color[] colors = [.. player.weaponImgs.Select(static image => image.Color)];
        Assert.Equal(slot, Array.IndexOf(colors, Color.White));
        // First and last index agree only if exactly one image is white, so this also rules out a
        // second lit weapon.
        Assert.Equal(slot, Array.LastIndexOf(colors, Color.White));

        // No sprite means nothing hangs there, which the cases write as null.
        static string? Name(SpriteRenderer shown) => shown.Sprite == null ? null : Path.GetFileName(shown.Sprite.Name).ToLowerInvariant();
    }

    [Fact]
    public void The_weapon_bar_warns_of_weapons_that_share_cartridges()
    {
        WeaponPreset pistol = Resources.Load<WeaponPreset>("Pistol")!, revolver = Resources.Load<WeaponPreset>("Vitya")!, rifle = Resources.Load<WeaponPreset>("Garand")!;
        // The test rests on these two sharing a cartridge type; if the weapon data changes, it
        // fails here and not at the colours below.
        Assert.Equal(pistol.ammoType, revolver.ammoType);
        Body.weapons = [pistol, rifle, revolver];
        Body.ChangeWeapon(1);
        Color warning = new(1, 100 / 255f, 100 / 255f);
        // Slots 0 and 2 share cartridges and both warn, while the rifle between them shares with
        // neither.
        Assert.Equal([warning, Color.White, warning], player.wepAmmoTypeImg.Select(i => i.Color));
        Assert.Equal((rifle.name, "8"), (player.weaponNameText.Text, player.maxAmmoText.Text));
        Assert.Equal(player.weaponImgs[1].Box.AnchoredPosition.X, player.curWeaponMenu.AnchoredPosition.X);

        Body.ChangeToUnarmed();
        // Without a weapon the marker is moved far out of view instead of being switched off, and
        // the name of the last weapon stays.
        Assert.True(player.curWeaponMenu.AnchoredPosition.X > 10000);
        Assert.Equal(rifle.name, player.weaponNameText.Text);
    }

    /// <summary>
    /// Six loaded rounds ask and seven do not, which pins the limit between them. Without spare
    /// cartridges there is nothing to reload with, so even six must not ask.
    /// </summary>
    [Theory]
    [InlineData(6, 5, true)]
    [InlineData(7, 5, false)]
    [InlineData(6, 0, false)]
    public void Reloading_is_asked_for_when_half_the_magazine_is_gone(int loaded, int spare, bool asks)
    {
        Body.weapons[0] = Resources.Load<WeaponPreset>("Pistol");
        // The change comes before the ammunition is written, because Body.weapon has to be the
        // pistol by then.
        Body.ChangeWeapon(0);
        (Body.weapon.ammo, Body.ammoAmount[0]) = (loaded, spare);
        int shown = 0, frames = 0;
        // About 84 frames are sampled, and the share of them with the text on is compared, so the
        // test does not depend on where in its blink the text begins.
        Run(1.4f, () =>
        {
            frames++;
            if (player.reloadText.Active) shown++;
        });
        // It blinks: there a little more than half of the time.
        if (asks) Assert.InRange((float)shown / frames, 0.4f, 0.7f);
        else Assert.Equal(0, shown);
        Assert.Equal($"{loaded}", player.ammoText.Text);
    }

    [Fact]
    public void Explosions_and_weakness_muffle_what_is_heard()
    {
        AudioGroup sounds = AudioMixer.Game;
        // The volume must drop soon after this is set and be back at 0 six seconds later, without
        // anything resetting it.
        player.actTin = 1;
        Run(0.5f);
        Assert.InRange(sounds.GetFloat("OverallVolume"), -18, -8);
        Run(6);
        Assert.Equal(0, sounds.GetFloat("OverallVolume"), 0.5f);
        Assert.Equal(AudioGroup.Open, sounds.GetFloat("Cutoff"), 1f);

        // One point below the threshold, renewed each frame, holds the body in its dying state
        // while the filter closes and the heartbeat swells.
        Run(4, () => (Body.health, Body.stamina) = (Body.dyingStateTreshold - 1, 1));
        Assert.Equal(1380, sounds.GetFloat("Cutoff"), 20f);
        Assert.InRange(player.heartbeatSource.Volume, 0.9f, 1);
    }

    [Fact]
    public void Want_of_breath_is_seen_and_heard()
    {
        float hidden = player.lungRect.AnchoredPosition.X;
        // The oxygen is held at 2 so that the display has time to slide in, the alert to swell and
        // the colours to fade.
        Run(2, () => Body.oxygen = 2);
        Assert.True(player.lungRect.AnchoredPosition.X > hidden + 200);
        Assert.InRange(player.oxygenAlert.Volume, 0.5f, 1);
        Assert.InRange(ScreenFXManager.main!.volume.Saturation, -80, -60);

        SceneObject water = Template.Named("Building/Water").Create(new Vector2(0, 5));
        water.Get<SpriteRenderer>()!.Size = new(40, 10);
        // The collider is entered by hand, so the test does not wait for physics to notice the
        // water.
        Body.waterCols.Add(water.Get<BoxCollider>()!);
        // Full oxygen separates the two effects: the signs of want of breath must vanish while the
        // muffling of the water remains.
        Run(2, () => Body.oxygen = BodyScript.FullOxygen);
        Assert.Equal((0, 0), (player.oxygenAlert.Volume, ScreenFXManager.main.volume.Saturation));
        Assert.Equal(600, AudioMixer.Game.GetFloat("Cutoff"), 20f);
        Assert.InRange(player.underwaterSource.Volume, 0.9f, 1);
    }

    [Fact]
    public void The_cross_opens_as_far_as_shots_stray()
    {
        Body.Arm(Resources.Load<WeaponPreset>("Shotgun")!);
        float OpenAt(float distance)
        {
            // The camera moves with the pointer, so the screen point is worked out again before
            // each frame.
            Run(1.5f, () => ScriptedInput.Point(Camera.Main!.WorldToScreen(Body.Transform.Position + new Vector2(distance, 0))));
            return player.crossHairLines[0].AnchoredPosition.Y;
        }
        float near = OpenAt(3), far = OpenAt(9);
        // From 3 to 9 units the distance triples, and the opening must grow by more than 2.5
        // times, as it does when shots stray by an angle. The lower bound of 5 excludes a cross
        // that hardly opens.
        Assert.True(near > 5 && far > 2.5f * near, $"{near} {far}");
    }

    [Fact]
    public void The_pointer_names_whom_it_rests_on()
    {
        SceneObject other = Template.Named("Enemies/RobotEnemy").Create(new Vector2(4, 0.92f));
        BodyScript enemy = other.GetInChildren<BodyScript>()!;
        // With its script off the enemy stays where it is, and the text calls it inactive.
        other.Get<AIScript>()!.Active = false;
        enemy.WakeUp();
        Run(0.1f);
        (enemy.characterName, enemy.enemyDescription, enemy.swappable) = ("Bolt", "A robot.", true);
        // The camera moves with the pointer until both have come to rest.
        Run(2, Point);
        Assert.Equal(("Bolt\nInactive Enemy", player.normalColor), (player.mouseOverText.Text, player.mouseOverText.Color));

        // The dead player is asked to choose another body.
        Body.Death();
        Run(0.1f, Point);
        // For a dead player the description takes the place of the name, and the last line depends
        // on whether that body can still be taken: it is alive and swappable here, but dead in the
        // next check.
        Assert.Equal("A robot.<color=#00FFFF>\nCLICK TO SWAP", player.mouseOverText.Text);
        enemy.Death();
        Run(0.1f, Point);
        Assert.Equal("A robot.<color=\"red\">\nCANNOT SWAP", player.mouseOverText.Text);

        // A weapon on the ground tells its cartridges.
        SceneObject weapon = new("Weapon") { Layer = Layers.DropWeapon, Transform = { Position = new(-4, 1) } };
        weapon.Add<BoxCollider>();
        DroppedWeapon dropped = weapon.Add<DroppedWeapon>();
        (dropped.stats, dropped.ammoAmount) = (Resources.Load<WeaponPreset>("Garand"), 8);
        Run(0.5f, () => ScriptedInput.Point(Camera.Main!.WorldToScreen(weapon.Transform.Position)));
        Assert.Equal(("Garand, 8 rounds", player.goodColor), (player.mouseOverText.Text, player.mouseOverText.Color));

        void Point() => ScriptedInput.Point(Camera.Main!.WorldToScreen(enemy.limbs[BodyScript.Chest].Transform.Position));
    }

    [Fact]
    public void Death_stops_the_heart_and_counts_the_bodies_left()
    {
        Sprite beating = player.heartBeatBackground.Sprite!;
        Body.Death();
        // No frame has run since the death, so these changes have to be made within the call
        // itself.
        Assert.Equal(player.flatLine, player.heartBeatBackground.Sprite);
        Assert.Equal("SWAP ALPHA", player.swapText.Text);
        // Time stands, and nothing is seen but the white shape of the body.
        Assert.Equal(0, Time.Scale);
        Assert.True(Find.All<DelIfTimeScale>().Length > Body.limbs.Count);
        Assert.True(player.swapText.Owner.Active && !player.deathText.Active && !player.mainCanvas.Active);
        // Time stood still when this wait began, yet the display must return after about a second
        // of frames.
        Run(1.1f);
        Assert.True(player.mainCanvas.Active);

        player.UnDie();
        Assert.Equal(beating, player.heartBeatBackground.Sprite);
        Assert.False(player.swapText.Owner.IsActive);
        // With no swaps left the same event must end in the death text instead of the offer to
        // swap.
        GameManager.main.swapAmount = 0;
        player.OnDied();
        Assert.True(player.deathText.IsActive);
        Assert.Equal("SWAP OUT", player.swapText.Text);
    }

    [Fact]
    public void What_becomes_of_a_former_body_is_not_shown()
    {
        BodyScript left = Body, taken = Template.Named("Enemies/BaseEnemy").Create(new Vector2(3, 0.92f)).GetInChildren<BodyScript>()!;
        Run(0.1f);
        GameManager.main.Switch(taken.limbs[0]);
        // Long enough for the ammunition display to run out, so that a new showing would be
        // noticed.
        Run(4);
        Assert.Same(taken, Body);
        // The events of the body left behind are raised by hand. Had the player kept listening to
        // them, the ammunition would show again or the player would count as dead.
        foreach (Listeners changes in (Listeners[])[left.OnAmmoChanged, left.OnDeath]) changes.Raise();
        Assert.Equal((true, false), (player.ammoShowTime < 0, player.died));
    }

    [Fact]
    public void The_developers_keys_work_only_after_their_chord()
    {
        void Press(Key key)
        {
            ScriptedInput.Tap(key);
            Run(0.1f);
        }
        float health = Body.maxHealth;
        // Before the chord this key must change nothing; the same key after it triples the health
        // and doubles the size.
        Press(Key.Keypad2);
        Assert.Equal((health, 1), (Body.maxHealth, Body.characterScale));

        // The chord is End pressed while Space is held.
        ScriptedInput.Hold(Key.Space);
        Press(Key.End);
        Assert.True(player.debugText.IsActive);
        Press(Key.Keypad2);
        Assert.Equal((3 * health, 2), (Body.maxHealth, Body.characterScale));
        Press(Key.Keypad3);
        // Zero health would be death; after Keypad3 it must be filled up again within 0.1 s.
        Body.health = 0;
        Run(0.1f);
        Assert.Equal(Body.maxHealth, Body.health);
        // Kept before the key is pressed, because Body then leads to the new robot and the old
        // body must be found dead.
        BodyScript left = Body;
        Press(Key.Keypad0);
        Assert.True(Body.isRobot && !left.isAlive);
    }
}
