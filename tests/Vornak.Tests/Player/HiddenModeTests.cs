/*
 * Types the two key sequences stored on the player, konamisequence and observersequence, and
 * checks what each does to the level. Both tests build a floor level through Played, send keys
 * with the shared helper, and read the outcome from PlayerScript and the scene. The second test
 * also swaps the global quit call, so it puts the old one back in a finally block.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Core;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Scenes;
using Vornak.Levels;
using Vornak.Player;
using Vornak.World;

namespace Vornak.Tests.Player;

public sealed class HiddenModeTests
{
    static PlayerScript Player => PlayerScript.player!;

    /// <summary>
    /// Frames run after each tap, so the keys arrive one after another and not together.
    /// </summary>
    static void Type(params ReadOnlySpan<Key> keys)
    {
        foreach (Key key in keys)
        {
            ScriptedInput.Tap(key);
            Played.Run(0.06f);
        }
    }

    [Fact]
    public void The_first_sequence_typed_without_a_mistake_dresses_the_level_as_an_old_game()
    {
        Played.BeginOnFloor(new(new(5, 0.9f), 0, "Enemies/BaseEnemy") { id = 1, team = "badguys" },
            new(new(9, 2), 0, "Building/Door") { size = new(1, 4) }, new(new(0, 5), 0, "Building/Decal"));
        SceneObject floor = Find.WithTag("Replacable")!;
        Key[] keys = Player.konamisequence;
        // The right keys all come in order, but a T slips in before the last one, and that alone
        // must keep the mode off.
        Type([.. keys[..^1], Key.T, keys[^1]]);
        Assert.False(Player.plazmaBurstActivated);
        Type(keys);
        Assert.True(Player.plazmaBurstActivated);
        Assert.DoesNotContain(floor.GetAllInChildren<SpriteRenderer>(), static layer => layer.Sprite == Resources.Load<Sprite>("world/tile"));
        BodyScript enemy = Find.All<BodyScript>().Single(static b => b.team == "badguys");
        Assert.Equal((Player.pbAlienSounds, Player.pbPainSounds), (enemy.painNoises, Player.bodyScript.painNoises));
        Assert.Equal(Player.pbDoorStart, Find.First<DoorScript>()!.startSound);
        Assert.Null(Find.WithTag("DecalBack"));
        // With the first mode on, the second sequence must do nothing.
        Type(Player.observersequence);
        Assert.False(Player.observed);
    }

    [Fact]
    public void The_second_one_calls_somebody_who_comes_through_frozen_time_until_the_game_is_over()
    {
        bool hasQuit = false;
        Action quit = EngineCalls.Quit.Call;
        // The replacement only notes the call, so quitting the game does not end the test run.
        EngineCalls.Quit.Wrap(_ => () => hasQuit = true);
        try
        {
            Played.BeginOnFloor(new(new(5, 0.9f), 0, "Enemies/BaseEnemy") { id = 1, team = "badguys" }, new(new(8, 0.5f), 0, "Building/Crate"));
            BodyScript enemy = Find.All<BodyScript>().Single(static b => b.team == "badguys");
            Type(Player.observersequence);
            Assert.True(Player.observed && !enemy.Active && !Player.mainCanvas.IsActive);
            Assert.True(Find.First<GlobalLight>()!.Intensity < 0.1f);
            Assert.NotEqual(Vector2.One, Find.First<CrateScript>()!.Transform.LocalScale);
            float Distance() => Vector2.Distance(Player.observer.Position, Player.bodyScript.Transform.Position);
            Assert.InRange(Distance(), 19, 20);
            // The gap must still shrink, from about 19.5 to about 10 in three seconds, so the
            // approach cannot depend on scaled time.
            Time.Scale = 0;
            Played.Run(3);
            Assert.InRange(Distance(), 9, 12);
            Assert.False(hasQuit);
            Played.Run(4);
            Assert.True(hasQuit);
        }
        finally { EngineCalls.Quit.Wrap(_ => quit); }
    }
}
