/*
 * Drives small scenes through Loop.RunFrame and compares what the components were told with the
 * expected sequence. Teller and its subclasses write to one static list, which Calls joins into a
 * string and empties, so an assertion sees only what has come since the last look. The constructor
 * clears that list, and a ContentFixture supplies an empty scene and collects warnings. Later
 * tests turn to failing callbacks, messages sent by method name, searches through the tree and
 * copies of living objects.
 */
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Tests.Scenes;

/// <summary>Which callbacks come, in which order, and what being switched off and removed does to them.</summary>
public sealed class CallbackTests : IDisposable
{
    static readonly List<string> calls = [];
    readonly ContentFixture content = new();

    public CallbackTests() => calls.Clear();
    public void Dispose() => content.Dispose();

    /// <summary>What was called since the last look.</summary>
    static string Calls()
    {
        string text = string.Join(" ", calls);
        calls.Clear();
        return text;
    }

    static string RunFrame(float seconds = 0.02f)
    {
        Loop.RunFrame(seconds);
        return Calls();
    }

    public class Teller : Component
    {
        public string name = "";
        public Action? whenStarted;

        protected void Tell(string what) => calls.Add(name.Length > 0 ? $"{name}.{what}" : what);

        protected internal override void Created() => Tell("created");
        protected internal override void Enabled() => Tell("enabled");
        protected internal override void Disabled() => Tell("disabled");
        protected internal override void Removed() => Tell("removed");
        protected internal override void Started() { Tell("started"); whenStarted?.Invoke(); }
        protected internal override void Step() => Tell("step");
        protected internal override void Frame() => Tell("frame");
        protected internal override void AfterFrame() => Tell("after");
    }

    /// <summary>
    /// Order ranks Step and Frame, StartOrder ranks Started. Early therefore steps first but starts
    /// last, Late does the reverse, and a plain Teller falls between them in both.
    /// </summary>
    [Order(-500), StartOrder(200)] public class Early : Teller;
    [Order(1000), StartOrder(1)] public class Late : Teller;

    public class Failing : Component
    {
        protected internal override void Created() => throw new InvalidOperationException("created");
        protected internal override void Enabled() => throw new InvalidOperationException("enabled");
        protected internal override void Frame() => throw new InvalidOperationException("frame");
    }

    static T New<T>(string name = "", SceneObject? on = null) where T : Teller, new()
    {
        // On an active object Add runs Created and Enabled before it returns, while name is still
        // empty, so those two are told without a prefix. On a sleeping object they come at waking,
        // when the name is set.
        T made = (on ?? new SceneObject(name)).Add<T>();
        made.name = name;
        return made;
    }

    [Fact]
    public void A_component_lives_through_its_callbacks_in_order()
    {
        Teller teller = New<Teller>();
        Assert.Equal("created enabled", Calls());
        Assert.Equal("started step frame after", RunFrame());
        Assert.Equal("step frame after", RunFrame());

        teller.Active = false;
        // Setting the same value again must not bring a second "disabled".
        teller.Active = false;
        Assert.Equal("disabled", Calls());
        Assert.Equal("", RunFrame());
        teller.Owner.Active = false;
        // The component is switched on while its owner is off, so "enabled" has to wait until the
        // owner is on too. Started does not come again.
        teller.Active = true;
        Assert.Equal("", Calls());
        teller.Owner.Active = true;
        Assert.Equal("enabled step frame after", Calls() + " " + RunFrame());

        // Removal waits for the end of the frame.
        teller.Remove();
        Assert.Equal("step frame after disabled removed", RunFrame());
        // The comparison with null is overloaded and treats a removed component as null, though
        // the reference still points to an object whose Owner can be read.
        Assert.True(teller == null && teller!.Owner != null);
        Assert.Equal("", RunFrame());

        // With time standing still Step is left out, but Started, Frame and AfterFrame still come.
        // The scale is static, so it is set back to 1 for other tests.
        Time.Scale = 0;
        New<Teller>();
        Calls();
        Assert.Equal("started frame after", RunFrame());
        Time.Scale = 1;
    }

