/*
 * Checks how open windows share the pointer, the keys and the wheel with the game below them.
 * Dialog is a small window that Escape closes; the tests open and close such windows around levels
 * begun by Played, let a little game time pass, and look at the pointer, the pause state or the
 * body. Dialogs marked as kept outlive a change of level, the others go with it.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Input;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Input;
using Vornak.Player;

namespace Vornak.Tests.Input;

public sealed class WindowTests
{
    /// <summary>A window that Escape closes. Kept from before the level, it reads its keys before the game does.</summary>
    sealed class Dialog : Component
    {
        /// <summary>
        /// The owner is made inactive, so a dialog starts closed and opens when IsOpen is set.
        /// </summary>
        public static Dialog Make(string name, bool isKept = true)
        {
            Dialog made = new SceneObject(name) { Active = false }.Add<Dialog>();
            made.Owner.Add<Window>().TakesKeys = true;
            if (isKept) made.Owner.Keep();
            return made;
        }

        public bool IsOpen { get => Owner.Active; set => Owner.Active = value; }

        protected internal override void Frame()
        {
            if (Get<Window>()!.GetKeyDown(Key.Escape)) IsOpen = false;
        }
    }

    static GameManager Game => GameManager.main;

    /// <summary>
    /// Lets a tenth of a second pass first, so that what was just opened or closed has taken effect
    /// before the pointer is read.
    /// </summary>
    static bool ShowsPointer()
    {
        Played.Run(0.1f);
        return Mouse.CursorIsShown;
    }

    static void Press(Key key)
    {
        ScriptedInput.Tap(key);
        Played.Run(0.1f);
    }

    [Fact]
    public void The_pointer_shows_until_the_last_window_has_closed()
    {
        Dialog chat = Dialog.Make("Chat");
        Played.BeginOnFloor();
        Assert.False(ShowsPointer());
        Dialog teams = Dialog.Make("Teams", isKept: false);
        teams.IsOpen = chat.IsOpen = true;
        Assert.True(ShowsPointer());
        teams.IsOpen = false;
        Assert.True(ShowsPointer());
        // Ending a pause must not hide the pointer while the chat is still open.
        Game.Pause();
        Game.UnPause();
        Assert.True(ShowsPointer());

        teams.IsOpen = true;
        // A negative cooldown lets the game be paused again right after the last pause.
        Game.pauseCooldown = -1;
        Game.Pause();
        Assert.True(Game.paused);
        chat.IsOpen = false;
        Assert.True(ShowsPointer());
        // Two of them go with their level.
        Played.BeginOnFloor();
        Assert.False(ShowsPointer());

        // The chat was kept, so it is still open in the next level and still holds the pointer
        // there.
        chat.IsOpen = true;
        Played.BeginOnFloor();
        Assert.True(ShowsPointer());
        chat.IsOpen = false;
        Assert.False(ShowsPointer());
        MissionManager.main!.FinishMission();
        Assert.True(ShowsPointer());
    }

    [Fact]
    public void A_press_closes_one_window_and_means_nothing_to_what_lies_below()
    {
        Dialog upper = Dialog.Make("Upper"), lower = Dialog.Make("Lower");
        Played.BeginOnFloor();
        lower.IsOpen = true;
        upper.IsOpen = true;
        // The window opened last gets the wheel. The device itself still reports the turn, but the
        // game below reads 0.
        ScriptedInput.TurnWheel(1);
        Loop.RunFrame(0.02f);
        Assert.Equal((1, 0), (Mouse.Wheel.Y, PlayerHooks.Wheel.Call().Y));
        Assert.Equal(1, upper.Get<Window>()!.Wheel.Y);
        // Three presses take three steps: the upper window closes, then the lower one, and only
        // the third press reaches the game and pauses it.
        Press(Key.Escape);
        Assert.Equal((false, true, false), (upper.IsOpen, lower.IsOpen, Game.paused));
        Press(Key.Escape);
        Assert.Equal((false, false), (lower.IsOpen, Game.paused));
        Press(Key.Escape);
        Assert.True(Game.paused);
    }

    [Fact]
    public void The_body_neither_moves_nor_turns_behind_a_window_with_the_keys_but_the_game_can_be_paused_if_that_leaves_Escape()
    {
        Played.BeginOnFloor();
        BodyScript body = PlayerScript.player!.bodyScript;
        ScriptedInput.Point(new(1200, 360));
        Played.Run(0.5f);
        Assert.True(body.isRight);
        // This window takes the keys but leaves Escape to the game. So A and a pointer on the far
        // left neither move nor turn the body, while Escape still pauses.
        Window window = new SceneObject("Teams").Add<Window>();
        (window.TakesKeys, window.LeavesKeys) = (true, [Key.Escape]);
        ScriptedInput.Hold(Key.A);
        ScriptedInput.Point(new(80, 360));
        Vector2 place = body.Transform.Position;
        Played.Run(0.5f);
        Assert.True(body.isRight);
        Assert.Equal(place.X, body.Transform.Position.X, 0.1f);
        Assert.Equal((true, false), (window.GetKey(Key.A), QVInput.GetKey(Key.A)));
        Press(Key.Escape);
        Assert.True(Game.paused);
    }
}
