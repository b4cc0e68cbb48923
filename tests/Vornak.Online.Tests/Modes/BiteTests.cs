/*
 * Checks eating of fallen players, which takes a request and an answer: the eater's side sends a
 * DuneEatPacket naming victim and limb, and the victim's side answers with the same packet, its
 * Result set to Done or Refused. Two tests play the eater's side as host, once with the local
 * player and once with a creature, and the answers are fed in by hand. The other two play the
 * victim as a guest and check what he answers. Told takes the next such packet that the local side
 * has sent.
 */
using Vornak.Body;
using Vornak.Creatures;
using Vornak.Engine.Input;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Levels;
using Vornak.Net;
using Vornak.Online;
using Vornak.Tests.Players;

namespace Vornak.Tests.Modes;

public sealed class BiteTests : MirrorGame
{
    public BiteTests() => parts = [new DuneEatReplication()];

    DuneEatPacket Told()
    {
        PacketReader fields = others.Expect(PacketType.DuneEat).Fields;
        return DuneEatPacket.Read(ref fields);
    }

    [Fact]
    public void An_angler_heals_once_for_each_limb_that_the_fallen_player_lost()
    {
        Settings.SetText("charPrefab", "Enemies/AnglerEnemy");
        rules.Pvp = true;
        Begin();
        Join(Mirrored, "Enemies/AnglerEnemy");
        Mirror();
        // The other player's state is copied from the own one, but with stamina below zero and
        // without control, which makes him count as fallen.
        others.Tell(Mirrored, new LocalPlayerReplication().SerializeState(Own, 0) with { Stamina = -5, ControlState = (byte)RagdollState.NoControl });
        Own.health = 20;
        // Without regeneration a jump in health can only be owed to a bite.
        Own.healthRegen = 0;
        ScriptedInput.Hold(Key.S);
        DuneEatPacket first = Bite();
        Assert.Equal((Mirrored, 0ul), (first.Victim, first.NpcId));
        Run(1);
        // Asking alone heals nothing; health stays near 20 until the victim answers.
        Assert.InRange(Own.health, 19, 25);
        // Nobody else can say so.
        others.Tell(77, first with { Result = BiteResult.Done });
        others.Tell(Mirrored, first with { Result = BiteResult.Done });
        others.Tell(Mirrored, first with { Result = BiteResult.Done });
        Run(0.1f);
        // One limb is worth about 35, from 20 to about 55. Had the repeated answer or the one from
        // peer 77 counted too, health would be near 90.
        Assert.InRange(Own.health, 54, 60);
        DuneEatPacket second = Bite();
        others.Tell(Mirrored, second with { Result = BiteResult.Refused });
        Run(0.1f);
        // The refused bite adds nothing; another 35 would leave this range.
        Assert.InRange(Own.health, 54, 64);
        ScriptedInput.Release(Key.S);

        DuneEatPacket Bite()
        {
            // The key is held all along, and 1.2 seconds are enough for the next request to go
            // out.
            Run(1.2f);
            return Told();
        }
    }

    /// <summary>
    /// Only the first case meets every condition: an angler eats, the victim lies, pvp is on and
    /// both are close. Each of the others breaks exactly one and must be refused.
    /// </summary>
    [Theory]
    [InlineData("Enemies/AnglerEnemy", true, true, 0, true)]
    [InlineData("Enemies/BaseEnemy", true, true, 0, false)]
    [InlineData("Enemies/AnglerEnemy", false, true, 0, false)]
    [InlineData("Enemies/AnglerEnemy", true, false, 0, false)]
    [InlineData("Enemies/AnglerEnemy", true, true, 5, false)]
    public void The_fallen_decide_who_has_eaten_of_them(string eater, bool lies, bool pvp, float away, bool isEaten)
    {
        BeginAsGuest();
        others.Tell(Host, new SettingsPacket { PvpEnabled = pvp });
        others.Send(Host, new IdentityPacket("Ann", eater));
        Mirror(Host);
        Own.Transform.Position += new System.Numerics.Vector2(away, 0);
        if (lies)
        {
            Own.stamina = -8;
            Own.KnockDown(5);
            Own.EnterNoControl();
        }
        // Losing this limb doesn't kill, so the player can be examined afterwards.
        int limb = Own.limbs.FindIndex(static limb => limb.Get<DismemberManager>() is { lethal: false });
        DuneEatPacket bite = new(1, 0, MultiplayerSession.LocalPeerId, (short)limb);
        // The second request is for the same limb, which is gone by then if the first was granted,
        // so it is refused in any case.
        for (int i = 0; i < 2; i++)
        {
            others.Tell(Host, bite with { Request = (uint)i });
            Run(0.04f);
            Assert.Equal(bite with { Request = (uint)i, Result = isEaten && i == 0 ? BiteResult.Done : BiteResult.Refused }, Told());
        }
        Assert.Equal(isEaten, Own.limbs[limb].dismembered);
        // The loss is put down to the eater, so a death that follows can be credited to him.
        if (isEaten) Assert.Equal(Host, DamageRecord.Of(Own).SourcePeerId);
    }

    [Fact]
    public void The_hosts_creatures_eat_players_too_without_pvp()
    {
        LevelPart creature = new(new(1, 1.1f), 0, "Enemies/AnglerEnemy") { id = 1, activId = 1, team = "badguys" };
        Begin(creature);
        Join(Mirrored);
        Mirror();
        others.Tell(Mirrored, new LocalPlayerReplication().SerializeState(Own, 0) with { Stamina = -5, ControlState = (byte)RagdollState.NoControl });
        AnglerScript angler = Find.All<AnglerScript>(includeInactive: true).Single();
        BodyScript eater = angler.Get<BodyScript>()!;
        eater.Transform.Root.Owner.Active = true;
        // With its brain off, the creature neither walks away nor stands up by its own choice.
        eater.Brain!.Active = false;
        (eater.isCrouching, eater.health) = (true, 30);
        // The own player moves away so that the fallen one is the only prey within reach.
        Own.Transform.Position += new System.Numerics.Vector2(10, 0);
        // 60 frames of 0.02 seconds make 1.2 seconds, as long as a player's bite is given above.
        // The creature is put back beside its prey in each frame.
        for (int i = 0; i < 60; i++)
        {
            // Whoever stands in it would be pushed away.
            eater.Transform.Position = Puppet!.Transform.Position + new System.Numerics.Vector2(0.7f, 0);
            eater.rb.Velocity = default;
            Run(0.02f);
        }
        DuneEatPacket bite = Told();
        Assert.Equal(Mirrored, bite.Victim);
        others.Tell(Mirrored, bite with { Result = BiteResult.Done });
        Run(0.04f);
        // From 30 the creature gains at least 20, and only after the answer has come.
        Assert.InRange(eater.health, 50, 65);
    }

    [Fact]
    public void A_guest_knows_the_hosts_creature_that_eats_of_him()
    {
        BeginAsGuest(new LevelPart(new(1, 1.1f), 0, "Enemies/AnglerEnemy") { id = 1, activId = 1, team = "badguys" });
        others.Tell(Host, new SettingsPacket());
        // The host's own body is no angler and would be refused, as the cases above show, so Done
        // can't be owed to it.
        others.Send(Host, new IdentityPacket("Ann", "Enemies/BaseEnemy"));
        Mirror(Host);
        Own.stamina = -8;
        Own.EnterNoControl();
        others.Tell(Host, new DuneEatPacket(1, 0, MultiplayerSession.LocalPeerId, BodyScript.NearThigh));
        Run(0.04f);
        Assert.Equal(BiteResult.Done, Told().Result);
    }
}
