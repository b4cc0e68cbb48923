/*
 * Runs a typed line that begins with "/" as a command, by looking its first word up in a table of
 * handlers. TryHandle cuts the line with Split, passes on the rest, and tells its caller whether
 * the line was used up or is still to be said. Handlers with conditions test them in one else-if
 * chain, so the order of the tests decides which refusal the player reads. /me and /swap also send
 * a request to the host, whose TryBroadcastActionRequest turns it into a system message. Add-ons
 * extend the same table through Register.
 */
using System.Globalization;
using VornakMultiplayer;

namespace Vornak.Online;

/// <summary>What players can do by typing a line that begins with "/". Only whoever types it reads the answer.</summary>
public static class ChatCommandSystem
{
    /// <summary>
    /// The typist's game builds its request with these and the host's compares against them, so
    /// both must hold the same values.
    /// </summary>
    const string Me = "/me", SwapCommand = "/swap";

    /// <summary>They get what stands behind the name. False leaves the line to the chat.</summary>
    static readonly Dictionary<string, Func<string, bool>> commands = new(StringComparer.OrdinalIgnoreCase)
    {
        ["/kill"] = Kill,
        [Me] = Always(Act),
        ["/spawn"] = Always(Spawn),
        [SwapCommand] = Always(Swap),
        ["/tp"] = Always(Teleport),
        ["/ban"] = Always(Ban),
        ["/kick"] = Always(Kick),
        ["/scale"] = Always(Scale),
        ["/clearblood"] = Always(ClearBlood),
        ["/changeteam"] = Always(ChangeTeam),
        ["/balanceteams"] = Always(BalanceTeams)
    };

    /// <summary>
    /// A live view of the table's keys: names that Register adds later appear in it, and adding one
    /// during an enumeration makes that enumeration throw.
    /// </summary>
    public static IReadOnlyCollection<string> CommandNames => commands.Keys;

    /// <summary>False for a line that is to be said.</summary>
    public static bool TryHandle(string message)
    {
        // Outside a lobby even a known command is left to the chat.
        if (!MultiplayerSession.IsInLobby || !message.StartsWith('/')) return false;
        (string command, string arguments) = Split(message);
        // False has two sources, a name that is not in the table and a handler that declines its
        // arguments, as Kill can.
        return commands.TryGetValue(command, out Func<string, bool>? act) && act(arguments);
    }

    /// <summary>For add-ons. Fails with an <see cref="ArgumentException"/> for a name that is none, or taken.</summary>
    public static void Register(string command, Action<string> handler)
    {
        // The pattern wants a slash and at least one more character, so null and "/" fail here. A
        // name with a space in it could never be found, because Split ends the name at the first
        // one.
        if (command is not ['/', _, ..] || command.Any(char.IsWhiteSpace)) throw new ArgumentException("A slash command without whitespace is required.", nameof(command));
        ArgumentNullException.ThrowIfNull(handler);
        // Add, unlike the indexer, throws for a taken name, and the table ignores case: "/KILL"
        // collides with "/kill".
        commands.Add(command, Always(arguments => MultiplayerApi.Invoke(command, () => handler(arguments))));
    }

    /// <summary>
    /// Makes a line count as handled whatever its handler answered, so a mistyped "/tp" brings up
    /// its usage and is not said aloud.
    /// </summary>
    static Func<string, bool> Always(Action<string> act) => arguments =>
    {
        act(arguments);
        return true;
    };

    static (string Command, string Arguments) Split(string message)
    {
        // Only the first blank divides, so names with spaces survive: "/tp  Ann Lee " becomes
        // "/tp" and "Ann Lee".
        int end = message.AsSpan().IndexOfAny(" \t\r\n\u00A0");
        return end < 0 ? (message, "") : (message[..end], message[end..].Trim());
    }

    static void Answer(string text) => MultiplayerSession.ShowSystemChat(text);

    /// <summary>0 for nobody.</summary>
    static ushort Find(string name) =>
        Array.Find(MultiplayerSession.PeerIds(), id => MultiplayerSession.PlayerName(id).Equals(name, StringComparison.OrdinalIgnoreCase));

