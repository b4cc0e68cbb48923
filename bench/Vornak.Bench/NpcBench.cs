/*
 * Times the two ends of NPC replication in one process, with the same NPCs. The first pass plays
 * the host: it describes the bodies every second frame, keeps the records and adds up their
 * compressed size. The second pass plays the client: it reads those stored records back at the
 * same frame numbers and applies them to proxies, so it can't run before the first. Both times
 * include the whole engine frame, not just the replication.
 */
using Vornak.Body;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Net;
using Vornak.Online;

namespace Vornak.Bench;

/// <summary>
/// A frame in which many NPCs fight: on the host, who makes them live and tells of them, and on a client, who shows what the host has told.
/// In processor time, whatever else the machine does.
/// </summary>
public static class NpcBench
{
    const int Npcs = 40, Frames = 600, FramesBetweenSnapshots = 2;

    public static void Run()
    {
        SceneLoader.PlayLevel(new Level
        {
            parts =
            [
                new(new(0, -1), 0, "Building/WhiteTile") { size = new(2000, 2) }, new(new(0, 0.9f), 0, "Building/PlayerSpawn") { id = 1 },
                .. Enumerable.Range(0, Npcs).Select(static i => new LevelPart(new(i - Npcs / 2, 1.1f), 0, "Enemies/BaseEnemy") { id = 1, activId = 1, team = i % 2 == 0 ? "badguys" : "others" })
            ]
        }.Write());
        while (SceneLoader.main!.isLoading) Loop.RunFrame(0.02f);
        for (int i = 0; i < 60; i++) Loop.RunFrame(1 / 60f);
        // Keeps the player alive through the fighting of both passes.
        NetworkAvatarManager.LocalBody!.health = float.MaxValue;
        // Ids count from 1, so id - 1 is the index into states and proxies below.
        HostNpc[] npcs = [.. Find.All<BodyScript>().Where(static body => !body.isPlayer).Select(static (body, i) => new HostNpc((ulong)i + 1, body))];
        // Holds one entry for each snapshot frame, even if no NPC had anything to tell: entry 5
        // belongs to frame 10, which is how the client finds it.
        List<byte[][]> told = [];
        long bytes = 0;
        double host = Measure(frame =>
        {
            foreach (HostNpc npc in npcs)
                foreach (LimbScript limb in npc.Body.limbs) limb.FollowPose();
            if (frame % FramesBetweenSnapshots != 0) return;
            List<byte[]> records = [];
            // An NPC whose Describe returns false adds no record. ToArray keeps the bytes as they
            // are in this frame for the client's pass.
            foreach (HostNpc npc in npcs)
                if (npc.Describe(frame % 60 == 0, [])) records.Add(npc.Record.ToArray());
            told.Add([.. records]);
            foreach (byte[][] piece in records.Chunk(3)) bytes += NpcReplication.CompressSnapshot([.. piece.SelectMany(static r => r)]).Length;
        });

        NpcState[] states = [.. npcs.Select(static npc => new NpcState(npc.Id))];
        NpcProxy[] proxies = [.. npcs.Select(static npc => new NpcProxy(npc.Body))];
        double client = Measure(frame =>
        {
            if (frame % FramesBetweenSnapshots == 0)
                foreach (byte[] record in told[frame / FramesBetweenSnapshots])
                {
                    PacketReader reader = new(record);
                    // The id leads the record and picks the state; Read then goes on from there,
                    // since the reader is handed over by reference.
                    NpcState state = states[reader.ReadUInt64() - 1];
                    state.Read(ref reader);
                    state.Sequence = frame;
                    proxies[state.Id - 1].Apply(state);
                }
            foreach (NpcProxy proxy in proxies) proxy.Show();
        });
        Table.Line($"{Npcs} fighting NPCs in the host's frame", $"{host:0.0} ms", "10 ms");
        Table.Line($"{Npcs} fighting NPCs in a client's frame", $"{client:0.0} ms", "8 ms");
        // 600 frames stand for 10 seconds, and the shift by 10 comes last: 1,024,000 bytes give
        // 102,400 a second, shown as 100 KB/s.
        Table.Line($"{Npcs} fighting NPCs on the line to a client", $"{bytes * 60 / Frames >> 10} KB/s", "");
    }

    /// <summary>
    /// CPU time covers all threads of the process, so work done in parallel adds up and the result
    /// can exceed the time that passed.
    /// </summary>
    static double Measure(Action<int> share)
    {
        TimeSpan before = Environment.CpuUsage.TotalTime;
        for (int i = 0; i < Frames; i++)
        {
            Loop.RunFrame(1 / 60f);
            share(i);
        }
        return (Environment.CpuUsage.TotalTime - before).TotalMilliseconds / Frames;
    }
}
