/*
 * Checks the animator with the game's own state files and with small ones written as text in the
 * tests. Each test puts an animator on the figure, mostly through Animate, sets parameters or
 * plays a state, lets frames pass with Run and looks at the state, the bones or the calls that
 * were heard. Calls sits on the same figure and records what the clips call. The last test uses an
 * object of its own and reads the reports of faulty files.
 */
using System.Numerics;
using System.Text;
using Vornak.Engine.Animation;
using Vornak.Engine.Scenes;
using Vornak.Engine.Tests.Scenes;

namespace Vornak.Engine.Tests.Animation;

public sealed class AnimatorTests : IDisposable
{
    /// <summary>
    /// The test runner makes a new instance of the class for each test, so figure and calls are not
    /// shared, and Dispose takes the figure out of the world again.
    /// </summary>
    readonly SceneObject figure = new("figure");
    readonly Calls calls;

    public AnimatorTests() => calls = figure.Add<Calls>();
    public void Dispose() => figure.RemoveNow();

    /// <summary>Receives what clips call.</summary>
    sealed class Calls : Component
    {
        /// <summary>
        /// Room for 100 entries from the start keeps footfalls from enlarging the list while the
        /// garbage test counts bytes.
        /// </summary>
        public readonly List<string> Heard = new(100);
        public Action? AtStep;

        /// <summary>
        /// Clips name this method and DoSound as text in their events, so renaming either breaks
        /// the link without a compile error.
        /// </summary>
        void DoStepSound()
        {
            Heard.Add("step");
            AtStep?.Invoke();
        }

        void DoSound(string name) => Heard.Add(name);
    }

    Animator Animate(string states, params string[] bones)
    {
        // The bones start at (9, 9), so one that no clip moves can be told by its place.
        foreach (string bone in bones) new SceneObject(bone, figure.Transform).Transform.LocalPosition = new(9, 9);
        Animator animator = figure.Add<Animator>();
        animator.States = Resources.Load<AnimatorStates>(states);
        Assert.NotNull(animator.States);
        return animator;
    }

    static AnimatorStates Made(string states, params (string Name, string Text)[] clips) =>
        new(Parse(states), [.. clips.Select(static c => new AnimationClip(c.Name, Parse(c.Text)))]);

    static ContentNode Parse(string json) => ContentNode.Parse("test", Encoding.UTF8.GetBytes(json));

    /// <summary>
    /// Whole frames only, so the time may run over: 0.1 seconds at 1/64 make 7 frames, or 0.109.
    /// The small margin keeps rounding in the sum from adding a frame too many.
    /// </summary>
    static void Run(float seconds, float frame = 1 / 64f)
    {
        for (float t = 0; t < seconds - 0.001f; t += frame) Loop.RunFrame(frame);
    }

    Transform Bone(string name) => figure.Transform.Find(name)!;

    [Fact]
    public void A_body_goes_through_the_states_that_its_parameters_open()
    {
        Animator body = Animate("body", "0", "9");
        // Values stay set from one call to the next, so each step names only what changes.
        void Expect(string state, float seconds, params (string, float)[] values)
        {
            foreach ((string name, float value) in values) body.SetFloat(name, value);
            Run(seconds);
            Assert.Equal(state, body.State);
        }

        Expect("idle", 0.1f, ("grounded", 1));
        Expect("move", 0.1f, ("speed", 5));
        Expect("rise", 0.1f, ("grounded", 0), ("air", 7));
        Expect("fall", 0.3f, ("air", -8));
        Expect("land", 0.1f, ("speed", 0), ("grounded", 1));
        // Landing goes on although nothing holds the body in the air any more; only the next 0.2
        // seconds bring it to idle.
        Expect("land", 0.1f, ("air", 0));
        Expect("idle", 0.2f);
        body.Play("PlayerKickNormal");
        // A state that was played outright is not cut short by the speed, which takes effect only
        // after it ends.
        Expect("PlayerKickNormal", 0.35f, ("speed", 5));
        Expect("move", 0.1f);
        // An unknown name must leave the present state running.
        body.Play("no such state");
        Expect("move", 0.1f);
    }