    [Fact]
    public void Order_numbers_then_age_decide()
    {
        New<Late>("late");
        Teller first = New<Teller>("first");
        New<Teller>("second");
        New<Early>("early");
        // The third Teller is made in the middle of the starting round. It must still start in
        // that round, and before Early, whose start order is higher.
        first.whenStarted = () => New<Teller>("third").Transform.Parent = first.Transform;
        Calls();
        string[] frame = RunFrame().Split(' ');
        // Seven entries belong to starting: five starts, plus the nameless "created" and "enabled"
        // of the third. Five steps and five frames follow, so the slices are 0 to 7, 7 to 12 and
        // 12 to 17.
        Assert.Equal(["late.started", "first.started", "created", "enabled", "second.started", "third.started", "early.started"], frame[..7]);
        Assert.Equal(["early.step", "first.step", "second.step", "third.step", "late.step"], frame[7..12]);
        Assert.Equal(["early.frame", "first.frame", "second.frame", "third.frame", "late.frame"], frame[12..17]);

        // Younger ones find their place among those that run already.
        New<Early>("young");
        Calls();
        // Entry 0 is the start of "young", so the slice begins at 1. Early and young share an
        // order number, and the older goes first.
        Assert.Equal(["early.step", "young.step", "first.step"], RunFrame().Split(' ')[1..4]);
    }

    [Fact]
    public void Removed_things_are_missing_everywhere()
    {
        SceneObject parent = new("Parent") { Tag = "Lamp" }, child = new("Child", parent.Transform), timed = new("Timed"), stays = new("Stays");
        Teller below = New<Teller>("below", child), beside = New<Teller>("beside", stays), sleeping = New<Teller>("sleeping", timed);
        Dictionary<SceneObject, int> keys = new() { [child] = 1 };
        // At 0.02 a frame, the delay of 0.05 is not over after one frame but is after three
        // (0.06). Switching the object off in the next line must not stop the countdown.
        timed.Remove(0.05f);
        timed.Active = false;
        parent.RemoveNow();
        // Unlike RemoveNow, this takes effect at the end of the frame, so "beside" is still found
        // below until a frame has run.
        beside.Remove();
        Calls();

        Assert.True(parent == null && child == null && below == null && below!.Transform == null);
        // Removal must leave hash code and key equality alone, or dictionaries keyed by objects
        // would lose their entries.
        Assert.Equal(1, keys[child!]);
        Assert.Null(Find.WithTag("Lamp"));
        Assert.Equal([beside, sleeping], Find.All<Teller>(includeInactive: true));
        RunFrame();
        Assert.Null(stays.Get<Teller>());
        Assert.True(timed != null);
        RunFrame();
        RunFrame();
        Assert.True(timed == null && stays != null);
    }

    [Fact]
    public void A_failure_ends_only_the_callback_it_is_in()
    {
        // On an active object the exception from Created reaches the caller of Add. When a
        // sleeping object wakes, as below, it becomes a report instead and the neighbouring
        // component carries on.
        Assert.Throws<InvalidOperationException>(() => new SceneObject("o").Add<Failing>());
        SceneObject asleep = new("asleep") { Active = false };
        asleep.Add<Failing>();
        New<Teller>("other", asleep);
        content.Reports.Clear();
        asleep.Active = true;
        Assert.Equal("other.created other.enabled", Calls());
        Assert.Equal("other.started other.step other.frame other.after", RunFrame());
        // A report has the form "type: message", and the part after the colon tells which callback
        // failed. Frame is still called after Created and Enabled have thrown.
        Assert.Equal(["created", "enabled", "frame"], content.Reports.Select(r => r.Split(": ")[1]));
    }

