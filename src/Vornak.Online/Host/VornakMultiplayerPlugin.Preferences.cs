using Vornak.Online;

/// <summary>Names, settings and presets that outlive the run.</summary>
public sealed partial class VornakMultiplayerPlugin
{
    const int LongestPresetName = 32;

    ConfigEntry<string> masterUrl = null!, savedPlayerName = null!, savedLobbyName = null!;
    List<Func<bool>> lobbySettingSavers = [];
    List<LobbyPreset> lobbyPresets = [];

    /// <summary>This player has never run the game with online play before.</summary>
    public bool firstBoot;
    public string playerName = "Player", lobbyName = "Lobby";

    /// <summary>As the player edits them; they hold for the lobby once they are applied.</summary>
    public LobbySettings lobbySettings = new();

    /// <summary>As they hold for the hosted lobby.</summary>
    LobbySettings? appliedSettings;
    bool hasAddonChanges;

    /// <summary>The host has changed what the others don't feel yet.</summary>
    public bool HasUnappliedSettings =>
        MultiplayerSession.IsHosting && (hasAddonChanges || lobbySettings != appliedSettings || lobbyName != hostedLobbyDisplayName);

    public IReadOnlyList<LobbyPreset> LobbyPresets => lobbyPresets;

    void BindPreferences()
    {
        masterUrl = Config.Bind("Network", "MasterUrl", DefaultDirectory, "Lobby directory URL.");
        if (TryNormalizeServerAddress(masterUrl.Value, out string address)) masterUrl.Value = address;
        lobbyServerAddress = DisplayServerAddress(masterUrl.Value);
        savedPlayerName = Config.Bind("Lobby", "PlayerName", playerName, "Name shown to other players.");
        savedLobbyName = Config.Bind("Lobby", "LobbyName", lobbyName, "Default name for new lobbies.");
        lobbySettingSavers = LobbySettingsSchema.BindConfig(Config, () => lobbySettings);
        (playerName, lobbyName) = (savedPlayerName.Value, savedLobbyName.Value);
    }

    /// <summary>A client's lobby settings are his host's, and not kept.</summary>
    public void SaveLobbyPreferences()
    {
        if (MultiplayerSession.IsGuest) return;
        bool hasChanged = LobbySettingsSchema.SetIfChanged(savedPlayerName, playerName) | LobbySettingsSchema.SetIfChanged(savedLobbyName, lobbyName);
        foreach (Func<bool> saver in lobbySettingSavers) hasChanged |= saver();
        if (hasChanged) Config.Save();
    }

    /// <summary>The host has changed a setting of an add-on, which alone knows what it was before.</summary>
    internal void NoteAddonChange() => hasAddonChanges = true;

    void NoteAppliedLobbySettings(LobbySettings settings)
    {
        (appliedSettings, hasAddonChanges) = (settings with { }, false);
        VornakMultiplayer.MultiplayerApi.NotifyHostSettingsApplied();
    }

    public void LoadLobbyPresets()
    {
        lobbyPresets = [];
        try { lobbyPresets = LobbyPresetStore.Load(); }
        catch (Exception error) { LogInfo($"Could not load lobby presets: {error.Message}"); }
    }

    public LobbyPreset CreateLobbyPreset(string name) => new() { name = name, settings = lobbySettings with { } };

    /// <summary>Replaces the preset of that name. If it cannot be kept, everything stays and the error reaches the caller.</summary>
    public void SaveLobbyPreset(string? name)
    {
        string trimmed = (name ?? "").Trim();
        if (trimmed.Length == 0) throw new InvalidOperationException("Preset name is empty.");
        LobbyPreset preset = CreateLobbyPreset(trimmed.Length > LongestPresetName ? trimmed[..LongestPresetName] : trimmed);
        List<LobbyPreset> changed = [.. lobbyPresets];
        int place = changed.FindIndex(p => p.name.Equals(preset.name, StringComparison.OrdinalIgnoreCase));
        if (place >= 0) changed[place] = preset;
        else changed.Add(preset);
        Replace(changed);
    }

    public void ApplyLobbyPreset(LobbyPreset preset)
    {
        lobbySettings = preset.settings with { };
        SaveLobbyPreferences();
    }

    public void DeleteLobbyPreset(LobbyPreset preset)
    {
        if (lobbyPresets.Contains(preset)) Replace([.. lobbyPresets.Where(p => p != preset)]);
    }

    void Replace(List<LobbyPreset> changed)
    {
        LobbyPresetStore.Save(changed);
        lobbyPresets = changed;
    }
}
