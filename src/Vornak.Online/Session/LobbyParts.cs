namespace Vornak.Online;

/// <summary>Tells the parts of a lobby what happens in it. They stand in the order of their work.</summary>
public sealed class LobbyParts(params LobbyPart[] parts)
{
    /// <summary>The line of the lobby that they know of; nothing outside.</summary>
    RelayLink? lobby;
    SettingsPacket rules = new();
    bool isInScene;

    /// <summary>On a client: the host has said that he goes elsewhere. What comes behind that is about the scene there.</summary>
    bool isFollowing;

    static RelayLink? OpenLobby => MultiplayerSession.IsInLobby && MultiplayerSession.LobbySettingsReceived ? MultiplayerSession.link : null;

    /// <summary>Once a frame.</summary>
    public void Update()
    {
        if (lobby != OpenLobby) EndLobby();
        if (lobby == null && OpenLobby is { } opened) BeginLobby(opened);
        if (lobby == null) return;
        TellRules();
        if (!isInScene)
        {
            isInScene = true;
            Tell(static (part, scene) => part.SceneBegan(scene), SceneList.Current);
        }
        TellNews(sceneEnds: false);
        Tell(static (part, _) => part.Frame(), 0);
    }

    public void Step()
    {
        if (isInScene && lobby == OpenLobby) Tell(static (part, _) => part.Step(), 0);
    }

    public void AfterFrame()
    {
        if (isInScene && lobby == OpenLobby) Tell(static (part, _) => part.AfterFrame(), 0);
    }

    void BeginLobby(RelayLink opened)
    {
        (lobby, rules) = (opened, MultiplayerSession.Rules);
        SceneList.Ending += EndScene;
        Tell(static (part, rules) => part.Rules = rules, rules);
        Tell(static (part, _) => part.LobbyBegan(), 0);
    }

    void EndLobby()
    {
        if (lobby == null) return;
        (lobby, isInScene, isFollowing) = (null, false, false);
        SceneList.Ending -= EndScene;
        Tell(static (part, _) => part.LobbyEnded(), 0, backwards: true);
    }

    void EndScene()
    {
        if (lobby != OpenLobby) EndLobby();
        if (!isInScene) return;
        TellNews(sceneEnds: true);
        isInScene = false;
        Tell(static (part, _) => part.SceneEnds(), 0, backwards: true);
    }

    void TellRules()
    {
        SettingsPacket before = rules;
        rules = MultiplayerSession.Rules;
        if (rules == before) return;
        Tell(static (part, rules) => part.Rules = rules, rules);
        Tell(static (part, before) => part.RulesChanged(before), before);
    }

    /// <summary>In the order in which it came about.</summary>
    void TellNews(bool sceneEnds)
    {
        isFollowing &= !VornakMultiplayerPlugin.IsWithHost;
        while ((!isFollowing || sceneEnds && MultiplayerSession.HasNewsOfScene) && MultiplayerSession.TryTakeNews(out LobbyNews news))
        {
            isFollowing |= news.Packet is ScenePacket;
            Tell(static (part, news) =>
            {
                if (news.Packet != null) part.PacketCame(news.Peer, news.Packet);
                else if (news.Came) part.PeerCame(news.Peer);
                else part.PeerLeft(news.Peer);
            }, news);
        }
    }

    /// <summary>A part that fails costs the others nothing.</summary>
    /// <param name="backwards">Whoever changed something last puts it back first.</param>
    void Tell<T>(Action<LobbyPart, T> what, T about, bool backwards = false)
    {
        for (int i = 0; i < parts.Length; i++)
        {
            LobbyPart part = parts[backwards ? parts.Length - 1 - i : i];
            try { what(part, about); }
            catch (Exception error) { Log.Warning($"{part.GetType().Name} failed in the lobby: {error}"); }
        }
    }
}
