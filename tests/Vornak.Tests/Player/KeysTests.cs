using Vornak.Body;
using Vornak.Engine.Input;
using Vornak.Engine.Scenes;
using Vornak.Player;

namespace Vornak.Tests.Player;

public sealed class KeysTests : IDisposable
{
    static PlayerScript Me => PlayerScript.player!;

    public KeysTests() => Played.BeginOnFloor();

    public void Dispose() => PlayerHooks.Frame.Detach(0);

    [Fact]
    public void Both_ways_at_once_is_right_and_nobody_moves_whose_keys_are_taken_away()
    {
        ScriptedInput.Hold(Key.A);
        Played.Run(0.1f);
        Assert.Equal(EntityState.MoveLeft, Me.bodyScript.CurrentState);
        ScriptedInput.Hold(Key.D);
        Played.Run(0.1f);
        Assert.Equal(EntityState.MoveRight, Me.bodyScript.CurrentState);

        PlayerHooks.Frame.Attach(0, start: static (ref call, _) =>
        {
            call.Player.bodyScript.CurrentState = EntityState.Idle;
            return false;
        });
        Played.Run(1);
        Assert.InRange(Me.bodyScript.actualVelocity(), -0.2f, 0.2f);
    }

    [Fact]
    public void The_display_hides_and_the_level_restarts_but_not_before_the_observer()
    {
        PlayerScript first = Me;
        Me.observed = true;
        Press();
        Assert.True(Me.mainCanvas.IsActive);
        Assert.Same(first, Me);
        Me.observed = false;
        ScriptedInput.Tap(Key.F2);
        Played.Run(0.1f);
        Assert.False(first.mainCanvas.IsActive);
        Press();
        Assert.NotSame(first, Me);

        static void Press()
        {
            ScriptedInput.Tap(Key.F2);
            ScriptedInput.Tap(Key.Alpha0);
            Played.Run(1);
        }
    }
}
