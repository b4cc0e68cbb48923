/*
 * Puts a bar of buttons, and some more for abilities, over the game for players who use a touch
 * screen. Frame builds them when touch is first in use and from then on decides each frame which
 * of them show. Most buttons pulse a virtual key, so the code that listens to keys serves them
 * too; PLAYERS holds its key until it is pressed again, and CHAT calls the chat directly.
 * LobbyEnded lets go of the key and takes everything down.
 */
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Input;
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

    /// <summary>Above the stick that aims, beside the button for slow motion.</summary>
    static readonly Vector2 abilitySize = new(146, 78), abilityPlace = new(-308, 430);

    static readonly Color idle = new(0, 0, 0, 0.5f), active = new(0.1f, 0.55f, 0.9f, 0.8f), line = new(1, 1, 1, 0.36f);

    readonly List<SceneObject> inPlay = [];
    /// <summary>
    /// These hang beside the bar and not in it, each with its own condition, which Frame asks anew.
    /// </summary>
    readonly List<(SceneObject Button, Func<bool> IsOffered)> abilities = [];
    Box? bar;
    Image chat = null!, players = null!;

    /// <summary>In the level editor: it has the upper edge for itself.</summary>
    Box? playtest;

    /// <summary>
    /// Whether the virtual key is being held. Only ShowPlayers changes it, so that flag and key
    /// stay in step.
    /// </summary>
    bool playersShown;

    protected internal override void Frame()
    {
        // Once built, the bar is kept when touch is no longer used; the code below then hides it.
        if (bar == null && !TouchScreen.IsUsed) return;
        if (bar == null) Build();
        bool chatOpen = MultiplayerHud.Instance is { ChatOpen: true }, isFree = !Window.HaveKeys;
        // Closes the list for good when a window takes the keys, so it does not come back by
        // itself when that window closes.
        if (!isFree) ShowPlayers(false);
        // Another window in front lets go of all keys.
        if (playersShown) QVInput.SetVirtualKey(Controls.SeePlayers, true);
        bar!.Owner.Active = TouchScreen.IsUsed;
        bar.Alpha = PlayerScript.player is { canvasVisible: false } ? BehindHiddenHud : 1;
        chat.Color = chatOpen ? active : idle;
        players.Color = playersShown ? active : idle;
        chat.Owner.Active = !MultiplayerHud.IsCovered;
        players.Owner.Active = isFree;
        bool isInPlay = isFree && PlayerScript.player != null && GameManager.IsInLevel;
        foreach (SceneObject button in inPlay) button.Active = isInPlay;
        // TouchScreen.IsUsed is asked again because hiding the bar does not hide these buttons.
        // The condition of the ability comes last and is asked only when all others hold.
        foreach ((SceneObject button, Func<bool> isOffered) in abilities) button.Active = isInPlay && TouchScreen.IsUsed && GameManager.main is { paused: false } && isOffered();
        KeepClear();
    }

    /// <summary>Below the button that tests the level.</summary>
    void KeepClear()
    {
        float top = Top;
        // Heights count from the lower edge of the window. If the playtest button ends 80 pixels
        // below the upper edge and the scale is 2, the bar moves to 80 / 2 + 10 = 50; it never
        // stands higher than Top.
        if (playtest is { IsRemoved: false, Owner.IsActive: true })
            top = Math.Max(Top, (GameWindow.Size.Y - playtest.Area.Transform(playtest.Transform.Matrix).Min.Y) / bar!.Transform.WorldScale.Y + Spacing);
        if (bar!.AnchoredPosition.Y != -top) bar.AnchoredPosition = new(0, -top);
    }

    protected internal override void SceneBegan(Scene scene) => playtest = Find.Named("Playtest")?.Get<Box>();
    protected internal override void SceneEnds() => playtest = null;

    protected internal override void LobbyEnded()
    {
        ShowPlayers(false);
        // Two steps up from the bar is the object made in Build, so the canvas and the ability
        // buttons go with it.
        bar?.Transform.Parent!.Parent!.Owner.Remove();
        bar = null;
        inPlay.Clear();
        abilities.Clear();
    }

    void Build()
    {
        SceneObject home = new("QV Mobile MP Controls");
        home.Keep();
        // Seven buttons of 116 with six gaps of 10 make 872. Another button in the row needs the 7
        // raised as well.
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
        // CHANGE and LOCATE share a column and a key, which relies on their not being offered
        // together.
        AddAbility("CHANGE", 0, Key.J, static () => PropHuntSystem.AbilitiesVisible && PropHuntSystem.IsProp(MultiplayerSession.LocalPeerId));
        AddAbility("STUN", 1, Key.Mouse0, static () => PropHuntSystem.StunTarget() != 0);
        AddAbility("LOCATE", 0, Key.J, static () => PropHuntSystem.LocatorVisible);
    }

    Image AddButton(string word, Action pressed) => AddButton(word, bar!.Transform, pressed);

    static Image AddButton(string word, Transform parent, Action pressed)
    {
        PlainLabel label = TouchParts.MakeButton(word, parent, word, 22, idle, line, pressed);
        // The label sits directly on its button, so its parent is what gets placed and coloured.
        Image button = label.Transform.Parent!.Owner.Get<Image>()!;
        button.Box.Pin(new(0, 1), default, size);
        return button;
    }

    /// <summary>
    /// The key is looked up at each press and not when the button is made, so a binding changed in
    /// between still counts.
    /// </summary>
    void AddKey(string word, Func<Key> key) => inPlay.Add(AddButton(word, () => QVInput.PulseVirtualKey(key(), 2)).Owner);

    /// <param name="column">From the right.</param>
    void AddAbility(string word, int column, Key key, Func<bool> isOffered)
    {
        Image button = AddButton(word, bar!.Transform.Parent!, () => QVInput.PulseVirtualKey(key, 2));
        // Anchored to the lower right corner, and each column goes further left by 156: column 0
        // is at -308, column 1 at -464.
        button.Box.Pin(new(1, 0), abilityPlace - new Vector2(column * (abilitySize.X + Spacing), 0), abilitySize);
        abilities.Add((button.Owner, isOffered));
    }

    /// <summary>As if the key were held.</summary>
    void ShowPlayers(bool areShown)
    {
        // Frame calls this with false in every frame in which a window has the keys; without this
        // test the virtual key would be released again each time.
        if (areShown == playersShown) return;
        playersShown = areShown;
        QVInput.SetVirtualKey(Controls.SeePlayers, areShown);
    }
}
