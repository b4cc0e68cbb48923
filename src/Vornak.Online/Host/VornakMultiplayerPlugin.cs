using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using Vornak.Menu;
using Vornak.Online;

/// <summary>
/// The root of online play: one object that outlives every scene. It keeps what the lobby window shows, runs the session once a
/// frame, and is the only way from other threads to the main one.
/// </summary>
public sealed partial class VornakMultiplayerPlugin : Component
{
    public const string PluginGuid = "com.vornak.multiplayer";
    public const string PluginName = "Vornak Multiplayer";
    public const string PluginVersion = "0.6.0";

    readonly ConcurrentQueue<Action> mainThreadActions = new();
    HeadlessLobbyService headlessLobbyService = null!;

    /// <summary>In the order of their work.</summary>
    LobbyParts parts = null!;

    /// <summary>What the lobby window tells the player.</summary>
    public string status = "Select an option.";

    /// <summary>The lobby window is to be open.</summary>
    public bool visible;

    /// <summary>The host has gone; the way back to the menu is not free yet.</summary>
    bool pendingHostDisconnect;

    /// <summary>The player has not been told yet why he is in the menu again.</summary>
    bool hasLostLobby;
    bool shuttingDown;

    public static VornakMultiplayerPlugin? Instance { get; private set; }

    internal ConfigFile Config { get; } = new(Path.Combine(Paths.ConfigPath, $"{PluginGuid}.cfg"));

    /// <summary>Any thread.</summary>
    public static void LogInfo(string message)
    {
        if (Instance != null) Log.Information($"[{PluginName}] {message}");
    }

    /// <summary>Any thread: the action runs at the beginning of the next frame.</summary>
    public void RunOnMainThread(Action action) => mainThreadActions.Enqueue(action);

    /// <summary>Before the first scene, since its objects are hooked too.</summary>
    public static void AttachHooks()
    {
        // Takes longer than a frame lasts, and the first scene is still to be read.
        Task.Run(static () => RuntimeHelpers.RunClassConstructor(typeof(LobbySettingsSchema).TypeHandle));
        MultiplayerSession.FollowSceneLoads();
        MultiplayerClientMainMenuPatch.Attach();
        Controls.Attach();
        NametagSettings.Attach();
        ArsenalMenu.Attach();
        PuppetHooks.Attach();
        OwnSounds.Attach();
        MultiplayerTimeControl.Attach();
        NetworkAvatarManager.AttachHooks();
        WorldReplication.AttachVehicles();
        WorldHooks.Attach();
        WorldReplication.AttachSurroundings();
        CustomPropHooks.Attach();
        CustomLevelProgress.Attach();
        CustomLevelSpawnSelection.Attach();
        EditorSaveButton.Attach();
        NpcReplication.AttachHooks();
        LobbyRuleHooks.Attach();
        TunedNpcs.AttachHooks();
        ScoreboardSystem.AttachHooks();
        GunGameRule.AttachHooks();
        PropHuntHooks.Attach();
        ObserverSystem.Attach();
        VoyagerBody.Attach();
        PlayerCarrySystem.AttachHooks();
        KartPassengers.AttachHooks();
        DuneEatReplication.AttachHooks();
        MultiplayerLobbyUi.AttachHooks();
        GraffitiSystem.AttachHooks();
        LevelEditorReplication.AttachHooks();
        QVPlazaLink.Attach();
        QVPlazaNicknameDialog.Attach();
        RPCManager.AttachHooks();
    }

    protected override void Created()
    {
        Instance = this;
        firstBoot = !File.Exists(Config.ConfigFilePath);
        BindPreferences();
        LoadLobbyPresets();
        headlessLobbyService = new(this, Environment.GetCommandLineArgs());
        headlessLobbyService.Initialize();
        parts = new(
            headlessLobbyService,
            new OwnLoadout(),
            new TunedNpcs(),
            new TeamSystem(),
            new CustomLevelSpawnSelection(),
            new OwnDisplay(),
            new StationRuntime.Users(),
            new MultiplayerReplicationDebugMode(),
            new QVMobileMultiplayerControls(),
            new LevelEditorReplication(),
            new ScoreboardSystem(),
            new GunGameRule(),
            new AutoRestartSystem(),
            new PropHuntSystem(),
            new BlackoutRule(),
            new ObserverSystem(),
            new PlayerCarrySystem(),
            new KartPassengers(),
            new DuneEatReplication(),
            new NetworkAvatarManager.KillEffects());
        Owner.Add<LocalPlayerReplication>();
        Owner.Add<NetworkAvatarManager>();
        Owner.Add<NpcReplication>();
        Owner.Add<WorldReplication>();
        Owner.Add<MultiplayerLobbyUi>();
        Owner.Add<HostSpeed>();
        Owner.Add<GraffitiSystem>();
        if (!HeadlessLobbyService.IsHeadlessMode)
        {
            Owner.Add<MultiplayerHud>();
            Owner.Add<RPCManager>();
        }
        Config.Save();
        LogInfo($"{PluginName} {PluginVersion} loaded.");
    }

    protected override void Started() => headlessLobbyService.Start();

