using Vornak.Editor;
using Vornak.Engine.Audio;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Input;
using Vornak.Menu;
using Vornak.Mobile;
using Vornak.Player;

namespace Vornak.Online;

// The chat: what was said, and the line that is being typed.
public sealed partial class MultiplayerHud
{
    const int MostLines = 80, MostTyped = 160;

    /// <summary>A flood of lines is no noise.</summary>
    const double SecondsBetweenSounds = 0.2;

    /// <summary>From the bottom: the field, the log, and how the line may go on, in three lines at most.</summary>
    const float Margin = 20, AboveHealth = 160, FieldHeight = 38, LogBottom = 42, SuggestionsHeight = 64;

    /// <summary>In the level editor all of it stands above the palette, which shrinks less than this in small windows.</summary>
    const float EditorLift = 165;

    /// <summary>Large windows, the menu and the results leave room for the newest lines at the bottom.</summary>
    const float BelowWindows = 86;

    Box chat = null!, belowWindows = null!;

    readonly List<ChatEntry> history = [];
    List<string> suggestions = [];
    double nextSound;
    ChatLog log = null!;
    ChatBubbles bubbles = null!;

    /// <summary>What shows only while a line is typed.</summary>
    Window typing = null!;
    InputField field = null!;
    PlainLabel suggested = null!;

    /// <summary>How to begin, until the player has done so once.</summary>
    Label hint = null!;
    bool wasOpened;

    /// <summary>Oldest first.</summary>
    public IReadOnlyList<ChatEntry> ChatHistory => history;

    public bool ChatOpen => typing.Owner.Active;

    void BuildChat()
    {
        bubbles = new(Ui);
        Box home = Box.Make("Chat", Ui.Canvas.Transform).Pin(default, new(Margin, AboveHealth), new(ChatLog.Width, LogBottom + ChatLog.Height));
        // Who sees nothing but a message can talk meanwhile.
        home.Owner.Add<Canvas>().Order = ScreenMessageOverlay.Order + 1;
        // Between the health and the stick of touch controls.
        TouchPlace place = home.Owner.Add<TouchPlace>();
        (place.anchor, place.pivot, place.position) = (new(0, 1), new(0, 1), new(Margin, -264));
        chat = Box.Make("Lifted", home.Transform).Fill();
        log = ChatLog.Make(chat.Transform);
        log.Get<Box>()!.Pin(default, new(0, LogBottom), new(ChatLog.Width, ChatLog.Height));
        belowWindows = Box.Make("Chat below windows", Ui.Canvas.Transform).Pin(new(0.5f, 0), new(0, 2), new(ChatLog.Width, BelowWindows));
        hint = LobbyKit.CreateText(chat.Transform, "", 0, 0, 0, 0, 14, HorizontalAlignment.Left, color: Engine.Graphics.Color.White.WithAlpha(0.45f));
        hint.Box.Pin(default, new(8, 0), new(ChatLog.Width, FieldHeight));
        hint.Owner.Active = false;
        typing = Box.Make("Typing", chat.Transform).Fill().Owner.Add<Window>();
        typing.TakesKeys = true;
        field = LobbyKit.CreateInput(typing.Transform, "", 0, 0, ChatLog.Width, FieldHeight, MostTyped, 15);
        field.Get<Box>()!.Pin(default, default, new(ChatLog.Width, FieldHeight));
        field.Changed.Add(Suggest);
        suggested = Box.Make("Suggestions", typing.Transform).Pin(default, new(0, LogBottom + ChatLog.Height + 4), new(ChatLog.Width, SuggestionsHeight)).Owner.Add<PlainLabel>();
        (suggested.FontSize, suggested.Vertical, suggested.Wrap, suggested.Overflow) = (14 * LobbyKit.TypeScale, VerticalAlignment.Bottom, true, TextOverflow.Ellipsis);
        suggested.TakesHits = false;
        suggested.Color = Engine.Graphics.Color.White.WithAlpha(0.68f);
        typing.Owner.Active = false;
    }

    // ---- What was said ----

    /// <summary>Tells this player alone.</summary>
    public static void AddSystemMessage(string message) => Instance?.AddMessage(ChatText.System, message, 0);

    public void AddMessage(string sender, string message, ushort peerId)
    {
        message = ChatText.Message(message);
        if (message.Length == 0) return;
        ChatEntry entry = new(peerId == 0 ? ChatText.System : ChatText.Name(sender), message, peerId, Time.UnscaledNow, DateTime.Now.ToString("HH:mm"));
        history.Add(entry);
        if (history.Count > MostLines) history.RemoveAt(0);
        log.Add(entry, MostLines);
        if (peerId != 0) bubbles.Add(entry);
        bool isNews = peerId != 0 ? peerId != MultiplayerSession.LocalPeerId : message.Contains("joined") || message.Contains("left");
        if (!isNews || Time.RealNow < nextSound) return;
        nextSound = Time.RealNow + SecondsBetweenSounds;
        Sound.PlayInterface(Resources.Load<AudioClip>("Sounds/Hitmark"));
    }