    [Fact]
    public void Arms_return_to_the_idle_pose_of_their_weapon()
    {
        Animator arms = Animate("arms", "gun");
        arms.Play("PistolIdle");
        Run(0.5f);
        arms.Play("PistolReload");
        // At double speed 0.65 seconds play about 1.3 seconds of the clip. The reload must still
        // run then, and be over 0.1 seconds later.
        arms.Speed = 2;
        Run(0.65f);
        Assert.Equal("PistolReload", arms.State);
        Run(0.1f);
        Assert.Equal("PistolIdle", arms.State);
        Assert.Equal(["pistolReload1", "pistolReload2", "pistolReload3"], calls.Heard);
    }

    [Theory]
    [InlineData(1 / 240f)]
    [InlineData(1 / 60f)]
    [InlineData(0.1f)]
    public void Every_footfall_is_heard_once_however_long_the_frames(float frame)
    {
        Animator body = Animate("body");
        body.SetBool("grounded", true);
        body.SetFloat("speed", 7);
        // A run covers 2.8 units with two steps: 7 units a second make 5 steps.
        Run(4.05f, frame);
        // 4.05 seconds at 5 steps a second make 20.25, so 20 whole steps; one fewer is accepted as
        // well.
        Assert.InRange(calls.Heard.Count, 19, 20);
    }

    [Fact]
    public void Nothing_more_is_called_once_a_call_led_to_another_state()
    {
        Animator animator = Animate("body");
        // There are no states here, so Play finds a and b by the names of their clips.
        animator.States = Made("""{ "states": {} }""",
            ("a", """{ "length": 1, "events": [[0, "DoStepSound"], [0, "DoSound", "too late"]], "bones": {} }"""),
            ("b", """{ "length": 1, "events": [[0, "DoSound", "b"]], "bones": {} }"""));
        // This changes the clip in the midst of the events of a. Both events lie at 0, and the
        // second must be dropped although its time has come.
        calls.AtStep = () => animator.Play("b");
        animator.Play("a");
        Run(0.2f);
        Assert.Equal(["step", "b"], calls.Heard);
    }

    [Fact]
    public void Planted_feet_hold_the_ground_at_every_speed()
    {
        Animator body = Animate("body", "11", "14");
        body.SetBool("grounded", true);
        foreach (float speed in new[] { 2.8f, 4, 5.5f, 7, -2.1f, -4 })
        {
            body.SetFloat("speed", speed);
            // Gives the gait time to settle at the new speed before anything is measured.
            Run(0.3f);
            // The lower foot carries the body and must go back as fast as the body goes on.
            float slid = 0, way = 0;
            for (int i = 0; i < 200; i++)
            {
                // Taken before the frame, so that the same foot can be compared with itself
                // afterwards.
                Vector2 near = Bone("11").LocalPosition, far = Bone("14").LocalPosition;
                Loop.RunFrame(1 / 200f);
                Transform foot = near.Y < far.Y ? Bone("11") : Bone("14");
                Vector2 before = near.Y < far.Y ? near : far;
                // A foot above this height is in the air and may move as it likes.
                if (foot.LocalPosition.Y > -0.84f) continue;
                // A planted foot adds nothing: at speed 4 the body goes 0.02 a frame, and the foot
                // goes back by 0.02.
                slid += foot.LocalPosition.X - before.X + speed / 200;
                way += speed / 200;
            }
            // The slip may reach 15 percent of the way. If no foot was ever planted both sums are
            // 0, and the test fails too.
            Assert.True(MathF.Abs(slid) < 0.15f * MathF.Abs(way), $"at {speed} the feet slide {slid} on a way of {way}");
        }
    }