    public class Hearing : Component
    {
        public readonly List<float> heard = [];
        /// <summary>
        /// Private on purpose of the test: Send must find it by name, also on HearingBetter, where
        /// it is a private method of the base class.
        /// </summary>
        void Damage(float amount) => heard.Add(amount);
        /// <summary>
        /// Shares its name with the method above but takes two arguments. A -1 in the list would
        /// show that Send had picked the wrong overload.
        /// </summary>
        protected void Damage(float amount, int second) => heard.Add(-1);
        internal void Activate(int id) => heard.Add(id * 100);
    }

    public class HearingBetter : Hearing;

    [Fact]
    public void Messages_reach_every_component_of_the_object()
    {
        SceneObject crate = new("Crate"), child = new("Child", crate.Transform);
        Hearing one = crate.Add<Hearing>(), two = crate.Add<HearingBetter>(), below = child.Add<Hearing>();
        // A switched-off component still hears messages, whereas a switched-off object, as further
        // down, passes none on.
        two.Active = false;
        crate.Send("Damage", 3f);
        crate.Send("Activate", 2);
        // A message that no component knows is ignored without an exception.
        crate.Send("Unknown", 1);
        crate.Active = false;
        crate.Send("Damage", 5f);
        Assert.Equal([3, 200], one.heard);
        Assert.Equal([3, 200], two.heard);
        Assert.Empty(below.heard);
    }

    [Fact]
    public void Searches_go_down_up_and_by_name()
    {
        SceneObject body = new("Body"), arm = new("Arm", body.Transform), hand = new("Hand", arm.Transform), leg = new("Leg", body.Transform);
        // Listed parent first and then depth first (body, arm, hand, leg), which is the order the
        // searches must return. Switching off arm hides hand along with it.
        Teller[] all = [New<Teller>("", body), New<Teller>("", arm), New<Teller>("", hand), New<Teller>("", leg)];
        arm.Active = false;
        Assert.Equal([all[0], all[3]], body.GetAllInChildren<Teller>());
        Assert.Equal(all, body.GetAllInChildren<Teller>(includeInactive: true));
        // The search upwards begins at the object itself and finds its component even though the
        // arm above is switched off.
        Assert.Equal(all[2], hand.GetInParents<Teller>());
        Assert.Equal([all[0], all[3]], Find.All<Teller>());
        new SceneObject("Hand");
        // The older Hand wins over the new one of the same name, although it is inactive through
        // its arm. The last path gives null because no Hand lies below Leg.
        Assert.Equal([hand, hand, null], [Find.Named("Hand"), Find.Named("Arm/Hand"), Find.Named("Leg/Hand")]);
    }

    [Fact]
    public void A_copy_of_a_living_object_stands_for_itself()
    {
        SceneObject body = new("Body"), hand = new("Hand", body.Transform), other = new("Other");
        TemplateTests.Creature creature = body.Add<TemplateTests.Creature>();
        creature.head = hand.Add<TemplateTests.Part>();
        // One reference points inside the tree to be copied and one outside it. The copy must turn
        // the first to its own hand and leave the second at the original.
        creature.parts = [creature.head, other.Add<TemplateTests.Part>()];
        creature.health = 7;
        hand.Transform.LocalPosition = new(2, 3);
        SceneObject copy = body.Copy(other.Transform);
        TemplateTests.Creature copied = copy.Get<TemplateTests.Creature>()!;
        Assert.Equal((7, copy.Transform.Child(0), new(2, 3)), (copied.health, copied.head!.Transform, copied.head.Transform.LocalPosition));
        Assert.Equal([copied.head, creature.parts[1]], copied.parts);
        Assert.Equal(2, Find.All<TemplateTests.Creature>().Length);

        // Here the copy goes below a part of its own source. It must hold the hand as it was
        // before, without children, or the copying would run into itself.
        copy = body.Copy(hand.Transform);
        Assert.Equal((1, 0), (copy.Transform.ChildCount, copy.Transform.Child(0).ChildCount));
    }
}
