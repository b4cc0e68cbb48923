/*
 * Plays levels with scripted fingers and checks what reaches the input layer, the player's body
 * and the weapons. A test mostly starts a level with Begin, leans sticks or presses buttons by
 * name, and lets frames run, because a touch is only noticed when a frame reads it. Fingers are
 * told apart by number, so a finger that is still down must not be used for a second control. The
 * desktop test alone starts without touch controls, to show that none appear there.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Creatures;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Input;
using Vornak.Levels;
using Vornak.Menu;
using Vornak.Mobile;
using Vornak.Player;
using Vornak.World;
using static Vornak.Tests.Mobile.Fingers;

namespace Vornak.Tests.Mobile;

public sealed class TouchControlTests
{
    static BodyScript Body => PlayerScript.player!.bodyScript;

    static void Arm(string weapon = "Pistol")
    {
        Body.Arm(LevelLoader.GetWeaponByName(weapon)!);
        Played.Run(0.5f);
    }

    [Fact]
    public void A_desktop_shows_no_touch_controls()
    {
        Played.BeginOnFloor();
        Arm();
        // A canvas of high order may exist here, as long as no graphic hangs below it.
        Assert.DoesNotContain(Find.All<Canvas>(), static canvas => canvas.Order > 31000 && canvas.GetAllInChildren<Graphic>().Length > 0);
        Assert.False(PlayerScript.player!.weaponImgs[0].TakesHits);
    }

    /// <summary>
    /// Keys are listed in the order A, D, S, W, so a lean to the lower left reads "A S". A lean of
    /// 0.1 is too small to count and gives neither key nor axis, while 0.3 presses D and still
    /// reads as 0.3 on the axis.
    /// </summary>
    [Theory]
    [InlineData(0.1f, 0, "")]
    [InlineData(0.3f, 0, "D")]
    [InlineData(0, 1, "W")]
    [InlineData(-0.7f, -0.7f, "A S")]
    public void The_left_stick_walks(float x, float y, string keys)
    {
        Begin();
        Lean(Fingers.Left, "Move Stick", new(x, y));
        Played.Run(0.04f);
        Assert.Equal(keys, string.Join(" ", new[] { Key.A, Key.D, Key.S, Key.W }.Where(QVInput.GetKey)));
        Assert.Equal(x == 0.1f ? 0 : x, QVInput.GetAxisRaw("Horizontal"), 0.02f);
        ScriptedInput.Lift(Fingers.Left);
        Played.Run(0.04f);
        // Compared exactly: a small rest of the lean would keep the body walking with no finger on
        // the stick.
        Assert.Equal(Vector2.Zero, QVInput.VirtualMove);
    }

    /// <summary>Even if the usual keys do other things now.</summary>
    [Fact]
    public void Controls_act_whatever_keys_are_chosen()
    {
        string[] actions = ["MoveLeft", "MoveRight", "MoveUp", "MoveDown", "Jump", "Kick", "Slowmo", "Ragdoll", "Levitate"];
        // Copied into an array before anything is written. Read one by one in the loop below, a
        // key could come back already changed.
        Key[] keys = [.. actions.Select(KeyBindings.Of)];
        // Each action takes the key of the next and the last one that of the first, so none of the
        // nine keeps its own as long as the keys differ. This is done before the level begins.
        for (int i = 0; i < actions.Length; i++) Settings.SetInt(actions[i], (int)keys[(i + 1) % keys.Length]);
        Begin(new LevelPart(new(4, 0.5f), 0, "Building/Crate"));
        PlayerScript player = PlayerScript.player!;
        Lean(Fingers.Left, "Move Stick", new(-1, 0));
        Played.Run(0.5f);
        Assert.InRange(Body.Transform.Position.X, -10, -1);
        ScriptedInput.Lift(Fingers.Left);
        Played.Run(1.5f);

        Tap(1, "JUMP");
        Played.Run(0.1f);
        Assert.InRange(Body.rb.Velocity.Y, 1, 20);
        Played.Run(1.5f);
        Tap(1, "KICK");
        Assert.True(Body.kickCooldown > 0);
        Played.Run(1);
        player.slowmoBar = 10;
        Tap(1, "FOCUS");
        Assert.True(player.inSlowmo);
        Played.Run(4);
        Tap(1, "FOCUS");
        Played.Run(1);
        // Points to the right and slightly down at the crate. A lean of 0.6 stays short of the
        // rim, so it aims without firing, and the aim outlasts the finger: TK below takes what was
        // pointed at.
        Lean(Fingers.Right, "Fire Stick", new(0.6f, -0.04f));
        Played.Run(0.1f);
        ScriptedInput.Lift(Fingers.Right);
        Played.Run(0.1f);
        Press(Fingers.Right, "TK");
        Played.Run(0.1f);
        Assert.NotNull(player.levit.currentlyLevitating);
        ScriptedInput.Lift(Fingers.Right);
        Tap(2, "RAG");
        Assert.Equal(RagdollState.HalfControl, Body.controlState);
    }

    /// <summary>Without a gun of his own, too.</summary>
    [Fact]
    public void Friends_fire_and_webs_fly_when_the_right_stick_is_at_its_rim()
    {
        Settings.SetText("charPrefab", "Enemies/VelvetEnemy");
        Begin(new LevelPart(new(3, 0.95f), 0, "Enemies/BaseEnemy") { team = "badguys" }, new(new(3, 0.95f), 0, "Enemies/AllyMarker"));
        // Single also checks the set-up, as it throws unless exactly one body besides the player's
        // is there.
        BodyScript friend = Find.All<BodyScript>().Single(static body => !body.isPlayer);
        int loaded = friend.weapon.ammo;
        // This lean is about 0.67 long and only aims. The later one of (1, 0.5) is about 1.12
        // long, which reaches the rim and fires.
        Lean(Fingers.Right, "Fire Stick", new(0.6f, 0.3f));
        Played.Run(0.5f);
        Assert.Equal((loaded, 0), (friend.weapon.ammo, Find.All<WebScript>().Length));
        Lean(Fingers.Right, "Fire Stick", new(1, 0.5f));
        Played.Run(0.1f);
        Assert.True(friend.weapon.ammo < loaded);
        Assert.Single(Find.All<WebScript>());
    }

    /// <summary>Also backwards, and with a finger on the way from one stick to the other.</summary>
    [Fact]
    public void Two_sticks_walk_aim_and_fire_at_once()
    {
        Begin();
        Arm();
        int loaded = Body.weapon.ammo;
        float from = Body.Transform.Position.X;
        Lean(Fingers.Left, "Move Stick", new(-1, 0));
        // Equal parts right and up make 45 degrees. The length of about 0.85 is still short of the
        // rim, so the ammunition must not change.
        Lean(Fingers.Right, "Fire Stick", new(0.6f, 0.6f));
        Played.Run(0.5f);
        Assert.Equal(loaded, Body.weapon.ammo);
        Vector2 aim = PlayerScript.PointerInWorld - Body.Transform.Position;
        Assert.Equal(45, MathF.Atan2(aim.Y, aim.X) * 180 / MathF.PI, 3f);
        // The same finger goes on to the rim without being lifted, which starts the fire.
        Lean(Fingers.Right, "Fire Stick", new(1, 0));
        Played.Run(0.5f);
        // At least two shots must fall within the half second, so a single one at the first touch
        // of the rim would not do.
        Assert.InRange(Body.weapon.ammo, 0, loaded - 2);
        // The body walks left but faces right, because the aim decides its side while the right
        // stick is held. After that finger lifts, the last assertion expects it to face the way it
        // walks.
        Assert.True(Body.isRight);
        Assert.InRange(Body.Transform.Position.X, -10, from - 1);
        ScriptedInput.Lift(Fingers.Right);
        Played.Run(1);
        // Read again because shots fell up to the lift. From here the number has to stand still.
        loaded = Body.weapon.ammo;
        Played.Run(0.5f);
        Assert.Equal((loaded, false), (Body.weapon.ammo, Body.isRight));
    }

    [Fact]
    public void No_control_fires_the_gun_behind_it()
    {
        Begin();
        Arm();
        int loaded = Body.weapon.ammo;
        // SET has to stay last: it opens the settings, and the "Option" tapped after the loop is
        // found there.
        foreach (string control in (string[])["Move Stick", "Fire Stick", "JUMP", "KICK", "USE", "TK", "FOCUS", "RAG", "SET"])
        {
            // A system that also turns touches into clicks.
            ScriptedInput.Hold(Key.Mouse0);
            Tap(Fingers.Left, control);
            ScriptedInput.Release(Key.Mouse0);
            Played.Run(0.3f);
        }
        Assert.Equal(loaded, Body.weapon.ammo);
        Played.Run(0.3f);
        Tap(Fingers.Left, "Option");
        Assert.False(VornakHaptics.Enabled);
    }

    /// <summary>
    /// What happens while both sticks and two buttons are held. The actions run only when the test
    /// calls them, so Body is looked up in the level of that moment. They tap with finger 5, since
    /// the lower numbers are already down.
    /// </summary>
    public static TheoryData<string, Action> Interruptions => new()
    {
        { "no focus", static () => Notices.Tell(static c => c.FocusChanged(false)) },
        { "settings", static () => Tap(5, "SET") },
        { "pause", static () => Tap(5, "II") },
        { "death", static () => Body.Death() },
        { "another scene", static () => { SceneList.Load("LevelSelect"); Played.Run(0.1f); } },
    };

    [Theory]
    [MemberData(nameof(Interruptions))]
    public void Nothing_sticks_after(string interruption, Action happen)
    {
        Begin();
        Arm();
        Played.Run(2);
        Lean(Fingers.Left, "Move Stick", new(1, 0));
        Lean(Fingers.Right, "Fire Stick", new(0, 1));
        Press(2, "JUMP");
        Press(3, "TK");
        Played.Run(0.1f);
        // Proves that the keys were really down. Without it, finding them released later would
        // prove nothing.
        Assert.True(QVInput.GetKey(Key.D) && QVInput.GetKey(Key.Space) && QVInput.GetKey(Key.Mouse1));
        happen();
        Played.Run(0.5f);
        // The other scene may have no player, and then both readings fall back to 0 and agree.
        // Otherwise two readings half a second apart show whether the gun still fires, with all
        // the fingers still on the screen.
        int loaded = PlayerScript.player?.bodyScript.weapon.ammo ?? 0;
        Played.Run(0.5f);
        Assert.False(QVInput.GetKey(Key.D) || QVInput.GetKey(Key.Space) || QVInput.GetKey(Key.Mouse1), interruption);
        Assert.Equal((Vector2.Zero, loaded), (QVInput.VirtualMove, PlayerScript.player?.bodyScript.weapon.ammo ?? 0));
        // Only now are the fingers lifted, and none may remain noted as a pointer on the controls.
        for (int finger = 0; finger < 4; finger++)
        {
            ScriptedInput.Lift(finger);
            Assert.False(QVInput.IsUiPointer(finger));
        }
    }

    [Fact]
    public void A_second_finger_takes_a_button_over_and_a_sliding_one_lets_it_go()
    {
        Begin();
        Press(0, "RAG");
        Played.Run(0.04f);
        Press(1, "RAG");
        Played.Run(0.04f);
        Assert.Equal((false, true, true), (QVInput.IsUiPointer(0), QVInput.IsUiPointer(1), QVInput.GetKey(Key.X)));
        // Finger 1 slides 300 pixels up without lifting. Finger 0 still rests on RAG, yet the key
        // must come up, so the button does not fall back to the finger it was taken from.
        ScriptedInput.Touch(1, MiddleOf("RAG") + new Vector2(0, 300));
        Played.Run(0.06f);
        Assert.Equal((false, false), (QVInput.IsUiPointer(1), QVInput.GetKey(Key.X)));
        ScriptedInput.Lift(0);
        ScriptedInput.Lift(1);
        Played.Run(0.4f);
        Assert.False(QVInput.IsUiPointerBlocked);
    }

    [Theory]
    [InlineData(0.02f, false)]
    [InlineData(0.3f, false)]
    [InlineData(0.3f, true)]
    public void Slow_motion_ends_with_the_finger_if_the_player_wants_it(float seconds, bool pauses)
    {
        Begin();
        (QVVornakFocusButton.IsHoldMode, PlayerScript.player!.slowmoBar) = (true, 10);
        Press(1, "FOCUS");
        Played.Run(seconds);
        // After 0.02 seconds slow motion has not begun yet, after 0.3 it has.
        Assert.Equal(seconds > 0.1f, PlayerScript.player.inSlowmo);
        // II is tapped before and after the lift, so the finger leaves FOCUS during the pause and
        // slow motion still has to end once play goes on.
        if (pauses) Tap(2, "II");
        ScriptedInput.Lift(1);
        if (pauses) Tap(2, "II");
        Played.Run(0.3f);
        Assert.False(PlayerScript.player.inSlowmo);
        // From 10 the bar must fall to 9 or lower even after the shortest press, so that press has
        // to cost something too.
        Assert.InRange(PlayerScript.player.slowmoBar, 5, 9);
    }

    [Fact]
    public void The_weapons_on_the_display_can_be_tapped()
    {
        Begin();
        Arm("Assault rifle");
        Arm();
        Played.Run(1);
        // Hides the Tap of Fingers within this test, because a weapon picture is found by its slot
        // and not by the name of a control.
        void Tap(int slot)
        {
            ScriptedInput.Touch(0, PlayerScript.player!.weaponImgs[slot].Transform.Position);
            Played.Run(0.06f);
            ScriptedInput.Lift(0);
            Played.Run(0.5f);
        }
        Assert.Equal(0, Body.currentWeapon);
        Tap(1);
        // A full magazine shows that the tap only changed the weapon and did not also fire it.
        Assert.Equal((1, Body.weapon.stats.magSize), (Body.currentWeapon, Body.weapon.ammo));
        // A reload needs room in the magazine and spare rounds. With both given, a tap on the
        // weapon already in hand reloads it.
        Body.weapon.ammo = 1;
        Body.ammoAmount[Body.weapon.stats.ammoType] = 50;
        Tap(1);
        Assert.True(Body.weapon.isReloading);
    }

    /// <summary>
    /// The parameters are just two positions: in the third case "right" holds the enemy on the left
    /// side, and only kicksRight tells the expected side. Enemies at 2.5 and -2 give a kick to the
    /// right, so the number closer to zero does not decide by itself.
    /// </summary>
    [Theory]
    [InlineData(2.5f, -2, true)]
    [InlineData(2, -2, true)]
    [InlineData(-2.5f, 3.5f, false)]
    public void KICK_meets_the_nearest_in_reach(float right, float left, bool kicksRight)
    {
        Begin(new(new(right, 0.9f), 0, "Enemies/BaseEnemy") { team = "badguys" }, new(new(left, 0.9f), 0, "Enemies/BaseEnemy") { team = "badguys" });
        // With their brains off the enemies do not act by themselves, so the chosen positions
        // still hold when KICK is tapped.
        foreach (BodyScript other in Find.All<BodyScript>())
            if (other != Body) other.Brain!.Active = false;
        Tap(1, "KICK");
        Assert.Equal(kicksRight, Body.isRight);
        // Turning round would satisfy the check above by itself, the cooldown shows that a kick
        // began.
        Assert.True(Body.kickCooldown > 0);
    }

    /// <summary>Pointed at by a tap or by the stick.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TK_lifts_a_thing_and_the_finger_leads_it(bool withStick)
    {
        Begin(new LevelPart(new(4, 0.5f), 0, "Building/Crate"));
        Transform crate = Find.First<CrateScript>()!.Transform;
        if (withStick) Lean(Fingers.Right, "Fire Stick", new(0.6f, -0.05f));
        else ScriptedInput.Touch(Fingers.Right, Camera.Main!.WorldToScreen(crate.Position));
        Played.Run(0.1f);
        ScriptedInput.Lift(Fingers.Right);
        Played.Run(0.1f);
        Press(Fingers.Right, "TK");
        Played.Run(0.5f);
        // Half a second of holding TK without moving the finger must leave the crate near its
        // place. Only the finger's way from the button counts, not where the button lies.
        Assert.InRange(Vector2.Distance(crate.Position, new(4, 0.5f)), 0, 0.5f);
        for (int i = 0; i <= 60; i++)
        {
            ScriptedInput.Touch(Fingers.Right, MiddleOf("TK") + new Vector2(0, 2) * i);
            Loop.RunFrame(0.02f);
        }
        // 120 pixels of the finger are 3 units, less what the weight takes.
        Played.Run(1);
        // The crate starts at 0.5, so 3 units more would make 3.5 at best, and the range leaves
        // room for the weight.
        Assert.InRange(crate.Position.Y, 2, 4);
        Assert.InRange(crate.Position.X, 3, 5);
        ScriptedInput.Lift(Fingers.Right);
        Played.Run(2);
        Assert.InRange(crate.Position.Y, 0, 0.6f);
    }

    /// <summary>From close by as well.</summary>
    [Theory]
    [InlineData(1.1f)]
    [InlineData(4)]
    public void A_quick_thumb_carries_without_falling(float x)
    {
        Begin(new LevelPart(new(x, 0.5f), 0, "Building/Crate"));
        Transform crate = Find.First<CrateScript>()!.Transform;
        Lean(Fingers.Right, "Fire Stick", new(0.6f, 0));
        ScriptedInput.Lift(Fingers.Right);
        Played.Run(0.1f);
        Press(Fingers.Right, "TK");
        bool hasFallen = false;
        for (int i = 0; i < 150; i++)
        {
            // The thumb covers its whole way in the first 8 frames, 0.16 seconds, and then rests.
            // At 40 pixels to a unit, 150 pixels are 3.75 units, which lies within the range
            // checked at the end.
            ScriptedInput.Touch(Fingers.Right, MiddleOf("TK") + new Vector2(150, 60) * Math.Min(1, i / 8f));
            Loop.RunFrame(0.02f);
            // Gathered in each frame, because a body that fell could be standing again by the end.
            hasFallen |= Body.controlState != RagdollState.FullControl;
        }
        Assert.False(hasFallen);
        Assert.InRange(crate.Position.X, x + 2.5f, x + 4.5f);
    }
}
