/*
 * Plays as a guest on a touch screen and checks which buttons appear and what they ask of the
 * host. MeetHost builds the lobby, Seek gives out the roles of a prop hunt, Tap presses a button
 * by its name, and Asked reads the packet that the press sent to the host. The constructor has to
 * choose the mobile device and the lobby parts before any of them runs.
 */
using System.Numerics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Levels;
using Vornak.Mobile;
using Vornak.Net;
using Vornak.Online;
using Vornak.Tests.CustomProps;
using Vornak.Tests.Players;

namespace Vornak.Tests.Hud;

/// <summary>What a lobby adds to the game can be done with fingers alone.</summary>
public sealed class TouchBarTests : MirrorGame
{
    static ushort Me => MultiplayerSession.LocalPeerId;

    /// <summary>
    /// Goes up with each round state that Seek sends, so that none repeats the number of an earlier
    /// one.
    /// </summary>
    uint told;

    public TouchBarTests()
    {
        Device.IsMobile = true;
        parts = [new QVMobileMultiplayerControls(), new PropHuntSystem(), new PlayerCarrySystem()];
    }

    void MeetHost(params LevelPart[] level)
    {
        BeginAsGuest(level);
        new SceneObject("Controls").Add<VornakMobileControls>();
        others.Tell(Host, new SettingsPacket { PropHunt = true, PvpEnabled = true });
        others.Send(Host, new IdentityPacket("Ann", "Enemies/BaseEnemy"));
        Mirror(Host);
        Run(0.2f);
    }

    /// <summary>
    /// A button is a box with a picture; other boxes of that name are passed over. Null means that
    /// it is not on the screen.
    /// </summary>
    static Box? Button(string name) => Find.All<Box>().FirstOrDefault(box => box.Owner.Name == name && box.Get<Image>() != null);

    static void Tap(string name)
    {
        Box button = Button(name) ?? throw new InvalidOperationException(name + " is not on the screen");
        // The finger stays down for a few frames before it is lifted, so that press and release
        // are seen in different frames.
        ScriptedInput.Touch(0, button.Transform.PointToWorld(button.Area.Centre));
        Run(0.06f);
        ScriptedInput.Lift(0);
        Run(0.1f);
    }

    /// <summary>
    /// Takes the packet of this type that the guest has sent, so each tap needs its own call.
    /// </summary>
    T Asked<T>(PacketType type, Func<PacketReader, T> read) => read(others.Expect(type).Fields);

    void Seek(PropHuntPhase phase, ushort prop, ushort hunter)
    {
        others.Tell(Host, new PropHuntPacket(MultiplayerSession.CurrentSceneEpoch, ++told, PropHuntAction.State, 0, phase, 100, [(prop, "Crate")], [Me, Host], [hunter]));
        Run(0.2f);
    }

    PropHuntAction AskedOfRound() => Asked(PacketType.PropHunt, static fields => PropHuntPacket.Read(ref fields).Action);

    [Fact]
    public void Props_and_hunters_have_buttons_for_what_they_can_do()
    {
        MeetHost();
        // The mode is switched on, but without a round nobody has a role and so no buttons for
        // one.
        Assert.Equal((null, null), (Button("CHANGE"), Button("FOCUS")));
        Seek(PropHuntPhase.Hunting, Me, Host);
        Assert.Null(Button("LOCATE"));
        Tap("CHANGE");
        Assert.Equal(PropHuntAction.Change, AskedOfRound());
        Tap("STUN");
        Assert.Equal(PropHuntAction.Stun, AskedOfRound());
        // The stun button is gone once it has been used.
        Assert.Null(Button("STUN"));

        Seek(PropHuntPhase.Hunting, Host, Me);
        Assert.Equal((null, null), (Button("CHANGE"), Button("STUN")));
        // The locator needs the hunter's role as well as the host's permission, so only the second
        // packet brings its button.
        SettingsPacket rules = new() { PropHunt = true, PropHuntLocator = false };
        others.Tell(Host, rules);
        Run(0.1f);
        Assert.Null(Button("LOCATE"));
        others.Tell(Host, rules with { PropHuntLocator = true });
        Run(0.1f);
        Tap("LOCATE");
        Assert.Equal(PropHuntAction.Locator, AskedOfRound());
    }

    [Fact]
    public void Whoever_stands_near_is_picked_up_without_a_pointer()
    {
        MeetHost();
        // These settings no longer ask for a prop hunt, so the player is tested without its roles.
        others.Tell(Host, new SettingsPacket { PvpEnabled = true });
        Tap("CARRY");
        Assert.True(Asked(PacketType.PlayerCarry, static fields => PlayerCarryPacket.Read(ref fields).IsCarrying));
    }

    [Fact]
    public void USE_opens_an_arsenal_which_no_button_covers()
    {
        ArsenalMenu.Attach();
        MeetHost(PropLevels.Prop("Arsenal").At(0, 1));
        others.Tell(Host, new SettingsPacket { PvpEnabled = true });
        Run(0.1f);
        // Shows that the chat button was there before, so that its absence below is due to the
        // open arsenal.
        Assert.NotNull(Button("CHAT"));
        Tap("USE");
        Assert.True(ArsenalMenu.IsOpen);
        Assert.Null(Button("CHAT"));
        ArsenalRuntime.Opened = null;
    }
}
