/*
 * Plays a host with a small level and lets guests, for whom the inherited `others` speaks, send
 * him packets. A test begins the level, joins guests if it needs them, tells their packets and
 * runs the game for a while before it looks at the outcome. That outcome is read from the bodies
 * in the host's scene or from the snapshots that he sends back.
 */
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.Levels;
using Vornak.Net;
using Vornak.Online;
using Vornak.Tests.Players;
using Vornak.World;

namespace Vornak.Tests.World;

/// <summary>What a host lets his guests do to the things of his level.</summary>
public sealed class HostWorldTests : MirrorGame
{
    [Fact]
    public void One_guest_at_a_time_moves_a_thing()
    {
        const ushort first = 2, second = 4;
        Begin(new LevelPart(new(10, 0.7f), 0, "Building/MetalCrate"));
        foreach (ushort guest in (ushort[])[first, second]) Join(guest);
        Run(1);
        RigidBody crate = Find.All<CrateScript>().Single().rb;
        ulong id = WorldReplication.Instance!.bodies.FindBody(crate)!.WireId;
        int sequence = 0;
        bool Moves(ushort guest, float place)
        {
            // Both guests draw on one counter, so a packet's number is above those of the packets
            // before it. The crate's own height is sent back, so that only x is asked for.
            others.Tell(guest, new WorldInputPacket([new(id, new(place, crate.Position.Y), 0, default, 0)], ++sequence));
            Run(0.02f);
            return MathF.Abs(crate.Position.X - place) < 0.01f;
        }

        // The array is filled from left to right: the first guest takes the crate, the second asks
        // in vain for 11, and the first still has it for 11.5.
        Assert.Equal([true, false, true], [Moves(first, 10.5f), Moves(second, 11), Moves(first, 11.5f)]);
        // He has let go of it.
        Run(0.5f);
        Assert.True(Moves(second, 11));

        // He throws light things at such a speed, and nobody harder than anybody could.
        foreach ((float speed, float taken) in ((float, float)[])[(80, 80), (1e6f, 100)])
        {
            others.Tell(second, new WorldInputPacket([new(id, crate.Position, 0, new(0, speed), speed)], ++sequence));
            Run(0.02f);
            // A wish for 80 must give 78 to 80, one for 1e6 only 98 to 100.
            Assert.InRange(crate.Velocity.Y, taken - 2, taken);
        }
    }

    [Fact]
    public void What_rested_far_from_all_goes_on_when_the_host_comes_there_alone()
    {
        Begin(new LevelPart(new(100, 0.7f), 0, "Building/MetalCrate"));
        Join(Mirrored);
        Mirror();
        RigidBody crate = Find.All<CrateScript>().Single().rb;
        crate.Position = new(100, 20);
        crate.WakeUp();
        Run(0.5f);
        Assert.InRange(crate.Position.Y, 15, 20);
        others.Tell(Mirrored, DisconnectPacket.ClientClosed());
        Run(0.1f);
        // The host now stands five units beside the crate, which must come down to below 1 within
        // three seconds.
        NetworkAvatarManager.Teleport(Own, new(95, 1));
        Run(3);
        Assert.InRange(crate.Position.Y, 0, 1);
    }

    [Fact]
    public void Spawners_work_for_a_host_who_waits_for_company()
    {
        Begin(new LevelPart(new(5, 5), 0, "Building/CrateSpawner") { force = new(1, 0) });
        Run(0.1f);
        int before = Find.All<CrateScript>().Length;
        Run(3);
        Assert.True(Find.All<CrateScript>().Length > before);
    }

    /// <summary>All that has happened is much to tell.</summary>
    [Fact]
    public void Whoever_asks_two_hundred_times_what_has_happened_hears_it_once()
    {
        Begin(new LevelPart(new(10, 0.7f), 0, "Building/MetalCrate"));
        Join(Mirrored);
        // With the one that the first Ask sends, these make two hundred before the game runs on.
        for (int i = 0; i < 199; i++) others.Send(Mirrored, new WorldInteractionPacket(InteractionType.WorldHistoryRequest));
        // Had the two hundred brought several answers, the second Ask would find a left-over one,
        // numbered close to the first.
        int first = Ask(), second = Ask();
        // The next answer came when he asked again.
        Assert.InRange(second - first, 20, 1000);

        int Ask()
        {
            others.Tell(Mirrored, new WorldInteractionPacket(InteractionType.WorldHistoryRequest));
            Run(0.5f);
            while (true)
            {
                (ushort target, PacketReader fields) = others.Expect(PacketType.WorldSnapshot);
                if (target == Mirrored) return WorldSnapshotPacket.Read(ref fields).Sequence;
            }
        }
    }
}
