using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Input;
using Vornak.Menu;
using Vornak.Mobile;
using Vornak.Player;

namespace Vornak.Online;

/// <summary>What online play does by keys, as buttons at the upper edge for whoever plays with fingers.</summary>
sealed class QVMobileMultiplayerControls : LobbyPart
{
    const int Order = 520;
    const float Top = 14, Spacing = 10, BehindHiddenHud = 0.35f;

    /// <summary>Seven of them fit between the buttons of the game.</summary>
    static readonly Vector2 size = new(116, 62);

    static readonly Color idle = new(0, 0, 0, 0.5f), active = new(0.1f, 0.55f, 0.9f, 0.8f), line = new(1, 1, 1, 0.36f);

    readonly List<SceneObject> inPlay = [];
    Box? bar;
    Image chat = null!, players = null!;
    bool playersShown;

    protected internal override void Frame()
    {
        if (bar == null && !TouchScreen.IsUsed) return;
        if (bar == null) Build();
        bool chatOpen = MultiplayerHud.Instance is { ChatOpen: true }, isFree = !Window.HaveKeys;
        if (!isFree) ShowPlayers(false);
        bar!.Owner.Active = TouchScreen.IsUsed;
        bar.Alpha = PlayerScript.player is { canvasVisible: false } ? BehindHiddenHud : 1;
        chat.Color = chatOpen ? active : idle;
        players.Color = playersShown ? active : idle;
        players.Owner.Active = isFree;
        foreach (SceneObject button in inPlay) button.Active = isFree && PlayerScript.player != null && SceneList.Current.Name != MainMenuManager.Scene;
    }

    protected internal override void LobbyEnded()
    {
        ShowPlayers(false);
        bar?.Transform.Parent!.Parent!.Owner.Remove();
        bar = null;
        inPlay.Clear();
    }

    void Build()
    {
        SceneObject home = new("QV Mobile MP Controls");
        home.Keep();
        bar = Box.Make("Bar", TouchParts.MakeCanvas("Canvas", home.Transform, Order).Transform).Pin(new(0.5f, 1), new(0, -Top), new(7 * (size.X + Spacing) - Spacing, size.Y));
        Stack row = bar.Owner.Add<Stack>();
        // Each button keeps its place, whichever others show.
        (row.Sideways, row.Spacing, row.Grows) = (true, Spacing, false);
        chat = AddButton("CHAT", static () =>
        {
            if (MultiplayerHud.Instance is not { } hud) return;
            if (hud.ChatOpen) hud.CloseChat();
            else hud.OpenChat();
        });
        players = AddButton("PLAYERS", () => ShowPlayers(!playersShown));
        AddKey("MARK", static () => Controls.Markers);
        AddKey("LAMP", static () => Controls.Headlamp);
        AddKey("SPRAY", static () => Controls.Graffiti);
        AddKey("CARRY", static () => Key.C);
        AddKey("WHINE", static () => Controls.Whine);
    }

    Image AddButton(string word, Action pressed)
    {
        PlainLabel label = TouchParts.MakeButton(word, bar!.Transform, word, 22, idle, line, pressed);
        Image button = label.Transform.Parent!.Owner.Get<Image>()!;
        button.Box.Pin(new(0, 1), default, size);
        return button;
    }

    void AddKey(string word, Func<Key> key) => inPlay.Add(AddButton(word, () => QVInput.PulseVirtualKey(key(), 2)).Owner);

    /// <summary>As if the key were held.</summary>
    void ShowPlayers(bool areShown)
    {
        if (areShown == playersShown) return;
        playersShown = areShown;
        QVInput.SetVirtualKey(Controls.SeePlayers, areShown);
    }
}
