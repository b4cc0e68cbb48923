using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Input;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.Levels;
using Vornak.Net;
using Vornak.Online;
using Vornak.World;

namespace Vornak.Tests.Players;

/// <summary>Two karts: the own player sits in the first, and the one who mirrors him in the second, on the host's device.</summary>
public sealed class DriverTests : MirrorGame
{
    VehicleBase[] karts = [];

    /// <param name="rest">Seconds until anybody gets in.</param>
    void TakeSeats(float rest = 1)
    {
        Begin(new(new(0, 0.5f), 0, "Building/GoKart"), new(new(30, 0.5f), 0, "Building/GoKart"),
            new(new(41, 3), 0, "Building/WhiteTile") { size = new(2, 6) });
        Run(rest);
        karts = [.. Find.All<VehicleBase>().OrderBy(static kart => kart.mainPart.Transform.Position.X)];
        Own.TryEnterVehicle();
        Run(2);
        Assert.Equal(karts[0], Own.curVehicle);
        Join(Mirrored);
        Tell(EntityState.Idle);
        Until(static () => Puppet != null);
    }

    void Tell(EntityState way, bool brakes = false, int kart = 1) => others.Send(Mirrored, LocalPlayerReplication.Serialize(++sequence, Own) with
    {
        VehicleId = WorldReplication.Instance!.VehicleWireId(karts[kart]), EntityState = (byte)way, Brakes = brakes
    });

    [Fact]
    public void He_sits_as_on_his_own_device_and_drives_with_his_keys()
    {
        // Long enough for the karts to fall asleep.
        TakeSeats(rest: 6);
        others.Send(Mirrored, new LocalPlayerReplication().SerializeState(Own, 0));
        Until(static () => NetworkAvatarManager.ReplicaForBody(Puppet) is { receivedPlayerState: true });
        Run(0.3f);
        Vector2 between = karts[1].seatPos.Position - karts[0].seatPos.Position;
        AssertAlike(LookOf(Own).ToDictionary(static l => l.Key, l => l.Value with { Position = l.Value.Position + between }), LookOf(Puppet!));

        float before = karts[1].seatPos.Position.X;
        for (int i = 0; i < 100; i++)
        {
            Tell(EntityState.MoveRight);
            Thread.Sleep(1);
            Run(0.02f);
            Assert.InRange(Vector2.Distance(Puppet!.Transform.Position, karts[1].seatPos.Position), 0, 0.02f);
        }
        // Whoever drives up from behind touches him as gently as the kart.
        Assert.Equal(karts[1].mainPart.rb.Velocity, Puppet!.rb.Velocity);
        Assert.InRange(karts[1].seatPos.Position.X - before, 3, 20);

        // Back, where there is room. Nobody who rolls stands so soon.
        Tell(EntityState.MoveLeft);
        Until(static () => Puppet!.CurrentState == EntityState.MoveLeft);
        Run(1.5f);
        Assert.InRange(karts[1].mainPart.rb.Velocity.X, -40, -5);
        Tell(EntityState.Idle, brakes: true);
        Until(static () => Puppet!.CurrentState == EntityState.Idle);
        Run(2);
        Assert.InRange(karts[1].mainPart.rb.Velocity.Length(), 0, 0.5f);

        // Without him nobody drives, whatever keys he held.
        Tell(EntityState.MoveRight);
        Until(static () => Puppet!.CurrentState == EntityState.MoveRight);
        MultiplayerSession.KickPeer(Mirrored, "");
        Run(1);
        Assert.InRange(karts[1].mainPart.rb.Velocity.Length(), 0, 0.1f);
    }

    /// <summary>The tail hangs lower the longer he stood, and the kart comes to it first.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(6)]
    public void He_hits_who_stands_in_his_way_and_flies_out_at_the_wall(float rest)
    {
        const ushort pedestrian = 3;
        TakeSeats(rest);
        Join(pedestrian);
        others.Send(pedestrian, LocalPlayerReplication.Serialize(1, Own) with { InVehicle = false, VehicleId = 0, Body = new(34, 0.9f, 0) });
        Until(static () => NetworkAvatarManager.RemoteBodyForPeer(pedestrian) != null);
        foreach (VehiclePart part in karts[1].parts) part.rb.Velocity = new(45, 0);
        Run(1);
        (ushort target, PacketReader fields) = others.Expect(PacketType.VehicleImpact);
        VehicleImpactPacket impact = VehicleImpactPacket.Read(ref fields);
        Assert.Equal(pedestrian, target);
        Assert.InRange(impact.Velocity.X, 10, 46);
        Assert.Equal(Mirrored, others.Expect(PacketType.VehicleEject).Target);
        Assert.Null(karts[1].occupant);
    }

    /// <summary>It takes him along, so a push of his would never end.</summary>
    [Fact]
    public void A_kart_stays_where_it_is_when_somebody_jumps_onto_it()
    {
        TakeSeats();
        Vector2 standing = new(-0.6f, 0.9f);
        VehiclePart chassis = karts[0].mainPart;
        float before = chassis.Transform.Position.X;
        for (int i = 0; i < 150; i++)
        {
            // On his own device it stands where the host had it last.
            Vector2 place = chassis.Transform.Position + standing;
            others.Send(Mirrored, LocalPlayerReplication.Serialize(++sequence, Own) with
            {
                InVehicle = false, VehicleId = 0, Body = new(place.X, place.Y, 0), Grounded = true,
                MechanismId = WorldReplication.Instance!.VehicleWireId(karts[0]), MechanismOffsetX = standing.X, MechanismOffsetY = standing.Y
            });
            Thread.Sleep(1);
            Run(0.02f);
        }
        Assert.InRange(chassis.Transform.Position.X - before, -0.5f, 0.5f);
    }

