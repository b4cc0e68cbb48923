using Vornak.Engine.Audio;
using Vornak.Engine.Physics;
using Vornak.Levels;
using Vornak.Menu;
using Vornak.Player;

namespace Vornak.Online;

/// <summary>
/// A host with nobody in front of it, started with "-headlessLobby": it opens a lobby, plays a level and obeys its players' votes
/// and its operator. In any other run nothing here has an effect.
/// </summary>
public sealed partial class HeadlessLobbyService : LobbyPart, IDisposable
{
    const string HelpText = "Maps: !vote change <name>; scenes: actualLevel1/campaign6; !vote restart | !tps | !votedefault | !help | !stop";

    /// <summary>Where the host's own body harms nobody.</summary>
    static readonly Vector2 farAway = new(100_000, 100_000);

    readonly VornakMultiplayerPlugin plugin;
    readonly string[] commandLineArgs;
    readonly string operatorName;
    readonly TickStatistics ticks = new();

    /// <summary>The lobby stands, and its level is still to be started.</summary>
    bool startPending;
    bool isAvatarHidden;
    string defaultMapJson = "";
    Timer? keepAliveTimer;
    int keepAliveInFlight;

    public static HeadlessLobbyService? Instance { get; private set; }
    public static bool IsHeadlessMode => Instance is { IsEnabled: true };
    public static bool IsHeadlessServer => IsHeadlessMode && MultiplayerSession.IsHosting;

    public bool IsEnabled { get; }

    public HeadlessLobbyService(VornakMultiplayerPlugin plugin, string[] commandLineArgs)
    {
        this.plugin = plugin;
        this.commandLineArgs = commandLineArgs;
        IsEnabled = LobbySettingsSchema.HasCommandLineFlag(commandLineArgs, "-headlessLobby");
        string name = Argument("--operator");
        operatorName = name.StartsWith('-') ? "" : name;
        Instance = this;
    }

    string Argument(string flag) => LobbySettingsSchema.CommandLineValue(commandLineArgs, flag).Trim();

    public void Initialize()
    {
        if (!IsEnabled) return;
        AudioListener.IsPaused = true;
        ReadCommandLine();
        string map = Argument("-headlessMap") is { Length: > 0 } given ? given : Path.Combine(Paths.GameRootPath, "default_map.txt");
        try
        {
            string level = File.ReadAllText(map).Trim();
            // From its code or, like --level, from its JSON.
            plugin.customLevelCode = level.StartsWith('{') ? Compression.Compress(level) : level;
            plugin.customLevelJson = defaultMapJson = CustomLevelCode.DecodeAndValidateLevelCode(plugin.customLevelCode, int.MaxValue);
            VornakMultiplayerPlugin.LogInfo($"Headless lobby map loaded: {map}");
        }
        catch (Exception error) { VornakMultiplayerPlugin.LogInfo($"Headless lobby could not load map: {error.Message}"); }
    }

    void ReadCommandLine()
    {
        if (operatorName.Length > 0) operatorCode = new();
        Settings.SetInt("difficulty", LobbySettingsSchema.HasCommandLineFlag(commandLineArgs, "--brutal") ? 1 : 0);
        if (VornakMultiplayerPlugin.TryNormalizeServerAddress(Argument("--master"), out string address)) plugin.UseDirectory(address);
        if (Argument("--name") is { Length: > 0 } lobby) plugin.lobbyName = lobby;
        if (Argument("--host") is { Length: > 0 } host) plugin.playerName = host;
        LobbySettingsSchema.ApplyCommandLine(plugin.lobbySettings, commandLineArgs);
        plugin.lobbySettings.CanGrab |= plugin.lobbySettings.GrabOnlyUnconscious;
        VornakMultiplayerPlugin.LogInfo($"Headless settings: lobby={plugin.lobbyName}, host={plugin.playerName}, max={plugin.lobbySettings.MaxPlayers}.");
    }

    public void Start()
    {
        if (!IsEnabled) return;
        if (plugin.customLevelJson.Length == 0)
        {
            VornakMultiplayerPlugin.LogInfo("Headless lobby disabled: no valid map.");
            return;
        }
        VornakMultiplayerPlugin.LogInfo("Starting headless lobby.");
        if (SceneList.Current.Name != MainMenuManager.Scene) SceneLoader.Ensure().LoadScene(MainMenuManager.Scene);
        plugin.CreateLobby();
    }

    /// <summary>The directory hears of the lobby twice as often as usual, also while a level takes long to load.</summary>
    public void OnLobbyCreated()
    {
        if (!IsEnabled) return;
        keepAliveTimer = new(_ => KeepAlive(), null, TimeSpan.FromSeconds(5), TimeSpan.FromSeconds(5));
        startPending = true;
    }

    void KeepAlive()
    {
        if (Interlocked.Exchange(ref keepAliveInFlight, 1) == 1) return;
        plugin.SendHeartbeat("Headless keep-alive failed").ContinueWith(_ => Interlocked.Exchange(ref keepAliveInFlight, 0), TaskScheduler.Default);
    }

    public void OnLobbyClosed()
    {
        keepAliveTimer?.Dispose();
        keepAliveTimer = null;
    }

    /// <summary>
    /// Nothing stops a server's time: no pause, and no error screen, which nobody could close. False when this is none.
    /// </summary>
    public bool KeepRunning()
    {
        if (!IsEnabled) return false;
        if (ErrorDetector.main is { } screen) screen.Owner.Remove();
        if (GameManager.main is { } game) game.paused = false;
        Time.Scale = 1;
        return true;
    }

    /// <summary>The clocks of the game stand still within a frame.</summary>
    public void FixedTick()
    {
        if (!IsEnabled) return;
        ticks.Tick(Clock.Seconds);
        // Whoever asks hears of the last moment, not of all the time since somebody asked before.
        MultiplayerSession.DebugStats();
    }

    protected internal override void SceneBegan(Scene scene) => isAvatarHidden = false;

    protected internal override void PeerCame(ushort id)
    {
        if (IsHeadlessServer) MultiplayerSession.SendSystemChat(id, HelpText);
    }

    protected internal override void PeerLeft(ushort id) => operators.Remove(id);

    protected internal override void Frame()
    {
        if (!IsHeadlessServer) return;
        HideHostAvatar();
        if (!startPending || SceneLoader.Ensure().isLoading) return;
        startPending = false;
        try
        {
            plugin.StartLevelForLobby(plugin.customLevelJson, plugin.customLevelCode);
            VornakMultiplayerPlugin.LogInfo("Headless lobby custom level started.");
        }
        catch (Exception error) { VornakMultiplayerPlugin.LogInfo($"Headless lobby could not start map: {error.Message}"); }
    }

    /// <summary>In each new level the host has a body that nobody steers.</summary>
    void HideHostAvatar()
    {
        if (isAvatarHidden || SceneList.Current.Name != LevelLoader.Scene || PlayerScript.player?.bodyScript is not { } body) return;
        isAvatarHidden = true;
        body.Transform.Position = farAway;
        foreach (Collider collider in body.Owner.GetAllInChildren<Collider>(includeInactive: true)) collider.Active = false;
        foreach (RigidBody part in body.Owner.GetAllInChildren<RigidBody>(includeInactive: true))
        {
            part.Velocity = Vector2.Zero;
            part.AngularVelocity = 0;
            part.Simulated = false;
        }
    }

    public void Dispose()
    {
        OnLobbyClosed();
        if (Instance == this) Instance = null;
    }
}
