using Vornak.Body;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Net;
using Vornak.Online;
using Vornak.Player;

namespace Vornak.Tests.Players;

/// <summary>What the others see of the own player, and what he sees himself.</summary>
public sealed class OwnPlayerTests : MirrorGame
{
    PlayerStatePacket NextState()
    {
        PacketReader fields = others.Expect(PacketType.PlayerState).Fields;
        return PlayerStatePacket.Read(ref fields);
    }

    [Fact]
    public void They_soon_see_what_he_holds_when_he_comes_back()
    {
        (rules.AllowRespawn, rules.RespawnTime, rules.RespawnWeapon) = (true, "1", "Garand");
        Begin();
        Join(Mirrored);
        LocalPlayerReplication.KillLocalPlayer(PlayerDeathCause.SelfKill);
        // A word that still waits gives way to the next one.
        for (int frame = 0; frame < 100; frame++)
        {
            Run(0.02f);
            Thread.Sleep(2);
        }
        while (NextState().IsAlive) { }
        while (!NextState().IsAlive) { }
        // With this word they made a new puppet of him, and knew nothing else of it.
        Assert.True(NextState().InventoryChanged);
    }

    /// <summary>Else he would run about among them, shot at, where he was in the last level.</summary>
    [Fact]
    public void Nobody_sees_him_in_the_next_level_before_he_is_there()
    {
        BeginAsGuest();
        Assert.InRange(Told(), 5, 20);
        others.Tell(Host, new ScenePacket(SceneName, 2, false, false, 0, ""));
        Assert.Equal(0, Told());
        // The test has taken him there.
        Assert.True(MultiplayerSession.TryTakeScene(out _, out _, out _, out _, out _));
        Assert.InRange(Told(), 5, 20);

        static int Told()
        {
            int before = PacketSequences.NextPlayerSnapshot();
            Run(0.2f);
            return PacketSequences.NextPlayerSnapshot() - before - 1;
        }
    }

    [Fact]
    public void A_guest_who_restarts_in_the_pause_menu_sees_himself_come_back()
    {
        BeginAsGuest();
        Run(0.1f);
        GameManager.main.Pause();
        Assert.True(GameManager.main.paused);
        GameManager.main.Restart();
        Assert.Equal((false, false), (GameManager.main.paused, Own.isAlive));
    }

    /// <summary>Where players come back where they fell, he would die there again and again. Beside a door nobody counts as safe.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Whoever_died_in_acid_comes_back_beside_it(bool neverStoodSafely)
    {
        (rules.AllowRespawn, rules.RespawnTime, rules.RespawnAtStart) = (true, "1", false);
        LevelPart acid = new(new(20, 1.5f), 0, "Building/Acid") { size = new(10, 3), id = 100 };
        LevelPart door = new(new(1, 2), 0, "Building/Door") { id = 101, size = new(0.5f, 4), force = new(1, 7) };
        Begin(neverStoodSafely ? [acid, door] : [acid]);
        Run(0.5f);
        BodyScript drowned = Own;
        drowned.Transform.Position = new(20, 1);
        for (int i = 0; i < 1000 && Own == drowned; i++) Run(0.02f);
        Assert.NotSame(drowned, Own);
        Run(5);
        Assert.True(Own.isAlive);
        Assert.InRange(Own.Transform.Position.X, -5, 14);
    }

    /// <summary>Behind it he might never find back into the level.</summary>
    [Theory]
    [InlineData("Building/WhiteTile", 1.5f, 6)]
    [InlineData("Building/Acid", 2.5f, 1)]
    public void Whoever_comes_back_where_a_friend_stands_is_put_neither_behind_the_wall_nor_into_acid(string thing, float x, float height)
    {
        (rules.AllowRespawn, rules.RespawnTime, rules.RespawnAtStart) = (true, "1", true);
        Begin(new LevelPart(new(x, height / 2), 0, thing) { size = new(1, height), id = 100 });
        Join(Mirrored);
        Mirror();
        BodyScript fallen = Own;
        LocalPlayerReplication.KillLocalPlayer(PlayerDeathCause.SelfKill);
        for (int i = 0; i < 200 && Own == fallen; i++) Run(0.02f);
        Assert.NotSame(fallen, Own);
        Assert.InRange(Own.Transform.Position.X, -3, 1);
    }

    [Fact]
    public void Who_is_out_watches_the_others_in_full_colour()
    {
        rules.AllowRespawn = false;
        Begin();
        Join(Mirrored);
        Mirror();
        LocalPlayerReplication.KillLocalPlayer(PlayerDeathCause.SelfKill);
        Run(1);
        Assert.Equal((Mirrored, 0), (LocalPlayerReplication.Watched?.remotePeerId, ScreenFXManager.main!.volume.Saturation));
    }

    [Theory]
    [InlineData(true, 2)]
    [InlineData(false, 0)]
    public void Who_is_dead_when_the_lobby_ends_reads_how_he_goes_on(bool waits, int swaps)
    {
        (rules.AllowRespawn, rules.RespawnTime) = (waits, "60");
        Begin();
        GameManager.main.swapAmount = swaps;
        LocalPlayerReplication.KillLocalPlayer(PlayerDeathCause.SelfKill);
        Run(1);
        PlayerScript player = PlayerScript.player!;
        Assert.False(player.swapText.Owner.IsActive);
        MultiplayerSession.Shutdown();
        Run(1);
        Assert.Equal((true, swaps == 0), (player.swapText.Owner.IsActive, player.deathText.IsActive));
    }
}
