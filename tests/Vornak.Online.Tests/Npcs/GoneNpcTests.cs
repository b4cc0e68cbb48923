/*
 * Checks that enemies who are gone leave neither memory nor bodies behind, on the host and on a
 * guest. The host test removes enemies and asks weak references whether they were collected. The
 * guest tests use Tell, which builds a real enemy, records it as a host would, removes it and
 * sends the record as a snapshot; the bodies then in the scene show what the guest made of it.
 */
using System.Runtime.CompilerServices;
using Vornak.Body;
using Vornak.Engine.Scenes;
using Vornak.Levels;
using Vornak.Net;
using Vornak.Online;
using Vornak.Tests.Players;

namespace Vornak.Tests.Npcs;

/// <summary>Spawners replace the dead for hours.</summary>
public sealed class GoneNpcTests : MirrorGame
{
    [Fact]
    public void Nothing_is_left_of_enemies_who_are_gone()
    {
        Begin();
        Join(Mirrored);
        Mirror();
        // The enemies are made in a separate method so that no local variable here keeps one
        // alive.
        WeakReference[] gone = [.. Enumerable.Range(0, 5).Select(static i => MakeAndRemove(10 + 5 * i))];
        Run(1);
        // The second collection takes what was only waiting for its finalizer during the first.
        GC.Collect();
        GC.WaitForPendingFinalizers();
        GC.Collect();
        // Lists that are used again may still hold the last one.
        Assert.InRange(gone.Count(static enemy => enemy.IsAlive), 0, 1);
    }

    [Fact]
    public void A_guest_takes_away_whom_the_host_no_longer_speaks_of()
    {
        BeginAsGuest();
        int before = Bodies;
        Tell(77, "Enemies/BaseEnemy");
        Assert.Equal(before + 1, Bodies);
        // The host says nothing more of 77, and after 62 seconds of silence the body must be gone.
        Run(62);
        Assert.Equal(before, Bodies);
    }

    /// <summary>The host speaks of those in the level only when somebody is near them.</summary>
    [Fact]
    public void Whom_the_host_has_made_takes_no_body_of_the_levels_own()
    {
        BeginAsGuest(new LevelPart(new(12, 1.1f), 0, "Enemies/BaseEnemy") { id = 1, activId = 1, team = "badguys" });
        Run(0.1f);
        ulong ofLevel = NpcReplication.GetNpcId(Enemies.Single());
        // 77 is told first, while the level's enemy is still unclaimed. Had it taken that body,
        // the level's own id would find it occupied; two active enemies show that each got its
        // own.
        Tell(77, "Enemies/BaseEnemy Hostile");
        Tell(ofLevel, "Enemies/BaseEnemy Hostile");
        Assert.Equal(2, Enemies.Count(static enemy => enemy.Owner.IsActive));
    }

    /// <summary>He was alone in the same level before, and joins the host from there.</summary>
    [Fact]
    public void Whom_a_guest_has_killed_before_is_whole_when_he_lives_at_the_hosts()
    {
        isAloneBefore = true;
        BeginAsGuest(new LevelPart(new(12, 1.1f), 0, "Enemies/BaseEnemy") { id = 1, activId = 1, team = "badguys" });
        Run(0.1f);
        BodyScript dead = Enemies.Single();
        Tell(NpcReplication.GetNpcId(dead), "Enemies/BaseEnemy Hostile");
        // The killed body stays inactive, and the host's living enemy gets another one with all
        // its limbs.
        Assert.False(dead.Owner.IsActive);
        BodyScript living = Enemies.Single(static enemy => enemy.Owner.IsActive);
        Assert.True(living.isAlive);
        Assert.DoesNotContain(living.limbs, static limb => limb.dismembered);
    }

    /// <summary>
    /// Must be set before BeginAsGuest, because Enter reads it while the level is entered.
    /// </summary>
    bool isAloneBefore;

    private protected override void Enter(LevelPart[] things)
    {
        base.Enter(things);
        if (!isAloneBefore) return;
        BodyScript enemy = Enemies.Single();
        enemy.Transform.Root.Owner.Active = true;
        Run(0.1f);
        // The limbs get their damage before the death, and the run afterwards lets the body come
        // apart. The guest thus brings a dismembered enemy along when he joins.
        foreach (DismemberManager place in enemy.GetAllInChildren<DismemberManager>(includeInactive: true)) place.currentDamage = 9999;
        enemy.Death();
        Run(0.1f);
    }

    /// <summary>
    /// Includes inactive bodies, so tests must check IsActive to tell who is really there.
    /// </summary>
    static IEnumerable<BodyScript> Enemies => Find.All<BodyScript>(includeInactive: true).Where(static body => !body.isPlayer);

    /// <summary>The host has such an enemy.</summary>
    void Tell(ulong id, string template)
    {
        BodyScript model = Make(10, template);
        // Not one of the host's.
        model.Transform.Root.Owner.Active = true;
        HostNpc npc = new(id, model);
        // Describe fills the Record that is copied into the frame below, so it has to succeed
        // first.
        Assert.True(npc.Describe(fully: true, []));
        PacketWriter frame = new(1000);
        frame.WriteBoolean(true);
        frame.WriteInt32(1);
        frame.WriteInt32(1);
        frame.WriteUInt16(1);
        frame.WriteBytes(npc.Record);
        // The model goes before the snapshot is sent; otherwise it would be counted among the
        // guest's bodies.
        model.Transform.Root.Owner.Remove();
        Run(0.1f);
        others.Tell(Host, new NpcSnapshotPacket(1, 0, 1, frame.length, frame.ToArray()));
        Run(0.1f);
    }

    static int Bodies => Find.All<BodyScript>(includeInactive: true).Length;

    static BodyScript Make(float x, string of = "Enemies/BaseEnemy")
    {
        BodyScript enemy = Template.Named(of).Create(new System.Numerics.Vector2(x, 1.1f)).GetInChildren<BodyScript>(includeInactive: true)!;
        enemy.Transform.Root.Owner.Active = true;
        Run(0.5f);
        return enemy;
    }

    /// <summary>
    /// Inlining would move the enemy reference into the caller's frame, where it could survive the
    /// collection.
    /// </summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    static WeakReference MakeAndRemove(float x)
    {
        BodyScript enemy = Make(x);
        enemy.Transform.Root.Owner.Remove();
        Run(0.1f);
        return new(enemy);
    }
}
