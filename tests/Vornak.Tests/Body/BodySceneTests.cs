using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Input;
using Vornak.Engine.Scenes;
using Vornak.Player;

namespace Vornak.Tests.Body;

public sealed class BodySceneTests
{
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
            stuck = MathF.Abs(body.rb.Velocity.X) < 0.5f ? stuck + BodyWorld.FrameLength : 0;
            if (stuck > 0.3f && passed > next || body.isClimbing)
            {
                next = passed + 0.4f;
                ScriptedInput.Tap(Key.Space);
            }
            Loop.RunFrame(BodyWorld.FrameLength);
        }
        Assert.InRange(passed, 10, 40);
        Assert.True(body.isAlive);
    }

    static void Hold(Key key, bool held)
    {
        if (held) ScriptedInput.Hold(key);
        else ScriptedInput.Release(key);
    }
}
