/*
 * Measures the cost of seven remote players as the difference between two runs of the same
 * scripted play, one without them and one with them. The local player's own state is encoded to
 * packets, and each remote player decodes and applies these, so no network is needed. Packets are
 * made before the clock starts; decoding, applying and the frame itself are timed.
 */
using System.Diagnostics;
using Vornak.Body;
using Vornak.Engine.Input;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Net;
using Vornak.Online;

namespace Vornak.Bench;

/// <summary>What seven other players add to a frame, from their packets to their puppets. They do what the own player does.</summary>
public static class PlayersBench
{
    const int Others = 7, Frames = 1200;

    /// <summary>Of a player at 60 frames a second.</summary>
    const int FramesBetweenSnapshots = 2, FramesBetweenStates = 6;

    public static void Run()
    {
        SceneLoader.PlayLevel(new Level
        {
            parts = [new(new(0, -1), 0, "Building/WhiteTile") { size = new(2000, 2) }, new(new(0, 0.9f), 0, "Building/PlayerSpawn") { id = 1 }]
        }.Write());
        while (SceneLoader.main!.isLoading) Loop.RunFrame(0.02f);
        for (int i = 0; i < 60; i++) Loop.RunFrame(1 / 60f);
        SceneObject plugin = new("Plugin");
        LocalPlayerReplication own = plugin.Add<LocalPlayerReplication>();
        // Runs before the remote components are added, so that nothing of them is in the base
        // value.
        double alone = Measure(own, []);
        NetworkAvatarReplication[] others = [.. Enumerable.Range(0, Others).Select(_ => plugin.Add<NetworkAvatarReplication>())];
        foreach (NetworkAvatarReplication other in others) other.identity = new("Ben", "Enemies/BaseEnemy");
        double together = Measure(own, others);
        Table.Line($"{Others} other players in a frame", $"{together - alone:0.00} ms", "2 ms");
    }

    /// <summary>The mean frame in milliseconds, without those in which the machine did something else. The player runs to and fro.</summary>
    static double Measure(LocalPlayerReplication own, NetworkAvatarReplication[] others)
    {
        List<double> times = new(Frames);
        for (int i = 0; i < Frames; i++)
        {
            // A cycle takes 240 frames: D is held from 0 to 99, nothing from 100, A from 120 to
            // 219, then nothing again. Equal times each way keep the player near the start.
            if (i % 120 == 0) ScriptedInput.Hold(i % 240 == 0 ? Key.D : Key.A);
            if (i % 120 == 100) ScriptedInput.Release(i % 240 == 100 ? Key.D : Key.A);
            BodyScript body = NetworkAvatarManager.LocalBody!;
            // Encoded in both runs and ahead of the timestamp, so the sender's work is not
            // counted.
            byte[] snapshot = PacketCodec.Encode(LocalPlayerReplication.Serialize(i, body)), state = PacketCodec.Encode(own.SerializeState(body, i / 60.0));
            long start = Stopwatch.GetTimestamp();
            foreach (NetworkAvatarReplication other in others)
            {
                // At 60 frames a second this makes 30 snapshots and 10 states a second. Each
                // remote player decodes for itself, as if every packet were its own.
                if (i % FramesBetweenSnapshots == 0) other.Apply(Read(snapshot, PlayerSnapshotPacket.Read));
                if (i % FramesBetweenStates == 0) other.Apply(Read(state, PlayerStatePacket.Read));
            }
            Loop.RunFrame(1 / 60f);
            times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
        // Sorting puts the slow frames last, and the mean is taken of the fastest 1,080 out of
        // 1,200.
        times.Sort();
        return times.Take(Frames * 9 / 10).Average();
    }

    /// <summary>
    /// Needed because Func can't take a parameter by reference, and the packets' Read methods move
    /// the reader on.
    /// </summary>
    delegate T Reading<T>(ref PacketReader reader);

    static T Read<T>(byte[] packet, Reading<T> read)
    {
        PacketCodec.TryDecode(packet, out PayloadPacket decoded);
        PacketReader reader = new(decoded.Payload);
        return read(ref reader);
    }
}