    [Fact]
    public void A_fade_leaves_from_the_present_pose_by_the_short_way()
    {
        Animator animator = Animate("body", "bone", "unused");
        // The fade lasts 0.5 seconds and leads from 350 to 10 degrees. Halfway, the short way
        // passes 0, where the long one would pass 180.
        animator.States = Made("""{ "ways": [["on", "b", 0.5]], "states": { "a": { "clips": ["a"] }, "b": { "clips": ["b"] } } }""",
            ("a", """{ "length": 1, "bones": { "bone": [[0, 1, 0, 350]] } }"""),
            ("b", """{ "length": 1, "bones": { "bone": [[0, 2, 0, 10]] } }"""));
        animator.Play("a");
        // Puts the pose on the bones at once, without a frame passing.
        animator.Evaluate();
        Assert.Equal(new(1, 0), Bone("bone").LocalPosition);
        animator.SetBool("on", true);
        Run(0.25f);
        Assert.Equal(1.5f, Bone("bone").LocalPosition.X, 0.01f);
        Assert.Equal(0, Angles.Wrap180(Bone("bone").LocalAngle), 0.5f);
        // No clip names this bone, so the fade must not touch it either.
        Assert.Equal(new(9, 9), Bone("unused").LocalPosition);

        // Whatever others did to the bones is gone in the next frame.
        Run(0.5f);
        Bone("bone").LocalAngle += 40;
        Run(1 / 64f);
        Assert.Equal(10, Bone("bone").LocalAngle, 0.01f);
    }

    [Fact]
    public void A_moving_figure_makes_no_garbage()
    {
        Animator body = Animate("body", "0", "1", "8", "9", "10", "11", "12", "13", "14");
        body.SetBool("grounded", true);
        body.SetFloat("speed", 5);
        // Lets everything that is allocated once be allocated before the count begins.
        Run(1);
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 200; i++)
        {
            // The animators are advanced directly, so that the rest of the loop is not measured;
            // the frame number therefore has to be moved on by hand.
            Time.FrameNumber++;
            Animator.AdvanceAll();
        }
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    [Fact]
    public void A_fault_in_an_animation_is_told_with_its_line_and_the_rest_plays()
    {
        using ContentFixture content = new();
        // Only this clip is sound. The next has a key with three numbers instead of four, and the
        // last lacks a colon on its third line.
        content.Write("animations/crab/walk.json", """{ "length": 1, "bones": { "0": [[0, 1, 0, 0]] } }""");
        content.Write("animations/crab/run.json", """{ "length": 1, "bones": { "0": [[0, 1, 0, 0], [0.5, 1, 0]] } }""");
        content.Write("animations/crab/sit.json", "{\n  \"length\": 1,\n  \"bones\" {}\n}");
        content.Write("animations/crab.json", """
            {
              "ways": [["wet", "swim", 0], ["tired >", "walk", 0], ["", "walk", 0]],
              "states": {
                "walk": { "clips": ["walk", "run"], "untill": ["end"] },
                "rest": { "clips": ["sit"] }
              }
            }
            """);
        Animator crab = new SceneObject("crab").Add<Animator>();
        crab.States = Resources.Load<AnimatorStates>("crab");
        crab.Evaluate();
        Assert.Equal("walk", crab.State);
        // The order counts: faults of the clips come before those of the file that uses them. The
        // second report follows from the first, as the refused key at 0.5 is counted as one at 0.
        Assert.Equal([
            "animations/crab/run.json:1: ClipFile.Bones[0][1] cannot be this list",
            "animations/crab/run.json: The keys at 0 and 0 are not in order.",
            "animations/crab/sit.json:3: '{' is invalid after a property name. Expected a ':'.",
            "animations/crab.json:4: StateEntry has no field 'untill'",
            "animations/crab.json:4: there is no clip 'run'",
            "animations/crab.json:5: there is no clip 'sit'",
            "animations/crab.json:2: there is no state 'swim'",
            "animations/crab.json:2: 'tired >' is no condition",
        ], content.Reports);
    }
}
