using System.Text;
using Vornak.Levels;
using Vornak.Online;

/// <summary>Custom levels: the one in hand, its way into the lobby, and wishes of others.</summary>
public sealed partial class VornakMultiplayerPlugin
{
    const int MostBytesOfPastedLevel = 8 << 20, MostBytesOfHostedCatalogLevel = 4 << 20;

    public string customLevelJson = "", customLevelCode = "";

    /// <summary>Under it the rank of the level in hand is kept; empty for one that nobody lists.</summary>
    string customLevelHash = "";

    public void PasteCustomLevel()
    {
        string pasted = Clipboard.Text.Trim();
        if (pasted.Length == 0)
        {
            status = "Clipboard does not contain a custom level.";
            return;
        }
        try { TakeLevelInHand(CustomLevelCode.DecodeAndValidateLevelCode(pasted, MostBytesOfPastedLevel)); }
        catch (Exception error)
        {
            customLevelJson = "";
            status = $"Could not load custom level: {error.Message}";
        }
    }

    void TakeLevelInHand(string json)
    {
        (customLevelJson, customLevelCode, customLevelHash) = (json, Compression.Compress(json), "");
        status = $"Custom level loaded ({Encoding.UTF8.GetByteCount(json) / 1024} KiB).";
    }

    /// <summary>The level in hand, for everybody in the lobby.</summary>
    public void StartCustomLevel()
    {
        if (!MultiplayerSession.IsHosting)
        {
            status = "Create a lobby before starting a custom level.";
            return;
        }
        if (customLevelJson.Length == 0)
        {
            status = "Paste a custom level first.";
            return;
        }
        try { StartLevelForLobby(customLevelJson, customLevelCode, customLevelHash); }
        catch (Exception error) { status = $"Could not start custom level: {error.Message}"; }
    }

    /// <summary>Fails, with everything as before, if the host itself does not get there.</summary>
    internal void StartLevelForLobby(string json, string code, string hash = "") =>
        MultiplayerSession.StartHostCustomLevel(json, code, () => StartCustomLevelLocally(json, hash));

    /// <param name="hash">Of the code by which players know the level.</param>
    bool StartCustomLevelLocally(string levelJson, string hash)
    {
        if (!SceneLoader.PlayLevel(levelJson)) return false;
        CustomLevelProgress.SetActive(hash);
        EndLocalLevelEditing();
        status = "Loading custom level...";
        return true;
    }

    public void SuggestCustomLevel()
    {
        if (!MultiplayerSession.IsGuest) status = "Join a lobby before suggesting a custom level.";
        else if (string.IsNullOrWhiteSpace(customLevelJson) || string.IsNullOrWhiteSpace(customLevelCode)) status = "Load a custom level before suggesting it.";
        else Suggest(customLevelJson, customLevelCode);
    }

    void Suggest(string json, string code)
    {
        try
        {
            MultiplayerSession.SuggestCustomLevel(code, (Encoding.UTF8.GetByteCount(json) + 1023) / 1024);
            status = "Custom level suggestion sent to the host.";
        }
        catch (Exception error) { status = $"Could not suggest custom level: {error.Message}"; }
    }

    /// <summary>The host plays it with everybody, a client suggests it, and offline it just starts.</summary>
    /// <param name="isOwn">It stands on the player's shelf, and goes back there from the editor.</param>
    public void StartCatalogCustomLevel(string code, string levelName, bool isOwn = false)
    {
        bool isHosting = MultiplayerSession.IsHosting, suggests = !isHosting && MultiplayerSession.IsConnected;
        status = $"Starting custom level: {levelName}";
        // A stranger's code may take long to unpack.
        Beside(() => Task.FromResult(CustomLevelCode.DecodeAndValidateLevelCode(code, isHosting ? MostBytesOfHostedCatalogLevel : int.MaxValue)), json =>
        {
            if (isHosting != MultiplayerSession.IsHosting) return;
            if (suggests) Suggest(json, code);
            else StartCatalogLevel(json, code);
            if (isOwn && SceneLoader.main?.levelEditString == json) NoteEditedLocalLevel(code, levelName);
        }, reason => status = $"Could not {(suggests ? "suggest" : "load")} custom level: {reason}");
    }

    void StartCatalogLevel(string json, string code)
    {
        (customLevelJson, customLevelCode, customLevelHash) = (json, code, CustomLevelProgress.GetHash(code));
        if (MultiplayerSession.IsHosting) StartCustomLevel();
        else
            try { StartCustomLevelLocally(json, customLevelHash); }
            catch (FormatException error) { status = $"Could not load custom level: {error.Message}"; }
    }

    /// <summary>A server without a window starts what its operator suggests; elsewhere the host is asked.</summary>
    void TakeLevelSuggestions() => MultiplayerSession.TakeAll<CustomLevelSuggestionPacket>((peer, suggestion) =>
    {
        if (string.IsNullOrWhiteSpace(suggestion.LevelCode)) return;
        if (headlessLobbyService.IsOperator(peer)) StartCatalogCustomLevel(suggestion.LevelCode, "Untitled");
        else Get<MultiplayerLobbyUi>()?.ShowCustomLevelSuggestion(MultiplayerSession.PlayerName(peer), suggestion);
    });
}
