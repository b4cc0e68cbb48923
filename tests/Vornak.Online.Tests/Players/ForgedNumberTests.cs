using System.Numerics;
using Vornak.Levels;
using Vornak.Net;
using Vornak.Online;
using Vornak.Player;

namespace Vornak.Tests.Players;

/// <summary>Numbers that a changed game may send: finite, but far beyond all sense.</summary>
public sealed class ForgedNumberTests : MirrorGame
{
    [Theory]
    [InlineData(3e38f)]
    [InlineData(9e6f)]
    public void Huge_numbers_leave_bodies_and_camera_somewhere(float huge)
    {
        Begin(new LevelPart(new(8, 1), 0, "Building/Crate"), new LevelPart(new(8.2f, 4), 0, "Building/Crate"));
        Join(Mirrored);
        Mirror();
        LobbySettings settings = new() { Pvp = true, GrabOnlyUnconscious = false };
        MultiplayerSession.UpdateHostSettings(settings, settings.Parse(8));
        WorldBody crate = WorldReplication.Instance!.bodies.All.First(static b => b.Crate != null);
        Vector2 far = new(huge);
        Tell(new WorldInputPacket([new(crate.WireId, crate.Body.Position, huge, far, huge)], 1));
        for (int i = 0; i < 2; i++) Tell(new PlayerGrabPacket(true, GrabbedPart.Limb, 3, far, far));
        Tell(new PlayerWoundPacket(PacketType.PvpDamage, true, Mirrored, new(-1, default, Vector2.UnitX, "", "", false, false, 1, true, false, far)));

        void Tell<TPacket>(TPacket packet) where TPacket : IGamePacket
        {
            others.Send(Mirrored, packet);
            Thread.Sleep(50);
            Run(1);
            Assert.All(WorldReplication.Instance!.bodies.All.Where(static b => b.Body != null), static b => AssertSane(b.Body.Position));
            AssertSane(Own.Transform.Position);
            AssertSane(CameraFollow.cam!.Transform.Position);
        }
    }

    static void AssertSane(Vector2 place) => Assert.True(MathF.Abs(place.X) < 1e6f && MathF.Abs(place.Y) < 1e6f, $"{place}");
}
