using DiscordIPC;
using Vornak.Engine.Interface;
using Vornak.Levels;
using Vornak.Menu;
using Vornak.Player;

namespace Vornak.Online;

/// <summary>Lets the player's friends read in Discord what he plays, and join him from there. Without the game's number at Discord nothing of it happens.</summary>
sealed class RPCManager : Component
{
    const string DisabledSetting = "rpcdisable";

    /// <summary>Seconds until the first look at the game, and from one to the next.</summary>
    const float FirstLook = 5, Pause = 1;

    /// <summary>On the settings page of the crosshair.</summary>
    const float SwitchHeight = 118;

    internal static RPCManager? Instance { get; private set; }

    /// <summary>Lobby servers that everybody can reach: only there a friend finds the lobby too.</summary>
    internal string[] PublicServers { get; set; } = [];

    /// <summary>Has the portrait of each species, as a PNG with the name that friends read.</summary>
    string headsAddress = "";

    /// <summary>Of the game at Discord. Without one nothing is looked for.</summary>
    internal long? ApplicationId { get; set; }
    float untilLook = FirstLook;
    bool isShown;

    /// <summary>Beginnings and ends of the line, one after the other, beside the game.</summary>
    Task line = Task.CompletedTask;

    public static void AttachHooks() => MenuHooks.BinderStarted.Attach(HookPlace.Presence, start: static (ref call, _, ref _) =>
    {
        Transform page = call.Binder.Transform.Find("CrosshairSettings")!;
        NametagSettings.CopyTo(page, "MainName (13)", SwitchHeight).Get<Label>()!.Text = "Discord RPC";
        SceneObject made = NametagSettings.CopyTo(page, "CrossToggle", SwitchHeight);
        // It would keep what the crosshair's switch does.
        made.Get<StoredSetting>()!.Remove();
        Toggle toggle = made.Get<Toggle>()!;
        toggle.SetQuietly(IsWanted);
        toggle.Changed = new();
        toggle.Changed.Add(static isOn =>
        {
            Settings.SetInt(DisabledSetting, isOn ? 0 : 1);
            Instance?.FollowSwitch();
        });
        return true;
    });

    static bool IsWanted => Settings.GetInt(DisabledSetting) == 0;

    protected override void Created()
    {
        Instance = this;
        string number = ReadSetting("ApplicationId", "", "Number of the game at Discord, where friends then read what is played. Empty for none.");
        if (long.TryParse(number, out long id)) ApplicationId = id;
        PublicServers = ReadSetting("PublicServers", "localhost", "Names of lobby servers that everybody can reach, separated by semicolons. From lobbies there friends can be invited.")
            .Split(';', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
        headsAddress = ReadSetting("HeadsAddress", "https://localhost/heads/", "Web address of a folder with a PNG of each species, for Discord to show.");
        RichPresence.OnJoin += Join;
        RichPresence.OnJoinRequest += AnswerRequest;
    }

    static string ReadSetting(string name, string value, string about) => VornakMultiplayerPlugin.Instance!.Config.Bind("Presence", name, value, about).Value;

    protected override void Removed()
    {
        RichPresence.OnJoin -= Join;
        RichPresence.OnJoinRequest -= AnswerRequest;
        if (Instance == this) Instance = null;
    }

    protected override void Frame()
    {
        untilLook -= Time.UnscaledDelta;
        if (ApplicationId == null || untilLook > 0) return;
        untilLook = Pause;
        if (IsWanted) RichPresence.Activity = Describe();
        FollowSwitch();
    }

    void FollowSwitch()
    {
        if (IsWanted == isShown || ApplicationId == null) return;
        isShown = IsWanted;
        long? shown = isShown ? ApplicationId : null;
        line = line.ContinueWith(_ => RichPresence.AppId = shown, TaskScheduler.Default);
    }

    Activity Describe()
    {
        VornakMultiplayerPlugin plugin = VornakMultiplayerPlugin.Instance!;
        bool isInLobby = MultiplayerSession.IsInLobby, isPublic = isInLobby && PublicServers.Any(plugin.lobbyServerAddress.Contains);
        string species = PlayerScript.player?.bodyScript is { } body && body != null ? body.speciesName : "", scene = SceneList.Current.Name, lobby = plugin.GetCurrentLobbyId();
        string doing = isInLobby ? MultiplayerSession.PvpEnabled ? "PVP" : "CO-OP" : species.Length > 0 ? species : "In main menu";
        return new()
        {
            Details = GameManager.main is { hardMode: true } ? doing + " | BRUTAL" : doing,
            State = scene switch
            {
                MainMenuManager.Scene => "Chooses level",
                LevelLoader.Scene => LevelNames.ResolveCustom(CustomLevelProgress.ActiveHash, "Custom level"),
                _ => LevelNames.Resolve(scene)
            },
            SmallImage = isInLobby ? RichPresence.Activity.SmallImage : species.Length > 0 ? new($"{headsAddress}{species}.png", species) : null,
            Party = isInLobby ? new(lobby, MultiplayerSession.PlayerCount, MultiplayerSession.MaxPlayers, isPublic) : null,
            JoinSecret = isPublic ? $"{lobby}:{VornakMultiplayerPlugin.PluginVersion}" : null
        };
    }

    // ---- What friends ask, on a thread of the line ----

    static void Join(string secret) => VornakMultiplayerPlugin.Instance?.RunOnMainThread(() =>
    {
        VornakMultiplayerPlugin plugin = VornakMultiplayerPlugin.Instance;
        string[] parts = secret.Split(':');
        if (MultiplayerSession.IsActive) plugin.status = "You cant join discord invite while already in game";
        else if (parts.Length < 2) plugin.status = "The invite is invalid.";
        else if (parts[1] != VornakMultiplayerPlugin.PluginVersion) plugin.status = "Mismatching game version.";
        else plugin.JoinLobby(parts[0]);
    });

    static void AnswerRequest(IPCUser user) =>
        RichPresence.AnswerJoinRequest(user, MultiplayerSession.IsActive && MultiplayerSession.PlayerCount < MultiplayerSession.MaxPlayers);
}