    /// <summary>The steps of a frame, in order.</summary>
    protected override void Frame()
    {
        KeepMultiplayerRunningInBackground();
        RunMainThreadActions();
        MultiplayerSession.UpdateConnection();
        MultiplayerSession.UpdateAddonChannels();
        TakeLevelSuggestions();
        TakeChat();
        MultiplayerSession.SyncBrutalMode();
        MultiplayerSession.SendDueSettings();
        MultiplayerSession.SendDueLines();
        while (MultiplayerSession.IsHosting && MultiplayerSession.TryTakePeerDisconnected(out ushort peer)) RemoveHostedPeer(peer);
        MultiplayerSession.NoteHostSceneHandle(SceneList.Current.Handle);
        MultiplayerSession.SetHostScene(SceneList.Current.Name);
        parts.Update();
        KeepHostedLobbyListed();
        bool isToldWhy = MultiplayerSession.TryTakeStatus(out string told);
        if (isToldWhy) status = told;
        if (MultiplayerSession.TryTakeHostDisconnected())
        {
            pendingHostDisconnect = hasLostLobby = true;
            if (!isToldWhy) status = "Host closed the lobby.";
        }
        if (pendingHostDisconnect) ReturnToMenu();
        else
        {
            TakeCustomLevel();
            FollowHostScene();
            StartAwaitedLevel();
        }
    }

    protected override void Step()
    {
        parts.Step();
        headlessLobbyService.FixedTick();
    }

    protected override void AfterFrame() => parts.AfterFrame();
    protected override void FocusChanged(bool hasFocus) => KeepMultiplayerRunningInBackground();
    protected override void PauseChanged(bool isPaused) => KeepMultiplayerRunningInBackground();

    protected override void Quitting()
    {
        KeepDraft();
        LevelEditorReplication.PrepareToQuit();
        ShutdownMultiplayer(removeHostedLobby: true);
    }

    protected override void Removed()
    {
        ShutdownMultiplayer(removeHostedLobby: false);
        if (Instance == this) Instance = null;
    }

    /// <summary>A failing action ends only itself. What a peer's packet posted must not open the error screen.</summary>
    void RunMainThreadActions()
    {
        while (mainThreadActions.TryDequeue(out Action? action))
            try { action(); }
            catch (Exception error) { Log.Warning($"[{PluginName}] {error}"); }
    }

    /// <summary>Works beside the game and hands on what comes of it to the main thread.</summary>
    internal Task Beside<T>(Func<Task<T>> work, Action<T> done, Action<string> failed) => Task.Run(async () =>
    {
        try
        {
            T result = await work();
            RunOnMainThread(() => done(result));
        }
        catch (Exception error) { RunOnMainThread(() => failed(error.Message)); }
    });

    void KeepMultiplayerRunningInBackground()
    {
        if (!headlessLobbyService.KeepRunning()) MultiplayerTimeControl.KeepMultiplayerActive();
    }

    /// <summary>Lines of chat in a frame.</summary>
    const int MostLinesAtOnce = 4;

    /// <summary>The server without a window obeys commands, and the rest stands in its log.</summary>
    void TakeChat()
    {
        // Each line is laid out: all of a flood in one frame would stop the game.
        for (int lines = 0; lines < MostLinesAtOnce && MultiplayerSession.TryTakeChat(out ushort peer, out string sender, out string message); lines++)
        {
            if (headlessLobbyService.TryHandleLobbyChatCommand(peer, message) || ChatCommandSystem.TryBroadcastActionRequest(peer, message)) continue;
            if (MultiplayerHud.Instance is { } hud) hud.AddMessage(sender, message, peer);
            else LogInfo($"{sender}: {message}");
        }
    }

    /// <summary>The lobby is gone. Tried again in each frame while another scene is loading.</summary>
    void ReturnToMenu()
    {
        joinedLobbyId = "";
        ForgetReceivedLevel();
        Time.Scale = 1;
        pendingHostDisconnect = SceneList.Current.Name != MainMenuManager.Scene && !SceneLoader.Ensure().LoadScene(MainMenuManager.Scene);
    }

    /// <summary>True once after a host has gone: <see cref="status"/> says why.</summary>
    internal bool TakeLostLobby()
    {
        bool isNews = hasLostLobby;
        hasLostLobby = false;
        return isNews;
    }

    public void LeaveLobby()
    {
        if (!MultiplayerSession.IsActive || MultiplayerSession.IsHosting) return;
        MultiplayerSession.Shutdown();
        ForgetReceivedLevel();
        joinedLobbyId = "";
        status = "Left lobby.";
        RefreshLobbies();
    }

    public void CloseHostedLobby()
    {
        if (!MultiplayerSession.IsHosting)
        {
            status = "No hosted lobby is active.";
            return;
        }
        MultiplayerSession.Shutdown();
        ForgetReceivedLevel();
        status = "Lobby closed.";
        EndHostedLobby();
    }

    /// <summary>Only the end of the game takes the lobby off the list, and waits for that, but not for long.</summary>
    void ShutdownMultiplayer(bool removeHostedLobby)
    {
        headlessLobbyService.Dispose();
        if (shuttingDown) return;
        shuttingDown = true;
        MultiplayerSession.Shutdown();
        if (removeHostedLobby) EndHostedLobby().Wait(TimeSpan.FromSeconds(2));
    }
}