    /// <summary>Another lobby begins.</summary>
    public void ResetChat()
    {
        CloseChat();
        history.Clear();
        log.Clear();
    }

    // ---- The line that is being typed ----

    void RunChat()
    {
        // The menu has its entries at the left.
        float aside = SceneList.Current.Name == MainMenuManager.Scene ? Ui.Canvas.Box.Area.Size.X / chat.Transform.Parent!.LocalScale.X - ChatLog.Width - 2 * Margin : 0;
        chat.AnchoredPosition = new(aside, LevelEditor.main == null ? 0 : EditorLift);
        if (!MultiplayerSession.IsInLobby) CloseChat();
        else if (!ChatOpen)
        {
            if (QVInput.GetKeyDown(Controls.OpenChat) && !EndsMission(Controls.OpenChat)) OpenChat();
        }
        else if (typing.GetKeyDown(Key.Escape) || typing.GetKeyDown(Controls.CloseChat)) CloseChat();
        else if (typing.GetKeyDown(Key.Return) || typing.GetKeyDown(Key.KeypadEnter)) Submit();
        else if (typing.GetKeyDown(Key.Tab) && suggestions.Count > 0) Complete();
        if (ChatOpen && !field.IsFocused) KeepFocus();
        if (!Pointer.IsOverInterface) log.Turn(typing.Wheel.Y);
        // The pause menu stands in the same place.
        chat.Alpha = ChatOpen || GameManager.main is not { paused: true } ? 1 : 0;
        ShowHint();
    }

    /// <summary>The menu and the results have buttons where lines show in play.</summary>
    static bool IsAmongButtons => SceneList.Current.Name == MainMenuManager.Scene || MissionManager.main is { finished: true };

    void PlaceLog(bool isBelow)
    {
        // On a small screen the lobby window leaves no room below it.
        belowWindows.Alpha = SmallScreen.IsUsed && VornakMultiplayerPlugin.Instance is { visible: true } ? 0 : 1;
        Transform place = isBelow ? belowWindows.Transform : chat.Transform;
        if (log.Transform.Parent == place) return;
        log.Transform.SetParent(place, keepWorld: false);
        (log.Get<Box>()!.AnchoredPosition, log.Room) = isBelow ? (Vector2.Zero, BelowWindows) : (new(0, LogBottom), ChatLog.Height);
    }

    /// <summary>A click on the log must not take the keys away, nor a key that is held for long.</summary>
    void KeepFocus()
    {
        int caret = field.Caret;
        field.Focus();
        field.Caret = caret;
    }

    void ShowHint()
    {
        bool isShown = !wasOpened && !ChatOpen && VornakMultiplayerPlugin.Instance is { firstBoot: true } && MultiplayerSession.IsInLobby
            && SceneList.Current.Name != MainMenuManager.Scene && PlayerScript.player is not { canvasVisible: false } && !EndsMission(Controls.OpenChat);
        if (isShown && !hint.Owner.Active) hint.Text = TouchScreen.IsUsed ? "Tap CHAT to open the chat" : $"{Controls.OpenChat} opens the chat";
        hint.Owner.Active = isShown;
    }

    /// <summary>The results are left by the same key.</summary>
    static bool EndsMission(Key key) => key is Key.Return or Key.KeypadEnter && MissionManager.main is { finished: true };

    public void OpenChat()
    {
        if (ChatOpen || !MultiplayerSession.IsInLobby) return;
        field.Text = "";
        typing.Owner.Active = true;
        wasOpened = true;
        log.Open(true);
        Suggest();
    }

    public void CloseChat()
    {
        if (!ChatOpen) return;
        typing.Owner.Active = false;
        log.Open(false);
    }

    void Submit()
    {
        string message = ChatText.Message(field.Text);
        CloseChat();
        if (message.Length == 0 || ChatCommandSystem.TryHandle(message)) return;
        if (message.StartsWith('>')) message = ChatText.Quote + message + ChatText.EndOfColor;
        AddMessage(MultiplayerSession.PlayerName(MultiplayerSession.LocalPeerId), message, MultiplayerSession.LocalPeerId);
        MultiplayerSession.SendChat(message);
    }

    void Suggest()
    {
        suggestions = ChatSuggestions.For(field.Text);
        suggested.Text = suggestions.Count > 0 ? string.Join("    ", suggestions) : "Type / to view the list of commands";
    }

    void Complete()
    {
        field.Text = suggestions[0];
        field.Caret = field.Text.Length;
    }
}
