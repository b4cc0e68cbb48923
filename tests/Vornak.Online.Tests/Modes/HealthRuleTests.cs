/*
 * Shows that a health factor of 4 multiplies both the greatest health and the threshold for going
 * down, for the own body and the mirrored one alike, until leaving the lobby takes it back.
 */
using Vornak.Online;
using Vornak.Tests.Players;

namespace Vornak.Tests.Modes;

public sealed class HealthRuleTests : MirrorGame
{
    [Fact]
    public void Who_bears_more_is_down_at_the_same_share_of_it_until_he_leaves()
    {
        rules.HealthFactor = "4";
        Begin();
        Run(0.1f);
        Join(Mirrored);
        Mirror();
        Assert.Equal((Own.maxHealth, Own.health), (Puppet!.maxHealth, Puppet.health));
        (float most, float down) = (Own.maxHealth, Own.dyingStateTreshold);
        MultiplayerSession.Shutdown();
        Run(0.1f);
        Assert.Equal((4 * Own.maxHealth, 4 * Own.dyingStateTreshold), (most, down));
        Assert.True(down > 0);
    }
}
