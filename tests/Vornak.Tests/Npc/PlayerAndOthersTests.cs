/*
 * Plays short levels on a flat floor and checks how others respond to what the player does:
 * walking, aiming, shooting, pausing and changing bodies. Each test begins its level with
 * Played.BeginOnFloor, finds characters with BrainAt and lets time pass through Played.Run.
 * BrainAt goes by where people are now, not where they were placed, so a brain needed after
 * walking about is better kept in a variable. Keys stay held until released, and Dispose clears
 * them after each test.
 */
using System.Numerics;
using Vornak.Audio;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Npc;
using Vornak.Player;

namespace Vornak.Tests.Npc;

/// <summary>What others make of the player.</summary>
public sealed class PlayerAndOthersTests : IDisposable
{
    static BodyScript Me => PlayerScript.player!.bodyScript;

    public void Dispose() => ScriptedInput.Reset();

    static LevelPart Base(float x, int activId = 0, string team = "badguys") => new(new(x, 0.95f), 0, "Enemies/BaseEnemy") { activId = activId, team = team };

    /// <summary>
    /// Needs somebody besides the player, as MinBy gives null for an empty sequence of objects.
    /// </summary>
    static AIScript BrainAt(float x) => Find.All<AIScript>().Where(static b => !b.body.isPlayer).MinBy(b => MathF.Abs(b.body.Transform.Position.X - x))!;

    [Fact]
    public void An_ally_goes_where_the_player_goes_and_fires_when_the_player_does()
    {
        // The marker lies on the same spot as the enemy and makes an ally of it, which the team
        // check below confirms.
        Played.BeginOnFloor(Base(4), new LevelPart(new(4, 0.95f), 0, "Enemies/AllyMarker"));
        AIScript ally = BrainAt(4);
        Assert.Equal(BodyScript.PlayersTeam, ally.body.team);
        ScriptedInput.Hold(Key.A);
        Played.Run(2);
        ScriptedInput.Release(Key.A);
        Played.Run(1);
        Assert.InRange(ally.body.Transform.Position.X - Me.Transform.Position.X, 0.5f, 2.5f);

        // Set down nearly on the player's head, the ally must get to the player's height and not
        // stay up there.
        ally.body.Transform.Position = Me.Transform.Position + new Vector2(0.1f, 1.9f);
        Played.Run(2);
        Assert.InRange(ally.body.Transform.Position.Y - Me.Transform.Position.Y, -0.2f, 0.2f);

        int loaded = ally.weapon.ammo;
        Vector2 above = ally.body.Transform.Position + new Vector2(-6, 4);
        for (int i = 0; i < 30; i++)
        {
            // Pointed anew in each frame, because the view follows the pointer and the same world
            // point moves on the screen.
            ScriptedInput.Point(Camera.Main!.WorldToScreen(above));
            Played.Run(0.02f);
        }
        // Aiming alone makes no ally shoot.
        Assert.Equal(loaded, ally.weapon.ammo);
        ScriptedInput.Hold(Key.Mouse0);
        Played.Run(0.5f);
        Assert.True(ally.weapon.ammo < loaded);
        Assert.False(ally.body.isRight);

        // A click in the menu is none on the trigger.
        GameManager.main.Pause();
        Played.Run(0.5f);
        // Read again once the pause has lasted half a second, so shots from before it do not
        // count.
        loaded = ally.weapon.ammo;
        // The trigger is still held from above and the cooldown is now over, so only the pause can
        // keep the weapon silent.
        ally.weapon.cooldown = -1;
        Played.Run(0.5f);
        Assert.Equal(loaded, ally.weapon.ammo);

        ally.body.Death();
        // The death of an ally is not counted as a kill.
        Assert.Equal(0, MissionManager.main!.killAmount);
    }

    [Fact]
    public void The_music_of_a_fight_begins_with_its_first_wound()
    {
        Played.BeginOnFloor(Base(8));
        AIScript guard = BrainAt(8);
        // Facing right, he has his back to the player at 0 and does not start the fight himself
        // before the wound.
        if (!guard.body.isRight) guard.body.SwitchDir(true);
        Played.Run(0.5f);
        Assert.Equal(MusicManager.Ambient, MusicManager.main!.curPlayingType);
        guard.body.Hurt(new(15));
        Played.Run(0.1f);
        Assert.Equal(MusicManager.Fight, MusicManager.main.curPlayingType);
    }

    [Fact]
    public void A_level_says_who_wanders()
    {
        // Both are on the player's team, so no fight disturbs them. The one with activId 0 must
        // stay, the one with 1 must stroll.
        Played.BeginOnFloor(Base(-8, activId: 0, BodyScript.PlayersTeam), Base(8, activId: 1, BodyScript.PlayersTeam));
        Assert.Equal((false, true), (BrainAt(-8).moveIdle, BrainAt(8).moveIdle));
        Played.Run(15);
        Assert.Equal(-8, BrainAt(-8).body.Transform.Position.X, 0.1f);
        AIScript stroller = BrainAt(8);
        Assert.NotEqual(8, stroller.body.Transform.Position.X, 0.5f);

        (stroller.targetX, stroller.timeWasStill) = (20, 0);
        Played.Run(0.5f);
        Assert.Equal(EntityState.MoveRight, stroller.body.CurrentState);
        // The camera has to stop following first, or it would return to the player. With the view
        // at -20 the stroller is out of the picture and may go at most 2 in three seconds, though
        // his target is 20.
        CameraFollow.cam!.active = false;
        Camera.Main!.Transform.Position = new(-20, 0);
        float left = stroller.body.Transform.Position.X;
        Played.Run(3);
        Assert.Equal(left, stroller.body.Transform.Position.X, 2f);
    }

    /// <summary>For three seconds nobody knows who the player is now, and whoever does holds fire.</summary>
    [Fact]
    public void After_a_change_of_bodies_enemies_look_for_the_player_anew_and_hold_fire()
    {
        Played.BeginOnFloor(Base(8), Base(-4));
        AIScript enemy = BrainAt(8);
        enemy.body.SwitchDir(true);
        // Waits at most 500 frames of 0.02 s, which is ten seconds.
        for (int i = 0; i < 500 && !enemy.isFighting; i++) Played.Run(0.02f);
        Assert.True(enemy.isFighting);
        Played.Run(1);
        BodyScript taken = BrainAt(-4).body;
        GameManager.main.Switch(taken.limbs[0]);
        Assert.Equal([taken], Find.All<BodyScript>().Where(static body => body.isPlayer));
        int loaded = enemy.weapon.ammo;
        Played.Run(2.9f);
        Assert.Equal((null, loaded), (enemy.targetBody, enemy.weapon.ammo));
        // The body taken over must also lose its brain, voice and susness display, so that nothing
        // of the guard acts beside the player.
        Assert.True(taken.Brain == null && taken.GetInChildren<Chatter>() == null && taken.GetInParents<SusnessShow>() == null);
        Played.Run(2);
        Assert.Same(taken, enemy.targetBody);
    }
}