    [Fact]
    public void Who_bumps_into_another_driver_races_on()
    {
        TakeSeats();
        Puppet!.rb.Velocity = new(20, 0);
        VehiclePart nose = karts[0].mainPart;
        VehicleContactCall bump = new() { Part = nose, Contact = new(nose.col, Puppet.coll, new(-10, 0), nose.Transform.Position, -Vector2.UnitX) };
        VehicleHooks.ContactBegan.Run(ref bump, static (ref _) => { });
        Assert.Equal(27, nose.rb.Velocity.X, 0.01f);
    }

    [Fact]
    public void Who_is_run_over_dies_of_it_at_once()
    {
        BeginAsGuest();
        float health = Own.health;
        others.Tell(Host, new VehicleImpactPacket(10, Own.Transform.Position, true, Vector2.UnitX));
        Run(0.04f);
        Assert.Equal((true, health - 25), (Own.isAlive, MathF.Round(Own.health)));
        others.Tell(Host, new VehicleImpactPacket(100, Own.Transform.Position, true, Vector2.UnitX));
        Run(0.02f);
        Assert.False(Own.isAlive);
    }

    [Theory]
    [InlineData(0, 0, 2.1f)]
    [InlineData(1, 3, 10)]
    public void Whoever_comes_second_into_a_seat_only_steps_off(int othersKart, float least, float most)
    {
        TakeSeats();
        float seat = Own.Transform.Position.Y, highest = 0;
        Tell(EntityState.Idle, kart: othersKart);
        Thread.Sleep(50);
        Run(0.1f);
        MultiplayerSession.Enqueue(Mirrored, default(VehicleEjectPacket));
        for (int i = 0; i < 50; i++)
        {
            Run(0.02f);
            highest = MathF.Max(highest, Own.Transform.Position.Y - seat);
        }
        Assert.Null(Own.curVehicle);
        Assert.InRange(highest, least, most);
    }

    /// <summary>In a kart that the host drives.</summary>
    VehicleBase RideAsGuest(params LevelPart[] things)
    {
        BeginAsGuest([new(new(0, 0.5f), 0, "Building/GoKart"), .. things]);
        Run(1);
        VehicleBase kart = Find.All<VehicleBase>().Single();
        TellKart(default);
        Run(0.5f);
        Own.TryEnterVehicle();
        Run(0.5f);
        Assert.Equal((kart, BodyType.Kinematic), (Own.curVehicle, kart.mainPart.rb.Type));
        return kart;
    }

    void TellKart(Vector2 way) => others.Tell(Host, new WorldSnapshotPacket(1, ++sequence, [.. WorldReplication.Instance!.bodies.All.Select(known => new WorldBodySnapshot()
    {
        Id = known.WireId, Position = known.Body.Position + way, Rotation = known.Body.Rotation, GravityScale = 1, Simulated = true, IsVehiclePart = true,
        VehiclePartHealth = 300, VehicleHealth = 500, VehicleJointAttached = known.Holder != null
    })], 1));

    /// <summary>The crash shows a moment after the host has told of it.</summary>
    [Fact]
    public void Who_gets_out_before_the_crash_is_not_thrown()
    {
        RideAsGuest();
        others.Tell(Host, new VehicleEjectPacket());
        Run(0.04f);
        Own.ExitVehicle();
        for (int i = 0; i < 20; i++)
        {
            Run(0.02f);
            Assert.Equal(RagdollState.FullControl, Own.controlState);
        }
    }

    [Fact]
    public void Who_drives_out_of_the_level_as_a_guest_dies()
    {
        RideAsGuest(new LevelPart(new(30, 0), 0, "Building/Triggers/DeathZone") { size = new(20, 20) });
        for (int i = 0; i < 100 && Own.Transform.Position.X < 30; i++)
        {
            TellKart(new(0.5f, 0));
            Thread.Sleep(1);
            Run(0.02f);
        }
        Assert.InRange(Own.Transform.Position.X, 21, 40);
        Assert.False(Own.isAlive);
    }

    [Fact]
    public void Who_sits_in_a_kart_when_the_lobby_ends_drives_on()
    {
        VehicleBase kart = RideAsGuest();
        MultiplayerSession.Shutdown();
        float before = kart.mainPart.Transform.Position.X;
        ScriptedInput.Hold(Key.D);
        Run(2);
        Assert.InRange(kart.mainPart.Transform.Position.X - before, 3, 60);
        Assert.InRange(Vector2.Distance(Own.Transform.Position, kart.seatPos.Position), 0, 0.3f);
        ScriptedInput.Release(Key.D);
        ScriptedInput.Hold(Key.S);
        Run(3);
        Own.TryEnterVehicle();
        Run(2);
        Assert.True(Own is { inVehicle: false, controlState: RagdollState.FullControl });
    }
}
