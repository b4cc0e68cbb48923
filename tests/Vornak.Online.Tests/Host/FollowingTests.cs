/*
 * Plays a guest who follows his host from scene to scene. The game runs in this process, while the
 * host is only an Others peer that sends packets by hand. Nothing moves by itself: packets are
 * handled and scenes loaded only while Until runs frames. JoinHostIn does the whole joining, and
 * the tests then check where the guest is and what became of his level draft.
 */
using Vornak.Editor;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Menu;
using Vornak.Net;
using Vornak.Online;
using Vornak.Player;
using Vornak.Tests.Session;

namespace Vornak.Tests.Host;

public sealed class FollowingTests : IDisposable
{
    const ushort Host = 1, Guest = 2;

    readonly Others others = new(Guest);

    public void Dispose()
    {
        // The session is static and would reach into the next test. It ends before the peer it
        // talks to is disposed.
        MultiplayerSession.Shutdown();
        others.Dispose();
    }

    /// <summary>Else the host's enemies and crates come into the guest's menu, or he is alone in the next mission.</summary>
    [Fact]
    public void A_guest_who_goes_on_from_the_results_before_his_host_waits_for_him_in_the_menu()
    {
        JoinHostInArena();
        SceneLoader.Ensure().LoadScene("LevelSelect");
        Until(static () => !SceneLoader.main!.isLoading && SceneList.Current.Name == "LevelSelect");
        // The host is still in the arena, so the guest counts as apart from him, and choosing a
        // mission must not start a load.
        Assert.False(VornakMultiplayerPlugin.IsWithHost);
        MissionSelect.main!.TryLoadMission(0);
        Assert.False(SceneLoader.main!.isLoading);

        // The 2 follows the 1 that JoinHostIn sent with its scene, so this is news of a later
        // scene.
        others.Send(Host, new ScenePacket("LevelSelect", 2, false, false, 0, ""));
        Until(static () => VornakMultiplayerPlugin.IsWithHost);
    }

    [Fact]
    public void A_guest_who_has_finished_the_mission_alone_begins_it_anew_with_his_host()
    {
        SceneLoader.Ensure().LoadScene("arena");
        Until(static () => !SceneLoader.main!.isLoading && MissionManager.main != null && PlayerScript.player != null);
        MissionManager.main!.FinishMission();
        JoinHostInArena();
        // The guest was already in a scene of the right name. Only a fresh load gives him a
        // mission that is not finished.
        Assert.False(MissionManager.main!.finished);
    }

    [Fact]
    public void What_a_host_has_built_is_no_draft_of_a_guests_own_level()
    {
        string castle = OpenCastle();
        AddCrate();
        // The level as the guest alone has built it. The draft must still equal this after the
        // second crate, which is placed in the host's level.
        string own = Compression.Compress(LevelEditor.main!.GetLevelCode(false));
        JoinHostIn("LevelEditor");
        // Once the guest has asked for the host's level, what he places no longer belongs to his
        // own.
        Until(() => others.HasCome(PacketType.EditorSnapshotRequest));
        AddCrate();
        others.Send(Host, DisconnectPacket.ClientClosed());
        Until(static () => !SceneLoader.main!.isLoading && SceneList.Current.Name == "LevelSelect");
        Assert.Equal(own, Settings.GetText(VornakMultiplayerPlugin.DraftOf(castle)));
        SceneLoader.main!.LoadScene("LevelEditor");
        Until(static () => !SceneLoader.main!.isLoading && LevelEditor.main != null);
        // Being a guest in the editor must leave no trace: the next time he opens it, the level is
        // his own again.
        Assert.True(LevelEditor.main!.isOwn);
    }

    [Fact]
    public void Whoever_is_called_out_of_the_editor_by_a_host_keeps_what_he_has_built()
    {
        string castle = OpenCastle();
        AddCrate();
        JoinHostIn("arena");
        Assert.NotEqual("", Settings.GetText(VornakMultiplayerPlugin.DraftOf(castle)));
    }

    /// <summary>From the player's own shelf, in the editor.</summary>
    static string OpenCastle()
    {
        AddPlugin();
        SceneLoader.Ensure();
        string code = Compression.Compress(new Level { parts = [new(default, 0, "Building/Crate")] }.Write());
        // Both tests open the same code and so share one draft key. A draft left by the other
        // would be found here.
        Settings.Remove(VornakMultiplayerPlugin.DraftOf(code));
        VornakMultiplayerPlugin.Instance!.OpenCustomLevelEditor(code, "Castle");
        Until(static () => !SceneLoader.main!.isLoading && SceneList.Current.Name == "LevelEditor");
        return code;
    }

    static void AddCrate() => LevelEditor.main!.Place(LevelParts.InEditor("Building/Crate")!, new(new(3, 2), 0, "Building/Crate"));

    static void AddPlugin()
    {
        SceneObject owner = new("Plugin");
        // The plugin has to outlive the scene loads that the tests wait for.
        owner.Keep();
        owner.Add<VornakMultiplayerPlugin>();
    }

    /// <summary>
    /// For tests without a plugin yet. OpenCastle adds one itself, so tests that use it call
    /// JoinHostIn directly.
    /// </summary>
    void JoinHostInArena()
    {
        AddPlugin();
        JoinHostIn("arena");
    }

    /// <summary>
    /// The host's answers go out in the order of a real joining: accepted, settings, scene. It
    /// returns only when the guest is in that scene and counts as with his host.
    /// </summary>
    void JoinHostIn(string scene)
    {
        Assert.True(MultiplayerSession.Connect(others.Address, new('l', 32), new('k', 32), "Ben", Guest, Host, 8, ConnectionMode.Relay, out string error), error);
        others.Send(Host, new AcceptedPacket("Ann"));
        others.Send(Host, new SettingsPacket());
        others.Send(Host, new ScenePacket(scene, 1, false, false, 0, ""));
        Until(() => VornakMultiplayerPlugin.IsWithHost && SceneList.Current.Name == scene);
    }

    /// <summary>
    /// Checks before the first frame, then runs up to 5000 frames of 0.02 s, 100 seconds of game
    /// time. The sleep gives sockets and other threads real time to deliver.
    /// </summary>
    static void Until(Func<bool> isSo)
    {
        for (int i = 0; !isSo(); i++)
        {
            Assert.True(i < 5000, "Nothing came.");
            Loop.RunFrame(0.02f);
            Thread.Sleep(1);
        }
    }
}
