using System.Numerics;
using Vornak.Body;
using Vornak.Creatures;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Physics;
using Vornak.Engine.Platform;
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

    [Fact]
    public void A_web_harms_by_word_of_whoever_spat_it_and_slows_where_its_victim_plays()
    {
        const string weaver = "Enemies/VelvetEnemy";
        Settings.SetText("charPrefab", weaver);
        BeginAsGuest();
        others.Tell(Host, new SettingsPacket { PvpEnabled = true });
        others.Send(Host, new IdentityPacket("Ann", weaver));
        Mirror(Host);
        Own.Transform.Position += new Vector2(4, 0);
        Run(0.5f);
        BodyScript other = NetworkAvatarManager.RemoteBodyForPeer(Host)!;
        Own.Get<VelvetScript>()!.Throw(Own.headTransform.Position - new Vector2(1, 0.3f), 180);
        Run(0.5f);
        (ushort victim, PacketReader fields) = others.Expect(PacketType.PvpDamage);
        Assert.Equal((Host, 3), (victim, PlayerDamagePacket.Read(ref fields).Amount));

        (float health, Vector2 mouth) = (Own.health, other.headTransform.Position - new Vector2(0, 0.3f));
        others.Tell(Host, new VelvetWebPacket(mouth, Vector2.UnitX));
        Run(0.5f);
        Assert.Equal(health, Own.health);
        Assert.InRange(Own.temporarySlowdown, 1, 2);
    }

    [Fact]
    public void Who_comes_down_on_another_player_hurts_him()
    {
        BeginAsGuest();
        others.Tell(Host, new SettingsPacket { PvpEnabled = true });
        others.Send(Host, new IdentityPacket("Ann", "Enemies/BaseEnemy"));
        Mirror(Host);
        Own.Transform.Position = NetworkAvatarManager.RemoteBodyForPeer(Host)!.Transform.Position + new Vector2(0, 5);
        Run(1);
        PacketReader fields = others.Expect(PacketType.PvpDamage).Fields;
        Assert.Equal(20, PlayerDamagePacket.Read(ref fields).Amount);
    }
}
