using System.Globalization;
using System.Text;
using Vornak.Engine.Interface;

namespace Vornak.Online;

// A level of the player's own: from the clipboard into the lobby, and what others would like to play.
public sealed partial class MultiplayerLobbyUi
{
    /// <summary>In between a host can turn out somebody who never stops asking.</summary>
    const double SecondsBetweenSuggestions = 10;

    /// <summary>The question may come in the middle of a fight: a click just then is a shot, and takes nobody to another level.</summary>
    const double SecondsBeforeLoad = 0.7;

    CustomLevelBrowserUi browser = null!;
    Label levelText = null!, suggestionText = null!;
    Button levelButton = null!;
    Dialog suggestionDialog = null!;

    /// <summary>What the dialog asks about, and what came since, with the name of whoever would like it.</summary>
    CustomLevelSuggestionPacket suggestion;
    (string Player, CustomLevelSuggestionPacket Level)? newSuggestion;
    double nextSuggestion, mayLoadAt;
    string? shownLevel;

    void CreateLevelGroup(Transform parent, float x, float y)
    {
        Transform group = LobbyKit.CreateGroup(parent, "CUSTOM LEVEL", x, y, 600, 90);
        levelText = LobbyKit.CreateText(group, "", -75, -12, 400, 28, 13, HorizontalAlignment.Left, color: LobbyKit.Dim);
        AddIcon(group, "paste", 156, -12, 42, "Paste level from clipboard", plugin.PasteCustomLevel);
        levelButton = AddIcon(group, "play", 208, -12, 42, "Start level / suggest level to host", () =>
        {
            if (MultiplayerSession.IsHosting) plugin.StartCustomLevel();
            else plugin.SuggestCustomLevel();
        });
        AddIcon(group, "search", 260, -12, 42, "Browse levels", () => browser.Toggle());
    }

    Button AddIcon(Transform parent, string icon, float x, float y, float height, string tip, Action act)
    {
        Button button = LobbyKit.CreateIconButton(parent, icon, x, y, 44, height);
        button.Clicked.Add(act);
        tooltips.Add(button, tip);
        return button;
    }

    void RefreshLevel()
    {
        levelButton.Interactive = MultiplayerSession.IsActive && plugin.customLevelJson.Length > 0;
        if (shownLevel == plugin.customLevelJson) return;
        shownLevel = plugin.customLevelJson;
        levelText.Text = LevelStatus(shownLevel);
    }

    internal static string LevelStatus(string json) =>
        json.Length == 0 ? "NOT LOADED" : string.Create(CultureInfo.InvariantCulture, $"LOADED [{Encoding.UTF8.GetByteCount(json) / 1024f:0.#} KB]");

    void CreateSuggestionDialog()
    {
        suggestionDialog = Dialog.Create(Root, "CUSTOM LEVEL SUGGESTION", 580, 260);
        suggestionText = LobbyKit.CreateText(suggestionDialog.Panel, "", 0, 0, 500, 100, 16, tags: false);
        (suggestionText.Wrap, suggestionText.Overflow) = (true, TextOverflow.Ellipsis);
        AddAnswers(suggestionDialog, -88, "LOAD", () =>
        {
            if (Time.UnscaledNow < mayLoadAt) return;
            suggestionDialog.Close();
            plugin.StartCatalogCustomLevel(suggestion.LevelCode, "Untitled");
        }, "DECLINE");
    }

    /// <summary>The newest wish takes the place of an older one. It also shows while the lobby window is closed.</summary>
    internal void ShowCustomLevelSuggestion(string playerName, CustomLevelSuggestionPacket wish)
    {
        if (MultiplayerSession.IsHosting && root != null) newSuggestion = (playerName, wish);
    }

    void RefreshSuggestion()
    {
        if (!MultiplayerSession.IsHosting)
        {
            newSuggestion = null;
            suggestionDialog.Close();
        }
        if (suggestionDialog.IsOpen) nextSuggestion = Time.UnscaledNow + SecondsBetweenSuggestions;
        else if (Time.UnscaledNow < nextSuggestion) return;
        if (newSuggestion is not var (player, level)) return;
        (suggestion, newSuggestion) = (level, null);
        suggestionText.Text = $"{player} suggests loading their map ({level.SizeKiB} KiB).";
        if (!suggestionDialog.IsOpen) mayLoadAt = Time.UnscaledNow + SecondsBeforeLoad;
        suggestionDialog.Open();
    }
}
