/*
 * Tests teams in a lobby: who may hurt whom, how a team is chosen, balanced and named, and how the
 * rule text is read. BeginWithTeams starts the local game as host with Red and Blue, and Choose
 * sends a peer's wish to it. As a guest the local game only asks, and belongs to a team once the
 * host says so. Further tests click through the selection screen, and the last one checks
 * LobbyTeamRules without a session.
 */
using System.Numerics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Net;
using Vornak.Online;
using Vornak.Tests.Players;
using Vornak.Weapons;
using Vornak.World;

namespace Vornak.Tests.Modes;

public sealed class TeamTests : MirrorGame
{
    const string Red = "Red", Blue = "Blue";

    /// <summary>
    /// The middle entry of the rules has no colour and makes no team, so Red has place 0 and Blue
    /// place 1.
    /// </summary>
    void BeginWithTeams()
    {
        (rules.Pvp, rules.Teams, rules.TeamsCfg) = (true, true, "Red:red;nonsense;Blue:#00F");
        parts = [new TeamSystem()];
        Begin();
        Run(0.04f);
    }

    /// <summary>
    /// Without a player the sender chooses for himself. Naming another lets a test speak for
    /// somebody else.
    /// </summary>
    void Choose(ushort sender, string team, ushort? player = null)
    {
        others.Tell(sender, new TeamPacket(player ?? sender, team));
        Run(0.04f);
    }

    [Fact]
    public void Players_of_one_team_do_not_hurt_each_other()
    {
        BeginWithTeams();
        Join(2);
        Join(3);
        TeamSystem.Choose(Red);
        // Having no team makes nobody a friend: the host is in Red, player 2 is nowhere yet, and
        // he may hurt him.
        Assert.True(NetworkAvatarManager.MayHurt(2, Host));
        Choose(2, Red);
        Choose(3, Blue);
        Assert.Equal((false, true, true), (NetworkAvatarManager.MayHurt(2, Host), NetworkAvatarManager.MayHurt(3, Host), NetworkAvatarManager.MayHurt(2, 3)));

        // Nobody chooses for others, nor what is not there.
        Choose(3, Red, player: 2);
        Choose(2, Blue, player: 3);
        Choose(2, "Green");
        // None of the three wishes above has changed anything. An empty name, however, is allowed
        // and leaves the team.
        Assert.Equal((Red, Blue), (TeamSystem.Name(2), TeamSystem.Name(3)));
        Choose(2, "");
        Assert.True(NetworkAvatarManager.MayHurt(2, Host));

        // The next player with this number is somebody else.
        Choose(2, Red);
        others.Tell(2, DisconnectPacket.ClientClosed());
        Run(0.04f);
        Assert.Equal("", TeamSystem.Name(2));
        MultiplayerSession.Shutdown();
        Run(0.04f);
        Assert.False(TeamSystem.Enabled);
    }

    [Theory]
    [InlineData(Red, false)]
    [InlineData(Blue, true)]
    public void Flames_that_a_player_leaves_burn_only_the_others(string team, bool burns)
    {
        BeginWithTeams();
        Join(Mirrored);
        Mirror();
        TeamSystem.Choose(Red);
        Choose(Mirrored, team);
        (Own.fireImmunityTime, float health) = (-1, Own.health);
        WeaponPreset grenade = Resources.Load<WeaponPreset>("Weapons/Grenade")!;
        others.Tell(Mirrored, new ProjectileImpactPacket(Own.Transform.Position + new Vector2(0.5f, 0), NetworkAvatarUtilities.SpriteId(grenade.sprite), default));
        Run(2);
        // Flames must be there in both cases, or an unhurt friend would prove nothing.
        Assert.NotEmpty(Find.All<FireScript>());
        Assert.Equal(burns, Own.health < health);
    }

    [Fact]
    public void A_guest_belongs_where_his_host_says()
    {
        parts = [new TeamSystem()];
        BeginAsGuest();
        others.Tell(Host, new SettingsPacket { PvpEnabled = true, Teams = true, TeamsCfg = "Red:red;Blue:blue" });
        Run(0.04f);
        TeamSystem.Choose(Red);
        PacketReader asked = others.Expect(PacketType.Team).Fields;
        ushort own = MultiplayerSession.LocalPeerId;
        Assert.Equal(new(own, Red), TeamPacket.Read(ref asked));
        // Choosing has only sent a request. The guest stays without a team until the host's
        // packet, which here even names another one.
        Assert.Equal("", TeamSystem.Name(own));
        Choose(Host, Blue, player: own);
        Choose(Host, Blue);
        Assert.Equal((Blue, false), (TeamSystem.Name(own), NetworkAvatarManager.MayHurt(own, Host)));
        // Told late, of somebody who has left.
        Choose(Host, Blue, player: 9);
        // The two are the guest and the host. Player 9 is not in the session and isn't counted.
        Assert.Equal(2, TeamSystem.Count(Blue));
    }