    /// <summary>
    /// Null for a missing body as well as for a dead one, so callers need a single test.
    /// </summary>
    static BodyScript? LivingBody => NetworkAvatarManager.LocalBody is { isAlive: true } body ? body : null;

    // ---- What all are told: the host has the last word ----

    /// <summary>On the host: a line with which a player wants something told of himself. It is not shown as it stands.</summary>
    public static bool TryBroadcastActionRequest(ushort sender, string message)
    {
        // False on a client is what makes AskToTell send the line to the host instead.
        if (!MultiplayerSession.IsHosting || sender == 0) return false;
        (string command, string arguments) = Split(message);
        string name = MultiplayerSession.PlayerName(sender);
        if (command.Equals(Me, StringComparison.OrdinalIgnoreCase))
        {
            // A request without text is dropped, yet still returns true.
            if (arguments.Length > 0) MultiplayerSession.BroadcastSystemChat($"{name} {arguments}");
        }
        else if (command.Equals(SwapCommand, StringComparison.OrdinalIgnoreCase))
        {
            // The host tests the setting and the name again by its own state, not by what the
            // sender found in Swap. A request that fails here is dropped without an answer.
            if (MultiplayerSession.AllowSwap && Characters.TryFind(arguments, out Character chosen))
                MultiplayerSession.BroadcastSystemChat($"{name} will respawn as {chosen.Name}.");
        }
        else return false;
        return true;
    }

    static void AskToTell(string line)
    {
        // On the host the call itself tells everybody. A client gets false from it and sends the
        // line to the host alone.
        if (!TryBroadcastActionRequest(MultiplayerSession.LocalPeerId, line)) MultiplayerSession.SendChat(line, MultiplayerSession.HostPeerId);
    }

    static void Act(string text)
    {
        // Split has trimmed the text, so "/me" followed by blanks counts as empty too.
        if (text.Length == 0) Answer("Usage: /me <text>");
        else AskToTell($"{Me} {text}");
    }

    static void Swap(string name)
    {
        if (!MultiplayerSession.AllowSwap) Answer("/swap is disabled in this lobby.");
        else if (!Characters.TryFind(name, out Character chosen)) Answer("Usage: /swap <character name>");
        else
        {
            // The choice is made in the typist's own game; the request after it only has the
            // others told. It carries the name of the character found, not the text as typed.
            LocalPlayerReplication.ChooseCharacter(chosen);
            AskToTell($"{SwapCommand} {chosen.Name}");
        }
    }

    // ---- One's own body ----

    static bool Kill(string more)
    {
        // Text behind the name makes it ordinary chat: "/kill the boss" is said, not carried out.
        if (more.Length > 0) return false;
        if (!LocalPlayerReplication.KillLocalPlayer(PlayerDeathCause.SelfKill)) Answer("You are dead already.");
        return true;
    }

    static void Spawn(string more)
    {
        // Each pattern that does not refuse leaves its value behind, so the last branch has both a
        // living body and a place.
        if (MultiplayerSession.PvpEnabled) Answer("/spawn is disabled in PVP lobbies.");
        else if (more.Length > 0) Answer("Usage: /spawn.");
        else if (LivingBody is not { } body) Answer("You cannot use /spawn while dead.");
        else if (MapSpawn is not { } place) Answer("The map spawn point is not available yet.");
        else
        {
            NetworkAvatarManager.Teleport(body, place);
            Answer("Teleported to a map spawn point.");
        }
    }

    /// <summary>Any of his team in a level that has several, or else where he began.</summary>
    static Vector2? MapSpawn => CustomLevelSpawnSelection.PlacesToComeBack() is [var start, ..] ? LocalPlayerReplication.Stray(start) : LocalPlayerReplication.Instance?.SpawnPlace;

