/*
 * Lets a mirrored player send two pickup wishes for one lying shotgun before the game runs on. The
 * first wish takes it and the second must come back to its sender unchanged, which lets him
 * restore what he gave up. What then lies there must match the first wish.
 */
using System.Numerics;
using Vornak.Engine;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.Levels;
using Vornak.Net;
using Vornak.Online;
using Vornak.Tests.Players;
using Vornak.Weapons;

namespace Vornak.Tests.World;

public sealed class DroppedWeaponTests : MirrorGame
{
    static ulong Hash(string weapon) => WeaponPresetProvider.NameHash(Resources.Load<WeaponPreset>(weapon));

    /// <summary>Both saw it, and their wishes come together. The first one leaves his own weapon for it, or nothing.</summary>
    [Theory]
    [InlineData("Garand")]
    [InlineData(null)]
    public void Who_comes_second_gets_back_what_he_had(string? left)
    {
        Begin(new LevelPart(new(1, 0.3f), 0, "Building/Weapon") { team = "Shotgun", id = 0 });
        Run(1);
        Join(Mirrored);
        Mirror();
        DroppedWeapon lying = Find.All<DroppedWeapon>().Single();
        WorldInteractionPacket wish = new(InteractionType.WeaponPickup, WorldReplication.Instance!.bodies.FindBody(lying.Get<RigidBody>())!.WireId)
        {
            WeaponSlot = lying.stats!.slot, PreviousWeaponId = left == null ? 0 : Hash(left), SeenWeaponId = Hash("Shotgun"), Position = Puppet!.Transform.Position
        };
        // Differs from the first wish only in ammo, so the comparison below can tell which of the
        // two was returned.
        WorldInteractionPacket late = wish with { PreviousAmmo = 1 };

        others.Send(Mirrored, wish);
        others.Send(Mirrored, late);
        Thread.Sleep(50);
        Run(0.1f);
        (ushort target, PacketReader fields) = others.Expect(PacketType.WorldInteraction);
        Assert.Equal((Mirrored, late), (target, WorldInteractionPacket.Read(ref fields)));
        // With nothing left behind, the pickup may be gone or merely without stats; both count as
        // null.
        Assert.Equal(left, lying == null ? null : lying.stats?.name);
    }
}
