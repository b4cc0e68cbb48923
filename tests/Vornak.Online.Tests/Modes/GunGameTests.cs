/*
 * Plays gun game as a host with one mirrored opponent, whose deaths are reported by packet and
 * move the host on through the weapons. OwnLoadout and GunGameRule are the parts at work, and the
 * rules have to be set before Begin. The tests watch the weapon in hand, which must change with
 * kills and deaths but must not be lost or become useless.
 */
using Vornak.Engine.Input;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Net;
using Vornak.Online;
using Vornak.Player;
using Vornak.Tests.Players;

namespace Vornak.Tests.Modes;

public sealed class GunGameTests : MirrorGame
{
    /// <summary>
    /// Empty when unarmed, so a lost weapon shows as a difference and not as an exception.
    /// </summary>
    static string InHand => Own.unarmed ? "" : Own.weapon.stats.name;

    void Kill()
    {
        // He dies once, however often he says so.
        for (int told = 0; told < 3; told++) others.Tell(Mirrored, new PlayerKillPacket(Host));
        // Lets the reports be dealt with and time pass before another kill, since reports told
        // together count as one.
        Run(0.6f);
    }

    /// <summary>
    /// After three kills he holds the sniper rifle. Death takes him back to the first weapon, to
    /// the one he had after a single kill, or nowhere.
    /// </summary>
    [Theory]
    [InlineData(GunGameDeathMode.Reset, "Derringer")]
    [InlineData(GunGameDeathMode.Rollback, "Vitya")]
    [InlineData(GunGameDeathMode.None, "Sniper rifle")]
    public void Each_kill_brings_the_next_weapon_and_a_death_what_the_lobby_says(GunGameDeathMode onDeath, string afterDeath)
    {
        (rules.Pvp, rules.GunGame, rules.GGOnDeath, rules.AllowRespawn, rules.RespawnTime) = (true, true, onDeath, true, "0");
        parts = [new OwnLoadout(), new GunGameRule()];
        Play();
        // Noted before the lobby begins, because leaving it must give back exactly these weapons.
        WeaponsBefore(out string before);
        Begin();
        Run(0.1f);
        Join(Mirrored);
        Assert.Equal("Derringer", InHand);
        Kill();
        Assert.Equal("Vitya", InHand);
        Kill();
        Kill();
        Assert.Equal("Sniper rifle", InHand);

        LocalPlayerReplication.KillLocalPlayer(PlayerDeathCause.SelfKill);
        Run(0.2f);
        Assert.Equal((true, afterDeath), (Own.isAlive, InHand));
        MultiplayerSession.Shutdown();
        Run(0.04f);
        Assert.Equal(before, string.Join(';', Own.weapons.Select(static weapon => weapon?.name)));
    }

    /// <summary>He could not pick it up again.</summary>
    [Fact]
    public void Nobody_loses_his_weapon_while_he_lives()
    {
        (rules.Pvp, rules.GunGame) = (true, true);
        parts = [new OwnLoadout(), new GunGameRule()];
        Begin();
        Run(0.1f);
        // Walk held together with PickUp must not cost him the weapon.
        ScriptedInput.Hold(PlayerScript.player!.keys["Walk"]);
        ScriptedInput.Tap(PlayerScript.player.keys["PickUp"]);
        Run(0.1f);
        ScriptedInput.Release(PlayerScript.player.keys["Walk"]);
        Assert.Equal("Derringer", InHand);

        GameManager.main.hardMode = true;
        // Stamina below zero in hard mode leaves him unable to move, and even then the weapon has
        // to stay.
        Own.stamina = -1;
        Run(0.1f);
        Assert.Equal(("Derringer", false), (InHand, Own.CanMove()));
    }

    [Fact]
    public void Nobody_runs_out_of_cartridges_for_good()
    {
        (rules.Pvp, rules.GunGame) = (true, true);
        parts = [new OwnLoadout(), new GunGameRule()];
        Begin();
        Run(0.1f);
        // An empty reserve alone is not filled up; that happens only once the magazine is empty as
        // well.
        Own.ammoAmount[Own.weapon.stats.ammoType] = 0;
        Run(0.1f);
        Assert.Equal(0, Own.ammoAmount[Own.weapon.stats.ammoType]);
        Own.weapon.ammo = 0;
        Run(0.1f);
        Own.weapon.ReloadWeapon();
        Run(4);
        // One full magazine is granted and nothing beyond it, so the reserve is back at 0 after
        // reloading.
        Assert.Equal((Own.weapon.stats.magSize, 0), (Own.weapon.ammo, Own.ammoAmount[Own.weapon.stats.ammoType]));
    }

    static void WeaponsBefore(out string before) => before = string.Join(';', Own.weapons.Select(static weapon => weapon?.name));
}
