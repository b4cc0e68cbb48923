using System.Numerics;
using Vornak.Body;
using Vornak.Creatures;
using Vornak.Engine.Graphics;
using Vornak.Engine.Scenes;
using Vornak.Levels;
using Vornak.Net;
using Vornak.Online;
using Vornak.Tests.Players;

namespace Vornak.Tests.Npcs;

public sealed class NpcProxyTests : MirrorGame
{
    static void Tell(HostNpc npc, NpcProxy puppet, NpcState state)
    {
        Assert.True(npc.Describe(fully: true, []));
        PacketReader record = new(npc.Record.ToArray());
        Assert.Equal(npc.Id, record.ReadUInt64());
        state.Read(ref record);
        state.Sequence++;
        puppet.Apply(state);
    }

    [Fact]
    public void Parts_keep_their_names_in_whatever_order_they_are_cut_off()
    {
        Begin(new(new(20, 1.1f), 0, "Enemies/BaseEnemy"), new(new(25, 1.1f), 0, "Enemies/BaseEnemy"));
        BodyScript[] enemies = [.. Find.All<BodyScript>(includeInactive: true).Where(static body => !body.isPlayer)];
        foreach (BodyScript enemy in enemies)
        {
            enemy.Transform.Root.Owner.Active = true;
            Run(0.5f);
            DismemberManager[] arms = [.. enemy.GetAllInChildren<DismemberManager>().Where(static cut => cut.Get<LimbScript>()!.limbType == LimbScript.Arm)];
            Assert.Equal(2, arms.Length);
            if (enemy == enemies[1]) Array.Reverse(arms);
            foreach (DismemberManager arm in arms)
            {
                arm.currentDamage = 1e6f;
                Run(0.1f);
            }
        }
        ulong[][] names = [.. enemies.Select(static enemy => new NpcLayout(enemy)).Select(static npc => npc.Parts.Select(npc.RigId).Order().ToArray())];
        Assert.Equal(names[0], names[1]);
    }

    [Fact]
    public void There_is_no_news_of_a_corpse_that_lies_still()
    {
        Begin(new LevelPart(new(20, 1.1f), 0, "Enemies/BaseEnemy"));
        BodyScript enemy = Find.All<BodyScript>(includeInactive: true).Single(static body => !body.isPlayer);
        enemy.Transform.Root.Owner.Active = true;
        Run(1);
        enemy.health = -100;
        Run(20);
        Assert.False(enemy.isAlive);
        HostNpc npc = new(1, enemy);
        int news = 0;
        for (int i = 0; i < 100; i++)
        {
            Run(0.02f);
            news += npc.Describe(fully: false, []) ? 1 : 0;
        }
        Assert.InRange(news, 1, 10);
    }

    /// <summary>Forty of them have to fit a home line.</summary>
    [Fact]
    public void News_of_a_running_enemy_is_short()
    {
        Begin(new LevelPart(new(20, 1.1f), 0, "Enemies/BaseEnemy"));
        BodyScript enemy = Find.All<BodyScript>(includeInactive: true).Single(static body => !body.isPlayer);
        enemy.Transform.Root.Owner.Active = true;
        HostNpc npc = new(1, enemy);
        List<byte> news = [];
        int told = 0;
        for (int i = 0; i < 100; i++)
        {
            enemy.rb.Velocity = new(3, enemy.rb.Velocity.Y);
            Run(0.02f);
            if (!npc.Describe(fully: false, [])) continue;
            news.AddRange(npc.Record);
            told++;
        }
        Assert.True(told > 20);
        Assert.InRange(NpcReplication.CompressSnapshot([.. news]).Length / told, 20, 130);
    }

    [Fact]
    public void The_tongue_of_a_toad_is_out_on_all_screens()
    {
        Begin(new(new(20, 1.1f), 0, "Enemies/CrystalEnemy"), new(new(60, 1.1f), 0, "Enemies/CrystalEnemy"));
        BodyScript[] toads = [.. Find.All<BodyScript>(includeInactive: true).Where(static body => !body.isPlayer).OrderBy(static body => body.Transform.Position.X)];
        toads[0].Transform.Root.Owner.Active = true;
        toads[0].Brain!.Active = false;
        Run(1);
        (HostNpc told, NpcProxy shown, NpcState state) = (new(1, toads[0]), new(toads[1]) { Id = 1 }, new(1));
        (CrystalTongue tongue, LineRenderer copy) = (toads[0].Get<CrystalTongue>()!, toads[1].Get<CrystalTongue>()!.line);
        toads[0].targetLookPos = toads[0].Transform.Position + new Vector2(10, 5);
        tongue.Tongue();
        Run(0.2f);
        Tell(told, shown, state);
        shown.Show();
        Assert.True(copy.IsActive);
        Assert.True(Vector2.Distance(copy.Points[0], copy.Points[1]) > 1);
        Assert.Equal(tongue.line.Points[1], copy.Points[1]);

        Run(0.5f);
        Tell(told, shown, state);
        Assert.False(copy.IsActive);
    }
}
