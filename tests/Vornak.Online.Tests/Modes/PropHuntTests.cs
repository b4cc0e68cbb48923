using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.Levels;
using Vornak.Net;
using Vornak.Online;
using Vornak.Tests.Players;

namespace Vornak.Tests.Modes;

public sealed class PropHuntTests : MirrorGame
{
    static ushort Me => MultiplayerSession.LocalPeerId;

    uint told;

    /// <summary>As a guest, who hides as that or seeks.</summary>
    void BeginRound(string? thing, PropHuntPhase phase, params LevelPart[] level)
    {
        parts = [new PropHuntSystem()];
        BeginAsGuest(level);
        others.Tell(Host, new SettingsPacket { PropHunt = true, PvpEnabled = true });
        others.Send(Host, new IdentityPacket("Ann", "Enemies/BaseEnemy"));
        Mirror(Host);
        Tell(phase, thing == null ? (Host, "Crate") : (Me, thing));
    }

    void Tell(PropHuntPhase phase, (ushort, string) prop)
    {
        others.Tell(Host, new PropHuntPacket(MultiplayerSession.CurrentSceneEpoch, ++told, PropHuntAction.State, 0, phase, 100, [prop], [Me, Host], [prop.Item1 == Me ? Host : Me]));
        Run(0.1f);
    }

    [Fact]
    public void A_hunter_hits_what_he_sees_and_pays_for_things_that_are_nobody()
    {
        BeginRound(null, PropHuntPhase.Hunting, new LevelPart(new(9, 0.5f), 0, "Building/Crate"));
        Assert.Equal(("Heavy revolver", 6), (Own.weapon.stats.name, Own.weapon.ammo));
        BodyScript prop = NetworkAvatarManager.RemoteBodyForPeer(Host)!;
        Transform thing = prop.Get<PropHuntDisguise>()!.Thing!;
        float health = Own.health;
        Own.rb.Position = new(4, Own.rb.Position.Y);

        Shoot(thing.Position + new Vector2(0, 0.5f));
        Assert.Equal((PropHuntAction.Hit, Host), Asked());
        // Above it there is only the body that nobody sees.
        Shoot(prop.headTransform.Position);
        Shoot(new(9, 0.5f));
        Assert.Equal((PropHuntAction.Miss, 0), Asked());

        others.Tell(Host, new PropHuntPacket(PropHuntAction.Penalty, Me));
        Run(1);
        Assert.Equal(0.95f * health, Own.health, 0.01f);
        others.Tell(Host, new PropHuntPacket(PropHuntAction.Reward, Me));
        Run(1);
        Assert.Equal(health, Own.health, 0.01f);
    }

    (PropHuntAction, ushort) Asked()
    {
        PacketReader fields = others.Expect(PacketType.PropHunt).Fields;
        PropHuntPacket packet = PropHuntPacket.Read(ref fields);
        return (packet.Action, packet.Player);
    }

    static void Shoot(Vector2 target)
    {
        for (int i = 0; i < 50; i++)
        {
            ScriptedInput.Point(Camera.Main!.WorldToScreen(target));
            Run(0.02f);
        }
        Own.weapon.Shoot();
        Run(0.5f);
    }

    static PropHuntDisguise Disguise => Own.Get<PropHuntDisguise>()!;

    [Fact]
    public void Who_hides_is_seen_as_a_thing_that_falls_like_others_until_he_moves_again()
    {
        BeginRound("WheelPallet", PropHuntPhase.Hiding, new LevelPart(new(6, 1), 0, "Building/WhiteTile") { size = new(2, 2) });
        Assert.DoesNotContain(Own.Transform.Root.Owner.GetAllInChildren<SpriteRenderer>(), static seen => !seen.IsHidden);
        // On the edge of a wall, and let go of.
        Own.rb.Position = new(7.1f, 3);
        Run(0.4f);
        Assert.False(Disguise.IsLoose);
        Run(2);
        Assert.True(Disguise.IsLoose);
        Transform thing = Disguise.Thing!;
        Assert.InRange(thing.Position.Y, -0.1f, 1.8f);
        Assert.Equal(thing.Position, LocalPlayerReplication.Serialize(0, Own).DisguisePose!.Value.Position);

        ScriptedInput.Hold(Key.D);
        Run(0.5f);
        ScriptedInput.Release(Key.D);
        Assert.False(Disguise.IsLoose);
        Assert.Equal(0, thing.Angle);
        Assert.InRange(Own.Transform.Position.Y, 0.6f, 1.1f);

        // Without the mode he is himself.
        MultiplayerSession.Shutdown();
        Run(0.1f);
        Assert.DoesNotContain(Own.Transform.Root.Owner.GetAllInChildren<SpriteRenderer>(), static seen => seen.IsHidden);
        Assert.Empty(Find.All<PropHuntHitbox>());
    }
}
