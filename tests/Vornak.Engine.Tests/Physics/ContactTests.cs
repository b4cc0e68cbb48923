using System.Numerics;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Tests.Physics;

public class ContactTests : PhysicsTest
{
    sealed class Listener : Component
    {
        public readonly List<Contact> Began = [];
        public readonly List<string> News = [];
        public int Lasted, Stayed;
        public Action? OnContact;

        protected internal override void ContactBegan(in Contact contact)
        {
            Began.Add(contact);
            OnContact?.Invoke();
        }

        protected internal override void ContactLasts(in Contact contact) => Lasted++;
        protected internal override void TriggerEntered(Collider other) => News.Add("entered " + other.Owner.Name);
        protected internal override void TriggerStays(Collider other) => Stayed++;
        protected internal override void TriggerLeft(Collider other) => News.Add("left " + other.Owner.Name);
    }

    [Fact]
    public void A_landing_is_told_once_to_both_with_the_speed_before_the_impact()
    {
        // The ground consists of many pieces but is one collider.
        PolygonCollider ground = new SceneObject("ground") { Layer = Layers.Ground }.Add<PolygonCollider>();
        ground.Points = [new(-9, -2), new(9, -2), new(9, 0.5f), new(3, 0.5f), new(3, 0), new(1, 0), new(0, -0.1f), new(-1, 0), new(-3, 0), new(-3, 0.5f), new(-9, 0.5f)];
        Listener below = ground.Owner.Add<Listener>();
        RigidBody crate = Crate(new(0, 3), 2.4f);
        // The collider sits on an object of its own; it and the body's object hear of the contact, switched off or not.
        SceneObject shell = new("shell", crate.Transform) { Layer = Layers.Ground };
        shell.Add<BoxCollider>().Size = new(2.4f);
        crate.Get<BoxCollider>()!.Active = false;
        Listener onBody = crate.Owner.Add<Listener>(), onShell = shell.Add<Listener>();
        onBody.Active = false;
        crate.Velocity = new(0, -10);
        Step(100);

        foreach (Listener listener in (Listener[])[onBody, onShell])
        {
            Contact contact = Assert.Single(listener.Began);
            Assert.Same(ground, contact.Other);
            Assert.InRange(contact.Velocity.Y, 12, 15);
            Near(new(0, 1), contact.Normal);
        }
        Contact seenByGround = Assert.Single(below.Began);
        Assert.InRange(seenByGround.Velocity.Y, -15, -12);
        Near(new(0, -1), seenByGround.Normal);

        // Asleep it still touches.
        Assert.False(crate.IsAwake);
        Assert.True(ground.IsTouching);
        int lasted = below.Lasted;
        Step(10);
        Assert.Equal(lasted + 10, below.Lasted);
    }

    [Fact]
    public void A_zone_hears_who_enters_stays_and_leaves_also_when_they_sleep_or_are_switched_off()
    {
        Listener zone = Zone(new(0, 1), new(4, 2)).Owner.Add<Listener>();
        Ground(new(0, -0.5f), new(20, 1));
        RigidBody sleeper = Crate(new(-1, 0.5f)), hidden = Crate(new(1, 0.5f)), passing = Crate(new(0, 5));
        (sleeper.Owner.Name, hidden.Owner.Name, passing.Owner.Name) = ("sleeper", "hidden", "passing");
        passing.Get<BoxCollider>()!.Active = false;
        Step(100);
        Assert.False(sleeper.IsAwake);
        zone.Stayed = 0;
        Step(10);
        Assert.Equal(20, zone.Stayed);
        hidden.Get<BoxCollider>()!.Active = false;
        Step(2);
        sleeper.Transform.Position = new(8, 0.5f);
        Step(2);
        Assert.Equal(["entered sleeper", "entered hidden", "left hidden", "left sleeper"], zone.News);
    }

    [Fact]
    public void A_zone_neither_slows_nor_turns_what_flies_through()
    {
        Listener zone = Zone(new(5, 0), new(2, 6)).Owner.Add<Listener>();
        RigidBody free = Crate(new(0, 20), size: 0.2f), slow = Crate(new(0, 1), size: 0.2f), bullet = Crate(new(0, -1), size: 0.2f);
        bullet.IsBullet = true;
        foreach (RigidBody thing in (RigidBody[])[free, slow, bullet]) (thing.GravityScale, thing.Velocity) = (0, new(45, 0));
        Step(20);
        Assert.Equal(free.Position.X, slow.Position.X, 0.001f);
        Assert.Equal(free.Position.X, bullet.Position.X, 0.001f);
        Assert.Equal((-1f, 0f), (bullet.Position.Y, bullet.Rotation));
        Assert.Equal(["entered crate", "entered crate", "left crate", "left crate"], zone.News);
    }

