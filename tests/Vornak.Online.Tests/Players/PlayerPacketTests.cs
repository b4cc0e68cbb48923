/*
 * Checks the byte layout of packets about damage, shots and movement, above all where one reader
 * must accept several lengths. Written gives the body of a packet without its type, and the tests
 * cut, join or replace those bytes before they read them. A missing end is allowed only at certain
 * places and then yields default values; elsewhere it is refused with InvalidDataException.
 */
using System.Numerics;
using Vornak.Net;
using Vornak.Online;

namespace Vornak.Tests.Players;

public sealed class PlayerPacketTests
{
    static byte[] Written(INetworkPacket packet)
    {
        // 16 is only the starting size: the grab packet below is 20 bytes long and passes through
        // here too.
        PacketWriter writer = new(16);
        packet.Write(ref writer);
        return writer.ToArray();
    }

    static readonly PlayerWound wound = new(3, new(0.5f, -1), Vector2.UnitX, "Guns/Garand", "Wounds/2", true, false, 20.5f, true, false, new(7, 8));

    [Fact]
    public void Damage_is_read_from_all_who_send_it()
    {
        PlayerDamagePacket hit = new(12.5f, true, true, 4, "Ann", "Pistol");
        Assert.Equal(hit, Read(Written(hit)));
        // The short form is five bytes, a float and a flag. The reader fills in the rest, and a
        // sixth byte of 0 changes nothing.
        Assert.Equal(new(12.5f, true, false, 0, "", ""), Read(Written(new PvpDamagePacket(12.5f, true))));
        Assert.Equal(new(12.5f, true, false, 0, "", ""), Read([.. Written(new PvpDamagePacket(12.5f, true)), 0]));

        byte[] hole = Written(new PlayerWoundPacket(PacketType.PvpDamage, true, 4, wound));
        Assert.Equal(new(0, false, true, 4, "", "", wound), Read(hole));
        // What a wound says about lost health does not count.
        Assert.Equal(new(0, false, true, 4, "", "", wound), Read([.. Written(new PvpDamagePacket(9999, true)), .. hole[5..]]));
        // The impulse (7, 8) comes last, so the final four bytes are its second coordinate.
        Assert.Equal("Invalid hit impulse.", Refusal([.. hole[..^4], .. BitConverter.GetBytes(float.NaN)]));
        // Four bytes of damage, one flag, then the effect, for which 2 is not known.
        Assert.Equal("Unknown player damage effect.", Refusal([0, 0, 0, 0, 0, 2]));
        Assert.Equal("Truncated packet.", Refusal(hole[..^1]));

        static PlayerDamagePacket Read(byte[] bytes)
        {
            PacketReader reader = new(bytes);
            return PlayerDamagePacket.Read(ref reader);
        }
        static string Refusal(byte[] bytes) => Assert.Throws<InvalidDataException>(() => Read(bytes)).Message;
    }

    [Fact]
    public void Shots_of_older_players_and_of_many_pellets_are_read()
    {
        // 300 directions are more than a packet carries; 255 arrive, and the lamp behind them must
        // still be found.
        ShotVisualPacket shot = new(new(1, 2), Vector2.UnitX, Vector2.UnitY, "Shotgun", true, [2, 5], 77, new Vector2[300], ["Lamp"]);
        ShotVisualPacket read = Read(Written(shot));
        Assert.Equal((shot.Origin, shot.Up, "Shotgun", true, 77), (read.Origin, read.Up, read.WeaponSprite, read.IsNpcShot, read.SpreadSeed));
        Assert.Equal([2, 5], read.TargetPeerIds);
        Assert.Equal(255, read.ExactDirections.Length);
        Assert.Equal(["Lamp"], read.DestroyedLampIds);
        // Three vectors take 24 bytes, and the name takes 8: one for its length and seven letters.
        // Ending right there is allowed, and all later fields get defaults.
        ShotVisualPacket old = Read(Written(shot)[..(24 + 8)]);
        Assert.Equal(("Shotgun", false, 0, 0), (old.WeaponSprite, old.IsNpcShot, old.SpreadSeed, old.TargetPeerIds.Length));
        Assert.Throws<InvalidDataException>(() => Read(Written(shot with { Direction = new(float.PositiveInfinity, 0) })));

        static ShotVisualPacket Read(byte[] bytes)
        {
            PacketReader reader = new(bytes);
            return ShotVisualPacket.Read(ref reader);
        }
    }

    [Fact]
    public void What_moves_a_player_has_its_length()
    {
        Assert.Equal([0], Written(default(PlayerGrabPacket)));
        Assert.Equal(20, Written(new PlayerGrabPacket(true, GrabbedPart.Tail, 1, default, default)).Length);
        Assert.Empty(Written(default(VehicleEjectPacket)));
        byte[] impact = Written(new VehicleImpactPacket(7, Vector2.One, true, Vector2.One));
        // The first 13 bytes are complete without the last vector, which then reads as zero. With
        // 14 bytes that vector has begun but is cut off, and this is refused.
        PacketReader shorter = new(impact[..13]);
        Assert.Equal(new(7, Vector2.One, true, default), VehicleImpactPacket.Read(ref shorter));
        Assert.Throws<InvalidDataException>(() =>
        {
            PacketReader cut = new(impact[..14]);
            VehicleImpactPacket.Read(ref cut);
        });
        Assert.Throws<InvalidDataException>(() =>
        {
            // More than there can be on all bodies together.
            PacketReader holes = new(Written(new BulletHolesPacket(0, new BulletHole[1000])));
            BulletHolesPacket.Read(ref holes);
        });
        // 1 is told as 64, which leaves room for louder values in one byte; the ends hold at 0 and
        // 255.
        Assert.Equal((64, 255, 0), (PlayerSoundPacket.Share(1), PlayerSoundPacket.Share(5), PlayerSoundPacket.Share(-1)));
    }
}
