using Vornak.Engine.Interface;

namespace Vornak.Online;

/// <summary>
/// What players see of their lobby and say to each other while they play. It outlives every scene. What else is to be shown goes onto
/// its <see cref="Ui"/>.
/// </summary>
public sealed partial class MultiplayerHud : Component
{
    public static MultiplayerHud? Instance { get; private set; }

    /// <summary>By a window that leaves no room for a chat.</summary>
    internal static bool IsCovered => VornakMultiplayerPlugin.Instance is { visible: true } || ArsenalMenu.IsOpen;

    public MultiplayerHudUi Ui { get; private set; } = null!;

    Nametags nametags = null!;
    CoopMarkers markers = null!;
    PlayersPanel players = null!;
    DeathTexts deathTexts = null!;
    FinalLeaderboard leaderboard = null!;

    /// <summary>The key that hangs over a used button, or over the player, says too little.</summary>
    Label useAgain = null!;

    internal NetworkStatistics Statistics { get; private set; } = null!;

    protected override void Created()
    {
        Instance = this;
        Ui = Owner.Add<MultiplayerHudUi>();
        ChatPictures.Add();
        // What lies further up comes later.
        (nametags, markers, deathTexts, leaderboard, players, Statistics) = (new(Ui), new(Ui), new(Ui), new(Ui), new(Ui), new(Ui));
        useAgain = LobbyKit.CreateText(Ui.OverWorld.Transform, "PRESS [USE] TO REACTIVATE", 0, 0, 0, 0, 18, bold: true, color: Engine.Graphics.Color.White);
        useAgain.Box.Pin(new(0.5f, 0), new(0, 330), new(700, 34));
        useAgain.Shadow = 0.6f;
        BuildChat();
        Canvas.WillAllBeDrawn += PlaceLabels;
    }

    protected override void Removed()
    {
        Canvas.WillAllBeDrawn -= PlaceLabels;
        if (Instance == this) Instance = null;
    }

    /// <summary>After all fields have read what was typed: the letter that opens the chat is none of it, and the last one before Return is.</summary>
    protected override void AfterFrame()
    {
        bool isCovered = IsCovered;
        if (isCovered) CloseChat();
        Ui.Canvas.Owner.Active = MultiplayerSession.IsInLobby || log.IsMoving;
        Ui.Play.Owner.Active = MultiplayerSession.IsInLobby && !isCovered;
        chat.Owner.Active = !isCovered;
        RunChat();
        PlaceLog(isCovered || !ChatOpen && IsAmongButtons);
        ReadKeys();
        leaderboard.Update();
        if (!MultiplayerSession.IsInLobby) return;
        markers.ReadKeys();
        players.Update();
        deathTexts.Update(hasRoom: !players.IsShown);
        useAgain.Owner.Active = NetworkAvatarManager.LocalBody is { isAlive: true } && WorldReplication.Instance is { environment.OffersUsed: true };
        Statistics.Update();
    }

    void PlaceLabels()
    {
        if (!Ui.Play.Owner.IsActive) return;
        // Names and what players say would lie over the pause menu, too.
        Ui.OverWorld.Owner.Active = MissionManager.main is not { finished: true } && GameManager.main is not { paused: true };
        if (!Ui.OverWorld.Owner.Active) return;
        nametags.Place();
        bubbles.Place();
        markers.Place();
    }
}
