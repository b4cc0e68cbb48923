using System.Runtime.CompilerServices;
using Vornak.Body;
using Vornak.Engine.Scenes;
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
        WeakReference[] gone = [.. Enumerable.Range(0, 5).Select(static i => MakeAndRemove(10 + 5 * i))];
        Run(1);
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
        BodyScript model = Make(10);
        // Not one of the host's.
        model.Transform.Root.Owner.Active = true;
        HostNpc npc = new(77, model);
        Assert.True(npc.Describe(fully: true, []));
        PacketWriter frame = new(1000);
        frame.WriteBoolean(true);
        frame.WriteInt32(1);
        frame.WriteInt32(1);
        frame.WriteUInt16(1);
        frame.WriteBytes(npc.Record);
        model.Transform.Root.Owner.Remove();
        Run(0.1f);
        int before = Bodies;
        others.Tell(Host, new NpcSnapshotPacket(1, 0, 1, frame.length, frame.ToArray()));
        Run(0.1f);
        Assert.Equal(before + 1, Bodies);
        Run(62);
        Assert.Equal(before, Bodies);
    }

    static int Bodies => Find.All<BodyScript>(includeInactive: true).Length;

    static BodyScript Make(float x)
    {
        BodyScript enemy = Template.Named("Enemies/BaseEnemy").Create(new System.Numerics.Vector2(x, 1.1f)).GetInChildren<BodyScript>(includeInactive: true)!;
        enemy.Transform.Root.Owner.Active = true;
        Run(0.5f);
        return enemy;
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    static WeakReference MakeAndRemove(float x)
    {
        BodyScript enemy = Make(x);
        enemy.Transform.Root.Owner.Remove();
        Run(0.1f);
        return new(enemy);
    }
}