    [Fact]
    public void A_box_that_changes_all_the_time_keeps_its_contacts_and_crouches_without_a_jolt()
    {
        Ground(new(0, -0.5f), new(20, 1));
        RigidBody figure = Figure(new(0, 1));
        Listener listener = figure.Owner.Add<Listener>();
        BoxCollider box = figure.Get<BoxCollider>()!;
        Step(50);
        for (int i = 0; i < 50; i++)
        {
            box.Size = new(0.4f + i % 2 * 0.1f, 1.7f);
            Step();
        }
        Assert.Single(listener.Began);
        for (int i = 0; i < 250; i++)
        {
            float crouch = 0.5f - MathF.Cos(i * 0.05f) / 2;
            (box.Size, box.Offset) = (new(0.4f, 1.7f - 0.4f * crouch), new(0, 0.2f * crouch));
            Step();
            Assert.Equal(0.9f - 0.4f * crouch, figure.Position.Y, 0.03f);
        }
        Assert.All(listener.Began.Skip(1), static contact => Assert.InRange(contact.Velocity.Y, 0, 3));
    }

    [Fact]
    public void Listeners_may_remove_switch_and_make_things()
    {
        Ground(new(0, -0.5f), new(20, 1));
        List<RigidBody> crates = [.. Enumerable.Range(0, 8).Select(static i => Crate(new(i * 1.1f - 4, 1)))];
        for (int i = 0; i < crates.Count; i++)
        {
            RigidBody crate = crates[i], next = crates[(i + 1) % crates.Count];
            crate.Owner.Add<Listener>().OnContact = (i % 4) switch
            {
                0 => () => next.Owner.RemoveNow(),
                1 => () => crate.Owner.RemoveNow(),
                2 => () => crate.Simulated = false,
                _ => () => Crate(crate.Position + new Vector2(0, 2)).Velocity = new(0, 3),
            };
        }
        Step(100);
        Assert.Equal([2, 6], crates.Select(static (c, i) => (c, i)).Where(static p => p.c is { IsRemoved: false, Simulated: false }).Select(static p => p.i));
        Assert.True(Find.All<RigidBody>().Length > 4);
    }

    [Fact]
    public void An_ignored_pair_passes_until_it_is_taken_back()
    {
        BoxCollider ground = Ground(new(0, -0.5f), new(20, 1));
        RigidBody crate = Crate(new(0, 0.5f));
        Collider box = crate.Get<BoxCollider>()!;
        Step(30);
        PhysicsWorld.IgnorePair(box, ground);
        crate.WakeUp();
        crate.Simulated = false;
        crate.Simulated = true;
        Assert.True(PhysicsWorld.IsPairIgnored(ground, box));
        Assert.Same(ground, PhysicsWorld.OverlapPoint(new(0, -0.5f), Layers.All));
        Step(10);
        Assert.True(crate.Position.Y < 0.4f);
        crate.Position = new(0, 0.6f);
        PhysicsWorld.IgnorePair(ground, box, false);
        Step(50);
        Assert.Equal(0.5f, crate.Position.Y, 0.01f);
    }

    /// <summary>Whoever has a reason of his own to ignore a pair is not undone by the end of a moment.</summary>
    [Theory]
    [InlineData(false, 0.5f)]
    [InlineData(true, -1)]
    public void Two_pass_through_each_other_for_a_moment(bool isIgnoredAnyway, float resting)
    {
        BoxCollider ground = Ground(new(0, -0.5f), new(20, 1));
        RigidBody crate = Crate(new(0, 0.5f));
        Collider box = crate.Get<BoxCollider>()!;
        Step(30);
        if (isIgnoredAnyway) PhysicsWorld.IgnorePair(box, ground);
        PhysicsWorld.LetPass(box, [ground], seconds: 0.5f);
        // A shorter moment does not end the longer one.
        PhysicsWorld.LetPass(ground, [box], seconds: 0.02f);
        crate.WakeUp();
        Step(10);
        Assert.True(crate.Position.Y < 0.4f);
        Step(20);
        (crate.Position, crate.Velocity) = (new(0, 0.6f), default);
        Step(50);
        if (isIgnoredAnyway) Assert.True(crate.Position.Y < resting);
        else Assert.Equal(resting, crate.Position.Y, 0.01f);
    }

    [Fact]
    public void A_changed_layer_counts_at_once()
    {
        Ground(new(0, -0.5f), new(20, 1));
        RigidBody crate = Crate(new(0, 0.5f));
        Step(30);
        crate.Owner.Layer = Layers.EntityStand;
        crate.WakeUp();
        Step(10);
        Assert.True(crate.Position.Y < 0.4f);
    }
}
