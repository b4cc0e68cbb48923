/*
 * Checks what the host does with reports from a guest: damage, kills and shots, and which bodies
 * count as its enemies. BeginWith starts a hosted level, joins one guest and returns the enemies
 * awake with their brains off, so that they change only through what a test does. Tests then send
 * packets in the guest's name through others, run the scene briefly, and read the enemies, the
 * damage records or the packets sent back.
 */
using Vornak.Body;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Net;
using Vornak.Npc;
using Vornak.Online;
using Vornak.Tests.Players;
using Vornak.World;

namespace Vornak.Tests.Npcs;

/// <summary>What guests do to the host's enemies.</summary>
public sealed class HostNpcTests : MirrorGame
{
    static LevelPart Enemy(float x) => new(new(x, 1.1f), 0, "Enemies/BaseEnemy") { id = 1, activId = 1, team = "badguys" };

    /// <summary>From left to right, awake but calm.</summary>
    BodyScript[] BeginWith(params LevelPart[] things)
    {
        Begin(things);
        Join(Mirrored);
        Mirror();
        // Tests pick enemies by index, so they are sorted by position instead of relying on the
        // order of the search.
        BodyScript[] enemies = [.. Find.All<BodyScript>(includeInactive: true).Where(static body => !body.isPlayer).OrderBy(static body => body.Transform.Position.X)];
        foreach (BodyScript enemy in enemies)
        {
            // Enemies may be asleep when far from players, so they are woken by hand.
            enemy.Transform.Root.Owner.Active = true;
            enemy.Brain!.Active = false;
        }
        Run(0.5f);
        return enemies;
    }

    /// <summary>
    /// Sends a blow as the guest; nothing changes until the next Run.
    /// </summary>
    void Hit(BodyScript enemy, float health, float stamina) =>
        others.Tell(Mirrored, new NpcDamagePacket(NpcReplication.GetNpcId(enemy), health, false, false, new(stamina, 0, false, -1, default, null)));

    [Fact]
    public void A_guests_blow_takes_what_he_says_and_the_kill_is_his_unless_a_saw_does_it()
    {
        const float blow = 20;
        BodyScript[] enemies = BeginWith(Enemy(8), Enemy(12), new(new(16, 1.1f), 0, "Building/Saw"));
        foreach (BodyScript enemy in enemies)
        {
            (float health, float stamina) = (enemy.health, enemy.stamina);
            Hit(enemy, blow, blow);
            Run(0.02f);
            // The tolerance of 1 leaves room for what else changes within the short run.
            Assert.Equal(health - blow, enemy.health, 1f);
            Assert.Equal(stamina - blow, enemy.stamina, 1f);
        }
        Hit(enemies[0], 1000, 0);
        Run(0.02f);
        Assert.Equal(Mirrored, others.Expect(PacketType.KillScreenEffect).Target);

        SawScript saw = Find.All<SawScript>().Single();
        // The guest's blow leaves 0.8 of one saw hit: if the saw does 10, 8 health remain. The
        // enemy is then put on the saw, whose first hit kills, and the record must name the saw
        // and source 0 although the guest did most of the damage.
        Hit(enemies[1], enemies[1].health - 0.8f * saw.damage, 0);
        enemies[1].Transform.Position = saw.Transform.Position;
        Run(0.1f);
        DamageRecord died = DamageRecord.Of(enemies[1]);
        Assert.Equal((false, PlayerDeathCause.Saw, 0), (enemies[1].isAlive, died.DeathCause, died.SourcePeerId));
    }

    /// <summary>
    /// Keeps the sender as the victim and the named killer, in the order heard.
    /// </summary>
    sealed class Scores : LobbyPart
    {
        public readonly List<(ushort Victim, ushort Killer)> Kills = [];

        protected internal override void PacketCame(ushort sender, IGamePacket packet)
        {
            if (packet is PlayerKillPacket kill) Kills.Add((sender, kill.KillerId));
        }
    }

    [Fact]
    public void Scores_hear_of_every_kill_alike()
    {
        Scores scores = new();
        // The parts have to be set before BeginWith starts the session.
        parts = [scores, new NetworkAvatarManager.KillEffects()];
        rules.Pvp = true;
        BodyScript[] enemies = BeginWith(Enemy(8), Enemy(12));
        Hit(enemies[0], 1000, 0);
        Run(0.04f);
        Assert.Equal(Mirrored, others.Expect(PacketType.KillScreenEffect).Target);
        // The record names the host as the source before the blow falls, so the death counts as
        // his.
        DamageRecord.Of(enemies[1]).HurtBy(Own, "");
        enemies[1].Hurt(new Blow(1000));
        others.Tell(Mirrored, new PlayerKillPacket(Host));
        others.Tell(Mirrored, new PvpDamagePacket(1000, true));
        Run(0.04f);
        Assert.False(Own.isAlive);
        // In order: the guest's kill and the host's kill, both with 0 as the victim because
        // enemies are no peers; the guest's own report of dying by the host; and the host's death
        // by the guest's blow.
        Assert.Equal([(0, Mirrored), (0, Host), (Mirrored, Host), (Host, Mirrored)], scores.Kills);
        Assert.Equal(Mirrored, others.Expect(PacketType.KillScreenEffect).Target);
    }

    [Fact]
    public void Enemies_near_a_guests_shot_run_there_and_others_only_look()
    {
        const float shot = 10;
        BodyScript[] enemies = BeginWith(Enemy(15), Enemy(30));
        others.Tell(Mirrored, new ShotVisualPacket(new(shot, 1), new(0, 1), new(-1, 0), "Pistol", false, [], 0, [], []));
        Run(0.02f);
        // The shot falls at 10. The enemy at 15 is alerted and heads there; the one at 30 is
        // alerted but keeps another target.
        Assert.Equal([(true, true), (true, false)], enemies.Select(static enemy => (enemy.Brain!.alerted, enemy.Brain.targetX == shot)));
    }

    /// <summary>Whoever plays alone may go on in the body of an enemy, and open a lobby then.</summary>
    [Fact]
    public void The_hosts_own_body_is_no_enemy_whosever_it_was()
    {
        BodyScript enemy = BeginWith(Enemy(8)).Single();
        MultiplayerSession.Shutdown();
        Run(0.1f);
        // The player moves into the enemy's body between two sessions, so the new one must judge
        // it by who is in it now and not by where it came from.
        GameManager.main!.Switch(enemy.limbs[0]);
        Run(0.1f);
        MultiplayerSession.StartHost(new('l', 32), new('k', 32), others.Address, rules, rules.Parse(8), "Ann", Host);
        Join(Mirrored);
        Mirror();
        Assert.Same(enemy, Own);
        Assert.False(NpcReplication.IsHostNpc(Own));
    }

    [Fact]
    public void Who_is_far_from_a_host_without_guests_sleeps()
    {
        // Nobody joins here, so distance to the host alone decides: 20 stays active, 100 does not.
        Begin(Enemy(20), Enemy(100));
        Run(0.5f);
        Assert.Equal([true, false], Find.All<BodyScript>(includeInactive: true).Where(static body => !body.isPlayer)
            .OrderBy(static body => body.Transform.Position.X).Select(static body => body.Owner.IsActive));
    }
}
