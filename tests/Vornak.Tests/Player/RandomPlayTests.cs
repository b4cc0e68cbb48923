/*
 * Plays with random keys for a long time and checks that nothing is logged as a warning or worse,
 * that the player does not stay down, and that equal input gives equal results. All choices come
 * from one generator with a fixed seed, so a failing run can be repeated. HoldOthers changes the
 * held keys and the pointer, single taps are mixed in, and Dispose lets go of the input and the
 * log listener.
 */
using Vornak.Body;
using Vornak.Engine.Input;
using Vornak.Engine.Physics;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Player;

namespace Vornak.Tests.Player;

/// <summary>A player who knows no keys and presses them all.</summary>
public sealed class RandomPlayTests : IDisposable
{
    const float FrameLength = 1f / 60;

    static readonly Key[] held = [Key.D, Key.A, Key.W, Key.S, Key.LeftControl, Key.Mouse0, Key.Mouse1];
    /// <summary>
    /// Repeated entries are weights: of 14, three are Space and two are F.
    /// </summary>
    static readonly Key[] tapped = [Key.Space, Key.Space, Key.Space, Key.F, Key.F, Key.R, Key.Alpha1, Key.Alpha2, Key.Alpha3, Key.H, Key.V, Key.E, Key.Q, Key.G];

    readonly Random hands = new(1);
    readonly Complaints complaints = new(LogKind.Warning);

    public void Dispose()
    {
        complaints.Dispose();
        ScriptedInput.Reset();
    }

    [Theory]
    [InlineData("arena")]
    [InlineData("body")]
    [InlineData("showcase")]
    public void Nothing_fails_and_nobody_lies_for_long(string scene)
    {
        Assert.True(TestScenes.TryOpen(scene));
        float lying = 0, longest = 0;
        // Three minutes, or about 10800 frames. Held keys change about twice a second, and taps
        // come about five times a second.
        for (int frame = 0; frame < 180 / FrameLength; frame++)
        {
            if (hands.Next(30) == 0) HoldOthers();
            if (hands.Next(12) == 0) ScriptedInput.Tap(tapped[hands.Next(tapped.Length)]);
            Loop.RunFrame(FrameLength);
            if (PlayerScript.player?.bodyScript is not { didWakeup: true } body) continue;
            // A dead player would end the test early, so the scene is opened again and play goes
            // on.
            if (!body.isAlive) TestScenes.TryOpen(scene);
            // Only a body that could get up counts as lying: conscious, out of the water and above
            // the dying threshold.
            bool isDown = body.IsConsc() && body.controlState == RagdollState.HalfControl && !body.isInWater && body.health > body.dyingStateTreshold;
            lying = isDown ? lying + FrameLength : 0;
            longest = Math.Max(longest, lying);
        }
        Assert.Empty(complaints);
        // The lower bound proves that the player fell at all; without it the upper one could hold
        // for nothing.
        Assert.InRange(longest, 0.5f, 10);
    }

    /// <summary>Replays, comparisons and the search for faults rest on it.</summary>
    [Fact]
    public void The_same_keys_bring_the_same_to_the_last_bit()
    {
        List<int> first = Play(), second = Play();
        Assert.Equal(first, second);
        // Thirty sums are taken, one a second, and more than fifteen must differ, or a world that
        // stands still would pass.
        Assert.True(first.Distinct().Count() > first.Count / 2);

        static List<int> Play()
        {
            // Both runs need the same untouched world and a generator started anew.
            FreshWorldAttribute.Begin();
            RandomPlayTests player = new();
            Assert.True(TestScenes.TryOpen("arena"));
            List<int> sums = [];
            for (int frame = 0; frame < 30 / FrameLength; frame++)
            {
                if (player.hands.Next(30) == 0) player.HoldOthers();
                if (player.hands.Next(12) == 0) ScriptedInput.Tap(tapped[player.hands.Next(tapped.Length)]);
                Loop.RunFrame(FrameLength);
                if (frame % 60 == 0) sums.Add(Sum());
            }
            player.Dispose();
            return sums;
        }

        // Of the places of all bodies, to the last bit.
        static int Sum()
        {
            int sum = 0;
            foreach (RigidBody body in Find.All<RigidBody>())
            {
                // The raw bits are summed, so even the smallest rounding difference shows. The
                // factor makes the order of the bodies count as well.
                sum = sum * 31 + BitConverter.SingleToInt32Bits(body.Transform.Position.X);
                sum = sum * 31 + BitConverter.SingleToInt32Bits(body.Transform.Position.Y);
            }
            return sum;
        }
    }

    void HoldOthers()
    {
        foreach (Key key in held)
            if (hands.Next(key == Key.D ? 2 : 5) == 0) ScriptedInput.Hold(key);
            else ScriptedInput.Release(key);
        ScriptedInput.Point(new(hands.Next(1280), hands.Next(720)));
    }
}