    static void Teleport(string name)
    {
        // The player's own name gives this id without a search, and his own body is then the goal.
        // For other names Find returns 0 when nobody bears them.
        ushort own = MultiplayerSession.LocalPeerId;
        // Without a connection the line is used up with no answer.
        if (!MultiplayerSession.IsConnected) return;
        if (MultiplayerSession.PvpEnabled) Answer("/tp is disabled in PVP lobbies.");
        else if (name.Length == 0) Answer("Usage: /tp <player name>");
        else if ((MultiplayerSession.LocalPlayerName.Equals(name, StringComparison.OrdinalIgnoreCase) ? own : Find(name)) is var target && target == 0)
            Answer($"Player {name} is not in the lobby.");
        else if (LivingBody is not { } body || (target == own ? body : NetworkAvatarManager.RemoteBodyForPeer(target)) is not { isAlive: true } other)
            Answer($"Player {name} is unavailable.");
        else if (!MultiplayerSession.IsHosting)
        {
            // A client does not move its body here but asks the host, naming the goal by id. The
            // answer below appears before any reply.
            MultiplayerSession.Send(new TeleportRequestPacket(target), MultiplayerSession.HostPeerId);
            Answer($"Teleporting to {name}...");
        }
        else
        {
            NetworkAvatarManager.Teleport(body, LocalPlayerReplication.Stray(other.Transform.Position));
            Answer($"Teleported to {name}.");
        }
    }

    static void Scale(string value)
    {
        // The invariant culture reads "0.5" alike under every system language and refuses "0,5". A
        // number that Clamp would alter is refused, not corrected, and NaN fails too because it
        // equals nothing.
        if (!MultiplayerSession.AllowScaleChanging) Answer("/scale is disabled in this lobby.");
        else if (!float.TryParse(value, NumberStyles.Float, CultureInfo.InvariantCulture, out float scale) || AvatarScaleHandler.Clamp(scale) != scale)
            Answer("Usage: /scale <0.25-3.0>");
        else if (LivingBody is not { } body) Answer("You cannot use /scale while dead.");
        else if (!AvatarScaleHandler.TrySet(body, scale)) Answer("Character scale is unavailable right now.");
        else Answer(string.Create(CultureInfo.InvariantCulture, $"Character scale set to {scale:0.##}."));
    }

    static void ClearBlood(string more)
    {
        // Inactive marks go as well. Text behind the command is ignored, and no packet is sent
        // from here.
        foreach (LevelPropLifetime mark in Engine.Scenes.Find.All<LevelPropLifetime>(includeInactive: true)) mark.Owner.Remove();
    }

    // ---- The host ----

    static void Ban(string name)
    {
        // A missing plugin gets the same refusal as one that may not ban. Naming the result of
        // Find inside the chain lets the last branch ban the very id that was tested.
        if (VornakMultiplayerPlugin.Instance is not { CanBanPlayers: true } plugin) Answer("Only the lobby host can use /ban.");
        else if (name.Length == 0) Answer("Usage: /ban <player name>");
        else if (Find(name) is var banned && banned == 0) Answer($"Player {name} is not in the lobby.");
        else
        {
            Answer($"Eliminating {name}...");
            plugin.BanPlayerFromCommand(name, banned);
        }
    }

    static void Kick(string name)
    {
        if (!MultiplayerSession.IsHosting) Answer("Only the lobby host can use /kick.");
        else if (name.Length == 0) Answer("Usage: /kick <player name>");
        else if (Find(name) is var kicked && kicked == 0) Answer($"Player {name} is not in the lobby.");
        else
        {
            // Uses the name as typed, while Find ignores case: "/kick ANN" removes Ann and reports
            // "ANN was kicked".
            string reason = $"{name} was kicked from the lobby.";
            MultiplayerSession.KickPeer(kicked, reason);
            Answer(reason);
        }
    }

    // ---- Teams ----

    static void ChangeTeam(string more)
    {
        // Open to every player, unlike /balanceteams, which asks for the host first.
        if (more.Length > 0) Answer("Usage: /changeteam.");
        else if (!TeamSystem.Enabled) Answer("Teams are disabled in this lobby.");
        else TeamSystem.ChangeTeam();
    }

    static void BalanceTeams(string more)
    {
        if (!MultiplayerSession.IsHosting) Answer("Only the lobby host can use /balanceteams.");
        else if (more.Length > 0) Answer("Usage: /balanceteams.");
        else if (!TeamSystem.Enabled) Answer("Teams are disabled in this lobby.");
        else
        {
            TeamSystem.BalanceTeams();
            Answer("Teams balanced.");
        }
    }
}
