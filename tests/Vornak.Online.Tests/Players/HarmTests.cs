using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.Net;
using Vornak.Online;
using Vornak.Weapons;

namespace Vornak.Tests.Players;

public sealed class HarmTests : MirrorGame
{
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_shot_hurts_another_player_on_his_own_device_if_it_may(bool pvp)
    {
        rules.Pvp = pvp;
        Begin();
        Join(Mirrored);
        Mirror();
        LimbScript head = Puppet!.limbs[BodyScript.Head];
        WeaponPreset gun = Resources.Load<WeaponPreset>("Weapons/Pistol")!;
        Own.Arm(gun);
        Own.Transform.Position += new Vector2(4, 0);
        for (int i = 0; i < 50; i++)
        {
            // Lower down the arm lies before the head.
            Bounds skull = head.Get<Collider>()!.Bounds;
            ScriptedInput.Point(Camera.Main!.WorldToScreen(skull.Centre with { Y = skull.Max.Y }));
            Run(0.02f);
        }
        (float health, float stamina) = (Puppet.health, Puppet.stamina);
        Own.weapon.Shoot();
        Assert.Equal((health, stamina), (Puppet.health, Puppet.stamina));
        PacketReader shot = others.Expect(PacketType.ShotVisual).Fields;
        Assert.Equal(pvp ? [Mirrored] : [], ShotVisualPacket.Read(ref shot).TargetPeerIds);
        if (!pvp) return;
        List<PlayerDamagePacket> told = [];
        for (int i = 0; i < 2; i++)
        {
            (ushort victim, PacketReader fields) = others.Expect(PacketType.PlayerDamage);
            Assert.Equal(Mirrored, victim);
            told.Add(PlayerDamagePacket.Read(ref fields));
        }
        (PlayerDamagePacket damage, PlayerDamagePacket wound) = told[0].Wound == null ? (told[0], told[1]) : (told[1], told[0]);
        Assert.True(damage.Critical);
        Assert.InRange(wound.Wound!.Value.BaseDamage, gun.damage - gun.damageRange - 4 * gun.falloff, gun.damage + gun.damageRange);
        Assert.Equal(wound.Wound.Value.BaseDamage * (1 + gun.critDamage), damage.Amount, 0.001f);
    }

    [Theory]
    [InlineData(-1)]
    [InlineData(1)]
    public void Whoever_is_shot_dead_falls_the_way_the_shot_went(float side)
    {
        rules.Pvp = true;
        Begin();
        Join(Mirrored);
        Run(1);
        float stood = Own.Transform.Position.X;
        others.Send(Mirrored, new PvpDamagePacket(500, false));
        PlayerWound wound = new(1, Vector2.Zero, new(side, 0), "Shotgun", "", false, false, 20, true, false, new(2.4f * side, 0));
        others.Send(Mirrored, new PlayerWoundPacket(PacketType.PvpDamage, true, Mirrored, wound));
        Until(static () => !Own.isAlive);
        Run(1);
        Assert.InRange(side * (Own.mainTorso.Position.X - stood), 0.45f, 2);
    }
}
