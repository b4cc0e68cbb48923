/*
 * Plays the "body" scene through scripted keys, so that input, player and physics are tested
 * together. One test steers through the course by watching place and speed; the other checks how
 * soon a key shows. Keys stay held from frame to frame, so Stand and Dispose reset them.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Input;
using Vornak.Engine.Scenes;
using Vornak.Player;

namespace Vornak.Tests.Body;

public sealed class BodySceneTests : IDisposable
{
    public void Dispose() => ScriptedInput.Reset();

    [Fact]
    public void The_player_gets_through_the_whole_course_by_keys()
    {
        Assert.True(TestScenes.TryOpen("body"));
        Loop.RunFrame(BodyWorld.FrameLength);
        ScriptedInput.Point(new(1200, 400));
        ScriptedInput.Hold(Key.D);
        float stuck = 0, passed = 0, next = 0;
        BodyScript body = PlayerScript.player!.bodyScript;
        for (; passed < 60 && body.Transform.Position.X < 77; passed += BodyWorld.FrameLength)
        {
            Vector2 place = body.Transform.Position;
            Hold(Key.S, place.X is > 45 and < 54);
            Hold(Key.W, body.isInWater);
            // Adds up the time spent slower than 0.5 and starts again from zero once the body
            // moves on.
            stuck = MathF.Abs(body.rb.Velocity.X) < 0.5f ? stuck + BodyWorld.FrameLength : 0;
            // The and binds tighter than the or: a stuck body gets a tap at most every 0.4 s, a
            // climbing one in each frame.
            if (stuck > 0.3f && passed > next || body.isClimbing)
            {
                next = passed + 0.4f;
                ScriptedInput.Tap(Key.Space);
            }
            Loop.RunFrame(BodyWorld.FrameLength);
        }
        // The loop gives up at 60 seconds, so the upper bound also proves that the end at x = 77
        // was reached.
        Assert.InRange(passed, 10, 40);
        Assert.True(body.isAlive);
    }

    /// <summary>Wherever the physics steps fall between the frames.</summary>
    [Theory]
    [InlineData(0), InlineData(1), InlineData(2), InlineData(3), InlineData(4), InlineData(5)]
    public void Keys_show_at_once(int phase)
    {
        BodyScript body = Stand(phase);
        float stance = body.limbs[BodyScript.NearThigh].Transform.LocalAngle;
        ScriptedInput.Hold(Key.D);
        Loop.RunFrame(BodyWorld.FrameLength);
        // A single frame must already turn the thigh by more than 1.
        Assert.True(MathF.Abs(body.limbs[BodyScript.NearThigh].Transform.LocalAngle - stance) > 1);

        body = Stand(phase);
        float ground = body.Transform.Position.Y;
        int jumps = 0;
        body.OnTryJump.Add(() => jumps++);
        ScriptedInput.Hold(Key.Space);
        // The key stays down for three frames, but the body may try to jump once.
        for (int i = 0; i < 3; i++) Loop.RunFrame(BodyWorld.FrameLength);
        Assert.True(body.Transform.Position.Y > ground + 0.1f);
        Assert.Equal(1, jumps);
    }

    static BodyScript Stand(int phase)
    {
        ScriptedInput.Reset();
        Assert.True(TestScenes.TryOpen("body"));
        // A second and a half lets the body settle; the extra frames shift the key press against
        // the physics steps.
        for (int i = 0; i < 90 + phase; i++) Loop.RunFrame(BodyWorld.FrameLength);
        return PlayerScript.player!.bodyScript;
    }

    static void Hold(Key key, bool held)
    {
        if (held) ScriptedInput.Hold(key);
        else ScriptedInput.Release(key);
    }
}