    [Fact]
    public void Whoever_has_no_team_chooses_one_before_he_plays_and_can_do_so_again()
    {
        BeginWithTeams();
        Run(0.1f);
        ScriptedInput.Hold(Key.D);
        float start = Own.Transform.Position.X;
        Run(0.5f);
        // The key is held but he stays where he is, as he has no team. It remains held, so he
        // walks as soon as he has joined.
        Assert.Equal(start, Own.Transform.Position.X, 0.1f);
        Press("JOIN");
        Assert.Equal((Red, false), (TeamSystem.Name(Host), Mouse.CursorIsShown));
        Run(0.5f);
        Assert.True(Own.Transform.Position.X > start + 0.5f);

        GameManager.main!.pauseCooldown = -1;
        GameManager.main.Pause();
        Press("Change team");
        Assert.Equal(("", false, true), (TeamSystem.Name(Host), GameManager.main.paused, Mouse.CursorIsShown));
        // One can leave instead.
        GameManager.main.pauseCooldown = -1;
        ScriptedInput.Tap(Key.Escape);
        Run(0.1f);
        Assert.True(GameManager.main.paused);
        Assert.DoesNotContain(Find.All<Label>(), static label => label.Text == "JOIN");
    }

    static void Press(string text)
    {
        Run(0.1f);
        // Clicks the first label with exactly this text, which for JOIN is that of Red. A missing
        // label fails here.
        ScriptedInput.Click(Find.All<Label>().First(label => label.Text == text).Transform.Position);
        Run(0.1f);
    }

    [Theory]
    [InlineData(1280, 720)]
    [InlineData(1024, 768)]
    public void Many_teams_with_long_names_have_room(int width, int height)
    {
        GameWindow.Size = new(width, height);
        // Eight long team names and a player name of 32 wide letters are to fill the screen as far
        // as the test can.
        string[] names = [.. Enumerable.Range(1, 8).Select(static i => $"The {i} winter wanderers")];
        (rules.Teams, rules.TeamsCfg) = (true, string.Join(';', names.Select(static name => name + ":teal")));
        parts = [new TeamSystem()];
        Begin();
        Join(Mirrored);
        others.Tell(Mirrored, new HelloPacket(new('W', 32)));
        Choose(Mirrored, names[3]);
        Run(0.1f);
        Assert.Empty(ShownTexts.FaultsIn(SceneList.Current.Roots.Single(static root => root.Name == "TeamSelect")));
    }

    [Fact]
    public void Balanced_teams_differ_by_one_player_at_most()
    {
        BeginWithTeams();
        // Players 2 to 6 make five in Blue, and the host has no team. Six players in two teams
        // give three each, and the host ends up in Red.
        for (ushort id = 2; id < 7; id++)
        {
            Join(id);
            Choose(id, Blue);
        }
        TeamSystem.BalanceTeams();
        Assert.Equal((3, 3, Red), (TeamSystem.Count(Red), TeamSystem.Count(Blue), TeamSystem.Name(Host)));
    }

    [Theory]
    [InlineData("1", true)]
    [InlineData("0", false)]
    [InlineData("-1", false)]
    [InlineData("2", false)]
    [InlineData(" blue ", true)]
    [InlineData("#0000FF", true)]
    [InlineData("red", false)]
    [InlineData(" ", false)]
    public void Things_of_a_level_name_a_team_by_place_name_or_colour(string named, bool isMeant)
    {
        BeginWithTeams();
        Run(0.04f);
        TeamSystem.Choose(Blue);
        // Places count from 0, so "1" is Blue, while "-1" and "2" lie outside. Names ignore case
        // and outer spaces, and #0000FF is the same colour as the #00F in the rules.
        Assert.Equal(isMeant, TeamSystem.MatchesSpawnTeam(Host, named));
    }

    [Fact]
    public void The_editor_of_teams_keeps_what_is_typed_and_refuses_what_makes_no_team()
    {
        // The space in front of the first colon has to survive, or it would vanish while somebody
        // is still typing a name.
        const string rule = " Red :red;Blue:#00F";
        Assert.Equal(rule, LobbyTeamRules.Serialize(LobbyTeamRules.Parse(rule)));
        // Only the first colon divides name and colour, and without one the colour is empty.
        Assert.Equal([new("Red", ""), new("Blue", "a:b")], LobbyTeamRules.Parse("Red;Blue:a:b"));
        // No name, no colour, the same name twice once spaces are trimmed, and a colour that can't
        // be read. It doesn't matter which of the two calls refuses.
        foreach (string faulty in (string[])[" :red", "Red:", "Red:red;Red :blue", "Red:a:b"])
            Assert.Throws<ArgumentException>(() => LobbyTeamRules.Serialize(LobbyTeamRules.Parse(faulty)));
    }
}
