using Vornak.Net;
using Vornak.Online;

namespace Vornak.Tests.Players;

/// <summary>What the others see of somebody who dies and comes back.</summary>
public sealed class RespawnTests : MirrorGame
{
    PlayerStatePacket NextState()
    {
        PacketReader fields = others.Expect(PacketType.PlayerState).Fields;
        return PlayerStatePacket.Read(ref fields);
    }

    [Fact]
    public void They_soon_see_what_he_holds_then()
    {
        (rules.AllowRespawn, rules.RespawnTime, rules.RespawnWeapon) = (true, "1", "Garand");
        Begin();
        Join(Mirrored);
        LocalPlayerReplication.KillLocalPlayer(PlayerDeathCause.SelfKill);
        Run(2);
        while (NextState().IsAlive) { }
        while (!NextState().IsAlive) { }
        // With this word they made a new puppet of him, and knew nothing else of it.
        Assert.True(NextState().InventoryChanged);
    }
}
