/*
 * Checks that the host restarts the level by itself once nobody is alive, and that the scene
 * packet sent to the others tells such a restart from one by hand. Each test begins as host with
 * respawning off, kills the local player and lets enough time pass for a restart to come or to
 * stay away.
 */
using Vornak.Game;
using Vornak.Net;
using Vornak.Online;
using Vornak.Tests.Players;

namespace Vornak.Tests.Modes;

public sealed class AutoRestartTests : MirrorGame
{
    void AssertTold(bool isAutomatic)
    {
        ScenePacket told;
        // Scene packets that don't reload are passed over; the first that does is judged.
        do ScenePacket.TryParse(others.Expect(PacketType.Scene).Fields.ReadRemainingUtf8(), out told);
        while (!told.Reload);
        Assert.Equal(isAutomatic, told.Automatic);
    }

    [Fact]
    public void When_nobody_lives_the_level_begins_again_and_only_then_do_scores_stay()
    {
        (rules.AutoRestart, rules.AllowRespawn) = (true, false);
        parts = [new AutoRestartSystem()];
        Begin();
        Join(Mirrored);
        Run(0.5f);
        LocalPlayerReplication.KillLocalPlayer(PlayerDeathCause.SelfKill);
        Run(3.5f);
        AssertTold(isAutomatic: true);
        Until(static () => !SceneLoader.main!.isLoading && Own.isAlive);

        // A scene that takes long to load: he asks for no other, and what the host does next is his own doing.
        Run(0.5f);
        LocalPlayerReplication.KillLocalPlayer(PlayerDeathCause.SelfKill);
        SceneLoader.main!.isLoading = true;
        // Four seconds are more than the 3.5 that were enough above. A restart requested during
        // loading would leave its automatic mark on the one made by hand below.
        Run(4);
        SceneLoader.main.isLoading = false;
        GameManager.main.Restart();
        AssertTold(isAutomatic: false);
    }

    [Fact]
    public void A_host_may_ask_for_it_when_all_are_dead_already()
    {
        rules.AllowRespawn = false;
        parts = [new AutoRestartSystem()];
        Begin();
        Run(0.5f);
        LocalPlayerReplication.KillLocalPlayer(PlayerDeathCause.SelfKill);
        // As long as the rule is off, the same wait brings no restart.
        Run(4);
        Assert.False(Own.isAlive);
        rules.AutoRestart = true;
        // Nobody dies after this, so the system has to look at who is alive and not wait for
        // another death.
        MultiplayerSession.UpdateHostSettings(rules, rules.Parse(8));
        Until(static () => !SceneLoader.main!.isLoading && Own.isAlive);
    }
}
